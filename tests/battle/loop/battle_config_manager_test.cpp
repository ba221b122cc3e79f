#include "battle/loop/battle_config_manager.h"

#include <gmock/gmock.h>

#include "base/fake_random.h"
#include "battle/loop/battle_game_event_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "tests/battle/sample_tables.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class BattleConfigTest : public ::testing::Test {
  protected:
    const engine::LogCapture log;
    const engine::WorldScope world{std::make_shared<engine::World>()};
    BattleConfigManager& config = BattleConfigManager::Instance();
};

TEST_F(BattleConfigTest, AsksTheTableOfTheFamily) {
    PvpBattleConfigVO pvp;
    pvp.level_info.Add(3).map_key = "arena";
    pvp.level_info.Add(4).wealth_warehouse_trigger = {5, -1, 7};
    pvp.equipment_gacha_list = {{1}};
    pvp.fair_equipment_gacha_list = {{2}};
    ASSERT_TRUE(ReplaceTable<PvpBattleConfigManager>(pvp));

    config.SetBattle(GameMode::angle_and_demon, 3);
    EXPECT_EQ(config.GetBattleConfigVO()->map_key, "arena");
    EXPECT_THAT(config.GetGachaItemList(0), ElementsAre(1));
    EXPECT_EQ(config.GetBattleConditionID(), -1);
    EXPECT_EQ(config.GetDoPay(0), nullptr);
    config.SetBattle(GameMode::pvp_fair, 4);
    EXPECT_THAT(config.GetGachaItemList(0), ElementsAre(2));
    EXPECT_THAT(config.GetWealthWarehouseTrigger(0), ElementsAre(5));
    EXPECT_THAT(config.GetWealthWarehouseTrigger(2), ElementsAre(5, 7));
    EXPECT_THAT(config.GetWealthWarehouseTrigger(-1), IsEmpty());

    config.SetBattle(GameMode::guild_war, 1);
    EXPECT_EQ(config.GetBattleConfigVO(), nullptr);
    EXPECT_EQ(config.GetMakeEnemyFrame(), -1);
    EXPECT_EQ(config.GetBattleSubSceneCount(), 1);
    EXPECT_EQ(config.GetPopulationMaxLevel(), -1);
    EXPECT_THAT(config.GetGachaItemList(0), IsEmpty());
}

TEST_F(BattleConfigTest, ARoomChoosesWhatIsFaster) {
    EndlessBattleConfigVO endless;
    EndlessBattleVO& level = endless.level_info.Add(1);
    level.wave_gap_seconds = 60;
    level.move_speed_multiplier = 2;
    level.interval_multiplier = engine::Fixed::Of("0.5");
    ASSERT_TRUE(ReplaceTable<EndlessBattleConfigManager>(endless));

    BattleSpawnsConfigVO spawns;
    for (const int32_t wave : {1, 2}) {
        EnemyVO& enemy = spawns.enemys.Add(std::to_string(wave));
        enemy.id = std::to_string(wave);
        enemy.type = wave == 1 ? EnemyType::NORMAL : EnemyType::WAVE_BOSS;
        enemy.move_speed = 75;
        WaveSVO& row = spawns.spawns.Add();
        row.enemy_id = enemy.id;
        row.wave = wave;
        row.interval = 20;
        row.count = 5;
    }
    const struct {
        std::vector<int32_t> chosen;
        int32_t wave_length, move_speed;
    } cases[] = {
        {{}, 100, 75}, {{1}, 60 + 80, 75}, {{0, 1}, 50, 150}, {{1, 1}, 60 + 40, 150}, {{2, 0}, 100, 75}};
    for (const auto& [chosen, wave_length, move_speed] : cases) {
        config.SetBattle(GameMode::endless, 1);
        config.AddConfigData(spawns);
        config.ApplyBattleMultipliers(chosen);
        EXPECT_EQ(config.GetCurrentWaveTimeIndex(1), wave_length);
        EXPECT_EQ(config.GetECSEnemyConfig("1")->move_speed, move_speed);
    }
    EXPECT_EQ(config.GetNormalEnemyConfigID(1), "1");
    EXPECT_EQ(config.GetNormalEnemyConfigID(2), "");
    EXPECT_EQ(config.GetWaveBossConfigID(2), "2");
    config.SetBattle(GameMode::gve, 1);
    EXPECT_EQ(config.GetWaveBossConfigID(2), "");
}

// The event of a wave costs one draw, in every battle.
TEST_F(BattleConfigTest, WavesStartTheirEventOnce) {
    GveBattleConfigVO gve;
    GveBattleVO& level = gve.level_info.Add(1);
    for (const std::vector<int32_t>& events : {std::vector<int32_t>{1}, {2, 3}}) {
        GameEventTriggerVO& trigger = level.game_event_trigger.Add();
        trigger.wave = 5;
        trigger.event_ids = events;
    }
    level.game_event_trigger.Add().wave = 6;  // without events
    ASSERT_TRUE(ReplaceTable<GveBattleConfigManager>(gve));
    config.SetBattle(GameMode::tutorial, 1);

    BattleGameEventManager& events = BattleGameEventManager::Instance();
    for (int battle = 0; battle < 2; ++battle) {
        tolvi::FakeRandom::SetRandomSeed(1);
        events.Init(GameMode::tutorial);
        const std::pair<int32_t, int32_t> draws_after_wave[] = {{1, 0}, {5, 1}, {5, 1}, {6, 2}, {5, 3}};
        for (const auto& [wave, draws] : draws_after_wave) {
            events.SetWave(wave);
            EXPECT_EQ(tolvi::FakeRandom::index(), draws);
        }
        events.Clear();
    }
}

}  // namespace
}  // namespace game
