#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"

// What the player has touched in the panel of perks and bonds, to read more of it. Only one of them is chosen
// at a time: the events of the others are raised with -1 or "empty".
namespace game::EVENT_DEFINE {

EVENT(GVE_CURRENT_FETTER_ID, std::string)
// The chosen bond, with its heroes who are on the field.
inline constexpr tolvi::Event<std::string, std::vector<int32_t>> GVE_CURRENT_FETTER_HEROES{
    "GVE_CURRENT_FETTER_ID"};
EVENT(HYKES_CHOOSE_ITEM, int32_t)        // a perk
EVENT(DITAI_EVENT_CHOOSE_ITEM, int32_t)  // something that happens to pads
// One event for each player: the hero of a bond whose card is open.
EVENT_FAMILY(GVE_CURRENT_FETTER_HERO, int32_t)

}  // namespace game::EVENT_DEFINE
