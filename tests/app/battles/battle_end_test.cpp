#include "app/battles/battle_end.h"

#include <gtest/gtest.h>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/statistics/statistics_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

// The final boss comes with the third wave, and the fourth one can't be beaten.
TEST(BattleEnd, CountsNoWaveThatComesForPoints) {
    const PrologueTables tables;
    const TestTable<GveBattleConfigManager, GveBattleConfigVO> level{"gve_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "ready_time": 10, "final_wave_time": 20, "battle_condition_id": -1,
            "population_shop": [{"exp": 99999999, "population_up": 9, "hero_step": [0, 100, 0, 0]}],
            "level_glow": [{}, {}, {}, {}, {}, {}]}},
        "equipment_gacha_list": [[1], [11], [], [], [], [51]]})"};
    TestBattle::Options options{.mode = GameMode::gve};
    EnemyVO target = options.spawns.enemys["e1"];
    target.id = "points";
    target.type = EnemyType::FINAL_DAMAGE_ENEMY;
    target.life_time = 100;
    options.spawns.enemys.Add("points") = target;
    WaveSVO& points = options.spawns.spawns.Add();
    points.enemy_id = "points";
    points.wave = 4;
    points.count = 1;

    TestBattle battle(options);
    const auto wave = [&] {
        return battle.Do([] { return StatisticsManager::Instance().GetCurrentWave(); });
    };
    while (wave() < 4 && battle.Frame() < 1000) {
        battle.Do([] { GVESoldierSystem::Instance().KillAlllEnemy(); });
        battle.Play(1);
    }
    ASSERT_EQ(wave(), 4);
    BattleEnd end{.exit = ExitGameType::Win};
    battle.Do([&] { end.TakeStatistics(); });
    EXPECT_EQ(end.wave, 3);
}

}  // namespace
}  // namespace game
