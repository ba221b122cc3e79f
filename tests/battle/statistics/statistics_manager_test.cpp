#include "battle/statistics/statistics_manager.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::SizeIs;

StatisticsManager& Statistics() {
    return StatisticsManager::Instance();
}
PlayerStatisVO& Player(int32_t session_id) {
    return *Statistics().GetPlayerStaisVO(session_id);
}
void Hit(int32_t session_id, int32_t hero, const engine::BigInt& damage, bool is_killed, int32_t type) {
    EVENT_DEFINE::STATISTICS_ADD_LOG.Raise(int64_t{session_id} << 32 | hero, damage, false, is_killed, 1,
                                           type);
}

TEST(Statistics, OfTrainingGoOnBehindItsResult) {
    TestBattle battle;
    battle.Do([] {
        Hit(1, 1, 100, false, EnemyType::NORMAL);
        Statistics().SetDataWhenBattleResult(true);
        Hit(1, 1, 100, false, EnemyType::NORMAL);
        EXPECT_EQ(Player(1).damage, 200);
        Statistics().SetDataWhenBattleResult();
        Hit(1, 1, 100, false, EnemyType::NORMAL);
        const int64_t earned = Player(1).gold;
        Statistics().AddGlod(1, 5);
        EXPECT_EQ(Player(1).damage, 200) << "the battle was over";
        EXPECT_EQ(Player(1).gold, earned) << "others may see fewer frames behind its end";
    });
}

TEST(Statistics, OfHeroesInTrainingGoOnHoweverOftenTheyAreAddedUp) {
    TestBattle battle;
    battle.Script("1 1 4 600100 0\n1 1 309");
    battle.Play(400);
    battle.Do([] {
        for (int times = 0; times < 2; ++times) Statistics().SetDataWhenBattleResult(true);
        EXPECT_GT(Player(1).damage, 0);
        EXPECT_EQ(Player(1).GetTotalHeroInBattleStaisVO()->damage, Player(1).damage);
        EXPECT_THAT(Player(1).GetHerosCurrentWaveDamageSTA(), SizeIs(1)) << "the hero still fights";
    });
}

TEST(Statistics, OfAWaveThatComesAgainHaveWhoeverHasComeSince) {
    TestBattle battle;
    battle.Do([] {
        for (const int32_t wave : {1, 2}) Statistics().UpdateWaveData(wave, wave);
    });
    battle.Script("1 1 4 600100 0");
    battle.Play(5);
    battle.Do([] {
        Statistics().UpdateWaveData(1, 5);
        EXPECT_THAT(Player(1).GetHerosCurrentWaveDamageSTA(), SizeIs(1));
    });
}

TEST(Statistics, AddUpWhatHeroesDoInAllWaves) {
    TestBattle battle;
    battle.Script("1 1 4 600100 0\n1 1 4 600200 1\n1 1 309");
    battle.Play(400);
    battle.Do([&] {
        const PlayerStatisVO& player = Player(1);
        const std::vector<StatisVO> now = player.GetHerosTotalDamageSTA();
        EXPECT_THAT(now, SizeIs(2));
        EXPECT_GE(now[0].key, now[1].key);
        EXPECT_EQ(now[0].key + now[1].key, player.damage);
        EXPECT_FALSE(player.GetMvpHeroInBattleStaisVO());
    });
    battle.Play(1600);
    battle.Do([&] {
        const PlayerStatisVO& player = Player(1);
        // What still lived when the battle was decided does not count.
        EXPECT_GT(player.kill_count, 3);
        EXPECT_EQ(player.kill_monster_num + player.kill_boss_num, player.kill_count);
        EXPECT_THAT(player.GetHeroInBattleWaveList(), ElementsAre(0, 3)) << "they came together";

        const HeroStatisTable heroes = player.GetHeroInBattleDict();
        ASSERT_EQ(heroes.Count(), 2u);
        engine::BigInt damage;
        int64_t kills = 0;
        for (const auto& [smid, hero] : heroes) {
            EXPECT_EQ(hero->hero_smid, smid);
            EXPECT_LE(hero->damage, player.GetMvpHeroInBattleStaisVO()->damage);
            const int32_t seconds = (hero->end_index - hero->born_index) / BATTLE_DEFINE::FRAME_RATE;
            EXPECT_LE(hero->dps * seconds, hero->damage) << "each wave counts once";
            damage += hero->damage;
            kills += hero->kill;
        }
        EXPECT_EQ(player.GetTotalHeroInBattleStaisVO()->damage, damage);
        EXPECT_EQ(player.GetTotalHeroInBattleStaisVO()->kill, kills);
        EXPECT_GT(player.power, 0);
        EXPECT_FALSE(player.is_mvp) << "alone, nobody is the best one";
        EXPECT_TRUE(player.GetHerosTotalDamageSTA().empty()) << "nobody fights any more";
    });
}

TEST(Statistics, KnowWhichEnemiesCount) {
    TestBattle battle({.players = 2});
    battle.Do([] {
        Hit(2, 0, 100, true, EnemyType::NORMAL);  // one of player 1
        Hit(2, 0, 30, false, EnemyType::GOLD_BOSS);
        Hit(2, 0, 7, true, EnemyType::PVP_CHARGE_BOSS_BASE);
        Hit(2, 0, 1, false, EnemyType::FINAL_DAMAGE_ENEMY);
        const PlayerStatisVO& player = Player(2);
        EXPECT_EQ(player.damage, 101);
        EXPECT_EQ(player.final_boss_damage, 1);
        EXPECT_EQ(player.kill_count, 2);
        EXPECT_EQ(player.kill_other_player_enemy_count, 2);

        EVENT_DEFINE::STATISTICS_ADD_BOSS.Raise(2, 50);
        Statistics().AddKillCount(2, 50, EnemyType::EQUIT_CHARGING_BOSS);
        Statistics().AddKillCount(2, 51, EnemyType::GOLD_ENEMY);
        EXPECT_EQ(player.kill_boss_num, 1);
        EXPECT_EQ(player.kill_equip_boss_num, 1);
        EXPECT_EQ(player.kill_monster_num, 1);
        EXPECT_TRUE(player.boss_list[0].is_dead);
    });
}

TEST(Statistics, BestIsWhoNobodyBeatsInAnything) {
    TestBattle battle({.players = 2});
    battle.Do([] {
        Statistics().SetMVP(1);
        EXPECT_TRUE(Player(1).is_mvp) << "equal to the other one";
        Hit(1, 0, 100, false, EnemyType::NORMAL);
        Player(2).power = 1;
        Statistics().SetMVP(1);
        EXPECT_FALSE(Player(1).is_mvp);
        Statistics().SetMVP(2);
        EXPECT_FALSE(Player(2).is_mvp);
    });
}

TEST(Statistics, CountOnceAndOnlyInBattles) {
    TestBattle battle;
    battle.Script("1 1 4 600100 0");
    battle.Play(5);
    battle.Do([] {
        // Some modes begin anew in the middle of a battle.
        Statistics().Init(PlayerInGameManager::Instance()->player_info_list.GetReadOnlyArray());
        const int32_t hero = BasicHeroManager::Instance().GetHeroes()[0];
        Hit(1, hero, 10, false, EnemyType::NORMAL);
        EVENT_DEFINE::STATISTICS_ADD_DIZZY_BUFF.Raise(hero, 59);
        EXPECT_EQ(Player(1).damage, 10);
        EXPECT_EQ(Player(1).GetHerosCurrentWaveDamageSTA(), (std::vector<StatisVO>{{10, hero}}));
        EXPECT_EQ(Statistics().GetPlayerStatisticsValue(PlayerStatisType::CONTROL, 1), "1s");
        EXPECT_EQ(Statistics().GetPlayerStatisticsValue(PlayerStatisType::DAMAGE, 1), "10");
        EXPECT_EQ(Statistics().GetPlayerStatisticsValue(PlayerStatisType::DAMAGE, 9), "0");

        // Somebody who was not there at the start gets a record that no screen lists.
        Statistics().AddBuyEquipCount(9);
        EXPECT_EQ(Player(9).buy_equip_count, 1);
        EXPECT_THAT(Statistics().GetPlayerStaisSmids(), ElementsAre(1));

        Statistics().Clear();
        Hit(1, hero, 10, false, EnemyType::NORMAL);
        Statistics().AddBuyEquipCount(1);
        EXPECT_FALSE(Statistics().GetPlayerStaisVO(1));
    });
}

}  // namespace
}  // namespace game
