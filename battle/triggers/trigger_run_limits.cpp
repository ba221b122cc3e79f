/*
 * Counts how deep trigger graphs nest and how much they do, so that each event comes to an end.
 */
#include "battle/triggers/trigger_run_limits.h"

#include "config/managers/lookup.h"

namespace game {

bool TriggerRunLimits::Enter() {
    if (++depth_ == 1) steps_ = 0;
    if (depth_ <= most_depth) return Step();
    ReportMissing("a trigger graph without an end: too many nodes inside of one another");
    return false;
}

bool TriggerRunLimits::Step(int32_t cost) {
    if (steps_ >= most_steps) return false;
    steps_ += cost;
    // Later steps return above, so this is reported once.
    if (steps_ >= most_steps) ReportMissing("a trigger graph without an end: too many nodes for one event");
    return true;
}

}  // namespace game
