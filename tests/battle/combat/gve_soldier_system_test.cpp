#include "battle/combat/soldiers/gve_soldier_system.h"

#include <gmock/gmock.h>

#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/base_defence_data.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/log.h"
#include "tests/battle/combat/hero_on_pad.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec3;
using ::testing::ElementsAre;

struct Result {
    ExitGameType type;
    int32_t hp;
    bool operator==(const Result&) const = default;
};

// What the battle says of its end.
std::vector<Result>& Results(TestBattle& battle) {
    static std::vector<Result> results;
    results.clear();
    battle.Do([] {
        EVENT_DEFINE::TOWER_BATTLE_RESULT.Listen(
            engine::Callback<void(ExitGameType, int32_t)>([](ExitGameType type, int32_t hp) {
                results.push_back({type, hp});
            }));
    });
    return results;
}

TEST(GVESoldierSystem, AnEnemyWalksToTheEndAndHurtsThePlayer) {
    const engine::LogCapture log;
    TestBattle battle;
    const int32_t smid = battle.MakeEnemy("e1");
    ASSERT_GT(smid, 0);
    const auto place = [&] {
        return battle.Do([&] {
            FixedVec3 pos;
            ECSDataManager::Instance().GetEcsDataPos(smid, pos);
            return pos;
        });
    };
    battle.Play(1);  // it stands
    EXPECT_EQ(place(), FixedVec3());
    battle.Play(30);
    EXPECT_EQ(place(), (FixedVec3{Fixed::Of("0.01") * 100, 0, 0}));  // a map unit in a second
    battle.Play(269);
    EXPECT_EQ(battle.Do([] { return TowerGameDataInBattleManager::Instance().current_blue_hp(); }), 10);
    battle.Play(2);
    battle.Do([&] {
        EXPECT_EQ(TowerGameDataInBattleManager::Instance().current_blue_hp(), 9);
        EXPECT_EQ(GVESoldierSystem::Instance().GetAllSoilder().Count(), 0);
        EXPECT_EQ(ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid), nullptr);
    });
    battle.Play(1);
    EXPECT_FALSE(battle.Do([&] { return MutltPhyicsManager::Instance().HasBody(smid); }));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(GVESoldierSystem, TheBaseFallsOnce) {
    TestBattle battle;
    std::vector<Result>& results = Results(battle);
    for (int i = 0; i < 12; ++i) battle.MakeEnemy("e1");
    battle.Play(310);
    EXPECT_THAT(results, ElementsAre(Result{ExitGameType::Lose, 0}));
}

// Such a boss has to be killed in time.
TEST(GVESoldierSystem, WhoLetsABossWithATimeLimitThroughLosesWhenItIsOver) {
    constexpr int32_t limit = 400;  // frames; he needs fewer
    TestBattle::Options options;
    EnemyVO golem = options.spawns.enemys["e1"];
    golem.id = "golem";
    golem.type = EnemyType::LIMITED_TIME_BOSS;
    golem.drop_args = limit;
    options.spawns.enemys.Add("golem") = golem;
    TestBattle battle(options);
    std::vector<Result>& results = Results(battle);
    battle.MakeEnemy("golem");
    battle.Play(limit - 10);
    EXPECT_EQ(battle.Do([] { return TowerGameDataInBattleManager::Instance().current_blue_hp(); }), 9);
    EXPECT_THAT(results, ElementsAre());
    battle.Play(20);
    EXPECT_THAT(results, ElementsAre(Result{ExitGameType::Lose, 0}));
}

TEST(GVESoldierSystem, TheDeadGoTogetherInTheOrderOfTheirIds) {
    TestBattle battle;
    const std::vector<int32_t> all = {battle.MakeEnemy("e1"), battle.MakeEnemy("e1"), battle.MakeEnemy("e1")};
    battle.Play(2);
    battle.Do([&] {
        EXPECT_EQ(GVESoldierSystem::Instance().AliveEnemyCount(true), 3);
        for (const int32_t smid : {all[2], all[0]}) {
            ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid)->hp = 0;
        }
    });
    battle.Play(1);
    battle.Do([&] { EXPECT_THAT(GVESoldierSystem::Instance().GetAllSoilder(), ElementsAre(all[1])); });
}

// On the way from the door, and with the health that they are given.
TEST(GVESoldierSystem, EnemiesAreSummonedAndComeBack) {
    TestBattle battle;
    const TestTable<EnemyConfigManager, EnemyConfigVO> table(
        "enemy_config", R"({"enemy_summon_info": [{"enemy_id": "e1"}]})");
    battle.Do([] {
        GVESoldierSystem& soldiers = GVESoldierSystem::Instance();
        const ECSDataManager& units = ECSDataManager::Instance();
        EXPECT_EQ(soldiers.SummonEnemyNode(1, "e1", 7, 4, false, -1, "empty"), -1);  // no such door
        EXPECT_EQ(soldiers.SummonEnemyNode(1, "nobody", 0, 4, false, -1, "empty"), -1);
        const int32_t weak = soldiers.SummonEnemyNode(1, "e1", 0, 4, false, -1, "empty");
        const int32_t strong = soldiers.SummonEnemyNode(1, "e1", 0, 0, false, 1000, "empty");
        EXPECT_EQ(units.soliderHpDataDict.TryGetRefValue(weak)->hp, 100);
        EXPECT_EQ(units.unitTransformDataDict.TryGetRefValue(weak)->Position,
                  (FixedVec3{Fixed::Of("0.01") * 400, 0, 0}));

        GVESoliderData* soldier = soldiers.soldier_data_list.TryGetRefValue(strong);
        soldier->add_to_revive = true;
        soldier->revive_time = 20;
        soldier->revive_hp_percent = 50;
        units.soliderHpDataDict.TryGetRefValue(strong)->hp = 0;
    });
    battle.Play(20);
    battle.Do([] { EXPECT_EQ(GVESoldierSystem::Instance().GetAllSoilder().Count(), 1); });
    battle.Play(1);
    battle.Do([] {
        GVESoldierSystem& soldiers = GVESoldierSystem::Instance();
        ASSERT_EQ(soldiers.GetAllSoilder().Count(), 2);
        const auto* health =
            ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(soldiers.GetAllSoilder()[1]);
        EXPECT_EQ(health->hp, 500);
        EXPECT_EQ(health->total_hp, 1000);
    });
}

TEST(GVESoldierSystem, APlayerWhoLeavesTakesHisEnemiesAlong) {
    TestBattle battle;
    for (const char* enemy : {"e1", "boss"}) battle.MakeEnemy(enemy);
    battle.Play(1);
    battle.Do([] { GVESoldierSystem::Instance().PlayerQuitBattle(2); });
    battle.Play(1);
    battle.Do([] {
        EXPECT_EQ(GVESoldierSystem::Instance().GetAllSoilder().Count(), 2);
        GVESoldierSystem::Instance().PlayerQuitBattle(1);
    });
    battle.Play(1);
    battle.Do([] { EXPECT_EQ(GVESoldierSystem::Instance().GetAllSoilder().Count(), 0); });
}

// What enemies do without a blow, all of it in the tick after.
TEST(GVESoldierSystem, EnemiesHurtHeroesAndHealEachOther) {
    HeroOnPad battle(600100);
    battle.Play(40);
    const int32_t enemy = battle.MakeEnemy("e1");
    battle.Do([&] {
        ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemy)->hp = 10;
        SoldierCommonds& commonds = GVESoldierSystem::Instance().commonds;
        commonds.AddSoldierHpCommond(enemy, 30);
        commonds.AddRandomFreezeHeroCommond(1, 20, 2, 3);  // there is only one
        commonds.AddRandomFreezeHeroCommond(2, 20, 2, 3);  // nobody
        commonds.AddRandomSilenceHeroCommond(1, 50, 1, 1);
    });
    battle.Play(1);
    EXPECT_EQ(battle.HealthOf(enemy), 40);
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.silence_finish_time.Get(); }), 50);
    EXPECT_THAT(battle.StatesIn(22), ElementsAre("51 STAND", "52 VERTIGO", "72 STAND"));
    battle.Do([&] { GVESoldierSystem::Instance().commonds.AddSoldierHpCommond(enemy, 90); });
    battle.Play(1);
    EXPECT_EQ(battle.HealthOf(enemy), 100);
}

TEST(GVESoldierSystem, EnemiesDrainMp) {
    const TestTable<HeroConfigManager, HeroConfigVO> heroes("hero_config", R"({
        "hero": {"600100": {"mp_type": 0, "attack_range": 3}},
        "skin_list": [{"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100, "skill_id": "empty"}]})");
    HeroOnPad battle(600100);
    battle.Play(40);
    const int32_t enemy = battle.MakeEnemy("e1");
    battle.Do([&] { GVESoldierSystem::Instance().commonds.AddAbsorbHeroMpCommond(enemy, 1, 30); });
    const auto mp = [](const BasicHero& hero) { return hero.current_mp().ToInt(); };
    battle.Play(4);
    EXPECT_EQ(battle.WithHero(mp), 100);
    battle.Play(1);
    EXPECT_EQ(battle.WithHero(mp), 70);
}

// The same frames at full speed, with nothing shown.
TEST(GVESoldierSystem, WhatIsShownDecidesNothing) {
    TestBattle shown, skipped({.game_speed = 30});
    for (int i = 0; i < 330; ++i) {
        if (i % 40 == 0) {
            shown.MakeEnemy("e1");
            skipped.MakeEnemy("e1");
        }
        shown.Play(1);
        skipped.Play(1);
        ASSERT_EQ(shown.Digest(), skipped.Digest()) << i;
    }
}

}  // namespace
}  // namespace game
