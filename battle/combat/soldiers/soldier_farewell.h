#pragma once

#include "battle/units/unit_records.h"

namespace game {

void ShowAnimation(int32_t smid, SoliderData::Animation animation, float speed = 1);

// Shows how an enemy goes: it falls, or strikes at the base first when it has arrived there. Side by side
// with others, players see those who bring something only fall.
void ShowFarewell(const EnemyConfigComponent& enemy, engine::FixedVec3 position, bool has_arrived,
                  bool is_duel);

}  // namespace game
