#include "app/tutorials/step_cursor.h"

#include <algorithm>
#include <utility>

namespace game {

void StepCursor::GoTo(int32_t step, float delay) {
    if (next_step_id != none) return;
    current_step_id = none;
    next_step_id = step;
    next_step_delay = delay;
}

int32_t StepCursor::TakeDue(float passed) {
    if (next_step_id == none) return none;
    next_step_delay -= passed;
    return next_step_delay > 0 ? none : std::exchange(next_step_id, none);
}

bool StepCursor::Begin(int32_t step) {
    if (std::ranges::find(begun_, step) != begun_.end()) return false;
    begun_.push_back(step);
    current_step_id = step;
    return true;
}

}  // namespace game
