#pragma once

#include <cstdint>

#include "battle/players/player_items.h"

namespace game {

class PlayerInGameVO;

// What equipment brings a player, in gold.
struct EquipmentPrices {
    static int32_t Sale(const PlayerInGameVO& player, const PlayerInBattleEquipmentVO& item);
};

}  // namespace game
