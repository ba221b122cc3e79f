#pragma once

#include <memory>
#include <set>
#include <string>

#include "engine/scene/operation.h"

namespace game {

// Keys of the models that the battle of the BattleConfigManager is going to need: enemies, and whoever can be
// summoned.
std::set<std::string> UnitsOfBattle();

// Makes these models before they are seen, some in each frame.
std::shared_ptr<engine::Operation> LoadEcsPrefab(std::set<std::string> keys);

}  // namespace game
