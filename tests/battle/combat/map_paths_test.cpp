#include "battle/combat/physics/map_paths.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec3;

TEST(MapPaths, PointsByDistance) {
    // A first path of 250 points, a loop of 400, and one that leads out of the table.
    std::vector<FixedVec3> table = {{3, 250, 3}, {253, 400, 3}, {600, 400, 3}};
    for (int32_t i = 0; i < 650; ++i) table.push_back({i, 0, 0});
    const MapPaths paths(table, {{"once", 0}, {"loop", 1}, {"broken", 2}});
    EXPECT_EQ(paths.GetCustomPathKey("loop"), 1);
    EXPECT_EQ(paths.GetCustomPathKey("empty"), -1);
    EXPECT_EQ(paths.GetCustomPathKey("who"), -1);

    EXPECT_EQ(paths.GetPathLength(0), Fixed::Of("2.5"));
    EXPECT_LT(paths.GetWalkLength(0), paths.GetPathLength(0));
    EXPECT_FALSE(paths.IsDistInLoop(0, Fixed::Of("2.5")));
    EXPECT_TRUE(paths.IsDistInLoop(0, Fixed::Of("2.75")));
    const auto at = [&](Fixed dist, bool is_loop_move) {
        return paths.GetMapPathPoint(0, 1, is_loop_move, dist).x.ToInt();
    };
    EXPECT_EQ(at(0, false), 0);
    EXPECT_EQ(at(Fixed::Of("2.5"), false), 249);
    EXPECT_EQ(at(3, false), 249);
    EXPECT_EQ(at(Fixed::Of("3.25"), true), 250 + 75);
    EXPECT_EQ(at(Fixed::Of("5.25"), true), 250 + 25);  // the loop starts again after the first path's length
    EXPECT_EQ(paths.GetPathPoints(0, -1), FixedVec3());

    for (const int32_t unknown : {-1, 2, 3, 1000}) {
        EXPECT_EQ(paths.GetPathLength(unknown), 0);
        EXPECT_EQ(paths.GetPathPoints(unknown, 1), FixedVec3());
        EXPECT_FALSE(paths.IsDistInLoop(unknown, 1));
    }
    EXPECT_EQ(MapPaths().GetMapPathPoint(0, 1, true, 5), FixedVec3());
}

}  // namespace
}  // namespace game
