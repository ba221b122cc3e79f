#pragma once

#include <memory>
#include <set>
#include <string>

#include "engine/scene/operation.h"

namespace game {

// The models that the battle of the BattleConfigManager is going to need: those of its enemies and of what
// can be summoned.
std::set<std::string> UnitsOfBattle();

// Has these models ready before anybody shows them, some in each frame.
std::shared_ptr<engine::Operation> PrepareUnits(std::set<std::string> keys);

}  // namespace game
