#pragma once

#include <cstdint>

#include "battle/players/player_items.h"

namespace game {

class PlayerInGameVO;
struct BlackStoreVO;

// What equipment costs a player, and what it brings him. The currency of a purchase stands in the row.
struct EquipmentPrices {
    static int32_t Sale(const PlayerInGameVO& player, const PlayerInBattleEquipmentVO& item);  // in gold
    static int32_t Box(const PlayerInGameVO& player, const BlackStoreVO& box);
    static int32_t Item(const PlayerInGameVO& player, const BlackStoreVO& row);
};

}  // namespace game
