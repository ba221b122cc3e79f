#include <memory>

#include "battle/players/hero_info_vo.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/equipment/equipment_button.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"

namespace game {
namespace {

TEST_F(BondsTest, AHeroIsWishedForOnHisCard) {
    Hud().OpenLeftPanel(*Hud().fetter_ui);
    GoOn();
    const engine::SceneObject& list = Hud().fetter_ui->gveFetterBasicListAdapter->Object();
    const auto is_dark = [](const FetterNameItem& hero) { return hero.obj_is_need.Active(); };
    ASSERT_TRUE(RowIn<FetterNameItem>(list, is_dark)) << "two are wished for from the beginning";
    const auto* hero = RowIn<FetterNameItem>(list);
    const ShopOperationUI& card = *Hud().shopOperationUI;
    Tap(PixelOf(*hero->hero_icon));
    GoOn();
    ASSERT_TRUE(card.Object().Active());
    EXPECT_TRUE(hero->choose_gob.Active());
    EXPECT_FALSE(card.obj_is_need.Active());
    Press(card.need_button);
    GoOn();
    EXPECT_TRUE(card.obj_is_need.Active());
    EXPECT_TRUE(hero->obj_is_need.Active());
    Tap(PixelOf(*hero->hero_icon));
    GoOn();
    EXPECT_FALSE(card.Object().Active()) << "once more closes it";
    EXPECT_FALSE(hero->choose_gob.Active());
}

TEST_F(BondsTest, TheBackpackTakesTheirPlaceUntilItCloses) {
    Hud().OpenLeftPanel(*Hud().fetter_ui);
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    EXPECT_TRUE(Hud().HasBackpackOpen());
    EXPECT_FALSE(Hud().fetter_ui.Active());
    Hud().ShowHero(-1);
    EXPECT_TRUE(Hud().fetter_ui.Active());
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    Press(Hud().equipment_big_bp_ui->close_button);  // as Escape does
    EXPECT_TRUE(Hud().fetter_ui.Active());
    Hud().ShowHero(-1);
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    Press(Hud().equipment_button->open_button);
    EXPECT_TRUE(Hud().fetter_ui.Active());
    Hud().ShowHero(-1);
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    Hud().GoBehindPage();
    EXPECT_TRUE(Hud().fetter_ui.Active()) << "when the page closes, they are there as before";
    Hud().ShowHero(-1);
    for (const bool has_backpack : {true, false}) {
        Press(Hud().equipment_button->open_button);
        EXPECT_EQ(Hud().HasBackpackOpen(), has_backpack);
        EXPECT_NE(Hud().fetter_ui.Active(), has_backpack);
    }
    Press(Hud().equipment_button->open_button);
    Hud().GoBehindPage();
    EXPECT_TRUE(Hud().fetter_ui.Active());

    // Whoever leaves the hero with another panel open has done with them.
    const auto open_synthesis = [&] { Press(Hud().equipment_big_bp_ui->big_packpack_button); };
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    open_synthesis();
    Hud().ShowHero(-1);
    Hud().equipSynthesisMainUI->Close();
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    open_synthesis();
    Hud().equipSynthesisMainUI->Close();
    Hud().ShowHero(-1);
    EXPECT_FALSE(Hud().fetter_ui.Active());
}

TEST_F(BondsTest, AHeroWearsOnHisCardWhatThePlayerHasChosen) {
    constexpr int32_t hero = 603600, worn = 603601;
    Player().gve_hero_map.Change([&](PlayerInGameVO::GrownHeroes& heroes) {
        heroes[hero] = std::make_shared<const HeroInfoVO>(worn, 0, 0);
    });
    Hud().ShowHeroDetail(hero, ShopOperationOpenType::none);
    EXPECT_EQ(Hud().shopOperationUI->face->Skin(), worn);
    EXPECT_EQ(Hud().shopOperationUI->Stranger(), hero) << "his bond marks him";
}

TEST_F(DuelTest, ABondTellsWhatItDoesAndWhoItsHeroesAre) {
    const BattleHud& hud = *BattleHud::Current();
    Press(hud.hykes_ui->fetter_button);
    GoOn();
    const auto* bond = RowIn<GveFetterItem>(hud.fetter_ui->gveFetterBasicListAdapter->Object());
    ASSERT_TRUE(bond);
    Tap(PixelOf(*bond->fetter_name));
    GoOn();
    EXPECT_TRUE(hud.battleAllTipsUI->fetterTipsUI.Active());
    EXPECT_NE(hud.battleAllTipsUI->fetter_text->Value(), "") << "what each of them gets";
    Tap(PixelOf(*bond->fetter_name));
    GoOn();
    EXPECT_FALSE(hud.battleAllTipsUI.Active()) << "once more closes it";
    Tap(PixelOf(*bond->fetter_name));
    GoOn();
    EXPECT_TRUE(hud.battleAllTipsUI.Active());

    const auto* hero = RowIn<FetterNameItem>(bond->Object());
    ASSERT_TRUE(hero);
    Tap(PixelOf(*hero->hero_icon));
    GoOn();
    EXPECT_TRUE(hud.shopOperationUI.Active()) << "also whom the player hasn't got";
    EXPECT_FALSE(hud.shopOperationUI->sell_gob.Active());
    EXPECT_TRUE(hud.shopOperationUI->cost_text.Active());
}

class DuelBeginsTest : public HudTest {
  protected:
    DuelBeginsTest() : HudTest(Recorded("pvp_won"), 60) {}
};

TEST_F(DuelBeginsTest, ItsEventCanBeReadBeforeAnybodyStandsThere) {
    const BattleHud& hud = *BattleHud::Current();
    PvpRandomEventsManager& duel = PvpRandomEventsManager::Instance();
    duel.Init(1, PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray(),
              GameRandomEventType::exclusive_equipment);
    Press(hud.hykes_ui->fetter_button);
    GoOn();
    EXPECT_TRUE(RowIn<HykesItem>(hud.fetter_ui->gveFetterBasicListAdapter->Object()));
    duel.Clear();
}

}  // namespace
}  // namespace game
