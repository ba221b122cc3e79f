/*
 * Checks positions along paths, the flat list that holds all paths of a map, the ways between
 * cities and the limits of the behaviour trees. Path() builds straight lines whose x values number
 * the points, so a result names the point it came from. The path tests work on these directly,
 * while the two managers get their tables through FileOf and Read.
 */
#include <gtest/gtest.h>

#include "config/managers/battles/map_data_config_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/battles/path_points.h"
#include "config/managers/lobby/alliance_war_map_config_manager.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec3;

// Makes count points with x running from first upwards and the other coordinates at 0. A different
// first keeps the points of several paths apart.
PathPointConfig Path(int32_t count, int32_t first = 0) {
    PathPointConfig path;
    for (int32_t i = 0; i < count; ++i) path.points.push_back({Fixed(first + i), 0, 0});
    return path;
}

TEST(PathPoints, StepFromPointToPoint) {
    // 100 points make one unit of length, so 250 points are 2.5. The same rate turns 0.025 into
    // 2.5 points, which is cut to point 2 with nothing blended in between. Values beyond the end
    // stay on the last point, and a path without points gives the zero vector.
    EXPECT_EQ(LengthOf(Path(250)), Fixed::Of("2.5"));
    EXPECT_EQ(GetPosition(Path(5), Fixed::Of("0.025")).x, 2);
    EXPECT_EQ(GetPosition(Path(5), 10).x, 4);
    EXPECT_EQ(GetPosition(Path(0), 1), FixedVec3());
    EXPECT_EQ(GetPositionByPercent(Path(5), Fixed::Of("1.5")).x, 4);
}

TEST(CustomMapPointsData, HoldsAllPathsInOneList) {
    MapDataConfigVO map;
    // Keys and values are two lists matched by position, so the names have to be added in the
    // order in which the paths are assigned below.
    map.paths.Open().keys->Add("first");
    map.paths.Open().keys->Add("second");
    *map.paths.Open().values = {Path(3, 10), Path(2, 20)};
    const CustomMapPointsData points(map);
    // Two leading entries, one per path, then 3 + 2 points make 7. A leading entry starts with the
    // position of the path's first point and its number of points: the second path begins at 5 and
    // has 2. The query maps a name to its leading entry, not to a point.
    ASSERT_EQ(points.path_array.size(), 7u);
    EXPECT_EQ(points.path_array[0], (FixedVec3{2, 3, 2}));
    EXPECT_EQ(points.path_array[1], (FixedVec3{5, 2, 2}));
    EXPECT_EQ(points.path_array[5].x, 20);
    EXPECT_EQ(*points.path_array_query.Find("second"), 1);
}

TEST(AllianceWarMapConfigManager, WalksBothWays) {
    AllianceWarMapDataConfigVO file;
    // Each way is stored once, under one direction, and the numbers are chosen so that the paths
    // do not overlap: 0 to 9 here and 50 to 54 for the other.
    file.paths["1_5"] = Path(10);
    file.paths["2_5"] = Path(5, 50);
    AllianceWarMapConfigManager map;
    EXPECT_FALSE(map.HasData());
    ASSERT_TRUE(map.Read(FileOf(file)));
    // The reverse way uses the same points, so a quarter of the way from 5 to 1 is the place three
    // quarters along from 1 to 5. Shares outside 0 to 1 stop at the ends, and cities without a
    // path give no position.
    EXPECT_EQ(map.GetCityPos(5, 1, 0.25f)->x, map.GetCityPos(1, 5, 0.75f)->x);
    EXPECT_EQ(map.GetCityPos(1, 5, -0.2f)->x, 0);
    EXPECT_EQ(map.GetCityPos(1, 5, 1.7f)->x, 9);
    EXPECT_FALSE(map.GetCityPos(1, 2, 0));
    // 1 to 5 adds ten points, 5 to 2 adds the five points of "2_5" backwards, from 54 down to 50,
    // and 2 to 77 has no path and adds none.
    const std::vector<FixedVec3> route = map.GetCityPaths(std::vector{1, 5, 2, 77});
    ASSERT_EQ(route.size(), 15u);
    EXPECT_EQ(route[10].x, 54);
    EXPECT_EQ(route[14].x, 50);
}

TEST(ParallelBehaviorConfigManager, KnowsWhatItsTreesRemember) {
    PBehaveManagerVO file;
    for (const int32_t count : {3, 7, 5}) file.trees.Add().key_count = count;
    file.dialog_ids = {"a", "b", "c", "d"};
    ParallelBehaviorConfigManager trees;
    ASSERT_TRUE(trees.Read(FileOf(file)));
    EXPECT_EQ(trees.blackboard_bucket_max_size(), 7);
    EXPECT_EQ(trees.TryGetDialgId(1), "b");
    // A negative number below -1 is read without its sign, so -3 finds position 3. -1 means none
    // and must not become 1; the smallest int32_t, which has no positive counterpart, has to give
    // nothing as well.
    EXPECT_EQ(trees.TryGetDialgId(-3), "d");
    for (const int32_t none : {-1, 4, INT32_MIN, INT32_MAX}) EXPECT_EQ(trees.TryGetDialgId(none), "");

    // Reading a smaller file replaces the trees, but the largest key count stays at 7. It only
    // goes up over the life of the manager, and is not the maximum of the current file.
    PBehaveManagerVO smaller;
    smaller.trees.Add().key_count = 4;
    ASSERT_TRUE(trees.Read(FileOf(smaller)));
    EXPECT_EQ(trees.manager_vo().trees.Count(), 1u);
    EXPECT_EQ(trees.blackboard_bucket_max_size(), 7);
}

}  // namespace
}  // namespace game
