/*
 * Each case fills a small table in memory, turns it into file bytes with FileOf, passes them to
 * Read and then asks the manager about rows it has just written. The expected answers therefore
 * follow from the few lines above them. A log capture is opened ahead of the calls that meet odd
 * rows or a refused table.
 */
#include <gtest/gtest.h>

#include "config/managers/items/item_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "config/records/shared.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

TEST(PlayerConfigManager, OpensFunctionsByProgress) {
    PlayerConfigVO table;
    OpenFunctionVO& function = table.open_function.Add(1);
    function.level = 20;
    function.function_tips = "LATER";
    // Adds one limit under a function's number. The type picks which of the caller's numbers is
    // held against the value, and the value is text that has to be parsed.
    const auto limit = [&](int32_t function, int32_t type, const std::string& value) {
        ConditionLimit& row = table.server_open_function.Add(function).limit.Add();
        row.type = type;
        row.value = value;
    };
    limit(1, 5, "30");
    limit(2, 1, "soon");
    limit(3, 2, "1000");
    PlayerConfigManager players;
    ASSERT_TRUE(players.Read(FileOf(table)));

    std::string tips = "old";
    // Function 2 has no row in open_function, so it counts as open, and the old text in tips is
    // cleared.
    EXPECT_TRUE(players.GetIsOpenFunction(2, 0, &tips));
    EXPECT_EQ(tips, "");
    // The level is inclusive: 20 opens a function of level 20, while 19 doesn't and fills tips
    // with the row's own text.
    EXPECT_TRUE(players.GetIsOpenFunction(1, 20));
    EXPECT_FALSE(players.GetIsOpenFunction(1, 19, &tips));
    EXPECT_EQ(tips, "LATER");

    const engine::LogCapture log;
    // Type 5 looks at the third number alone: 29 fails against "30" although the others are 99,
    // and 30 passes although the others are 0.
    EXPECT_FALSE(players.GetIsOpenPvp(1, 99, 29, 99, &tips));
    EXPECT_EQ(tips, "FUNCTION_TIPS_11");
    EXPECT_TRUE(players.GetIsOpenPvp(1, 0, 30, 0, &tips));
    EXPECT_EQ(tips, "");
    EXPECT_FALSE(players.GetIsOpenPvp(2, 99, 99, 99));  // no number
    EXPECT_TRUE(players.GetIsOpenPvp(3, 0, 0, 0));      // a limit that the client doesn't know
    EXPECT_TRUE(players.GetIsOpenPvp(4, 0, 0, 0));
}

TEST(PlayerConfigManager, FindsRowsByLevel) {
    PlayerConfigVO table;
    // The loft levels 1, 2 and 3 start at 0, 100 and 200 exp. The trophies share the id 7 and have
    // the levels 1, 0 and 3.
    for (int32_t level = 0; level < 3; ++level) {
        table.user_exp.Add().user_level = level;
        LoftLevelVO& loft = table.loft_level.Add();
        loft.level = level + 1;
        loft.exp = level * 100;
        TrophyConfigVO& trophy = table.trophy.Add();
        trophy.id = 7;
        trophy.index = level;
        trophy.level = level == 1 ? 0 : level + 1;
    }
    PlayerConfigManager players;
    ASSERT_TRUE(players.Read(FileOf(table)));
    // Level 75 lies past the last row, and the answer is the highest row there is, level 2.
    EXPECT_EQ(players.GetUserLevelData(75)->user_level, 2);
    EXPECT_TRUE(players.UserLevelLimit(2));
    EXPECT_FALSE(players.UserLevelLimit(1));
    // 150 has passed 100 but not 200, which makes level 2. An exp below the first row gives 0.
    EXPECT_EQ(players.GetLoftLevelByExp(150), 2);
    EXPECT_EQ(players.GetLoftLevelByExp(-1), 0);
    EXPECT_EQ(players.GetTrophyByIdAndLevel(7, 1)->index, 0);
    EXPECT_EQ(players.GetTrophyByIdAndLevel(7, 3)->index, 1);  // it is for all levels, and comes first

    const engine::LogCapture log;
    // A second trophy with index 2 is enough to make Read fail.
    table.trophy.Add().index = 2;
    EXPECT_FALSE(players.Read(FileOf(table)));
}

TEST(ItemConfigManager, IndexesExpressionsAndMapSkins) {
    ItemConfigVO table;
    // The ids go in unsorted and come out in rising order. 305 and 301 are both marked as default,
    // and the lower one is the answer although 305 was added first.
    for (const int32_t id : {305, 301, 303}) {
        ExpressionInfo& expression = table.expression.Add(id);
        expression.id = id;
        expression.type = 2;
        MapSkinConfigVO& skin = table.map_skin.Add(id);
        skin.id = id;
        skin.is_default = id == 303 ? 0 : 1;
    }
    table.item.Add(1).knapsack_use = {9};
    table.item.Add(2).knapsack_use = {9, 4};
    ItemConfigManager items;
    ASSERT_TRUE(items.Read(FileOf(table)));
    EXPECT_EQ(items.GetEmojiIdsByType(2), (std::vector{301, 303, 305}));
    EXPECT_EQ(items.GetDefaultMapSkinId(), 301);
    // Use 4 stands only in the second place of item 2's list, so the whole list has to be
    // searched.
    EXPECT_EQ(items.GetItemInfoByUse(0, 4), items.GetItemInfoByID(2));
    EXPECT_EQ(items.GetMapSkinMaxLevel(), 1);
}

TEST(PlaywithConfigManager, FindsTheChatBackground) {
    PlayWithConfigVO table;
    table.play_with_ornament.Add(5).effect = "clouds";
    PlaywithConfigManager ornaments;
    ASSERT_TRUE(ornaments.Read(FileOf(table)));
    // Each pair is a type and an ornament's id. Type 8 leads to the effect of row 5, and type 7
    // with the same id gives an empty text.
    EXPECT_EQ(ornaments.GetChatBgByType({{8, 5}}), "clouds");
    EXPECT_EQ(ornaments.GetChatBgByType({{7, 5}}), "");
}

}  // namespace
}  // namespace game
