#include "engine/math/quaternion.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

void ExpectNear(Vec3 actual, Vec3 expected, float tolerance = 1e-5f) {
    EXPECT_LE(Distance(actual, expected), tolerance)
        << actual.x << ' ' << actual.y << ' ' << actual.z << " is not " << expected.x << ' ' << expected.y
        << ' ' << expected.z;
}

TEST(Quaternion, FollowsTheAnglesOfTheView) {
    ExpectNear(Quaternion::FromEuler({0, 90, 0}) * Vec3(0, 0, 1), {1, 0, 0});
    ExpectNear(Quaternion::FromEuler({90, 0, 0}) * Vec3(0, 0, 1), {0, -1, 0});
    ExpectNear(Quaternion::FromEuler({0, 0, 90}) * Vec3(1, 0, 0), {0, 1, 0});
    // Roll, then pitch, then yaw: the yaw turns what the pitch has left.
    ExpectNear(Quaternion::FromEuler({90, 90, 0}) * Vec3(0, 1, 0), {1, 0, 0});
}

TEST(Quaternion, EulerAnglesComeBack) {
    for (const Vec3 angles : {Vec3(0, 0, 0), Vec3(30, 200, 350), Vec3(89.4f, 120, 10), Vec3(271, 5, 90)}) {
        ExpectNear(Quaternion::FromEuler(angles).ToEuler(), angles, 0.01f);
    }
}

TEST(Quaternion, LookTurnsForwardAndKeepsUp) {
    for (const Vec3 forward :
         {Vec3(0, 0, 1), Vec3(0, 0, -1), Vec3(1, 0, 0), Vec3(-3, 2, -5), Vec3(0, 1, 0), Vec3(0, -1, 0)}) {
        const Quaternion look = Quaternion::Look(forward);
        ExpectNear(look * Vec3(0, 0, 1), Normalized(forward));
        EXPECT_GE((look * Vec3(0, 1, 0)).y, -1e-5f);
    }
    EXPECT_EQ(Quaternion::Look({}), Quaternion());
}

}  // namespace
}  // namespace engine
