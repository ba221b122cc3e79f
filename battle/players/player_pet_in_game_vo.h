#pragma once

#include <cstdint>
#include <vector>

#include "base/concurrent_list.h"
#include "battle/players/hero_info_vo.h"

namespace game {

// What a pet wears.
struct BattlePetEquipVO {
    int32_t equip_id = 0;
    int32_t base_trigger_id = -1;  // -1 none
    int32_t trigger_id = -1;       // -1 none

    bool operator==(const BattlePetEquipVO&) const = default;
};

// The pet that a player has brought along. Filled while the battle is set up, and never changed afterwards.
class PlayerPetInGameVO {
  public:
    PlayerPetInGameVO() = default;
    // After the player, whose heroes get its passive buff.
    PlayerPetInGameVO(const S2C_BattlePet& pet, const std::vector<S2C_GveEquipBattle>& equips,
                      int32_t session_id);

    bool HasPet() const { return pet_id != 0; }

    int32_t pet_id = 0;  // 0 none
    int32_t session_id = 0;
    tolvi::ConcurrentList<BattlePetEquipVO> equip_list;
    tolvi::ConcurrentList<int32_t> equip_suit_buff_list;  // triggers
    EquipCustomBuffs equip_custom_buff_dict;
};

}  // namespace game
