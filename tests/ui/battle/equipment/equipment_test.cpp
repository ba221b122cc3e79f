#include "battle/commands/equipment/equipment.h"

#include <gmock/gmock.h>
#include <tuple>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/equipment/equipment_button.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/equip_synthesis_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {
namespace {

using engine::Shared;
using engine::Vec2;

// The end of a prologue: fourteen items in the backpack, six heroes who wear one each, and a boss has left
// four more.
class EquipmentTest : public HudTest {
  protected:
    EquipmentTest() : EquipmentTest(Recorded("equipment")) {}

    static BattleHud& Hud() { return *BattleHud::Current(); }
    static Shared<BasicHero> Hero(int32_t place) {
        return BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[place]);
    }
    static const BigEquipBackPackItem& Cell(const Equipment& item) {
        for (const auto* cell : RowsIn<BigEquipBackPackItem>(Hud().equipment_big_bp_ui->Object())) {
            if (cell->Item() == item) return *cell;
        }
        throw std::runtime_error("nothing shows it");
    }
    static Vec2 PixelOfHero(const BasicHero& hero) {
        const HeroModel& model = *HeroModeManager::Instance().GetModel(hero.SMID());
        return engine::Camera::Main()->ToScreen(model.Head() - engine::Vec3(0, 0.5f, 0)).XY();
    }

  private:
    explicit EquipmentTest(const RecordedBattle& battle) : HudTest(battle, battle.frames - 1) {}
};

TEST_F(EquipmentTest, OfABossesFourItemsThePlayerTakesTheOneHeHasChosen) {
    const PvpDropEquipmentUI& panel = *Hud().pvpDropEquipment;
    ASSERT_TRUE(panel.Object().Active()) << "it opens by itself";
    ASSERT_EQ(Me().equipment_key.Count(), 4);
    GoOn();
    EXPECT_TRUE(panel.IsChosen(Me().equipment_key[0])) << "one press takes it";
    EXPECT_TRUE(panel.equipmentDescUI.Active());
    const int32_t wanted = Me().equipment_key[2];
    const int32_t before = Me().equipment_backpack.Count();

    Press(panel.close_button);
    GoOn();
    ASSERT_FALSE(panel.Object().Active());
    Press(Hud().equip_drop_button->button);  // leads back to them
    GoOn();
    ASSERT_EQ(Me().equipment_key.Count(), 4);

    const auto cells = RowsIn<PvpDropEquipmentItem>(panel.Object());
    ASSERT_EQ(cells.size(), 4u);
    Tap(PixelOf(*cells[2]));
    GoOn();
    Press(panel.choose_button);
    GoOn();
    EXPECT_EQ(Me().equipment_backpack.Count(), before + 1);
    EXPECT_EQ(Me().equipment_backpack[before]->smid, wanted);
    EXPECT_FALSE(panel.Object().Active()) << "there is nothing more";
}

TEST_F(EquipmentTest, ADoubleTapTakesNothingOfTheNextFourItems) {
    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(Me().session_id);
    for (const int32_t id : {101, 201, 301, 401}) {
        const Equipment item = InGameShopManager::CreatEqipment(id);
        player.equipment_dict.TrySet(item->smid, item);
        player.equipment_key.Add(item->smid);
    }
    player.RefreshScreen();
    GoOn();
    const PvpDropEquipmentUI& panel = *Hud().pvpDropEquipment;
    Tap(PixelOf(*RowsIn<PvpDropEquipmentItem>(panel.Object())[1]));
    GoOn();
    const Vec2 button = PixelOf(*panel.choose_button);
    for (int tap = 0; tap < 2; ++tap) {
        Tap(button);
        GoOnAt(button, false);
    }
    EXPECT_EQ(Me().equipment_key.Count(), 4);
    EXPECT_TRUE(panel.IsChosen(Me().equipment_key[1])) << "the one in the same place";

    for (const size_t place : {0, 2}) {  // over a bad line
        Tap(PixelOf(*RowsIn<PvpDropEquipmentItem>(panel.Object())[place]));
        Tap(button);
        for (int second = 0; second < 2; ++second) runtime.Frame(1);
    }
    EXPECT_TRUE(OwnPlayer::Current().AwaitsBattle());
    EXPECT_FALSE(panel.choose_button->Interactable());
}

TEST_F(EquipmentTest, AHeroHitsHarderWithWhatIsPulledOntoHim) {
    Press(Hud().equipment_button->open_button);
    GoOn();
    for (int32_t place = 0; place < Me().heroInBattleSMID.Count(); ++place) {
        const Shared<BasicHero> hero = Hero(place);
        for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray()) {
            const EquipmentAdvice advice = EquipmentAdvice::For(Me(), *hero, *item);
            if (!advice.IsPossible() || advice.attack <= 0 || advice.replaced) continue;
            const int64_t attack = hero->attack->ToLong();
            Hud().ShowHero(Hero((place + 1) % Me().heroInBattleSMID.Count())->SMID());
            GoOn();
            Drag(PixelOf(Cell(item)), PixelOfHero(*hero));
            GoOn(10);
            EXPECT_TRUE(Me().equipment_backpack.Contains(item)) << "the panel is another hero's";
            Hud().ShowHero(-1);
            GoOn();
            Drag(PixelOf(Cell(item)), PixelOfHero(*hero));
            GoOn(10);
            EXPECT_TRUE(hero->equipment_backpack.Contains(item));
            EXPECT_EQ(hero->attack->ToLong(), attack + advice.attack) << "as it was told";
            return;
        }
    }
    FAIL() << "nobody gains anything";
}

TEST_F(EquipmentTest, OfTwoItemsPutQuicklyInOnePlaceTheSecondIsWorn) {
    Shared<BasicHero> hero;
    for (int32_t place = 0; !hero || hero->equipment_backpack.Count() == 0; ++place) hero = Hero(place);
    const Equipment worn = hero->equipment_backpack[0];
    std::vector<Equipment> put_on;
    for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray()) {
        const bool is_new = std::ranges::none_of(put_on, [&](const Equipment& other) {
            return other->equipment_config_id == item->equipment_config_id;
        });
        const EquipmentAdvice advice = EquipmentAdvice::InPlaceOf(Me(), *hero, *item, worn);
        if (!is_new || !advice.IsPossible() || advice.replaced != worn) continue;
        put_on.push_back(item);
        PutOn(item, advice).Do();
        if (put_on.size() == 2) break;
    }
    ASSERT_EQ(put_on.size(), 2u);
    const int32_t asked = OwnPlayer::Current().OnTheirWay(command::equipment_load);
    PutOn(put_on[1], EquipmentAdvice::InPlaceOf(Me(), *hero, *put_on[1], worn)).Do();
    EXPECT_EQ(OwnPlayer::Current().OnTheirWay(command::equipment_load), asked) << "the same one again";
    GoOn(10);
    EXPECT_TRUE(hero->equipment_backpack.Contains(put_on[1]));
    EXPECT_FALSE(hero->equipment_backpack.Contains(put_on[0]));
}

// Else a player who presses "wear" again and again takes off what makes his heroes faster.
TEST_F(EquipmentTest, OnlyABetterItemTakesThePlaceOfOneWithoutAttributes) {
    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(Me().session_id);
    BasicHero& hero = *Hero(0);
    hero.SetStar(0);  // he wears a single item
    const auto make = [&](int32_t id) {
        const Equipment item = InGameShopManager::CreatEqipment(id);
        player.equipment_backpack.Add(item);
        return item;
    };
    for (const auto& [boots, necklace, is_better] :
         {std::tuple(505, 401, false), std::tuple(501, 402, true)}) {
        InGameShopManager::AllHeroUnLoadEquipment(player.session_id);
        const Equipment worn = make(boots);
        InGameShopManager::LoadEquipment(player.session_id, hero.SMID(), worn->smid, -1);
        const EquipmentAdvice advice = EquipmentAdvice::For(player, hero, *make(necklace));
        EXPECT_EQ(advice.IsPossible(), is_better) << boots;
        EXPECT_EQ(advice.replaced, is_better ? worn : nullptr) << boots;
    }
}

// Items by their ids, and what the screen says of them.
struct Merging {
    std::vector<int32_t> items;
    int32_t merged;
    int32_t equip_id;  // -1: any of that level
    int32_t level;
};

TEST_F(EquipmentTest, WhatMergingShowsIsWhatTheBattleMakes) {
    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(Me().session_id);
    for (const auto& [items, merged, equip_id, level] : std::vector<Merging>{
             {{101, 101, 101}, 3, 102, 2},
             {{101, 201, 301}, 3, -1, 2},
             {{101, 101, 101, 101}, 3, 102, 2},
             {{102, 101, 101, 101}, 3, -1, 2},  // a better one is left over
             {{101, 101, 102}, 0, -1, 0},
             {{105, 105, 105}, 3, -1, 6},  // for a hero alone
         }) {
        player.equipment_backpack.Clear();
        for (const int32_t id : items) player.equipment_backpack.Add(InGameShopManager::CreatEqipment(id));
        player.RefreshEquipment();
        GoOn();
        const auto backpack = Me().equipment_backpack.GetReadOnlyArray();
        const SynthesisOutcome outcome = SynthesisOutcome::Of(Me(), {backpack.begin(), backpack.end()});
        EXPECT_EQ(outcome.merged, merged);
        EXPECT_EQ(outcome.equip_id, equip_id);
        EXPECT_EQ(outcome.chance, merged > 0 ? 100 : 0) << "of what is merged";

        EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
        making.Open({});
        if (level == 6) making.equipSynthesisUI->level_filter->SetLevel(5);  // else they aren't among all
        GoOn();
        Press(making.equipSynthesisUI->btn_choose_all);
        GoOn();
        EXPECT_EQ(making.equipSynthesisUI->synthesis_button->Interactable(), merged > 0);
        Press(making.equipSynthesisUI->synthesis_button);
        if (merged > 0) Press(making.autoSynthesisEquipmentUI->btn_confirm);
        GoOn();
        EXPECT_EQ(making.synthesisResultShowUI.Active(), merged > 0);
        if (merged > 0) {
            EXPECT_TRUE(making.synthesisResultShowUI->obj_is_success.Active());
        }
        making.Close();
        const auto now = Me().equipment_backpack.GetReadOnlyArray();
        ASSERT_EQ(now.Count(), backpack.Count() - merged + merged / 3);
        if (merged == 0) continue;
        const Equipment& made = now[now.Count() - 1];
        EXPECT_EQ(made->level, level);
        if (equip_id != -1) {
            EXPECT_EQ(made->equipment_config_id, equip_id);
        }
    }
}

TEST_F(EquipmentTest, APerkIsTakenOnlyAfterItWasChosen) {
    HykesInGameManager& perks = HykesInGameManager::Instance();
    HykesSelectUI& panel = *Hud().hykesSelectUI;
    EXPECT_FALSE(panel.Object().Active());
    perks.SetWave(2);
    perks.SetWave(3);
    GoOn();
    const auto offer = perks.GetCurrentSelectingHykes(Me().session_id);
    ASSERT_GT(offer.Count(), 1);
    ASSERT_TRUE(panel.Object().Active());
    EXPECT_FALSE(panel.choose_button->Interactable());

    Press(panel.close_button);
    GoOn();
    EXPECT_FALSE(panel.Object().Active());
    Press(Hud().hykes_select_button->open_button);  // leads back to it
    GoOn();
    const int32_t before = perks.HykesCount(Me().session_id);
    Press(panel.hykes_items[1]->choose_button);
    Press(panel.choose_button);
    GoOn();
    panel.Close();
    GoOn();
    Press(Hud().hykes_select_button->open_button);
    GoOn(30);
    EXPECT_EQ(perks.HykesCount(Me().session_id), before) << "closed before it was taken";
    Press(panel.hykes_items[1]->choose_button);
    Press(panel.choose_button);
    GoOn(30);
    EXPECT_EQ(perks.HykesCount(Me().session_id), before + 1);
    EXPECT_TRUE(perks.IsHasHykes(Me().session_id, offer[1]));
    EXPECT_FALSE(panel.Object().Active());
    EXPECT_FALSE(Hud().hykes_select_button->open_button.Active());
}

}  // namespace
}  // namespace game
