/*
 * Plays endless battles on a small level and checks their waves, votes, events, crystal and
 * players. Enemies of the waves stand still and stay alive, so the ids found in the battle tell
 * which waves and events have come. PlayToVote brings a battle to the choice behind wave 2, where
 * scripts then vote on how many waves to skip. Results arrive through the ENDLESS_BATTLE_RESULT
 * event, for which a test has to listen before it plays on.
 */
#include <gmock/gmock.h>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/challenges.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/endless/endless_data.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/modes/endless/endless_waves.h"
#include "battle/players/endless_players.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

// Eight waves of one enemy each, which rests; behind the waves 2 and 4 players choose.
class EndlessBattle : public ::testing::Test {
  protected:
    static constexpr int32_t wave_length = 320;  // frames; more than waves are known ahead

    static TestBattle::Options Endless(GameMode mode = GameMode::endless, int32_t players = 1,
                                       int32_t interval = wave_length) {
        TestBattle::Options options{.mode = mode, .players = players};
        BattleSpawnsConfigVO& file = options.spawns;
        file.spawns = {};
        for (int32_t wave = 1; wave <= 8; ++wave) {
            // An id of its own for each wave makes it visible which waves came and which were
            // skipped.
            const std::string id = engine::Concat("w", wave);
            EnemyVO enemy = file.enemys["e1"];
            enemy.id = id;
            enemy.move_speed = 0;
            file.enemys.Add(id) = enemy;
            WaveSVO& row = file.spawns.Add();
            row.enemy_id = id;
            row.wave = wave;
            row.count = 1;
            row.interval = interval;
            row.door_open_time = row.door_close_time = -1;
        }
        // The level names these two: the guard goes with the vote behind wave 2, the reward with
        // the first random event. As copies of w1 they rest as well.
        for (const char* id : {"guard", "reward"}) {
            EnemyVO enemy = file.enemys["w1"];
            enemy.id = id;
            file.enemys.Add(id) = enemy;
        }
        return options;
    }
    static std::vector<std::string> Enemies(const TestBattle& battle) {
        return battle.Do([] {
            std::vector<std::string> ids;
            for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
                // The ids are copied into strings, so the list can be used after the battle has
                // moved on.
                ids.emplace_back(
                    ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid)->config->config_id);
            }
            return ids;
        });
    }
    static void PlayToVote(TestBattle& battle) {
        // An empty list means that no vote is open.
        const auto offer = [&] {
            return battle.Do([] { return EndlessSkipWaveManager::Instance().GetCurrentSkipWaveList(); });
        };
        while (battle.Frame() < 5000 && offer().empty()) battle.Play(1);
        // The offer comes from the skip_wave row of the level below. If the vote never opens, this
        // fails after 5000 frames, but it leaves only this helper and not the test.
        ASSERT_THAT(offer(), ElementsAre(0, 3));
    }

    const PrologueTables tables{};
    // Entries of trigger type 0 and of type 1 end up in different places of a player, as the test
    // of alchemy and burdens shows.
    const TestTable<EndlessLevelCampaignConfigManager, EndlessLevelCampaignConfigVO> alchemy{
        "endless_level_campaign", R"({
            "alchemy_level": [{"level": 1, "value": 4}, {"level": 2, "value": 9, "enemy_extra_count": 2}],
            "key_debuff_pool": {"5": {"buff_id": 5, "trigger_id": 71, "trigger_type": 0},
                                "6": {"buff_id": 6, "trigger_id": 72, "trigger_type": 0},
                                "7": {"buff_id": 7, "trigger_id": 73, "trigger_type": 1}}})"};
    // Event 0 sends the reward along with wave 2. Event 1 answers every second kill with an e1.
    const TestTable<EndlessBattleConfigManager, EndlessBattleConfigVO> level{"endless_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 100, "soul": 100, "ready_time": 40, "final_wave_time": 20, "hp": 3,
            "skip_wave": [2, 4], "random_events": [0, 1],
            "challenge_enemy": [{}, {"enemy_id": "alchemist", "type": 1, "count": 1, "interval": 5, "cost": {"type": 2, "count": 1}}],
            "population_shop": [{"exp": 99999999, "population_up": 9, "hero_step": [0, 100, 0, 0]}],
            "level_glow": [{}, {}, {}, {}, {}, {}]}},
        "skip_wave": {"1_2": {"skip_wave_list": [0, 3], "enemy_id": ["empty", "guard"]}},
        "endless_random_events": [
            {"id": 0, "type": 0, "probability": 100, "args": [2], "endless_enemy_list": [["reward"]]},
            {"id": 1, "type": 2, "probability": 100, "start_wave": 1, "args": [2], "endless_enemy_list": [["e1"]]}],
        "equipment_gacha_list": [[1], [11], [], [], [], [51]]})"};
};

TEST_F(EndlessBattle, GoesOnBehindTheWavesThatPlayersSkip) {
    TestBattle battle(Endless());
    PlayToVote(battle);
    EXPECT_THAT(Enemies(battle), ElementsAre("w1", "w2"));
    // Two votes of the same player on one frame. Skipping 1 is not on offer, so only the 3 can
    // count.
    battle.Script(engine::Concat(battle.Frame() + 1, " 1 63 1\n", battle.Frame() + 1, " 1 63 3"));
    const int32_t decided = battle.Frame() + 1;
    battle.Play(2);
    // The only player has voted, so the choice is made without waiting. Skipping 3 behind wave 2
    // passes over waves 3, 4 and 5, and w6 comes next.
    EXPECT_EQ(battle.Do([] { return EndlessSkipWaveManager::Instance().GetCurrentSkipWaveID(); }), 3);
    while (battle.Frame() < 5000 && !testing::Value(Enemies(battle), Contains("w6"))) battle.Play(1);
    // The time to make ready, and that of the first wave.
    EXPECT_NEAR(battle.Frame() - decided, 40 + wave_length, 2);
    // Enough for w7 and w8, the last of the table.
    battle.Play(3 * wave_length);
    // Wave 4 was skipped, and with it the next choice. An event has sent somebody with wave 2.
    EXPECT_THAT(Enemies(battle),
                testing::UnorderedElementsAre("w1", "w2", "reward", "guard", "w6", "w7", "w8"));
}

TEST_F(EndlessBattle, TheLeaderDecidesATieAndTimeIsLimited) {
    for (const bool leads : {true, false}) {
        TestBattle battle(Endless(GameMode::endless, 3));
        // Only session 2 will have voted when it is the leader. A leader 3 stays silent and cannot
        // settle the tie.
        battle.Do([&] { BattleUserDBManager::Instance().userDB.leader_session_id = leads ? 2 : 3; });
        PlayToVote(battle);
        const int32_t start = battle.Frame();
        // One vote for 0 and one for 3 make the tie. Session 9 is not in the battle, and its 3
        // must not tip the balance.
        battle.Script(engine::Concat(start + 1, " 1 63 0\n", start + 1, " 2 63 3\n", start + 1, " 9 63 3"));
        const auto decision = [&] {
            return battle.Do([] { return EndlessSkipWaveManager::Instance().GetCurrentSkipWaveID(); });
        };
        // The third player never votes, so the choice stays open until its time is up, somewhere
        // between 290 and 305 frames.
        battle.Play(290);
        EXPECT_EQ(decision(), EndlessSkipWaveManager::undecided);
        battle.Play(15);
        if (leads) {
            EXPECT_EQ(decision(), 3);
        } else {
            // Without the leader's vote either of the tied choices will do.
            EXPECT_THAT(decision(), testing::AnyOf(0, 3));
        }
    }
}

TEST_F(EndlessBattle, BuffsAndKillsSendMoreEnemies) {
    TestBattle battle(Endless());
    const auto give = [&](TriggerBuffType type, int32_t value) {
        battle.Do([&] {
            BuffManagerV2::Instance().AddBuff({.source = 1, .target = 1, .type = type, .BuffValue = value});
        });
    };
    battle.Play(1);
    // Two more for each wave: the single w1 becomes three.
    give(TriggerBuffType::every_wave_make_more_normal_enemy, 2);
    give(TriggerBuffType::endless_change_enemy_limit, 20);
    battle.Play(120);
    // The limit is 50 without the buff, and the buff adds 20.
    EXPECT_EQ(battle.Do([] { return EndlessGameDataInBattleManager::Instance().GetEnemyLimit(); }), 70);
    // Frame 121 lies behind the ready time of 40 and well before the second wave, so these are all
    // of wave 1.
    EXPECT_THAT(Enemies(battle), Contains("w1").Times(3));
    // Every second kill has an answer.
    const auto kill = [&] { battle.Do([] { EVENT_DEFINE::ENDLESS_ENEMY_DEAD.Raise(1, 0); }); };
    kill();
    // The answer to a kill takes a while to appear. The same wait is used both times, so the
    // missing e1 after the first kill is not just a late one.
    battle.Play(62);
    EXPECT_THAT(Enemies(battle), testing::Not(Contains("e1")));
    kill();
    battle.Play(62);
    EXPECT_THAT(Enemies(battle), Contains("e1"));
}

TEST_F(EndlessBattle, IsLostWithTheCrystal) {
    std::vector<ENDLESS_BATTLE_RESULTVO> results;
    // Unlike the enemies of the waves a runner moves and reaches the crystal. The level gives it 3
    // hp, and each runner takes one.
    TestBattle::Options options = Endless();
    EnemyVO runner = options.spawns.enemys["e1"];
    runner.id = "runner";
    runner.coin = 5;
    runner.move_speed = 2000;
    options.spawns.enemys.Add("runner") = runner;
    TestBattle battle(options);
    battle.Do([&] {
        EVENT_DEFINE::ENDLESS_BATTLE_RESULT.Listen(engine::Callback<void(const ENDLESS_BATTLE_RESULTVO&)>(
            [&](const ENDLESS_BATTLE_RESULTVO& result) { results.push_back(result); }));
    });
    battle.Play(10);
    battle.MakeEnemy("runner");
    battle.Play(40);
    battle.Do([] {
        EXPECT_EQ(EndlessGameDataInBattleManager::Instance().current_blue_hp(), 2);
        // The player starts with 100 gold and gets the runner's 5 coins even though it was not
        // killed.
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), 105);  // soldiers pay all the same
    });
    // Two more runners take the last 2 hp.
    battle.MakeEnemy("runner");
    battle.MakeEnemy("runner");
    battle.Play(40);
    ASSERT_THAT(results, SizeIs(1));
    EXPECT_FALSE(results[0]._result.is_win);
    // Tells a lost crystal from players who left.
    EXPECT_FALSE(results[0].is_quit);
    // The result also carries the alchemy of the player with session 1.
    EXPECT_TRUE(results[0]._result.finish_alchemy_infos.Has(1));
}

TEST_F(EndlessBattle, PlayersBringAlchemyAndBurdens) {
    TestBattle battle(Endless());
    battle.Do([] {
        S2C_RoomPlayerState one = TestBattle::SampleRoomPlayer();
        one.session_id = 1;
        const EndlessBelongings belongings{.alchemy = {{1, {.level = 2, .id_to_times = {{31, 1}, {30, 4}}}}},
                                           .keys = {{5, {.goods_id = 1, .burden_entry_ids = {5, 7}}},
                                                    {4, {.goods_id = -1, .burden_entry_ids = {5}}},
                                                    {3, {.goods_id = 1, .burden_entry_ids = {6}}}}};
        // The player is made by hand inside the battle, so the belongings can be chosen freely and
        // nothing else has changed them.
        const auto made = tolvi::Make<EndlessPlayerInGameVO>(1, GameMode::endless, one, belongings);
        PlayerInGameVO& player = *made;
        // Level 2 of the alchemy table gives the 9 here and the 2 extra enemies below.
        EXPECT_EQ(player.alchemy->max_value, 9);
        EXPECT_EQ(player.alchemy->enemy_extra_count, 2);
        // The ids keep their given order, and 30 appears once though its count is 4.
        EXPECT_THAT(player.alchemy->has_synthesis_alchemy_equipment.GetReadOnlyArray(), ElementsAre(31, 30));
        // The first key is 3, the lowest number, although 5 is written first. Its entry 6 leads to
        // trigger 72, while entry 5 would give 71.
        EXPECT_EQ(player.battle_condition_id, 72) << "that of the first key";
        // Entry 7 of key 5 has trigger type 1 and goes to this list instead, so a later key still
        // adds to it.
        EXPECT_THAT(player.key_enemy_trigger_list.GetReadOnlyArray(), ElementsAre(73));
        player.Clear();
    });
}

TEST_F(EndlessBattle, AReplayEndsWhenNobodyIsLeft) {
    std::vector<ENDLESS_BATTLE_RESULTVO> results;
    TestBattle battle(Endless(GameMode::endless_replay, 2));
    battle.Do([&] {
        EVENT_DEFINE::ENDLESS_BATTLE_RESULT.Listen(engine::Callback<void(const ENDLESS_BATTLE_RESULTVO&)>(
            [&](const ENDLESS_BATTLE_RESULTVO& result) { results.push_back(result); }));
    });
    // Operation 25 makes a player leave, session 1 on frame 5 and session 2 on frame 10.
    battle.Script("5 1 25\n10 2 25");
    battle.Play(8);
    // At frame 8 one player is still there, and the replay goes on.
    EXPECT_THAT(results, IsEmpty());
    battle.Play(8);
    ASSERT_THAT(results, SizeIs(1));
    // The quit type tells that the battle ended by leaving and not by a lost crystal.
    EXPECT_EQ(results[0]._quit_type, GVE_BATTLE_RESULTVO::LEFT);
}

}  // namespace
}  // namespace game
