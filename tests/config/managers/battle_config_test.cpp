#include <gtest/gtest.h>

#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

using engine::Fixed;
using engine::LogLevel;

TEST(ModeBattleConfig, CorrectsTheOddsOfHeroes) {
    struct Case {
        std::vector<int32_t> hero_step;
        Fixed factor;
        std::vector<int32_t> odds;
        int logged;
    };
    const Case cases[] = {
        {{40, 30, 20, 10}, Fixed::Of("1.5"), {33, 27, 30, 10}, 0},
        {{40, 30, 20, 10}, 0, {54, 46, 0, 0}, 0},
        {{5, 30, 55, 10}, 2, {0, 0, 100, 10}, 2},
        {{40, 30, 25, 5}, Fixed::Of("0.5"), {49, 34, 12, 5}, 0},
    };
    for (const Case& c : cases) {
        EndlessBattleConfigVO table;
        table.level_info.Add(1).population_shop.Add().hero_step = c.hero_step;
        table.correction_value = {1, c.factor};
        EndlessBattleConfigManager endless;
        ASSERT_TRUE(endless.Read(FileOf(table)));

        const engine::LogCapture log;
        EXPECT_EQ(endless.GetHeroStep(1, 0, 0), c.hero_step);
        EXPECT_EQ(endless.GetHeroStep(1, 1, 0), c.hero_step) << "above the highest level";
        EXPECT_EQ(endless.GetHeroStep(1, 0, 7), c.odds);
        EXPECT_EQ(log.Count(LogLevel::Error, "[EndlessBattle] "), c.logged);
    }
}

TEST(ModeBattleConfig, AnswersByWavePlayersAndPopulation) {
    BSYZBattleConfigVO table;
    BSYZBattleVO& level = table.level_info.Add(7);
    level.wave_mp = {10, 20, 30};
    level.sub_scene = {1, 5};
    LevelGlow& glow = level.level_glow.Add();
    glow.one = 1;
    glow.four = 4;
    level.population_shop.Add().exp = 100;
    level.population_shop.Add().exp = ModeBattleConfig::highest_population_exp;
    table.sub_scene.Add();
    table.sub_scene.Add().sub_scene_name = {"left", "right"};
    BSYZBattleConfigManager config;
    ASSERT_TRUE(config.Read(FileOf(table)));

    for (const auto& [wave, mp] : {std::pair{0, 10}, {2, 10}, {3, 20}, {4, 30}, {9, 30}}) {
        EXPECT_EQ(config.GetWaveMp(7, wave), Fixed(mp)) << wave;
    }
    EXPECT_EQ(config.GetLevelGlow(7, 0, 4), 4);
    EXPECT_EQ(config.GetLevelGlow(7, 0, 5), 1);
    EXPECT_EQ(config.GetLevelGlow(7, 1, 1), 0);
    EXPECT_EQ(config.GetSubSceneName(7, 0), (std::vector<std::string>{"left", "right"}));
    EXPECT_TRUE(config.GetSubSceneName(7, 1).empty());  // the table has no fifth sub-scene
    EXPECT_TRUE(config.GetSubSceneName(7, 2).empty());
    EXPECT_FALSE(config.PoplationIsHighestLevel(7, 0));
    EXPECT_TRUE(config.PoplationIsHighestLevel(7, 1));
    EXPECT_EQ(config.GetFullPopulationLevelLimit(7), config.GetPopulationShopDataByLevel(7, 1));

    const engine::LogCapture log;
    EXPECT_EQ(config.GetBattleConfigVO(8), nullptr);
    EXPECT_EQ(config.GetMakeEnemyFrame(8), -1);
    EXPECT_EQ(config.GetWaveMp(8, 3), Fixed(0));
    EXPECT_TRUE(config.GetHeroStep(8, 0).empty());
    EXPECT_EQ(config.GetFullPopulationLevelLimit(8), nullptr);
    EXPECT_EQ(log.Count(LogLevel::Error, "battle_level == 8"), 1);
}

// Where the modes differ in the names or types of their fields.
TEST(ModeBattleConfig, BringsAllModesIntoOneShape) {
    RaidBattleConfigVO raid_table;
    RaidBattleVO& raid_level = raid_table.level_info.Add(1);
    raid_level.nav_mesh_key = "mesh";
    raid_level.crystal_owner_pos = {{1, 2, 3}};
    raid_level.crystal_other_pos = {{4, 5, 6}};
    raid_table.do_pay.Add().gold = 50;
    RaidBattleConfigManager raid;
    ASSERT_TRUE(raid.Read(FileOf(raid_table)));
    const BattleConfigVO* in_raid = raid.GetBattleConfigVO(1);
    EXPECT_EQ(in_raid->nav_mesh_key, std::vector<std::string>{"mesh"});
    EXPECT_EQ(in_raid->crystal_pos, raid_level.crystal_owner_pos);
    EXPECT_EQ(in_raid->destroy_crystal_pos, raid_level.crystal_other_pos);
    EXPECT_EQ(in_raid->wave_gap_seconds, -1);
    const ModeBattleConfig& any = raid;
    EXPECT_EQ(any.GetDoPay(0)->gold, 50);
    EXPECT_EQ(any.GetDoPay(1), nullptr);

    JSKPBattleConfigVO jskp_table;
    JSKPBattleVO& jskp_level = jskp_table.level_info.Add(1);
    jskp_level.hp = {500, 600};
    jskp_level.gold = 3;
    jskp_level.make_enemy_interval = {9, 8};
    JSKPBattleConfigManager jskp;
    ASSERT_TRUE(jskp.Read(FileOf(jskp_table)));
    EXPECT_EQ(jskp.GetBattleConfigVO(1)->gold, Fixed(3));
    EXPECT_EQ(jskp.GetBattleConfigVO(1)->hp, 0);
    EXPECT_EQ(jskp.GetCityHp(1), jskp_level.hp);
    EXPECT_EQ(jskp.GetMakeEnemyInterval(1, 5), 8);
    EXPECT_EQ(jskp.GetMakeEnemyInterval(2, 0), -1);

    TowerBattleConfigVO tower_table;
    tower_table.level_info.Add(1).map_key = "map";
    TowerBattleConfigManager tower;
    ASSERT_TRUE(tower.Read(FileOf(tower_table)));
    EXPECT_EQ(tower.GetBattleConfigVO(1)->map_key, "map");
    EXPECT_EQ(tower.GetPopulationShopDataByLevel(1, 3)->exp, 0);
}

TEST(RaidBattleConfigManager, FindsPhasesAndTasks) {
    RaidBattleConfigVO table;
    for (const int64_t choose_time : {(int64_t{1} << 32) + 7, int64_t{8}}) {
        PhaseBattleVO& phase = table.phase_battle_vo.Add();
        phase.level = 1;
        phase.phase_id = 2;
        phase.difficulty = 3;
        phase.args = {0, 0, choose_time};
    }
    table.raid_in_game_task.Add(3);
    table.raid_in_game_task.Add(4);
    RaidBattleConfigManager raid;
    ASSERT_TRUE(raid.Read(FileOf(table)));
    EXPECT_EQ(raid.GetCannonReadyChooseTime(1, 2, 3), 7);
    const RaidTaskConfigVO* third = raid.GetRaidInGameTaskConfigVO(3);
    EXPECT_EQ(raid.GetRaidInGameTaskCandidates({3, 4, 3, 9}, 4), (std::vector{third, third}));

    const engine::LogCapture log;
    EXPECT_EQ(raid.GetCannonReadyChooseTime(1, 2, 9), 0);
    EXPECT_EQ(log.Count(LogLevel::Error, "phase_id===2===difficulty===9===level===1"), 1);
}

TEST(RaidBattleConfigManager, AddsADebuffToTheCloneEveryHalfMinute) {
    tolvi::Rows<BossDebuffVO> debuffs;
    for (const auto& [type, value] : {std::pair{5, 10}, {7, 20}, {5, 30}}) {
        BossDebuffVO& debuff = debuffs.Add();
        debuff.trigger_type = type;
        debuff.buff_value = value;
    }
    using Buffs = std::map<int32_t, int32_t>;
    const std::pair<int32_t, Buffs> cases[] = {
        {-900, {}},
        {0, {{5, 10}}},
        {900, {{5, 10}, {7, 20}}},
        {1800, {{5, 30}, {7, 20}}},
        {99999, {{5, 30}, {7, 20}}},
    };
    for (const auto& [frames, buffs] : cases) {
        EXPECT_EQ(RaidBattleConfigManager::GetBossCloneBuffByElapsedFrames(frames, debuffs), buffs) << frames;
    }
}

}  // namespace
}  // namespace game
