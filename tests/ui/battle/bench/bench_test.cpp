#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/hand_cast.h"
#include "battle/modes/wave_core.h"
#include "battle/players/tower_players.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/bench/bench_battle_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/battle_board.h"

namespace game {
namespace {

using engine::Shared;
using testing::Contains;

// One of two heroes of the tower waits.
struct BenchTest : HudTest {
    BenchTest() : HudTest(Recorded("tower_busy"), 60) {}
};

TEST_F(BenchTest, ACardThatIsHeldTellsWhoItIs) {
    const auto* bench = dynamic_cast<const BenchBattleUI*>(BattleHud::Current());
    ASSERT_TRUE(bench);
    const auto* card = RowIn<BenchHeroCard>(*bench->bench->bench_gob);
    ASSERT_TRUE(card);
    const engine::Vec2 place = PixelOf(*card->face);
    EXPECT_FALSE(BattleBoard::At(place + engine::Vec2{200, 0}).widget) << "the field is seen beside it";
    for (int frame = 0; frame < 30; ++frame) Hold(place);
    Hover(place);
    GoOn();
    EXPECT_EQ(Me().heroInBattleSMID.Count(), 1) << "that was no touch";
    ASSERT_TRUE(bench->shopOperationUI.Active());
    EXPECT_EQ(bench->shopOperationUI->face->Skin(), card->face->Skin());
    EXPECT_FALSE(bench->shopOperationUI->sell_gob.Active()) << "he can't be sold";
    Tap(place);
    GoOn();
    EXPECT_EQ(Me().heroInBattleSMID.Count(), 1) << "nor does a touch place him";
    Drag(place, PixelOf(FreePad()));
    EXPECT_EQ(Me().heroInBattleSMID.Count(), 2);
}

TEST_F(BenchTest, NothingIsOfferedToWearThatCannotBePutOn) {
    const BattleHud& hud = *BattleHud::Current();
    hud.ShowHero(Me().heroInBattleSMID[0]);
    ASSERT_TRUE(Seen("operationUI"));
    EXPECT_FALSE(Seen("equip_gob"));
}

// Six heroes wait for a boss.
struct BossTest : HudTest {
    BossTest() : HudTest(Recorded("pve_won"), 45) {}
};

TEST_F(BossTest, WhatIsWornStaysOnceTheEnemiesCome) {
    const int32_t own = Me().session_id;
    const Equipment item = InGameShopManager::CreatEqipment(102);
    PlayerInGameManager::GetPlayer(own)->equipment_backpack.Add(item);
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    ASSERT_EQ(InGameShopManager::LoadEquipment(own, hero->SMID(), item->smid, -1), Refusal::none);
    GoOn(60);
    ASSERT_TRUE(PveMakeEnemyManager::Instance().IsStartBattle());
    HeroBigBackPackUI& backpack = *BattleHud::Current()->equipment_big_bp_ui;
    backpack.ShowWorn(item, hero->SMID());
    GoOn();
    Press(backpack.load_button);
    GoOn();
    EXPECT_TRUE(hero->equipment_backpack.Contains(item)) << "taken off";
    BattleHud::Current()->ShowHero(hero->SMID());
    GoOn();
    Drag(PixelOf("operationEquipItems_1"), {640, 100});
    EXPECT_TRUE(hero->equipment_backpack.Contains(item)) << "pulled off";
}

}  // namespace
}  // namespace game
