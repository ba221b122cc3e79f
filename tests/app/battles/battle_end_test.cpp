/*
 * Checks what a battle's end record says once TakeStatistics has read it off the battle: the last
 * wave that counts, and the reason a field or duel was lost. The tests play a real battle forward
 * frame by frame, or set the rules' values directly, and build the end record inside battle.Do
 * while that battle is still there to be read. The reason is compared as a text key, and an empty
 * key means there is nothing to explain.
 */
#include "app/battles/battle_end.h"

#include <functional>
#include <gtest/gtest.h>
#include <string>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/pvp_data.h"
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
    // A copy of an ordinary enemy, so only the id, the type and the lifetime set it apart from
    // what the first three waves bring.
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
    // Killing everybody before each frame moves the waves on without heroes. The bound of 1000
    // frames keeps a wave that never comes from hanging the test, and the assertion below tells
    // that case from a wrong count.
    while (wave() < 4 && battle.Frame() < 1000) {
        battle.Do([] { GVESoldierSystem::Instance().KillAlllEnemy(); });
        battle.Play(1);
    }
    ASSERT_EQ(wave(), 4);
    BattleEnd end{.exit = ExitGameType::Win};
    battle.Do([&] { end.TakeStatistics(); });
    // The battle stands in wave 4, but its only enemy is there to be hit for points, so 4 - 1 = 3
    // waves count.
    EXPECT_EQ(end.wave, 3);
}

TEST(BattleEnd, TellsWhyAFieldIsLost) {
    // Each case gets its own tables and battle, so enemies of one can't lose the field of the
    // next. The end is made inside the listener, at the moment the result is raised.
    const auto why_lost = [](const std::function<void(PrologueBattle&)>& begin) {
        const PrologueTables tables;
        PrologueBattle battle({.spawns = PrologueBattle::RestingEnemies()});
        std::string why;
        battle.Do([&] {
            EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Listen(
                engine::Callback<void(C2S_SendGVEBattleResult)>([&](const C2S_SendGVEBattleResult& result) {
                    BattleEnd end = ResultEnd(result);
                    end.TakeStatistics();
                    why = end.why_lost;
                }));
        });
        // The battle gets 20 frames to settle before the case interferes, then up to 1000 more for
        // the result to come.
        battle.Play(20);
        begin(battle);
        battle.Play(1000);
        return why;
    };
    EXPECT_EQ(why_lost([](PrologueBattle& battle) {
                  for (int i = 0; i < 500; ++i) battle.MakeEnemy("e1");
              }),
              "SETTLEMENT_LOST_TO_MANY");
    EXPECT_EQ(why_lost([](PrologueBattle& battle) {
                  const int32_t boss = battle.MakeEnemy("e1");
                  // The event carries the id of the enemy just made, so an ordinary enemy can
                  // stand in for a boss whose time has run out.
                  battle.Do([boss] { EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(boss, 30, 1); });
              }),
              "SETTLEMENT_LOST_TO_BOSS");
    EXPECT_EQ(why_lost([](PrologueBattle& battle) {
                  battle.Do([] { BaseGameDataInBattleManager::Of(GameMode::single_prologue)->QuitGame(); });
              }),
              "")
        << "he has left";
}

// A duel may also be lost to who has beaten the final boss first.
TEST(BattleEnd, TellsWhetherADuelWasLostWithACrystalLeft) {
    TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2});
    battle.Do([] {
        auto& rules = PVPGameDataInBattleManager::Instance();
        // Only the crystals differ between the two calls. At 5 and 5 blue still has one, so the
        // duel was lost as a race; at 0 and 5 the loss explains itself and the key stays empty.
        const auto why_lost = [&](int32_t blue, int32_t red) {
            rules.current_blue_hp = blue;
            rules.current_red_hp = red;
            BattleEnd end{.exit = ExitGameType::Lose};
            end.TakeStatistics();
            return end.why_lost;
        };
        EXPECT_EQ(why_lost(5, 5), BattleEnd::lost_race);
        EXPECT_EQ(why_lost(0, 5), "");
    });
}

}  // namespace
}  // namespace game
