/*
 * Plays tower and stone battles and checks how and when they end, and what the simulation itself
 * has to keep to: the same course for the same options, no change when screens read along, and no
 * allocations while it ticks. An Ending collects each result together with a number for what the
 * base has left. Some tests expect exact results from known enemies, others play two battles side
 * by side and compare their digests. The managers are reached inside Do, which works on the world
 * of that battle.
 */
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/wave_core.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"
#include "tests/battle/battle_ending.h"
#include "tests/battle/test_battle.h"
#include "tests/support/allocations.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;

TEST(TowerBattle, IsLostWithoutHeroesAndWonWhenTheBaseStands) {
    const engine::LogCapture log;
    // The enemies take 8 from the base, so 10 leaves 2 and wins. A base of exactly 8 ends at 0,
    // which is a loss, and one of 5 is told as 0 and not as -3. A base that has 0 from the start
    // is told as -1.
    struct {
        int32_t hp;
        ExitGameType result;
        int32_t left;
    } const cases[] = {{0, ExitGameType::Lose, -1},
                       {5, ExitGameType::Lose, 0},
                       {10, ExitGameType::Win, 2},
                       {8, ExitGameType::Lose, 0}};
    for (const GameMode mode : {GameMode::tower, GameMode::stone}) {
        for (const auto& one : cases) {
            TestBattle battle({.mode = mode, .player = TestBattle::SamplePlayer(one.hp)});
            Ending ending(battle);
            battle.Play(300);  // nobody comes before the player is ready
            EXPECT_EQ(battle.Do([] { return GVESoldierSystem::Instance().GetAllSoilder().Count(); }), 0);
            // Command 309 is sent twice before make_enemy follows. The single pair expected below
            // also checks that the battle ends just once after all of them.
            battle.Script("300 1 309\n301 1 309");
            battle.Command(310, 1, command::make_enemy());
            battle.Play(700);
            EXPECT_THAT(ending.results, ElementsAre(Pair(one.result, one.left))) << one.hp;
        }
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(TowerBattle, SendsOneEnemyForEachPlayer) {
    TestBattle battle({.players = 2});
    battle.Script("1 1 309");
    battle.Play(80);
    // 4 is two enemies for each of the two players.
    battle.Do([] { EXPECT_EQ(GVESoldierSystem::Instance().AliveEnemyCount(true), 4); });
}

TEST(TowerBattle, IsWonWhenTheLastFinalBossDies) {
    TestBattle battle({.players = 2});
    Ending ending(battle);
    battle.Command(1, 1, command::make_enemy());
    // This writes the hp and takes nothing out of the list, so the list does not change while the
    // loop goes through it.
    const auto kill = [](int32_t type) {
        for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
            const ECSDataManager& units = ECSDataManager::Instance();
            if (units.soliderConfigDataDict.TryGetRefValue(smid)->enemy_type() == type) {
                units.soliderHpDataDict.TryGetRefValue(smid)->hp = 0;
            }
        }
    };
    int32_t boss_frame = 0;
    // The loop stops at the first result, so Frame() below is the frame of the win. If no result
    // comes, it gives up after 400 frames.
    for (int i = 0; i < 400 && ending.results.empty(); ++i) {
        battle.Play(1);
        battle.Do([&] {
            // Normal enemies are killed in each frame, so they don't wear down the base and only
            // the final bosses are left to beat.
            kill(EnemyType::NORMAL);
            if (boss_frame == 0 && GVESoldierSystem::Instance().AliveEnemyCount(true) > 0)
                boss_frame = battle.Frame();
            // One call kills the final bosses of both players. The next tick, frame 201, finds
            // them dead and ends the battle.
            if (battle.Frame() == 200) kill(EnemyType::FINAL_BOSS_1);
        });
    }
    EXPECT_THAT(ending.results, ElementsAre(Pair(ExitGameType::Win, 10)));
    EXPECT_EQ(battle.Frame(), 201);
    // The battle is over by now, so a later loss must not add a second result.
    battle.Do([] { TowerGameDataInBattleManager::Instance().Gameover(false); });
    EXPECT_EQ(ending.results.size(), 1u);
}

TEST(TowerBattle, EndsOnceAndLeavesNothingBehind) {
    TestBattle battle;
    Ending ending(battle);
    battle.Command(1, 1, command::make_enemy());
    battle.Play(100);
    battle.Do([] {
        TowerGameDataInBattleManager::Instance().ForceGameOver();
        TowerGameDataInBattleManager::Instance().ForceGameOver();
    });
    EXPECT_THAT(ending.results, ElementsAre(Pair(ExitGameType::Exit, 0)));
    // Stop has to put the managers back to where a new battle starts: wave 1, no units, not
    // started. Do still works after it, which the checks rely on.
    battle.Stop();
    battle.Do([] {
        EXPECT_EQ(TowerGameDataInBattleManager::Instance().current_wave(), 1);
        EXPECT_EQ(ECSDataManager::Instance().soliderHpDataDict.Count(), 0);
        EXPECT_FALSE(TowerMakeEnemyManager::Instance().IsStartBattle());
    });
}

// Twenty battles one after the other are what each would have been alone.
TEST(TowerBattle, IsTheSameAfterOthersInAnyMode) {
    // One world is handed on from round to round, so whatever a battle leaves in it would reach
    // the next one.
    const auto world = std::make_shared<engine::World>();
    for (int round = 0; round < 20; ++round) {
        // Rounds 0, 3, 6 and so on are stone and the others tower, so both modes follow each other
        // in the same world.
        TestBattle::Options options{.mode = round % 3 ? GameMode::tower : GameMode::stone, .seed = round};
        // This is made before options.world is set, so it does not get the shared world.
        TestBattle alone(options);
        options.world = world;
        TestBattle later(options);
        for (TestBattle* battle : {&alone, &later}) {
            battle->Command(round, 1, command::make_enemy());
            // The rounds last from 60 frames up to 60 + 20 * 19 = 440, so the battles are broken
            // off at quite different points.
            battle->Play(60 + 20 * round);
        }
        ASSERT_EQ(later.Digest(), alone.Digest()) << round;
    }
}

// The screens read all they want while the battle goes on, and draw the enemies they were told of.
TEST(TowerBattleThreads, PlaysBesideTheScreens) {
    const engine::LogCapture log;
    const TestBattle::Options options{.players = 4, .player = TestBattle::SamplePlayer(100000)};
    TestBattle::Options beside_screens = options;
    beside_screens.has_thread = true;
    TestBattle battle(beside_screens), alone(options);
    std::set<int32_t> told;
    int64_t drawn = 0;
    const auto draw = [&] {
        const ECSDataManager& units = ECSDataManager::Instance();
        for (const int32_t smid : told) {
            const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
            const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
            const GVESoliderData* soldier =
                GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid);
            // An id stays in told after its enemy is gone, so each of the three lookups can come
            // back empty. Such an enemy is skipped.
            if (!health || !transform || !soldier) continue;
            // Adding up the comparisons makes use of the values read, and the total shows in the
            // end that something was drawn.
            drawn += health->hp > 0 && transform->Position->x >= 0 && soldier->dist >= 0;
        }
        if (const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(2)) {
            drawn += player->enemy_count >= 0 && player->hero_backpack.GetReadOnlyArray().Count() >= 0;
        }
    };
    battle.Do([&] {
        EVENT_DEFINE::INSTANTIATE_GVE_ENEMY.Listen(engine::Callback<void(CreateEnemyPrefab)>(
            [&](const CreateEnemyPrefab& enemy) { told.insert(enemy.solider_smid); }));
    });
    for (TestBattle* one : {&battle, &alone}) one->Command(2, 1, command::make_enemy());
    for (int i = 0; i < 10; ++i) {
        // Only battle has a thread and readers; alone plays the same commands without them. Equal
        // digests show that reading changes nothing, and comparing every 50 frames narrows down
        // where a difference begins.
        battle.Play(50, draw);
        alone.Play(50);
        ASSERT_EQ(battle.Digest(), alone.Digest());
    }
    // A set keeps each id once, so this is 7 enemies for each of the 4 players.
    EXPECT_EQ(told.size(), 7u * 4);
    EXPECT_GT(drawn, 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

// Enemies walk, and nobody comes, leaves or fights.
TEST(TowerBattle, AsksForNoMemoryWhileNothingHappens) {
    if (!test::counts_allocations) GTEST_SKIP();
    for (const int32_t game_speed : {30, 1}) {
        TestBattle battle({.game_speed = game_speed});
        for (int i = 0; i < 100; ++i) battle.MakeEnemy("e1");
        // These frames may still allocate, as lists grow to hold the 100 enemies. The ticks after
        // them may not.
        battle.Play(10);
        for (int tick = 0; tick < 10; ++tick) EXPECT_EQ(battle.AllocationsOfATick(), 0);
    }
}

// Heroes strike and cast, enemies come, are slowed in an area, burn and die. Once there were as many of them
// as there will be, all of that happens in the places that others have left.
TEST(TowerBattle, AsksForNoMemoryInAFight) {
    if (!test::counts_allocations) GTEST_SKIP();
    for (const int32_t game_speed : {30, 1}) {
        // Enemies keep coming for 9000 ticks, so the base needs enough hp to outlast them.
        TestBattle battle({.player = TestBattle::SamplePlayer(1000000), .game_speed = game_speed});
        battle.Script("1 1 4 600100 0\n1 1 4 600200 1");
        battle.Play(1);
        battle.Do([] {
            BuffManagerV2::Instance().AddRangeBuff({.player_session_id = 1,
                                                    .source_id = 2000000,
                                                    .is_watch = true,
                                                    .buff_type = TriggerBuffType::slow_move_speed,
                                                    .buff_value = 30,
                                                    .range = 3,
                                                    .pos = {5, 0}});
        });
        // Making an enemy and setting it on fire is counted along with the tick itself. That
        // happens on every tenth call; the others are a bare tick.
        const auto tick = [&](int index) {
            const int before = test::Allocations();
            if (index % 10 == 0) {
                const int32_t enemy = battle.MakeEnemy("e1");
                battle.Do([&] {
                    BuffManagerV2::Instance().AddBurnBuff({.player_session_id = 1,
                                                           .damage = 1,
                                                           .duration = 90,
                                                           .target_smid = enemy,
                                                           .source_id = 3000000});
                });
            }
            const int allocations = test::Allocations() - before;
            return allocations + battle.AllocationsOfATick();
        };
        // These ticks bring 800 enemies, whose allocations are ignored. The 1000 ticks counted
        // later bring 100 more.
        for (int i = 0; i < 8000; ++i) tick(i);
        const int32_t begin = battle.Frame();
        const auto kills = [&] {
            return battle.Do(
                [] { return StatisticsManager::Instance().GetPlayerStaisVO(1)->kill_count.Get(); });
        };
        // The count is read outside of tick, so whatever this call allocates is not added up.
        const int32_t kills_before = kills();
        int allocations = 0;
        for (int i = 0; i < 1000; ++i) allocations += tick(i);
        EXPECT_EQ(allocations, 0);
        // No allocations would mean little in a battle that stands still, so there have to be new
        // kills and a skill used after begin.
        EXPECT_GT(kills(), kills_before);
        battle.Do([&] {
            const int32_t caster = BasicHeroManager::Instance().GetHeroes()[0];
            EXPECT_GT(BasicHeroManager::Instance().GetHero(caster)->last_skill_index_time, begin);
        });
    }
}

TEST(BaseGameDataInBattleManager, AnnouncesWavesAndCountsDownTimeLimits) {
    std::vector<int32_t> waves;  // its end is announced too
    TestBattle battle;
    battle.Do([&] {
        EVENT_DEFINE::WAVE_CHANAGED.Listen(
            engine::Callback<void(int32_t)>([&](int32_t wave) { waves.push_back(wave); }));
        BaseGameDataInBattleManager& rules = TowerGameDataInBattleManager::Instance();
        rules.SetWaveData(1, 5);
        // The wave stays 1 here and only the second number changes, so nothing is announced: three
        // calls give just 1 and 2.
        rules.SetWaveData(1, 6);
        rules.SetWaveData(2, 7);
        // One is killed in time.
        EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(100, 20, 1);
        EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(200, 40, 1);
        // The first argument is the enemy, the second the frames it has left, and -1 takes its
        // limit away. Enemy 100 would have lost the battle at frame 20, so now the 40 of enemy 200
        // decide.
        EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(100, -1, 1);
    });
    Ending ending(battle);
    EXPECT_THAT(waves, ElementsAre(1, 2));
    battle.Play(39);
    EXPECT_THAT(ending.results, IsEmpty());
    battle.Play(1);
    EXPECT_THAT(ending.results, ElementsAre(Pair(ExitGameType::Lose, 0)));
}

}  // namespace
}  // namespace game
