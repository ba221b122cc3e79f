/*
 * Plays the mode in which two sides clear their enemies by rounds, and the side that is done first
 * strikes the other's crystal until the second is done too. The fixture builds a small table of
 * waves and a level with short times. The tests raise the event of a cleared side themselves
 * instead of killing enemies, then count frames to see blows, ready times and bought enemies.
 */
#include <gtest/gtest.h>

#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/commands/challenges.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/angels/angels_events.h"
#include "battle/modes/angels/angels_waves.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_properties.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

// Two waves of two enemies a round, against a crystal that takes seven blows.
class Angels : public ::testing::Test {
  protected:
    static TestBattle::Options Options() {
        TestBattle::Options options{.mode = GameMode::angle_and_demon, .players = 2};
        // The sample spawns are dropped, so nobody but the enemies added here can turn up in the
        // counts.
        options.spawns = {};
        EnemyVO& enemy = options.spawns.enemys.Add("e1");
        enemy.id = "e1";
        enemy.hp = 100;
        enemy.attack = enemy.pop = enemy.level = 1;
        enemy.size = 1;
        enemy.life_time = -1;
        options.spawns.enemys.Add("thief_1") = enemy;
        // The level puts two waves in a round, so four waves make two rounds of 2 * 2 = 4 enemies
        // for a side.
        for (int32_t wave = 1; wave <= 4; ++wave) {
            WaveSVO& row = options.spawns.spawns.Add();
            row.enemy_id = "e1";
            row.wave = wave;
            row.count = 2;
            row.interval = 10;
            row.door_open_time = row.door_close_time = -1;
        }
        return options;
    }
    static AngleAndDemonGameDataInBattleManager& Rules() {
        return AngleAndDemonGameDataInBattleManager::Instance();
    }
    // Takes a frame of the battle, not a number of frames, and it must not lie behind the current
    // one.
    void PlayTo(int32_t frame) { battle.Play(frame - battle.Frame()); }
    // A side is done with its enemies.
    void Clear(bool is_blue) {
        battle.Do([&] { EVENT_DEFINE::ANGLE_AND_DEMON_UPDATE_GAME_STATE.Raise(is_blue ? 1 : 2); });
    }

    // Declared before the battle, because members are built in this order and the battle has to
    // find its level when it starts.
    const TestTable<PvpBattleConfigManager, PvpBattleConfigVO> table{"pvp_battle_config",
                                                                     R"({"level_info": {"1": {
        "map_key": "m1", "spawns_path": "t1", "hp": 7, "gold": 500, "ready_time": 50, "angle_and_demon_ready_time": 100,
        "level_glow": [{"two": 100}], "angle_and_demon_wave_interval": 2, "crystal_attack_interval": [60, 30], "crystal_attack": [2, 3],
        "challenge_enemy": [{"enemy_id": "thief", "type": 0, "count": 3, "interval": 10, "cd": 900, "cost": {"type": 0, "count": 10}}]}}})"};
    TestBattle battle{Options()};
};

TEST_F(Angels, WhoIsDoneFirstStrikesTheOtherCrystal) {
    battle.Do([] {
        EXPECT_TRUE(Rules().IsReadyState());
        // Triggers know only the crystals of duels.
        EXPECT_EQ(std::get<int32_t>(GetPropertyPlayer(1, TriggerPropertyPlayer::CURRENT_PVP_HP)), 0);
    });
    // The first round waits 50 + 100 = 150 frames, later ones only 100.
    PlayTo(152);  // the first round waits longer
    battle.Do([] {
        EXPECT_FALSE(Rules().IsReadyState());
        EXPECT_EQ(AngleAndDemonMakeEnemyManager::Instance().EnemiesOfRound(true), 4);
        const auto enemies = PVPSoldierSystem::Instance().GetAllSoilder();
        ASSERT_GT(enemies.Count(), 0);
        // An enemy's hp of 100 is doubled for two players.
        EXPECT_EQ(ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemies[0])->total_hp, 200)
            << "they are as strong as for two players";
    });
    Clear(true);
    // The first blow falls between 74 and 77 frames after the side is done, the next one 60 frames
    // later. In the first round a blow takes 2, so red goes from 7 to 5 and then to 3.
    battle.Play(74);
    battle.Do([] { EXPECT_EQ(Rules().current_red_hp, 7); });
    battle.Play(3);
    battle.Do([] {
        EXPECT_EQ(Rules().current_red_hp, 5);
        EXPECT_EQ(Rules().current_blue_hp, 7);
    });
    battle.Play(60);
    battle.Do([] { EXPECT_EQ(Rules().current_red_hp, 3); });
    // With both sides done the round is over. The blows stop, and red still has 3 after 92 more
    // frames.
    Clear(false);
    battle.Play(2);
    battle.Do([] { EXPECT_TRUE(Rules().IsReadyState()); });
    battle.Play(90);
    battle.Do([] { EXPECT_EQ(Rules().current_red_hp, 3); });
    // That makes 104 frames since the round ended, past the 100 of the ready time, so the next
    // round is running when the other side is cleared.
    battle.Play(12);
    Clear(false);  // and now the other way round, harder
    // The second round uses the second entries, 30 frames and 3 hp. One blow has fallen by now: 7
    // - 3 = 4.
    battle.Play(50);
    battle.Do([] { EXPECT_EQ(Rules().current_blue_hp, 4); });
}

TEST_F(Angels, BoughtEnemiesComeWithTheRoundAndHaveToFall) {
    battle.Play(1);  // they need no time to cool down
    battle.Do([] {
        EXPECT_EQ(InGameShopManager::PvpNormalChanllenge(1, 0, 1), Refusal::none);
        // The level offers a single challenge, at index 0.
        EXPECT_EQ(InGameShopManager::PvpNormalChanllenge(1, 3, 1), Refusal::not_on_offer);
        const auto& waves = AngleAndDemonMakeEnemyManager::Instance();
        // The 3 bought enemies join the 4 of the waves, and only on the side they were bought for.
        EXPECT_EQ(waves.EnemiesOfRound(true), 7);
        EXPECT_EQ(waves.EnemiesOfRound(false), 4);
    });
    PlayTo(152);  // the round has begun, and those who are called now would be missed for ever
    battle.Do([] {
        EXPECT_EQ(InGameShopManager::PvpNormalChanllenge(2, 0, 1), Refusal::too_early);
        EXPECT_EQ(AngleAndDemonMakeEnemyManager::Instance().EnemiesOfRound(false), 4);
    });
}

TEST_F(Angels, BehindTheLastWavesTheirRoundComesAgain) {
    // Four waves, two a round. The loop goes one round further, where the table has no waves left
    // and the count must still be 4.
    constexpr int32_t rounds_of_table = 2;
    PlayTo(152);
    for (int32_t round = 1; round <= rounds_of_table + 1; ++round) {
        battle.Do(
            [&] { EXPECT_EQ(AngleAndDemonMakeEnemyManager::Instance().EnemiesOfRound(true), 4) << round; });
        Clear(true);
        Clear(false);
        // Longer than the ready time of 100, so the next pass finds a round that has begun.
        battle.Play(110);
    }
}

}  // namespace
}  // namespace game
