/*
 * Runs battles frame by frame and checks when enemies come, how many they are, and what ends a
 * battle in the prologue, tower, story and pve modes. A test typically fills in a small spawn
 * table, starts a battle with it, listens to the events it raises, and plays on to the frame where
 * something has to have changed. The managers are reached inside Do. Enemies are killed by setting
 * their hp to 0, which the battle acts on only when further frames are played.
 */
#include "battle/modes/wave_core.h"

#include <gmock/gmock.h>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_place.h"
#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/units/ecs_data_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::Pair;
using ::testing::SizeIs;

class Waves : public ::testing::Test {
  protected:
    // The frames in which enemies come, with their ids.
    static std::vector<std::pair<int32_t, std::string>> Arrivals(TestBattle& battle, int32_t frames) {
        std::vector<std::pair<int32_t, std::string>> arrivals;
        int32_t last = 0;
        for (int32_t i = 0; i < frames; ++i) {
            battle.Play(1);
            battle.Do([&] {
                for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
                    // Ids are taken to grow with each new unit, so the highest one seen tells new
                    // enemies from known ones. As last starts at 0 on each call, enemies still
                    // alive from before the call are listed too.
                    if (smid <= last) continue;
                    last = smid;
                    const auto* unit = ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
                    // The frame noted is the unit's own init_frame, not a count of this loop, so
                    // it can be compared with battle.Frame().
                    arrivals.emplace_back(unit->init_frame, unit->config->config_id);
                }
            });
        }
        return arrivals;
    }
    static void AddEnemy(BattleSpawnsConfigVO& file, const std::string& id, int32_t type) {
        EnemyVO& enemy = file.enemys.Add(id);
        enemy.id = id;
        enemy.type = type;
        enemy.hp = 100;
        enemy.move_speed = 1;
        enemy.life_time = -1;
        enemy.pop = 1;
    }

    // As a member this is built before the test body runs and outlives the battles in it, which
    // are locals.
    const PrologueTables tables{};
};

// They begin by themselves, and are announced shortly before.
TEST_F(Waves, OfThePrologueAndWhatItsPlayersBuy) {
    TestBattle::Options options;
    AddEnemy(options.spawns, "gold_1", EnemyType::NORMAL);
    AddEnemy(options.spawns, "gold_6", EnemyType::NORMAL);
    PrologueBattle battle(options);
    const auto wave_is_known = [&] {
        return battle.Do(
            [] { return BaseGameDataInBattleManager::Of(GameMode::single_prologue)->IsFirstWaveKnown(); });
    };
    battle.Play(9);
    EXPECT_FALSE(wave_is_known());
    battle.Play(1);
    EXPECT_TRUE(wave_is_known());
    battle.GiveBuff(TriggerBuffType::add_gold_challenge_enemy_count, 1);
    battle.Do([] {
        EVENT_DEFINE::MAKE_SP_ENEMY_GROUP.Raise({.session_id = 1, .type = 0, .level = 16});
        EVENT_DEFINE::MAKE_SP_ENEMY_GROUP.Raise({.session_id = 1, .type = 3, .level = 1});
    });
    // The 120 frames after frame 10 end with frame 130, just in time for the second e1. The bought
    // gold_6 come 20 frames apart, at 71, 91 and 111, in between the e1, which are 30 apart. No
    // gold_1 comes.
    EXPECT_THAT(Arrivals(battle, 120), ElementsAre(Pair(71, "gold_6"), Pair(91, "gold_6"), Pair(100, "e1"),
                                                   Pair(111, "gold_6"), Pair(130, "e1")));
}

TEST_F(Waves, OpenTheirDoorsAlsoBehindALongOne) {
    TestBattle::Options options{.spawns = {}};
    AddEnemy(options.spawns, "e1", EnemyType::NORMAL);
    for (int32_t wave = 1; wave <= 3; ++wave) {
        WaveSVO& row = options.spawns.spawns.Add();
        row.enemy_id = "e1";
        row.wave = wave;
        row.count = 1;
        // The second interval is ten times that of the others and far longer than the
        // door_close_time of 20. The door has to open again for each wave nevertheless.
        row.interval = wave == 2 ? 300 : 30;
        row.door_close_time = 20;
    }
    PrologueBattle battle(options);
    std::vector<int32_t> openings;
    battle.Do([&] {
        EVENT_DEFINE::GVE_DOOR_EFFECT_SHOW(0).Listen(
            engine::Callback<void(int32_t)>([&](int32_t) { openings.push_back(battle.Frame()); }));
    });
    std::vector<int32_t> arrivals;
    // 500 frames are more than the 30 + 300 + 30 = 360 of the three intervals together.
    for (const auto& [frame, id] : Arrivals(battle, 500)) arrivals.push_back(frame);
    EXPECT_THAT(arrivals, SizeIs(3));
    // Comparing the lists checks the number of openings as well as their frames: one for each
    // enemy, in the very frame it comes.
    EXPECT_EQ(openings, arrivals);
    // openings is declared after battle and so is destroyed before it, while the callback holds a
    // reference to it.
    battle.Stop();  // before the listener goes
}

TEST_F(Waves, OfOneBattleEndWithTheFinalBossOfATower) {
    TestBattle::Options options;
    WaveSVO& late = options.spawns.spawns.Add();
    late.enemy_id = "e1";
    // The tower does not get to this row: 7 enemies come without it, and an eighth would show that
    // wave 4 was played.
    late.wave = 4;
    late.count = 1;
    TestBattle tower(options);
    tower.Command(1, 1, command::make_enemy());
    EXPECT_EQ(Arrivals(tower, 400).size(), 7u);
}

TEST_F(Waves, DropWhatTheLastBossOfThePrologueHad) {
    TestBattle::Options options{.players = 2};
    AddEnemy(options.spawns, "wave_boss", EnemyType::WAVE_BOSS);
    PrologueBattle battle(options);
    std::vector<C2S_SendGVEBattleResult> results;
    battle.Do([&] {
        EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Listen(engine::Callback<void(C2S_SendGVEBattleResult)>(
            [&](const C2S_SendGVEBattleResult& result) { results.push_back(result); }));
        Shop::DoMakeHero(2, 600100, 1, 0, 0, 0);
    });
    // This only sets the hp. The death is dealt with when the next frame runs, which is why a
    // Play(1) follows each kill.
    const auto kill = [&](int32_t smid) {
        battle.Do([&] { ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid)->hp = 0; });
    };
    // The wave boss ends nothing. With two players, two enemies of the id "boss" have to die, so
    // the first leaves results empty and the second brings the one result.
    kill(battle.MakeEnemy("wave_boss"));
    battle.Play(1);
    kill(battle.MakeEnemy("boss"));
    battle.Play(1);
    EXPECT_EQ(results.size(), 0u);  // there is one for each player
    kill(battle.MakeEnemy("boss"));
    battle.Play(1);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_TRUE(results[0].is_win);
    // The result keeps heroes by player: this is the one that was made for player 2 above.
    EXPECT_EQ(results[0].heroes.At(2).heroes.at(0).hero_id, 600100);
    // Frames go on after the result, and what was dropped is counted for player 1 once 90 more
    // have passed.
    battle.Play(90);
    EXPECT_EQ(battle.Player(1).equipment_key.Count(), 4);
}

TEST_F(Waves, AreLostWhenTooManyEnemiesLiveForTooLong) {
    TestBattle::Options options;
    // Without the default spawns the 51 enemies made below are the only ones, so their number does
    // not depend on waves.
    options.spawns = {};
    AddEnemy(options.spawns, "e1", EnemyType::NORMAL);
    PrologueBattle battle(options);
    std::vector<int32_t> lost;
    battle.Do([&] {
        EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Listen(
            engine::Callback<void(C2S_SendGVEBattleResult)>([&](const C2S_SendGVEBattleResult& result) {
                // A win is noted as -1, so it can't pass for a loss at some frame.
                lost.push_back(result.is_win ? -1 : battle.Frame());
            }));
    });
    battle.Play(20);
    for (int32_t i = 0; i < 51; ++i) battle.MakeEnemy("e1");
    // The enemies are made at frame 20. After 900 more the battle is at frame 920 and not lost
    // yet; frame 921 loses it.
    battle.Play(900);
    EXPECT_THAT(lost, ElementsAre());
    battle.Play(1);
    EXPECT_THAT(lost, ElementsAre(921));
}

constexpr std::string_view story_level = R"({"level_info": {"1": {
    "map_key": "m1", "spawns_path": "t1", "hp": 10, "population_limit": 6, "ready_time": 30, "battle_equips": [1, 2],
    "level_glow": [{}, {}, {}, {}, {}, {}]}}})";

TEST_F(Waves, OfAStoryArePlayedWithAllHeroes) {
    const TestTable<StoryBattleConfigManager, StoryBattleConfigVO> level{"story_battle_config", story_level};
    for (const bool has_hero : {true, false}) {
        TestBattle battle({.mode = GameMode::story});
        std::vector<ExitGameType> results;
        battle.Do([&] {
            EVENT_DEFINE::STORY_BATTLE_RESULT.Listen(
                engine::Callback<void(ExitGameType)>([&](ExitGameType type) { results.push_back(type); }));
        });
        battle.Command(1, 1, command::make_enemy());
        // A script line holds the frame, the player, the number of the command and then its
        // arguments.
        if (has_hero) battle.Script("2 1 68 600100 4 0 1\n3 1 4 600200 1\n4 1 3 77");
        battle.Play(10);
        battle.Do([&] {
            const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
            EXPECT_EQ(player.equipment_backpack.Count(), has_hero ? 1 : 2);
            EXPECT_EQ(player.heroInBattleSMID.Count(), has_hero ? 2 : 0);
            // Here population is the room that is left: it starts at the level's population_limit
            // of 6, and the two heroes take 5 of it.
            EXPECT_EQ(player.population, has_hero ? 1 : 6);
            // This is the number planned for the battle, known at frame 10 already.
            // GetHasMakeEnemyCount below counts those that have come, and has reached the same 7
            // by the end.
            EXPECT_EQ(StoryMakeEnemyManager::Instance().GetAllEnemyCount(), 7);
            if (has_hero) {
                // A hero sold in a story goes back to the backpack, so its id has to turn up
                // there.
                Shop::StorySellHeroFromBattle(1, player.heroInBattleSMID[0]);
                EXPECT_THAT(player.hero_backpack.GetReadOnlyArray(), ElementsAre(600100));
            }
        });
        battle.Play(800);
        EXPECT_THAT(results, ElementsAre(ExitGameType::Win));  // the base has one more than they take
        EXPECT_EQ(battle.Do([] { return StoryMakeEnemyManager::Instance().GetHasMakeEnemyCount(); }), 7);
    }
}

TEST_F(Waves, OfAPveBattleAreWonWhenItsBossDies) {
    const TestTable<BossBattleConfigManager, BossBattleConfigVO> level{"boss_battle_config",
                                                                       R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 50, "ready_time": 10}}})"};
    TestBattle::Options options{.mode = GameMode::pve};
    AddEnemy(options.spawns, "final", EnemyType::FINAL_DAMAGE_ENEMY);
    TestBattle battle(options);
    std::vector<bool> results;
    battle.Do([&] {
        EVENT_DEFINE::PVE_BATTLE_RESULT.Listen(
            engine::Callback<void(bool)>([&](bool is_win) { results.push_back(is_win); }));
    });
    battle.Script("1 1 4 600100 0\n2 1 27 600200 1 600100 0 77");
    battle.Play(2);
    // The commands are for frames 1 and 2, but no hero stands there after frame 2. By frame 4
    // places 0 and 1 are both taken, where -1 would mean an empty one.
    battle.Do([] { EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->heroInBattleSMID.Count(), 0); });
    battle.Play(2);
    battle.Do([] {
        const PlayerInGameManager& players = *PlayerInGameManager::Instance();
        EXPECT_NE(players.GetHeroInBattleSMID(0), -1);
        EXPECT_NE(players.GetHeroInBattleSMID(1), -1);
    });
    const int32_t boss = battle.MakeEnemy("final");
    battle.Do([&] { ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(boss)->hp = 0; });
    battle.Play(2);
    EXPECT_THAT(results, ElementsAre(true));
}

TEST_F(Waves, OfAPveBattleHaveNoTimeLimit) {
    const TestTable<BossBattleConfigManager, BossBattleConfigVO> level{"boss_battle_config",
                                                                       R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "ready_time": 1}}})"};
    // Both modes play the same spawn table. The tower shows that this boss does raise the event
    // where time limits count, so the 0 of pve does not come from a boss that stayed away.
    for (const GameMode mode : {GameMode::pve, GameMode::tower}) {
        TestBattle::Options options{.mode = mode, .spawns = {}};
        AddEnemy(options.spawns, "limited", EnemyType::LIMITED_TIME_BOSS);
        WaveSVO& row = options.spawns.spawns.Add();
        row.enemy_id = "limited";
        row.wave = 1;
        row.count = 1;
        TestBattle battle(options);
        int32_t limits = 0;
        battle.Do([&] {
            EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Listen(engine::Callback<void(int32_t, int32_t, int32_t)>(
                [&](int32_t, int32_t, int32_t) { ++limits; }));
        });
        battle.Command(1, 1, command::make_enemy());
        EXPECT_EQ(Arrivals(battle, 40).size(), 1u);
        EXPECT_EQ(limits, mode == GameMode::pve ? 0 : 1);
        battle.Stop();  // before the listener goes
    }
}

}  // namespace
}  // namespace game
