#include "ui/battle/field/path_instance.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Fixed;
using engine::Vec3;

TEST(PathInstance, PassesItsPointsAtAnEvenSpeed) {
    PathInstance path;
    path.AddPos(std::vector<Vec3>{{0, 0, 0}, {1, 0, 0}, {4, 0, 0}, {10, 0, 0}});
    EXPECT_NEAR(path.GetLength(), 10, 0.01);
    EXPECT_LT(Distance(path.GetPositionByTime(1.0f / 3), {1, 0, 0}), 0.001f);
    const PathsConfig shared = path.ConvertTOEcs();
    for (const float dist : {0.0f, 2.5f, 5.0f, 9.0f, 10.0f, 12.0f}) {
        const float x = std::min(dist, 10.0f);
        EXPECT_NEAR(path.GetPosition(dist).x, x, 0.05) << dist;
        EXPECT_NEAR(shared.GetPosition(Fixed(static_cast<int>(dist * 2)) / 2).x.ToFloat(), x, 0.05) << dist;
    }
    for (const auto& [part, time] :
         {std::pair(-0.2f, 0.0f), std::pair(0.0f, 0.0f), std::pair(1.0f, 1.0f), std::pair(1.5f, 1.0f)}) {
        EXPECT_EQ(path.ConvertToConstantPathPerc(part), time) << part;
    }
}

TEST(PathInstance, MayHaveNoWay) {
    PathInstance path;
    EXPECT_EQ(path.GetPosition(3), Vec3());
    path.AddPos(std::vector<Vec3>{{4, 0, 2}});
    EXPECT_EQ(path.GetPosition(3), Vec3(4, 0, 2));
    EXPECT_EQ(PathsManager::Instance().GetPoint("unknown", 1), Vec3());
}

}  // namespace
}  // namespace game
