#include <gmock/gmock.h>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/quitting_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/gve_data.h"
#include "battle/modes/train_waves.h"
#include "battle/modes/wave_events.h"
#include "battle/players/gve_players.h"
#include "battle/units/ecs_data_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

// Two waves, of which the second one has the final boss, and a third one for points.
class GveBattle : public ::testing::Test {
  protected:
    static TestBattle::Options Gve(GameMode mode, int32_t players = 2) {
        TestBattle::Options options{.mode = mode, .players = players};
        WaveSVO& points = options.spawns.spawns.Add();
        points.enemy_id = "points";
        points.wave = 4;
        points.count = 1;
        EnemyVO target = options.spawns.enemys["e1"];
        target.id = "points";
        target.type = EnemyType::FINAL_DAMAGE_ENEMY;
        target.life_time = 100;
        target.hp = 1000000;
        options.spawns.enemys.Add("points") = target;
        EnemyVO boss = options.spawns.enemys["boss"];
        boss.move_speed = 0;
        options.spawns.enemys.Add("boss") = boss;
        return options;
    }
    void Listen(TestBattle& battle) {
        battle.Do([&] {
            EVENT_DEFINE::GVE_BATTLE_RESULT.Listen(engine::Callback<void(const GVE_BATTLE_RESULTVO&)>(
                [this](const GVE_BATTLE_RESULTVO& result) { results.push_back(result); }));
        });
    }
    static std::vector<std::string> Enemies(const TestBattle& battle) {
        return battle.Do([] {
            std::vector<std::string> ids;
            for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
                ids.emplace_back(
                    ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid)->config->config_id);
            }
            return ids;
        });
    }
    static void KillAll(TestBattle& battle) {
        battle.Do([] { GVESoldierSystem::Instance().KillAlllEnemy(); });
    }

    std::vector<GVE_BATTLE_RESULTVO> results;  // outlives the battles, which tell of their end
    const PrologueTables tables{};
    const TestTable<GveBattleConfigManager, GveBattleConfigVO> level{"gve_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 100, "ready_time": 10, "final_wave_time": 20, "battle_condition_id": -1,
            "population_shop": [{"exp": 99999999, "population_up": 9, "hero_step": [0, 100, 0, 0]}],
            "level_glow": [{}, {}, {}, {}, {}, {}]}},
        "equipment_gacha_list": [[1], [11], [], [], [], [51]]})"};
};

TEST_F(GveBattle, IsWonWhenTheFinalBossFallsAndTheRestIsForPoints) {
    TestBattle battle(Gve(GameMode::gve));
    Listen(battle);
    int32_t told = 0;  // when the last ones come
    battle.Do([&] {
        EVENT_DEFINE::BATTLE_TIP_FINAL_DAMAGE_ENEMY.Listen(
            engine::Callback<void(int32_t)>([&](int32_t frames) { told = battle.Frame() + frames; }));
    });
    while (battle.Frame() < 500 && !testing::Value(Enemies(battle), testing::Contains("boss")))
        battle.Play(1);
    EXPECT_THAT(Enemies(battle), testing::Not(testing::Contains("points")));
    KillAll(battle);  // a boss for each player
    battle.Play(3);
    EXPECT_THAT(results, IsEmpty());
    const int32_t start = battle.Frame();
    while (battle.Frame() < start + 200 && !testing::Value(Enemies(battle), testing::Contains("points")))
        battle.Play(1);
    EXPECT_NEAR(battle.Frame(), told, 2);
    EXPECT_THAT(Enemies(battle), testing::Contains("points").Times(2));
    battle.Do([] { GVEGameDataInBattleManager::Instance().Gameover(false); });  // too late to lose
    while (results.empty() && battle.Frame() < start + 1000) battle.Play(1);
    ASSERT_THAT(results, SizeIs(1));
    EXPECT_TRUE(results[0]._result.is_win);
    EXPECT_FALSE(results[0].is_quit);
    EXPECT_NEAR(battle.Frame() - start, 30 + 100 + 270, 3);
}

TEST_F(GveBattle, IsLostWhenTheFinalWaveTakesTooLong) {
    TestBattle battle(Gve(GameMode::gve));
    Listen(battle);
    while (battle.Frame() < 500 && !testing::Value(Enemies(battle), testing::Contains("boss")))
        battle.Play(1);
    const int32_t boss = battle.Frame();
    while (results.empty() && battle.Frame() < boss + 1000) battle.Play(1);
    ASSERT_THAT(results, SizeIs(1));
    EXPECT_FALSE(results[0]._result.is_win);
    EXPECT_TRUE(results[0]._result.honor_statistics.Find(1)->fail_by_final_boss);
    EXPECT_NEAR(battle.Frame() - boss, 600, 1);
}

TEST_F(GveBattle, GoesOnWithoutAPlayerWhoLeaves) {
    TestBattle battle(Gve(GameMode::gve));
    Listen(battle);
    battle.Play(20);
    const auto limit = [&] {
        return battle.Do([] { return GVEGameDataInBattleManager::Instance().GetEnemyLimit(); });
    };
    EXPECT_EQ(limit(), 100);
    battle.Script("21 2 25\n40 1 25");
    battle.Play(2);
    EXPECT_EQ(limit(), 50);
    EXPECT_THAT(results, IsEmpty());
    battle.Play(20);
    ASSERT_THAT(results, SizeIs(1));
    EXPECT_TRUE(results[0].is_quit);
    EXPECT_EQ(results[0]._quit_type, GVE_BATTLE_RESULTVO::LEFT);
    EXPECT_FALSE(results[0]._result.is_win);
}

// Each player has a boss of his own to kill in time. That of a player who leaves goes with him.
TEST_F(GveBattle, IsNotLostToTheBossOfAPlayerWhoLeft) {
    constexpr int32_t time_limit = 200;  // frames
    TestBattle::Options options = Gve(GameMode::gve);
    EnemyVO boss = options.spawns.enemys["e1"];
    boss.type = EnemyType::LIMITED_TIME_BOSS;
    boss.drop_args = time_limit;
    options.spawns.enemys.Add("e1") = boss;
    WaveSVO row = options.spawns.spawns[0];
    row.count = 1;
    options.spawns.spawns = {};
    options.spawns.spawns.Add() = row;
    TestBattle battle(options);
    Listen(battle);
    while (battle.Frame() < 300 && Enemies(battle).size() < 2) battle.Play(1);
    ASSERT_THAT(Enemies(battle), SizeIs(2));
    battle.Do([] {  // the first player kills his
        for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
            const auto* enemy = ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
            if (enemy->owner_smid == 1) EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(smid, -1, 1);
        }
    });
    battle.Command(battle.Frame() + 1, 2, command::quit_game());
    battle.Play(time_limit + 10);
    EXPECT_THAT(results, IsEmpty());
}

TEST_F(GveBattle, IsWonWithoutTheFinalBossOfAPlayerWhoLeft) {
    TestBattle battle(Gve(GameMode::gve));
    while (battle.Frame() < 500 && !testing::Value(Enemies(battle), testing::Contains("boss")))
        battle.Play(1);
    EXPECT_THAT(Enemies(battle), testing::Contains("boss").Times(2));
    std::vector<engine::BigInt> told;  // health, to the bar of all bosses
    battle.Do([&] {
        using Hear = engine::Callback<void(int32_t, engine::BigInt, engine::BigInt, engine::BigInt, bool,
                                           engine::BigInt)>;
        EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(int32_t{EnemyType::FINAL_BOSS_1})
            .Listen(
                Hear([&](int32_t, const engine::BigInt& health, const engine::BigInt&, const engine::BigInt&,
                         bool, const engine::BigInt&) { told.push_back(health); }));
    });
    battle.Command(battle.Frame() + 1, 2, command::quit_game());
    battle.Play(3);
    EXPECT_THAT(Enemies(battle), testing::Contains("boss").Times(1));
    EXPECT_THAT(told, ElementsAre(engine::BigInt(0)));
    KillAll(battle);
    const int32_t start = battle.Frame();
    while (battle.Frame() < start + 200 && !testing::Value(Enemies(battle), testing::Contains("points")))
        battle.Play(1);
    EXPECT_THAT(Enemies(battle), testing::Contains("points"));
}

// Each player draws what the own bonds bring, too, and sees what a VIP card would have brought.
TEST_F(GveBattle, PlayersHavePoolsOfTheirOwn) {
    TestBattle::Options options = Gve(GameMode::gve, 1);
    options.room_player.fetters_equip_list = {3, 1, 99};
    options.room_player.limit_dispatch_hero_ids = {600100};
    TestBattle battle(options);
    battle.Do([] {
        auto& player = dynamic_cast<GvePlayerInGameVO&>(*PlayerInGameManager::GetPlayer(1));
        EXPECT_THAT(player.GetEquipPool(0), ElementsAre(1, 3));
        EXPECT_THAT(player.GetEquipPool(9), IsEmpty());
        EXPECT_FALSE(player.MayTakeFromMates(600100));
        EXPECT_TRUE(player.MayTakeFromMates(600200));
    });
}

TEST_F(GveBattle, TrainingNeedsNoHeroesOfEveryColour) {
    const TestTable<ShopConfigManager, ShopConfigVO> shop("shop_config",
                                                          R"({"hero_shop_list": [[], [600200]]})");
    TestBattle battle(Gve(GameMode::train, 1));
    battle.Play(1);
    battle.Do([] {
        EXPECT_EQ(InGameShopManager::RefreshHeroShop(1, false, false), Refusal::none);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->hero_shop[0].hero_skin_id, 600200);
    });
}

TEST_F(GveBattle, InTrainingWavesComeWhenTheyAreCalled) {
    TestBattle battle(Gve(GameMode::train, 1));
    Listen(battle);
    battle.Play(200);
    EXPECT_THAT(Enemies(battle), IsEmpty());
    battle.Script("201 1 902 2 1\n202 1 902 7 1");
    battle.Play(62);
    EXPECT_THAT(Enemies(battle), ElementsAre("e1", "boss"));  // of wave 3
    battle.Script("263 1 905");
    battle.Play(100);
    EXPECT_THAT(Enemies(battle), IsEmpty());
    battle.Script("363 1 902 -1 1");
    battle.Play(2);
    EXPECT_THAT(Enemies(battle), SizeIs(1));
    battle.Script("365 1 900 50\n365 1 916 600100 2 0 1\n365 1 903 600200\n365 1 904 11\n366 1 25");
    battle.Play(3);
    battle.Do([] {
        const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        EXPECT_EQ(player.gold(), 150);
        EXPECT_EQ(player.hero_backpack[0], 600200);
        EXPECT_EQ(player.equipment_backpack.Count(), 2);  // that of the hero, too, whom leaving took away
    });
    ASSERT_THAT(results, SizeIs(1));
    EXPECT_EQ(results[0]._quit_type, GVE_BATTLE_RESULTVO::LEFT_TRAINING);
    EXPECT_TRUE(results[0]._result.is_win);
}

}  // namespace
}  // namespace game
