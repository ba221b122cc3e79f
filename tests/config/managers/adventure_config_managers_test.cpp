#include <gtest/gtest.h>

#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/levels/fair_tower_config_manager.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/stone_config_manager.h"
#include "config/managers/levels/stone_story_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/levels/world_boss_config_manager.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

TEST(RaidConfigManager, GroupsPhasesAndCountsHeroes) {
    RaidConfigVO table;
    struct Phase {
        int32_t level;
        int32_t phase;
        int32_t difficulty;
    };
    for (const Phase& p : {Phase{1, 1, 1}, {1, 2, 1}, {1, 1, 2}, {2, 1, 1}}) {
        RaidPhases& row = table.raid_phases.Add();
        row.level = p.level;
        row.phase = p.phase;
        row.difficulty = p.difficulty;
    }
    for (const std::vector<std::vector<int32_t>>& choices :
         {std::vector<std::vector<int32_t>>{{0, 4}, {0, 5}}, {{0, 7}, {0, 7}, {0, 6}, {9}}}) {
        RaidMinHeroes& row = table.min_heroes.Add();
        row.level = 1;
        row.phase = 2;
        row.difficulty = 3;
        row.min_heroes = choices;
    }
    RaidConfigManager raids;
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(raids.Read(FileOf(table)));

    const auto& levels = raids.GetRaidLevelVODict();
    EXPECT_EQ(levels.At(1).phase_dict,
              (tolvi::OrderedMap<int32_t, std::vector<int32_t>>{{1, {1, 2}}, {2, {1}}}));
    EXPECT_EQ(levels.At(2).phase_dict, (tolvi::OrderedMap<int32_t, std::vector<int32_t>>{{1, {1}}}));
    EXPECT_EQ(raids.GetRaidPhaseByPhaseId(2, 1, 1), raids.GetRaidConfigVO().raid_phases.Find(1));
    EXPECT_EQ(raids.GetPhaseRoom({1, 1, 1, 1}), nullptr);
    // A row with too few choices leaves the question to the next one.
    for (const auto& [index, fewest] : {std::pair{0, 4}, {1, 5}, {2, 6}, {3, 0}, {4, 0}, {-1, 0}}) {
        EXPECT_EQ(raids.GetSelectMinNum(index, 1, 2, 3), fewest) << index;
    }
    EXPECT_EQ(raids.GetSelectMinNum(0, 2, 1, 3), 0);
}

TEST(RandomEventConfigManager, HandsOutCopiesToDrawFrom) {
    RandomEventConfigVO table;
    for (const int32_t same : {0, 1, 2}) {
        PvpDiTaiEventVO& level = table.pvp_ditai_event.Add();
        level.is_same_event = same;
        level.pvp_wave_list = {3, 6};
    }
    RandomEventConfigManager events;
    ASSERT_TRUE(events.Read(FileOf(table)));
    events.GetPvpWaveList(1).clear();
    EXPECT_EQ(events.GetPvpWaveList(1).size(), 2u);
    for (const int32_t level : {0, 1, 2}) EXPECT_EQ(events.GetPvpIsSameEvent(level), level == 1);

    const engine::LogCapture log;
    EXPECT_TRUE(events.GetPvpWaveList(3).empty());
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "PvpDiTaiEventVO 3"), 1);
}

TEST(TowerConfigManagers, FindWaysAndLevels) {
    TowerConfigVO table;
    table.next_step_path.resize(2);
    table.double_next_step_path.resize(1);
    for (const int32_t chapter : {1, 2, 1}) {
        TowerNextStepPathVO& alone = table.next_step_path[1].Add();
        alone.chapter = chapter;
        alone.level = static_cast<int32_t>(table.next_step_path[1].Count());
        TowerDoubleNextStepPathVO& node = table.double_next_step_path[0].Add();
        node.chapter = chapter;
        node.level = 4;
        node.choose_id = 5;
        node.next_step_path = {6, 7};
    }
    for (const auto& [level, exp] : {std::pair{2, 100}, {3, 300}}) {
        TowerBattleExp& row = table.battle_exp.Add();
        row.battle_level = level;
        row.battle_exp = exp;
    }
    table.exchange_shop.Add(9);
    table.exchange_shop.Add(4);
    TowerConfigManager tower;
    ASSERT_TRUE(tower.Read(FileOf(table)));

    const std::vector<const TowerNextStepPathVO*> nodes = tower.GetTowerNextStepPath(2, 1);
    ASSERT_EQ(nodes.size(), 2u);
    EXPECT_EQ(nodes[0]->level, 1);
    EXPECT_EQ(nodes[1]->level, 3);
    for (const int32_t difficulty : {-1, 0, 1, 3}) {
        EXPECT_TRUE(tower.GetTowerNextStepPath(difficulty, 1).empty());
    }
    const std::vector<const TowerNextStepPathVO*> team_nodes = tower.GetTeamTowerNextStepPath(1, 2);
    ASSERT_EQ(team_nodes.size(), 1u);
    EXPECT_EQ(*team_nodes[0], (TowerNextStepPathVO{2, 4, 5, {6, 7}}));
    for (const auto& [exp, level] : {std::pair{0, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 3}, {9999, 3}}) {
        EXPECT_EQ(tower.GetBattleLevel(exp), level) << exp;
    }
    EXPECT_EQ(tower.GetExchangeShops(), (std::vector{9, 4}));
    EXPECT_EQ(tower.GetChallengeNum(1), 0);

    FairTowerConfigVO fair_table;
    fair_table.next_step_path.resize(2);
    fair_table.next_step_path[1].Add().chapter = 1;
    FairTowerConfigManager fair;
    EXPECT_TRUE(fair.GetTowerNextStepPath(1).empty());
    ASSERT_TRUE(fair.Read(FileOf(fair_table)));
    EXPECT_TRUE(fair.GetTowerNextStepPath(1).empty());
}

TEST(WorldBossConfigManager, RefusesTwoBossesForABattle) {
    WorldBossVO table;
    table.boss_details.Add().level = 3;
    table.damage_award.resize(2);
    table.damage_award[1].Add().damage = 50;
    WorldBossConfigManager bosses;
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(bosses.Read(FileOf(table)));
    EXPECT_EQ(bosses.GetWorldBossInfoVo(3)->level, 3);
    EXPECT_EQ(bosses.GetWorldBossRankReward(1), std::vector{bosses.GetWorldBossRankReward(1, 0)});

    const engine::LogCapture log;
    EXPECT_EQ(bosses.GetWorldBossRankRewardLength(2), 0);
    EXPECT_EQ(bosses.GetWorldBossRankReward(2, 0), nullptr);
    table.boss_details.Add().level = 3;
    EXPECT_FALSE(bosses.Read(FileOf(table)));
}

TEST(StoneConfigManager, CountsLevelsFromOne) {
    StoneConfigVO table;
    for (const int32_t level : {1, 2, 3}) {
        StoneCell& cell = table.stone_cell.Add();
        cell.stone_id = 7;
        cell.level = level;
        table.level.Add().level = level;
        table.default_skill_level.Add().cost_fire_num = level * 10;
    }
    for (const auto& [id, pool] : {std::pair{11, 1}, {12, 2}, {10, 1}}) {
        StoneJadeFixedBuffPool& buff = table.jade_fixed_buff_pool.Add(id);
        buff.id = id;
        buff.pool_id = pool;
    }
    StoneJadeShapeType& shape = table.jade_shape_type.Add();
    shape.shape_type = 4;
    shape.type = 5;
    StoneConfigManager stones;
    EXPECT_EQ(stones.GetStoneLevelMax(), 0);
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(stones.Read(FileOf(table)));

    EXPECT_EQ(stones.GetStoneCellByLevel(7, 2)->level, 2);
    EXPECT_EQ(stones.GetStoneCellByLevel(7, 0), nullptr);
    EXPECT_EQ(stones.GetStoneCellByLevel(7, 4), nullptr);
    EXPECT_EQ(stones.GetStoneCellByLevel(8, 1), nullptr);
    EXPECT_EQ(stones.GetStoneLevelVO(1)->level, 1);
    EXPECT_EQ(stones.GetStoneLevelMax(), 3);
    EXPECT_EQ(stones.GetStoneLevelUpCostNum(0), 10);  // these count from 0
    EXPECT_EQ(stones.GetStoneLevelUpCostNum(3), 0);
    EXPECT_EQ(stones.GetStoneSkillLevelMax(1), -1);
    EXPECT_EQ(stones.GetPoolBuffList(1), (std::vector{11, 10}));
    EXPECT_NE(stones.TryGetShapeTypeVO(4, 5), nullptr);
    EXPECT_EQ(stones.TryGetShapeTypeVO(4, 6), nullptr);
    EXPECT_EQ(stones.TryGetShapeTypeVO(5, 5), nullptr);
}

TEST(StoneStoryConfigManager, FollowsTalksThatGoOn) {
    using Options = std::vector<std::vector<int32_t>>;
    struct Talk {
        int32_t id;
        Options options;
    };
    struct Case {
        std::vector<Talk> talks;
        int32_t last;
    };
    const Case cases[] = {
        {{{10, {{4, 11}}}, {11, {{4, 12}}}, {12, {{1, 0}}}}, 12},
        {{{11, {{4, 12}}}, {10, {{4, 11}}}, {12, {{1, 0}}}}, 11},  // not back to an earlier one
        {{{10, {}}, {10, {{4, 11}}}}, 11},
        {{{10, {{4}}}, {10, {{4, 11}}}}, 10},
        {{{10, {{1, 0}}}, {10, {{4, 11}}}}, 10},
        {{}, 10},
    };
    for (const Case& c : cases) {
        StoneStoryConfigVO table;
        for (const Talk& talk : c.talks) {
            StoneStoryTalk& row = table.talk.Add();
            row.hero_id = 1;
            row.id = talk.id;
            row.option = talk.options;
        }
        StoneStoryConfigManager story;
        ASSERT_TRUE(story.Read(FileOf(table)));
        EXPECT_EQ(story.GetLastTalkId(1, 10), c.last);
        EXPECT_EQ(story.GetBattleLevel(5), 1);
        EXPECT_TRUE(story.GetTowerNextStepPath(1, 1).empty());
    }
}

}  // namespace
}  // namespace game
