#pragma once

#include <cstdint>

#include "base/concurrent_list.h"

namespace game {

// What a pet wears.
struct BattlePetEquipVO {
    int32_t base_trigger_id = -1;  // -1 none
    int32_t trigger_id = -1;       // -1 none

    bool operator==(const BattlePetEquipVO&) const = default;
};

// The pet that a player has brought along.
class PlayerPetInGameVO {
  public:
    tolvi::ConcurrentList<BattlePetEquipVO> equip_list;
    tolvi::ConcurrentList<int32_t> equip_suit_buff_list;  // triggers
};

}  // namespace game
