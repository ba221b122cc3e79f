#include "engine/math/quaternion.h"

#include "tests/engine/math/near.h"

namespace engine {
namespace {

constexpr Vec3 right = {1, 0, 0};
constexpr Vec3 up = {0, 1, 0};
constexpr Vec3 forward = {0, 0, 1};

void ExpectSameTurn(const Quaternion& a, const Quaternion& b, float tolerance = 1e-5F) {
    for (const Vec3 axis : {right, up, forward}) ExpectNear(a * axis, b * axis, tolerance);
}

TEST(Quaternion, TurnsAsTheViewCountsAngles) {
    ExpectNear(Quaternion::FromEuler({0, 90, 0}) * forward, right);
    ExpectNear(Quaternion::FromEuler({90, 0, 0}) * forward, -up);
    ExpectNear(Quaternion::FromEuler({0, 0, 90}) * right, up);
    // Roll, then pitch, then yaw about the world's up axis.
    ExpectNear(Quaternion::FromEuler({0, 90, 90}) * right, up);
    ExpectNear(Quaternion::FromEuler({90, 90, 0}) * up, right);
    ExpectSameTurn(Quaternion::FromEuler({10, 20, 30}) * Quaternion::FromEuler({10, 20, 30}).Inverse(), {});
}

TEST(Quaternion, GivesItsAnglesBack) {
    for (const Vec3 angles : {Vec3(0, 0, 0), Vec3(30, 200, 350), Vec3(89.4F, 120, 10), Vec3(271, 5, 90)}) {
        ExpectNear(Quaternion::FromEuler(angles).ToEuler(), angles, 0.01F);
    }
    // Straight down, or nearly so, many angles mean the same turn.
    for (const float pitch : {90.0F, 89.9999F, 89.999F, -90.0F, -89.9999F}) {
        const Quaternion turn = Quaternion::FromEuler({pitch, 50, 20});
        ExpectSameTurn(Quaternion::FromEuler(turn.ToEuler()), turn);
    }
    ExpectNear(Quaternion::FromEuler({90, 30, 0}).ToEuler(), {90, 30, 0}, 0.05F);
}

TEST(Quaternion, LooksAlongADirection) {
    for (const Vec3 direction :
         {forward, -forward, right, -right, up, -up, Vec3(-3, 2, -5), Vec3(1e-4F, -9, 0)}) {
        const Quaternion look = Quaternion::Look(direction);
        ExpectNear(look * forward, Normalized(direction));
        EXPECT_GE((look * up).y, -1e-5F);
        EXPECT_NEAR((look * right).y, 0, 1e-5F);
    }
    ExpectNear(Quaternion::Look(forward, right) * up, right);
    EXPECT_EQ(Quaternion::Look({}), Quaternion());
}

TEST(Quaternion, StaysATurnHoweverOftenItIsTurned) {
    const Quaternion step = Quaternion::AngleAxis(0.7F, {1, 2, 3});
    Quaternion turn;
    for (int i = 0; i < 1'000'000; ++i) turn = step * turn;
    EXPECT_NEAR(Length(turn * forward), 1, 1e-5F);
}

}  // namespace
}  // namespace engine
