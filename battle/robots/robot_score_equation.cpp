#include "battle/robots/robot_score_equation.h"

namespace game {

using engine::Fixed;

namespace {

// The nearer, the more.
Fixed Danger(Fixed enemy_dist) {
    return 1 / (20 * enemy_dist);
}

}  // namespace

Fixed RobotScoreEquation::EquationRefreshStore(const Situation& now) {
    const int32_t crowds = now.enemy_count / 30;
    return now.base_score * (crowds + Danger(now.enemy_dist)) * Fixed::Of("0.7");
}

Fixed RobotScoreEquation::EquationPopulationLvUP(const Situation& now) {
    return now.base_score * engine::Pow(now.population - now.population_limit, 2);
}

Fixed RobotScoreEquation::Equation_Challenge(const Situation& now) {
    return Fixed(now.base_score) * 3 / (now.enemy_count + Danger(now.enemy_dist));
}

}  // namespace game
