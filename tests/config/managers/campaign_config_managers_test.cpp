/*
 * Checks how the campaign managers pick a level when rows share a number, when a number is out of
 * range and when a table contradicts itself. The tables are built in memory, passed through FileOf
 * and Read, and then queried. The managers do not agree on duplicates: some keep the first row and
 * some the last, so a shared lookup helper would break one of them.
 */
#include <gtest/gtest.h>

#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

TEST(CampaignConfigManagers, FindTheLevelThatCounts) {
    LevelCampaignConfigVO main_table;
    MGveLevelCampaignConfigVO mgve_table;
    StoryLevelCampaignConfigVO story_table;
    // Both rows get level 7, and the chapter or player number tells them apart. The main campaign
    // has to answer with the last row, chapter 2, and the mgve one with the first, room_player_num
    // 1.
    for (const int32_t chapter : {1, 2}) {
        LevelInfo& level = main_table.level_info.Add();
        level.level = 7;
        level.chapter = chapter;
        MGveLevelInfo& mgve_level = mgve_table.level_info.Add();
        mgve_level.level = 7;
        mgve_level.room_player_num = chapter;
        story_table.level_info.Add().chapter = chapter;
    }
    LevelCampaignConfigManager main;
    ASSERT_TRUE(main.Read(FileOf(main_table)));
    EXPECT_EQ(main.getChapterByLevel(7), 2);
    EXPECT_EQ(main.getChapterByLevel(8), -1);

    MGveLevelCampaignConfigManager mgve;
    ASSERT_TRUE(mgve.Read(FileOf(mgve_table)));
    EXPECT_EQ(mgve.GetLevelInfo(7)->room_player_num, 1);

    StoryLevelCampaignConfigManager story;
    ASSERT_TRUE(story.Read(FileOf(story_table)));
    // Story levels are found by position counted from 1, as the rows carry no level here. With two
    // rows 1 is the first, while 0 and 3 are just outside and give null.
    EXPECT_EQ(story.GetLevelInfo(0), nullptr);
    EXPECT_EQ(story.GetLevelInfo(1)->chapter, 1);
    EXPECT_EQ(story.GetLevelInfo(3), nullptr);

    const engine::LogCapture log;
    // An unknown level yields an empty result plus exactly one error that names the level; the
    // capture has to exist before the call to count it.
    EXPECT_TRUE(main.GetRecommondBattleArraysPrefab(8).empty());
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "no LevelInfo 8"), 1);
    // Two boss rows left at their defaults are equal in whatever identifies them, and that is
    // enough for Read to refuse the table, although two levels with the same number were accepted
    // above.
    mgve_table.boss_details.Add();
    mgve_table.boss_details.Add();
    EXPECT_FALSE(mgve.Read(FileOf(mgve_table)));
}

TEST(EndlessLevelCampaignConfigManager, IndexesAlchemyAndKeys) {
    EndlessLevelCampaignConfigVO table;
    // All three rows share quality 1 and value 5 and differ in id only, out of order. The lookup
    // for 5 must return 30, the first in the table and not the smallest id, and the list for
    // quality 1 must equal the full list, order included.
    for (const int32_t id : {30, 10, 20}) {
        AlchemyEquipConfigVo& equipment = table.alchemy_equip_config.Add(id);
        equipment.id = id;
        equipment.quality = 1;
        equipment.value = 5;
    }
    for (const int32_t level : {3, 4}) {
        EndlessLevelToBattleVO& row = table.level_to_battle.Add();
        row.level = level;
        // Level 3 gets 100 and 103, level 4 gets 100 and 104. The shared 100 has to lead back to
        // 3, the first level that names it, while 104 belongs to 4 alone.
        row.battle_levels = {100, 100 + level};
    }
    EndlessLevelCampaignConfigManager endless;
    ASSERT_TRUE(endless.Read(FileOf(table)));
    EXPECT_EQ(endless.GetAlchemyInfoByLevel(5)->id, 30);
    EXPECT_EQ(endless.GetAlchemyInfoListByQuality(1), endless.GetAlchemyInfoList());
    EXPECT_TRUE(endless.GetAlchemyInfoListByQuality(2).empty());
    EXPECT_EQ(endless.GetBattleToLevel(100), 3);
    EXPECT_EQ(endless.GetBattleToLevel(104), 4);
    EXPECT_EQ(endless.GetBattleToLevel(5), -1);
}

TEST(PVPLevelCampaignConfigManager, FindsLevelsAndRanks) {
    PVPLevelCampaignConfigVO table;
    // The first argument of GetBattleLevel selects within a row and the second selects the row,
    // both from 0: (2, 1) is the third number of the second row, 6.
    table.pvp_level_campaign = {{1, 2, 3}, {4, 5, 6}};
    for (const int32_t team : {4, 5}) {
        PvpRankV2& rank = table.pvp2_rank.Add();
        rank.id = team * 10;
        rank.team_restrictions = team;
    }
    PVPLevelCampaignConfigManager pvp;
    ASSERT_TRUE(pvp.Read(FileOf(table)));
    EXPECT_EQ(pvp.GetBattleLevel(2, 1), 6);
    EXPECT_EQ(pvp.GetTeamRankLevel(4), 40);
    // There is a row for 5, with id 50, and still -1 is expected. Having a row is therefore not
    // enough to get a rank, and a plain search by team_restrictions would fail here.
    EXPECT_EQ(pvp.GetTeamRankLevel(5), -1);
}

}  // namespace
}  // namespace game
