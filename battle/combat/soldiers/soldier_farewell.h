#pragma once

#include "battle/units/unit_records.h"

namespace game {

// Shows how an enemy goes: it falls, or strikes at the base first when it has arrived there.
void ShowFarewell(const EnemyConfigComponent& enemy, engine::FixedVec3 position, bool has_arrived);

}  // namespace game
