#pragma once

#include <cstdint>

#include "engine/math/fixed.h"

namespace game {

// What robots pay for.
enum class ExpenseStateType : int32_t {
    REFRESH_STORE = 1,
    POPULATION_LEVEL_UP = 2,
    CHALLENGE_GOLD = 3,
    CHALLENGE_EQUIP = 4,
    SELL_CARD = 5,
};

// What it would be worth to them, by formulas. Those who play today decide by the tables of `robot_config`.
namespace RobotScoreEquation {

// The battle as a robot sees it.
struct Situation {
    int32_t base_score = 0;
    engine::Fixed gold;
    int32_t enemy_count = 0;
    int32_t hp = 0;
    int32_t population = 0;
    int32_t population_limit = 0;
    engine::Fixed enemy_dist;
    engine::Fixed formation;
};

engine::Fixed EquationRefreshStore(const Situation& now);
engine::Fixed EquationPopulationLvUP(const Situation& now);
engine::Fixed Equation_Challenge(const Situation& now);
inline engine::Fixed Equation_ChallengeEquip(const Situation& now) {
    return Equation_Challenge(now);
}

}  // namespace RobotScoreEquation

}  // namespace game
