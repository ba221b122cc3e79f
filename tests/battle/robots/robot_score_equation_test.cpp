#include "battle/robots/robot_score_equation.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Fixed;

TEST(RobotScoreEquation, WeighsTheEnemiesAndTheRoomThatIsLeft) {
    using namespace RobotScoreEquation;
    // 65 enemies are two crowds, and the nearest one adds 1 / 4.
    const Situation now{.base_score = 8,
                        .enemy_count = 65,
                        .population = 3,
                        .population_limit = 10,
                        .enemy_dist = Fixed::Of("0.2")};
    const auto expect = [](Fixed score, double expected) { EXPECT_NEAR(score.ToDouble(), expected, 1e-6); };
    expect(EquationRefreshStore(now), 8 * 2.25 * 0.7);
    expect(EquationPopulationLvUP(now), 8 * 49);
    expect(Equation_Challenge(now), 24 / 65.25);
    expect(Equation_ChallengeEquip(now), 24 / 65.25);
}

}  // namespace
}  // namespace game
