#pragma once

#include <cstdint>

#include "base/fixed_array.h"

namespace game {

struct EnemySpawn;
struct EnemyVO;

// A field without paths. Enemies come from somewhere on one of its sides, 0 to 3, or out of its middle, 4,
// and go straight ahead.
inline constexpr int32_t free_field_side = 41;       // map units from its middle
inline constexpr int32_t free_field_half_front = 8;  // of the part of a side from which they come
void ComeFromSide(int32_t side, const EnemyVO& enemy, EnemySpawn& spawn);
// One player for each side, in turn.
tolvi::FixedArray<int32_t> OwnerOfSide(int32_t side);

}  // namespace game
