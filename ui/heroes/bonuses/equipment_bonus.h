#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/items_records.h"
#include "ui/heroes/bonuses/bonus_lines.h"

namespace game {

// All that a hero gets from his equipment.
struct EquipmentBonus {
    BonusLines base;                 // by the pieces themselves
    std::vector<std::string> texts;  // of suits, then of what was drawn for the pieces

    static EquipmentBonus Of(int32_t hero, const std::vector<S2C_GveEquip>& worn);
};

}  // namespace game
