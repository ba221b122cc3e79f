/*
 * Walks the codes from 0 to 199999 and checks that a mode has a row exactly when ModeFamily gives
 * it a family, and that the row has tables, a known settlement and a name no other row uses.
 */
#include "battle/loop/mode_rows.h"

#include <gtest/gtest.h>
#include <set>

#include "battle/loop/mode_family.h"

namespace game {
namespace {

TEST(ModeRows, EveryModeHasOne) {
    std::set<std::string_view> names;
    constexpr int32_t above_all = 200000;
    for (int32_t code = 0; code < above_all; ++code) {
        const auto mode = static_cast<GameMode>(code);
        const ModeRow* row = FindModeRow(mode);
        ASSERT_EQ(row != nullptr, ModeFamily::Of(mode) != 0) << code;
        if (!row) continue;
        EXPECT_EQ(row->mode, mode);
        EXPECT_TRUE(names.insert(row->name).second) << row->name;
        EXPECT_NE(row->tables, nullptr) << row->name;
        EXPECT_NE(FindSettlement(row->settlement.state), nullptr) << row->name;
    }
    EXPECT_EQ(FindModeRow(GameMode::ylqy), nullptr);
    EXPECT_EQ(FindSettlement("GAME_STATE_MAIN"), nullptr);
}

}  // namespace
}  // namespace game
