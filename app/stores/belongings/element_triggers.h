#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "config/records/battle_editor.h"

namespace game {

using ElementCards = tolvi::OrderedMap<int32_t, BattleEditorHeroElementCardVO>;  // by slot

// The triggers that a hero's element cards and their accessories start together. One may be there twice. A
// card that the tables don't have counts for nothing.
std::vector<int32_t> GetElementTriggerList(const ElementCards& cards);

}  // namespace game
