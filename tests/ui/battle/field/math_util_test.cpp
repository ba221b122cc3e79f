#include "ui/battle/field/math_util.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Vec3;

TEST(MathUtil, StepsEndWhereTheyShould) {
    EXPECT_EQ(MathUtil::MoveTowards({0, 0, 0}, {0, 0, 4}, 3), Vec3(0, 0, 3));
    EXPECT_EQ(MathUtil::MoveTowards({0, 0, 0}, {0, 0, 4}, 5), Vec3(0, 0, 4));
    EXPECT_EQ(MathUtil::MoveTowards({1, 1, 1}, {1, 1, 1}, 0), Vec3(1, 1, 1));
}

TEST(MathUtil, FindsARightAngleToAnyDirection) {
    for (const Vec3 direction : {Vec3(0, 0, 1), Vec3(0, 1, 0), Vec3(1, 0, 0), Normalized(Vec3(1, -2, 3))}) {
        const Vec3 other = MathUtil::OrthoNormalVectorFast(direction);
        EXPECT_NEAR(Dot(direction, other), 0, 1e-6f);
        EXPECT_NEAR(Length(other), 1, 1e-6f);
    }
}

}  // namespace
}  // namespace game
