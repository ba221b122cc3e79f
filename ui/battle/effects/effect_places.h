#pragma once

#include <cstdint>
#include <optional>

#include "engine/math/vector.h"

namespace game {

// Where somebody is seen, be it an enemy, a summon or a hero.
std::optional<engine::Vec3> FootOf(int32_t smid);
// Where shots hit somebody.
std::optional<engine::Vec3> ChestOf(int32_t smid);
// On whose side of the field a place lies, by the nearest pad.
bool IsOfBlueTeam(engine::Vec3 place);

}  // namespace game
