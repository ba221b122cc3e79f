#pragma once

#include <cstdint>
#include <optional>

#include "engine/math/vector.h"

namespace game {

// Where somebody is seen, be it an enemy, a summon or a hero.
std::optional<engine::Vec3> FootOf(int32_t smid);
// Where he is hit.
std::optional<engine::Vec3> ChestOf(int32_t smid);
// Whose part of the field it is: the nearest pad tells.
bool IsOfBlueTeam(engine::Vec3 place);

}  // namespace game
