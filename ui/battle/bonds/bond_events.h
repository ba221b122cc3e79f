#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"

// What the player has touched in the panel of perks and bonds, to read more of it. It's one of them at a
// time: for the others -1, or "empty", is told.
namespace game::EVENT_DEFINE {

EVENT(GVE_CURRENT_FETTER_ID, std::string)
// The same, with those of the bond's heroes who are on the field.
inline constexpr tolvi::Event<std::string, std::vector<int32_t>> GVE_CURRENT_FETTER_HEROES{
    "GVE_CURRENT_FETTER_ID"};
EVENT(HYKES_CHOOSE_ITEM, int32_t)        // a perk
EVENT(DITAI_EVENT_CHOOSE_ITEM, int32_t)  // something that happens to pads
// Of a player: the hero of a bond whose card is open.
EVENT_FAMILY(GVE_CURRENT_FETTER_HERO, int32_t)

}  // namespace game::EVENT_DEFINE
