#pragma once

#include "battle/units/unit_records.h"

namespace game {

// A summoned fighter hits its target: at once when it stands beside it, else by a bullet, and some hit others
// of their hero's targets too.
void ActionAttackTarget(const SummonSoliderConfigComponent& config, const SummonSoliderData& data);

}  // namespace game
