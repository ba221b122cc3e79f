/*
 * Lets enemies walk up to the crystal of a bsyz battle and checks how it ends: a crystal that
 * falls before the final boss has come is a defeat, and one that falls with him there is a
 * victory. Siege builds the waves, and its argument decides which of the two endings a test gets.
 * Play listens for the result and for the cracks of the crystal, then runs the battle until it is
 * decided. The other tests look at buffs, events and costs on the way.
 */
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/bsyz/bsyz_data.h"
#include "battle/modes/wave_events.h"
#include "battle/triggers/trigger_properties.h"
#include "battle/units/ecs_data_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;

// One besieger from the west, and later the final boss, who strikes harder.
class BsyzBattle : public ::testing::Test {
  protected:
    // With 1 the boss comes in the same wave as the ordinary besieger, with 2 in a wave of his
    // own.
    static TestBattle::Options Siege(int32_t boss_wave) {
        TestBattle::Options options{.mode = GameMode::bsyz, .players = 2};
        BattleSpawnsConfigVO& file = options.spawns;
        file.spawns = {};
        for (const bool is_boss : {false, true}) {
            const char* id = is_boss ? "boss" : "e1";
            EnemyVO enemy = file.enemys[id];
            enemy.move_speed = 3000;
            enemy.pop = is_boss ? 9 : 1;
            file.enemys.Add(id) = enemy;
            WaveSVO& row = file.spawns.Add();
            row.enemy_id = id;
            row.wave = is_boss ? boss_wave : 1;
            row.count = 1;
            // So long an interval keeps a boss of wave 2 away until the lone besieger has brought
            // the crystal down, at about frame 1005.
            row.interval = 2000;
            row.door_index = 1;
            row.door_open_time = row.door_close_time = -1;
        }
        return options;
    }
    // Until it is decided.
    void Play(TestBattle& battle) {
        // The listeners have to be there before the frames run, or a result could be missed. Call
        // this once for a battle. It gives up at frame 3000 and leaves the results empty, which
        // the callers check by their number.
        battle.Do([&] {
            EVENT_DEFINE::BSYZ_BATTLE_RESULT.Listen(engine::Callback<void(const C2S_WinOrDieBattleResult&)>(
                [this](const C2S_WinOrDieBattleResult& result) { results.push_back(result); }));
            EVENT_DEFINE::JSKP_CRYSTAL_DESTROY.Listen(
                engine::Callback<void(int32_t)>([this](int32_t stage) { cracks.push_back(stage); }));
        });
        while (results.empty() && battle.Frame() < 3000) battle.Play(1);
    }

    // The listeners write to these two through the fixture. They outlive the battle, which is
    // local to a test.
    std::vector<C2S_WinOrDieBattleResult> results;
    std::vector<int32_t> cracks;
    const PrologueTables tables{};
    const TestTable<BSYZBattleConfigManager, BSYZBattleConfigVO> level{"bsyz_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "soul": 50, "ready_time": 10, "hp": 30,
            "population_shop": [{"exp": 99999999, "population_up": 9, "type": 2, "cost": 20, "hero_step": [0, 100, 0, 0]}],
            "level_glow": [{}, {}, {}, {}, {}, {}]}}})"};
};

TEST_F(BsyzBattle, BesiegersStrikeTheCrystalUntilItFalls) {
    TestBattle battle(Siege(2));
    battle.Play(60);
    battle.Do([] {
        const auto besiegers = BSYZSoldierSystem::Instance().GetAllSoilder();
        ASSERT_EQ(besiegers.Count(), 1);
        const ECSDataManager& units = ECSDataManager::Instance();
        EXPECT_EQ(units.soliderConfigDataDict.TryGetRefValue(besiegers[0])->owner_smid, 2);
        const engine::FixedVec3 pos = units.unitTransformDataDict.TryGetRefValue(besiegers[0])->Position;
        EXPECT_NEAR(pos.x.ToDouble(), -11, 1);
        EXPECT_LE(std::abs(pos.z.ToDouble()), 8);
    });
    Play(battle);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_FALSE(results[0].is_win);
    // About 45 frames to arrive, then 30 blows 32 frames apart for the 30 hp of the crystal: 45 +
    // 960 = 1005.
    EXPECT_NEAR(results[0].end_frame, 45 + 30 * 32, 40);
    // The crystal reports two stages of damage in the course of the siege.
    EXPECT_THAT(cracks, ElementsAre(1, 2));
}

// Half the way for who is slowed by half, and all of it for who is stunned. Triggers don't see either.
TEST_F(BsyzBattle, NothingStunsABesieger) {
    TestBattle battle(Siege(2));
    battle.Play(2);
    // Both start together from the same row, so the buffs alone can make their ways differ.
    const int32_t slow = battle.MakeEnemy("e1"), stunned = battle.MakeEnemy("e1");
    battle.Do([&] {
        BuffManagerV2& buffs = BuffManagerV2::Instance();
        buffs.AddBuff(
            {.source = 99, .target = slow, .type = TriggerBuffType::slow_move_speed, .BuffValue = 50});
        buffs.AddBuff({.source = 99, .target = stunned, .type = TriggerBuffType::dizzy, .BuffValue = 1});
    });
    battle.Play(12);
    battle.Do([&] {
        const auto way = [](int32_t smid) {
            return BSYZSoldierSystem::Instance().FindData(smid)->dist.Get();
        };
        EXPECT_NEAR(way(stunned).ToDouble(), 11, 1);
        // A slowdown of 50 leaves about 5.5 of the 11 that the other one walks. Doubling it makes
        // the two comparable.
        EXPECT_NEAR(way(slow).ToDouble() * 2, way(stunned).ToDouble(), 1);
        // The empty alternative of the variant means that there is no such value, although the
        // system itself knows the distance.
        EXPECT_TRUE(std::holds_alternative<std::monostate>(
            GetPropertyEnemy(slow, TriggerPropertyEnemy::DIST, GameMode::bsyz)));
    });
}

// Scripts hear of besiegers also while the battle is skipped.
TEST_F(BsyzBattle, AnnouncesWhoComes) {
    TestBattle::Options options = Siege(2);
    // At this speed IsShowEffect is false, so an announcement bound to effects would be lost.
    options.game_speed = 30;
    TestBattle battle(options);
    std::vector<int32_t> announced;
    battle.Do([&] {
        EVENT_DEFINE::INSTANTIATE_BSYZ_ENEMY.Listen(engine::Callback<void(const CreateEnemyPrefab&)>(
            [&](const CreateEnemyPrefab& enemy) { announced.push_back(enemy.solider_smid); }));
    });
    // The test plays four frames in all, within the ready time of 10. No besieger of the waves can
    // get into the list.
    battle.Play(2);
    const int32_t besieger = battle.MakeEnemy("e1");
    battle.Play(2);
    EXPECT_THAT(announced, ElementsAre(besieger));
}

TEST_F(BsyzBattle, IsWonWhenItFallsBehindTheFinalBoss) {
    // The boss belongs to wave 1 here, so he is there when the crystal falls, and the same event
    // now reports a win.
    TestBattle battle(Siege(1));
    Play(battle);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_TRUE(results[0].is_win);
}

// Whoever comes is free, but calling them is not.
TEST_F(BsyzBattle, HeroesCostNothing) {
    TestBattle battle(Siege(2));
    // A row holds the frame, the session id, the operation and its arguments. Of the three calls
    // only two can be paid, at 20 each from 50 soul, which leaves 10. The hero taken on frame 8
    // must not touch those 10.
    battle.Script("2 1 0 0 0\n4 1 0 0 0\n6 1 0 0 0\n8 1 1 600200");
    battle.Play(9);
    battle.Do([] {
        const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        EXPECT_EQ(player.soul(), 10);
        EXPECT_EQ(player.hero_backpack[0], 600200);
    });
}

}  // namespace
}  // namespace game
