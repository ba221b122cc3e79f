#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/fixed.h"

namespace game {

struct MagicFormationVO;

// Where a magic formation lies when a hero wears it: the same for the battle, and for who looks for a good
// place.
namespace FormationPads {

inline constexpr int32_t none = -1;

// The pad below each place of its shape, or none, when its centre is on this one.
std::vector<int32_t> GetMagicFormationDitais(const MagicFormationVO& formation, int32_t centre,
                                             int32_t session_id);

}  // namespace FormationPads

}  // namespace game
