/*
 * Fills a system table row by row and checks what the manager works out from the rows' numbers.
 * The rows 10219, 10164 and 10165 must be there for Read to succeed, even if they are empty, so
 * they are added before a good read is expected.
 */
#include "config/managers/lobby/system_config_manager.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

void AddRow(SystemConfigVO& table, int32_t index, int32_t intvalue, std::vector<int32_t> param) {
    SystemVO& row = table.system.Add();
    row.index = index;
    row.intvalue = intvalue;
    row.param = std::move(param);
}

TEST(SystemConfigManager, ReadsValuesOfHeroSouls) {
    SystemConfigVO table;
    AddRow(table, 10219, 0, {1, 1});
    AddRow(table, 10164, 0, {7, 2, 7, 3});
    SystemConfigManager settings;
    {
        const engine::LogCapture log;
        // Only 10165 is missing. The error names it, and nothing of the refused table is kept:
        // 10219 can't be found either.
        EXPECT_FALSE(settings.Read(FileOf(table)));
        EXPECT_EQ(log.Count(engine::LogLevel::Error, "10165"), 1);
        EXPECT_FALSE(settings.IsInitialized());
        EXPECT_EQ(settings.GetSystemVOByIndex(10219), nullptr);
    }
    AddRow(table, 10165, 0, {});
    AddRow(table, 10219, 0, {7, 40, 9, 15, 3});  // the later row counts
    ASSERT_TRUE(settings.Read(FileOf(table)));

    struct Case {
        int32_t index;
        int32_t id;
        int32_t value;
    };
    // Index 1 reads row 10219 as pairs of id and value: 7 gives 40, 9 gives 15, and the 3 left
    // without a value gives 0. Index 2 reads 10164, where 7 stands twice and the later 3 counts.
    // Index 3 is the empty 10165, and other indexes give 0.
    const Case cases[] = {{1, 7, 40}, {1, 9, 15}, {1, 3, 0},  {1, 1, 0}, {2, 7, 3},
                          {3, 7, 0},  {0, 7, 0},  {-1, 7, 0}, {4, 7, 0}};
    for (const Case& c : cases) {
        EXPECT_EQ(settings.GetHeroSoulExtraValue(c.index, c.id), c.value) << c.index << " " << c.id;
    }
}

TEST(SystemConfigManager, AnswersWithoutTheRows) {
    SystemConfigVO table;
    for (const int32_t index : {10219, 10164, 10165}) AddRow(table, index, 0, {});
    SystemConfigManager settings;
    ASSERT_TRUE(settings.Read(FileOf(table)));
    EXPECT_FALSE(settings.IsShowVipShopItem());
    EXPECT_EQ(settings.GetEquipNeedPoint(3), 0);

    AddRow(table, 10030, 2, {});
    AddRow(table, 10101, 0, {4, 8});
    ASSERT_TRUE(settings.Read(FileOf(table)));
    EXPECT_FALSE(settings.IsShowVipShopItem());
    // The points start at level 3, so {4, 8} serves the levels 3 and 4. For INT32_MIN, level minus
    // 3 doesn't fit into an int32_t, and the answer must still be 0.
    for (const auto& [level, points] : {std::pair{2, 0}, {3, 4}, {4, 8}, {5, 0}, {INT32_MIN, 0}}) {
        EXPECT_EQ(settings.GetEquipNeedPoint(level), points) << level;
    }
}

}  // namespace
}  // namespace game
