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
    for (int frame = 0; frame < 30; ++frame) Hold(place);
    Hover(place);
    GoOn();
    EXPECT_EQ(Me().heroInBattleSMID.Count(), 1) << "that was no touch";
    ASSERT_TRUE(bench->shopOperationUI.Active());
    EXPECT_EQ(bench->shopOperationUI->face->Skin(), card->face->Skin());
    EXPECT_FALSE(bench->shopOperationUI->sell_gob.Active()) << "he can't be sold";
    Tap(place);
    GoOn();
    EXPECT_EQ(Me().heroInBattleSMID.Count(), 2);
}

TEST_F(BenchTest, NothingIsOfferedToWearThatCannotBePutOn) {
    const BattleHud& hud = *BattleHud::Current();
    hud.ShowHero(Me().heroInBattleSMID[0]);
    ASSERT_TRUE(Seen("operationUI"));
    EXPECT_FALSE(Seen("equip_gob"));
}

Shared<BasicHero> HeroOn(int32_t pad) {
    return BasicHeroManager::Instance().GetHero(PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad));
}

// Six heroes wait for a boss.
struct HeroMoverTest : HudTest {
    HeroMoverTest() : HudTest(Recorded("pve_won"), 45) {}
};

TEST_F(HeroMoverTest, HeroesChangePlacesUntilTheEnemiesCome) {
    const int32_t own = Me().session_id, one = HeroOn(0)->skin_id, other = HeroOn(1)->skin_id;
    const Equipment item = InGameShopManager::CreatEqipment(102);
    PlayerInGameManager::GetPlayer(own)->equipment_backpack.Add(item);
    ASSERT_EQ(InGameShopManager::LoadEquipment(own, HeroOn(0)->SMID(), item->smid, -1), Refusal::none);
    Drag(PixelOf(0), PixelOf(1));
    GoOn();
    ASSERT_TRUE(HeroOn(0) && HeroOn(1));
    EXPECT_EQ(HeroOn(0)->skin_id, other);
    EXPECT_EQ(HeroOn(1)->skin_id, one);
    EXPECT_TRUE(HeroOn(1)->equipment_backpack.Contains(item)) << "he wears what he wore";

    const auto& hud = dynamic_cast<const BenchBattleUI&>(*BattleHud::Current());
    Drag(PixelOf(1), engine::Area::Of(*hud.bench->bench_gob)->ScreenRect().Center());
    EXPECT_FALSE(HeroOn(1));
    EXPECT_THAT(Bench(), Contains(one));

    GoOn(60);
    const int32_t free = FreePad();
    Drag(PixelOf(0), PixelOf(free));
    EXPECT_FALSE(HeroOn(free)) << "now he has to stay";
}

// Two heroes stand in the tower, before the enemies come.
struct ClimberTest : HudTest {
    ClimberTest() : HudTest(Recorded("tower_won"), 4) {}
};

// Each time that he is placed, his equipment is made anew.
TEST_F(ClimberTest, AHeroMovesAsHeIs) {
    std::vector<Refusal> refused;
    const engine::Callback<void(FrameSyncActionType, Refusal)> hear =
        [&](FrameSyncActionType, Refusal reason) { refused.push_back(reason); };
    EVENT_DEFINE::COMMAND_REFUSED.Listen(hear);
    auto& me = dynamic_cast<TowerPlayerInGameVO&>(*PlayerInGameManager::GetPlayer(Me().session_id));
    me.hero_dict[600100].wearing_equips[0] = 102;
    int32_t pad = 0;
    const bool by_itself = !HeroOn(pad)->is_auto_use_skill;
    InGameShopManager::SetUseHeroSkillType(me.session_id, HeroOn(pad)->SMID(), by_itself);
    for (int time = 0; time < 2; ++time) {
        const int32_t free = FreePad();
        Drag(PixelOf(pad), PixelOf(free));
        pad = free;
    }
    const Shared<BasicHero> hero = HeroOn(pad);
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->skin_id, 600100);
    EXPECT_EQ(hero->is_auto_use_skill, by_itself);
    EXPECT_EQ(hero->equipment_backpack.Count(), 1);
    EXPECT_THAT(refused, testing::IsEmpty());
    EVENT_DEFINE::COMMAND_REFUSED.Ignore(hear);
}

TEST_F(HeroMoverTest, WhatIsWornStaysOnceTheEnemiesCome) {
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
