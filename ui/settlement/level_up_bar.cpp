#include "ui/settlement/level_up_bar.h"

#include <algorithm>
#include <cmath>

namespace game {

std::vector<HeroLvUpVO> LevelUpSteps(int32_t level, int64_t exp, int64_t gained, int32_t first_level,
                                     const std::function<int32_t(int32_t level)>& need) {
    if (exp >= gained) return {{level, level, exp - gained, exp, need(level)}};
    std::vector<HeroLvUpVO> steps = {{level, level, 0, exp, need(level)}};
    int64_t rest = gained - exp;
    for (int32_t below = level - 1; below >= first_level && rest > 0; --below) {
        const int32_t full = need(below);
        steps.push_back({below, below + 1, std::max<int64_t>(full - rest, 0), full, full});
        rest -= full;
    }
    std::reverse(steps.begin(), steps.end());
    return steps;
}

bool LevelUpBar::Advance(float seconds) {
    if (steps_.empty() || IsOver()) return false;
    time_ += seconds;
    return true;
}

const HeroLvUpVO& LevelUpBar::Step() const {
    static constexpr HeroLvUpVO none;
    if (steps_.empty()) return none;
    return steps_[std::min(static_cast<size_t>(time_ / seconds_a_step), steps_.size() - 1)];
}

int32_t LevelUpBar::Level() const {
    return IsOver() ? Step().target_level : Step().current_level;
}

int64_t LevelUpBar::Exp() const {
    const HeroLvUpVO& step = Step();
    if (IsOver()) return step.target_exp;
    const double share = std::fmod(time_, seconds_a_step) / seconds_a_step;
    return step.current_exp +
           static_cast<int64_t>(static_cast<double>(step.target_exp - step.current_exp) * share);
}

float LevelUpBar::Share() const {
    const int32_t need = Step().need_exp;
    return need > 0 ? std::min(static_cast<float>(Exp()) / static_cast<float>(need), 1.0f) : 1;
}

}  // namespace game
