#include <gmock/gmock.h>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/players/formation_events.h"
#include "engine/templates/view_template.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/base/drag_item.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/equipment/equipment_button.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/battle/formations/magic_formation_ui.h"

namespace game {
namespace {

using engine::Shared;

TEST_F(WorkshopTest, ANewStoneHasADotUntilTheFormationsAreLookedAt) {
    const EquipmentButton& button = *Hud().equipment_button;
    EVENT_DEFINE::REFRESH_ANIMA_REDDOT(Me().session_id).Raise();
    EXPECT_TRUE(button.HasNewAnima());
    Press(button.open_button);
    GoOn();
    Press("btn_open_formation");
    GoOn();
    EXPECT_FALSE(button.HasNewAnima());
}

TEST_F(WorkshopTest, AFullFormationHelpsWhoStandsOnItsPads) {
    constexpr int32_t id = 2300001;
    PlayerInGameVO& player = Player();
    player.anima_backpack.Clear();
    for (const int32_t stone : {11, 21, 22, 11, 11})
        player.anima_backpack.Add(InGameShopManager::CreatAnima(stone));
    player.RefreshScreen();
    MagicFormationUI& panel = *Hud().magicFormationUI;
    panel.Open({});
    GoOn();
    const auto stone = [&](int32_t place) { return Me().anima_backpack[place]->sm_id; };
    EXPECT_FALSE(panel.btn_synthesis->Interactable()) << "nothing is chosen";
    panel.ChooseAnima(stone(3));
    panel.ChooseAnima(stone(4));
    Press(panel.btn_synthesis);
    Press(panel.synthesisAnimaTipsUI->btn_confirm);  // merges them
    GoOn();
    ASSERT_EQ(Me().anima_backpack.Count(), 4);
    EXPECT_EQ(Me().anima_backpack[3]->config_id, 12);
    for (int32_t place = 0; place < 2; ++place) {
        panel.DropStone(stone(0), PixelOf(*panel.formation_animas[static_cast<size_t>(place)]));
        GoOn();
    }
    panel.ChooseAnima(stone(0));
    GoOn();
    const auto* last =
        RowIn<BattleAnimaItem>(panel.battleAnimaGridAdapter->Object(),
                               [](const BattleAnimaItem& item) { return item.face->choose_gob.Active(); });
    ASSERT_TRUE(last);
    Drag(PixelOf(*last->face), PixelOf(*panel.formation_animas[2]));
    const MagicFormation& formation = *Me().magic_formation_backpack.TryGetRefValue(id);
    EXPECT_EQ(formation->trigger_id, 591) << "as good as its weakest stone";
    EXPECT_TRUE(panel.desc_text->Value().ends_with(TextOf("FORMATION_2300001_BUFF_0")));
    EXPECT_TRUE(panel.formation_animas[0]->effect_gob.Active());

    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const auto* full = RowIn<BattleMagicFormationItem>(
        panel.battleMagicFormationListAdapter->Object(),
        [](const BattleMagicFormationItem& item) { return item.face->choose_gob.Active(); });
    ASSERT_TRUE(full);
    const auto bonuses = [] {
        std::vector<engine::Fixed> all;
        for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray()) {
            all.push_back(BasicHeroManager::Instance().GetHero(smid)->GetBuffValue(
                TriggerBuffType::add_normal_attack_percentage));
        }
        return all;
    };
    const std::vector<engine::Fixed> before = bonuses();
    Drag(PixelOf(*full->face), PixelOf(hero->ditai_index));
    GoOn(8);
    EXPECT_TRUE(*hero->magic_formation.Get());
    EXPECT_TRUE(panel.window_gob.Active());
    const std::vector<engine::Fixed> now = bonuses();
    size_t reached = 0;
    for (size_t i = 0; i < now.size(); ++i) reached += now[i] > before[i] ? 1 : 0;
    EXPECT_EQ(reached, 2u) << "the one who wears it, and who stands beside him";
}

TEST_F(WorkshopTest, AStoneIsPulledStraightUpOutOfALongList) {
    PlayerInGameVO& player = Player();
    while (player.anima_backpack.Count() < 10) player.anima_backpack.Add(InGameShopManager::CreatAnima(11));
    player.RefreshScreen();
    MagicFormationUI& panel = *Hud().magicFormationUI;
    panel.Open({});
    GoOn();
    const auto* stone = RowIn<BattleAnimaItem>(panel.battleAnimaGridAdapter->Object());
    ASSERT_TRUE(stone);
    const engine::Vec2 from = PixelOf(*stone->face);
    Hold(from);
    Hold(from + engine::Vec2{0, 60});
    EXPECT_TRUE(DragItem::IsDragging());
}

TEST_F(WorkshopTest, AStoneThatIsHeldWhileItsPanelClosesStaysWithThePlayer) {
    Player().anima_backpack.Add(InGameShopManager::CreatAnima(11));
    Player().RefreshScreen();
    MagicFormationUI& panel = *Hud().magicFormationUI;
    panel.Open({});
    GoOn();
    const int32_t count = Me().anima_backpack.Count();
    const engine::Vec2 place = PixelOf(*panel.formation_animas[0]);
    Hold(PixelOf(*RowIn<BattleAnimaItem>(panel.battleAnimaGridAdapter->Object())->face));
    Hold(place);
    ASSERT_TRUE(DragItem::IsDragging());
    Hud().CloseLeftPanel();
    Hold(place);
    Hover(place);
    GoOn();
    EXPECT_EQ(Me().anima_backpack.Count(), count);
}

TEST_F(WorkshopTest, TheHandbookOfFormationsHasAPageOfStones) {
    Player().magic_formation_backpack.TryRemove(2300001);
    Hud().magicFormationUI->Open({});
    Press(Hud().magicFormationUI->btn_open_handbook);
    GoOn();
    const HandbookUI& book = *Hud().handbookUI;
    const auto first = [&] { return RowIn<HandbookItem>(book.handbookListAdapter->Object()); };
    ASSERT_TRUE(first());
    EXPECT_EQ(first()->name_text->Value(), "七星阵");
    EXPECT_EQ(first()->desc_text->Value(), "还没有得到过");
    Press(book.page_buttons[1]);
    GoOn();
    ASSERT_TRUE(first());
    EXPECT_EQ(first()->desc_text->Value(), EquipmentLook::OfAnima(13).Effect()) << "the best come first";
}

TEST_F(BondsTest, TheLineUpIsSeenFromTheBondsAndLeadsBack) {
    Hud().OpenLeftPanel(*Hud().fetter_ui);
    GoOn();
    Press(Hud().fetter_ui->btn_open_recommond_battle_arrays);
    GoOn();
    const GveRecommondBattleArraysMainUI& line_up = *Hud().gveRecommondBattleArraysMainUI;
    ASSERT_TRUE(line_up.Object().Active());
    EXPECT_FALSE(Hud().fetter_ui.Active());
    EXPECT_FALSE(line_up.ban_pool_button.Active()) << "nobody is left out";
    Press(line_up.btn_close);
    EXPECT_TRUE(Hud().fetter_ui.Active());
}

TEST_F(BondsTest, ALineUpComesOntoItsPadsOneAfterTheOther) {
    SceneObject& object = SceneObject::Make("board", Hud().Object());
    engine::MakeView(object, engine::WidgetClass::Of<GveRecommondBattleArraysUI>());
    object.SetActive(true);
    auto& board = *object.Get<GveRecommondBattleArraysUI>();
    std::vector<int32_t> pads;
    Hear(EVENT_DEFINE::BATTLE_ARRAY_IN_BATTLE_EFFECT,
         engine::Callback<void(int32_t)>([&](int32_t pad) { pads.push_back(pad); }));
    board.Init(BattleField::Instance().Pads(), BattleField::Instance().Ways());
    const std::vector<BattleArrayHero> three = {{.hero_id = 603000, .position = 2},
                                                {.hero_id = 603100, .position = 0},
                                                {.hero_id = 604400, .position = 1}};
    board.SetData(three);
    GoOn(4);
    EXPECT_THAT(pads, ::testing::ElementsAre(2));
    EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO.Raise(604400);
    GoOn(30);
    EXPECT_THAT(pads, ::testing::ElementsAre(2, 0)) << "who has left meanwhile never comes";
    board.SetData(three);
    GoOn(30);
    EXPECT_THAT(pads, ::testing::ElementsAre(2, 0, 1)) << "the others are there";
    board.SetData({{.hero_id = 603000, .position = 99}, {.hero_id = 603100, .position = -1}});
    GoOn(30);
    EXPECT_EQ(pads.size(), 3u) << "there are no such pads";
}

}  // namespace
}  // namespace game
