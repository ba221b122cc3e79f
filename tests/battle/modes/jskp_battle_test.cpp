#include <gmock/gmock.h>
#include <map>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/modes/jskp/jskp_waves.h"
#include "battle/modes/wave_events.h"
#include "battle/players/jskp_players.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"
#include "tests/battle/prologue_battle.h"
#include "tests/support/allocations.h"

namespace game {
namespace {

using ::testing::ElementsAre;

// Three cities on the way of 10 map units, of which the last one lies at its end, and one lane.
class JskpBattle : public ::testing::Test {
  protected:
    static TestBattle::Options Assault(int32_t monsters) {
        TestBattle::Options options{.mode = GameMode::jskp, .monsters = {"e"}};
        BattleSpawnsConfigVO& file = options.spawns;
        file.spawns = {};
        EnemyVO enemy = file.enemys["e1"];
        enemy.move_speed = 1000;
        for (const char* id : {"e1", "e_0", "e_1", "e_2"}) {
            enemy.id = id;
            file.enemys.Add(id) = enemy;
        }
        WaveSVO& row = file.spawns.Add();
        row.enemy_id = "e1";
        row.wave = 1;
        row.count = monsters;
        row.interval = 1;
        row.door_open_time = row.door_close_time = -1;
        return options;
    }
    static JSKPPlayerInGameVO& Player() {
        return *PlayerInGameManager::Instance()->GetPlayerInGameVO<JSKPPlayerInGameVO>(1);
    }
    void Play(TestBattle& battle, int32_t frames) {
        battle.Do([&] {
            EVENT_DEFINE::JSKP_BATTLE_RESULT.Listen(engine::Callback<void(const C2S_SendGVEBattleResult&)>(
                [this](const C2S_SendGVEBattleResult& result) { results.push_back(result); }));
            for (const int32_t city : {0, 1, 2}) {
                EVENT_DEFINE::JSKP_CITY_DESTROY(city).Listen(
                    engine::Callback<void()>([this, city] { fallen.push_back(city); }));
            }
        });
        while (results.empty() && battle.Frame() < frames) battle.Play(1);
    }

    std::vector<C2S_SendGVEBattleResult> results;
    std::vector<int32_t> fallen;
    const PrologueTables tables{};
    const TestTable<JSKPBattleConfigManager, JSKPBattleConfigVO> level{"jskp_battle_config", R"({
        "level_info": {
            "1": {
                "map_key": "m1", "spawns_path": "t1", "ready_time": 10, "gold": 50, "population_limit": 9,
                "hp": [8, 4, 2],
                "phase_vo": [{"attack_pos": -1, "max_gold": 300, "add_gold_by_time_index": 7},
                             {"attack_pos": 20, "max_gold": 200, "add_gold": 10, "add_morale": 9},
                             {"attack_pos": 20, "max_gold": 100, "add_gold": 30, "add_morale": 3}],
                "total_morale": 40, "reduce_morale": 5, "reduce_interval": 50,
                "battle_heros": [[600100], [600200]], "target_ditai": [[1], [0, 1]],
                "make_enemy_door": [[0]], "make_enemy_interval": [20, 30],
                "population_shop": [{"exp": 40, "type": 2, "cost": 1, "hero_step": [100, 0, 0]},
                                    {"exp": 99999999, "type": 5, "add_soul_num": 3, "hero_step": [0, 0, 100]}]
            },
            "2": {"map_key": "m1", "spawns_path": "t1", "total_morale": 40, "reduce_interval": 50},
            "3": {"map_key": "m1", "spawns_path": "t1", "ready_time": 10, "hp": [99999], "phase_vo": [{"attack_pos": 20}],
                  "total_morale": 40, "reduce_interval": 50, "make_enemy_interval": [-1]},
            "4": {"map_key": "m1", "spawns_path": "t1", "ready_time": 10, "hp": [99999], "phase_vo": [{"attack_pos": -1}],
                  "total_morale": 40, "reduce_interval": 50, "make_enemy_interval": [-1]}
        },
        "enemy_info": {"e_0": {"count": 3, "interval": 30, "cost": 10}, "e_1": {}, "e_2": {"count": 1, "cost": 20}}})"};
};

TEST_F(JskpBattle, CitiesFallOneAfterTheOther) {
    TestBattle battle(Assault(9));
    Play(battle, 1000);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_TRUE(results[0].is_win);
    EXPECT_EQ(results[0].wave_index, 3);
    EXPECT_EQ(results[0].attack_crystal_health, 8);
    battle.Play(1);
    EXPECT_THAT(fallen, ElementsAre(2, 1, 0));
    battle.Do([] {
        // For each city what its row says, and 2 of the player's level; nothing came with the time so soon.
        EXPECT_EQ(Player().gold(), 50 + 32 + 12 + 2);
        EXPECT_EQ(Player().max_gold, 300);
    });
}

// A monster that another one calls walks on from there, to the end of the door's way.
TEST_F(JskpBattle, MonstersCallOthers) {
    TestBattle::Options options = Assault(1);
    EnemyVO limited_boss = options.spawns.enemys["e_0"];
    limited_boss.id = "limited";
    limited_boss.type = EnemyType::LIMITED_TIME_BOSS;
    options.spawns.enemys.Add("limited") = limited_boss;
    options.battle_level = 3;
    TestBattle battle(options);
    battle.Play(2);
    std::vector<int32_t> limited;
    battle.Do([&] {
        EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Listen(engine::Callback<void(int32_t, int32_t, int32_t)>(
            [&](int32_t enemy, int32_t, int32_t) { limited.push_back(enemy); }));
        JSKPSoldierSystem& soldiers = JSKPSoldierSystem::Instance();
        const int32_t called = soldiers.SummonEnemyNode(1, "limited", 0, 4, true, 70, "empty");
        EXPECT_THAT(limited, ElementsAre(called));
        const ECSDataManager& units = ECSDataManager::Instance();
        EXPECT_EQ(units.soliderConfigDataDict.TryGetRefValue(called)->loop_paths_config_id, -1);
        EXPECT_EQ(units.soliderHpDataDict.TryGetRefValue(called)->hp, 70);
        EXPECT_EQ(soldiers.FindData(called)->dist, 4);
        EXPECT_FALSE(soldiers.FindData(called)->is_loop_move);
    });
}

// Screens draw a monster ahead of the battle, but not while it strikes.
TEST_F(JskpBattle, WhoStrikesIsDrawnWhereHeStands) {
    constexpr int32_t city_in_reach = 3, city_at_end = 4;  // levels
    for (const int32_t battle_level : {city_in_reach, city_at_end}) {
        TestBattle::Options options = Assault(1);
        options.battle_level = battle_level;
        TestBattle battle(options);
        battle.Play(15);
        battle.Do([&] {
            const JSKPSoldierSystem& soldiers = JSKPSoldierSystem::Instance();
            const SoliderData& soldier = *soldiers.FindData(soldiers.GetAllSoilder()[0]);
            EXPECT_EQ(soldier.is_force_use_logic_pos, battle_level == city_in_reach);
        });
    }
}

TEST_F(JskpBattle, IsLostWithoutMorale) {
    TestBattle battle(Assault(3));  // who take one city
    Play(battle, 2000);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_FALSE(results[0].is_win);
    EXPECT_EQ(results[0].wave_index, 3);
    // 40 last for 400 frames. The second city gives back 10, but no more than there was.
    EXPECT_EQ(results[0].end_frame % 50, 0);
}

TEST_F(JskpBattle, MonstersComeThroughALaneAGroupAtATime) {
    TestBattle battle(Assault(1));
    battle.Play(52);
    battle.Do([] {
        EXPECT_THAT(Player().enemy_backpack.GetReadOnlyArray(),
                    ElementsAre(EnemyCard{1, "e_0"}, EnemyCard{2, "e_0"}));
    });
    battle.Script("60 1 82 1 0\n60 1 82 1 0\n60 1 82 9 0\n61 1 82 2 0");
    std::map<int32_t, int32_t> released;  // by frame
    int32_t known = 0;
    while (battle.Frame() < 200) {
        battle.Play(1);
        const int32_t made = battle.Do([] {
            return tolvi::LazyStateMachineGuidUtils::CurrentTypeSave()[static_cast<size_t>(
                tolvi::GUID_TYPE_DEFINE::GUID_TYPE_INSTANTIATE_ENEMY)];
        });
        if (battle.Frame() > 59 && made > known) released[battle.Frame()] = made - known;
        known = made;
    }
    // The second group has its turn when the first one is through.
    EXPECT_THAT(released, ElementsAre(std::pair(62, 1), std::pair(92, 1), std::pair(122, 1),
                                      std::pair(126, 1), std::pair(156, 1), std::pair(186, 1)));
}

TEST_F(JskpBattle, HigherLevelsBringBetterMonsters) {
    TestBattle battle(Assault(1));
    battle.Script("2 1 8\n3 1 8");
    battle.Play(21);
    battle.Do([] {
        EXPECT_EQ(Player().population_level(), 1);
        EXPECT_EQ(Player().gold(), 10);
        EXPECT_THAT(Player().enemy_backpack.GetReadOnlyArray(), ElementsAre(EnemyCard{1, "e_2"}));
    });
}

TEST_F(JskpBattle, TheHeroesOfTheLevelDefendTheCities) {
    TestBattle battle(Assault(1));
    battle.Script("1 1 8\n2 1 27\n6 1 0");
    battle.Play(2);
    battle.Do([] { EXPECT_EQ(Player().heroInBattleSMID.Count(), 0); });
    battle.Play(4);
    battle.Do([] {
        const auto heroes = Player().heroInBattleSMID.GetReadOnlyArray();
        ASSERT_EQ(heroes.Count(), 2);
        const engine::Shared<BasicHero> first = BasicHeroManager::Instance().GetHero(heroes[0]);
        EXPECT_EQ(first->skin_id, 600100);
        EXPECT_EQ(first->ditai_index, 1);
        EXPECT_EQ(first->star, 4);
        // Both have all their stars, so nobody else comes.
        for (const HeroShopVO& offer : Player().hero_shop.GetReadOnlyArray()) EXPECT_TRUE(offer.IsEmpty());
    });
}

TEST_F(JskpBattle, HeroesAreFree) {
    TestBattle battle(Assault(1));
    battle.Script("1 1 8\n2 1 0\n3 1 1 600100\n4 1 1 600100");
    battle.Play(4);
    battle.Do([] {
        EXPECT_EQ(Player().gold(), 10);
        EXPECT_THAT(Player().hero_backpack.GetReadOnlyArray(), ElementsAre(600100, 600200, 600100));
    });
}

TEST_F(JskpBattle, WithoutACityIsOverAtOnce) {
    const engine::LogCapture log;
    TestBattle::Options options = Assault(1);
    options.battle_level = 2;
    TestBattle battle(options);
    Play(battle, 10);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_FALSE(results[0].is_win);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "no cities"), 1);
}

TEST_F(JskpBattle, AsksForNoMemoryWhileACityIsStruck) {
    if (!test::counts_allocations) GTEST_SKIP();
    for (const int32_t game_speed : {30, 1}) {
        TestBattle::Options options = Assault(50);
        options.battle_level = 3;
        options.game_speed = game_speed;
        TestBattle battle(options);
        battle.Play(310);  // after the first income
        const auto left = [] { return JSKPGameDataInBattleManager::Instance().GetCurrentHP(); };
        const int32_t before = battle.Do(left);
        for (int tick = 0; tick < 40; ++tick) EXPECT_EQ(battle.AllocationsOfATick(), 0) << tick;
        EXPECT_LT(battle.Do(left), before);
    }
}

}  // namespace
}  // namespace game
