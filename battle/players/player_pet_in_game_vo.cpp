/*
 * Turns what a pet wears into the triggers and buffs of a battle. The first pass stores the
 * triggers of the items and counts the pieces of suits. The second needs those counts complete,
 * because the step that a suit has reached decides which of its triggers is added.
 */
#include "battle/players/player_pet_in_game_vo.h"

#include "battle/players/player_in_game_manager.h"
#include "config/managers/heroes/pet_config_manager.h"

namespace game {

PlayerPetInGameVO::PlayerPetInGameVO(const S2C_BattlePet& pet, const std::vector<S2C_GveEquipBattle>& equips,
                                     int32_t session_id)
    : pet_id(pet.pet_id), session_id(session_id) {
    if (PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id)) player->SetPetBuffData(pet_id);

    const PetConfigManager& table = PetConfigManager::Instance();
    SuitPieces suits;
    for (const S2C_GveEquipBattle& equip : equips) {
        const PetEquipVO* config = equip.id == -1 ? nullptr : table.GetEquipVO(equip.id);
        if (config) {
            equip_list.Add({equip.id, config->base_trigger_id, config->trigger_id});
            if (config->suit_id != -1) ++suits[config->suit_id];
        }
        // Runs for an id of -1 or one without a config too, so custom buffs don't depend on the
        // table.
        SetEquipCustomBuff(equip_custom_buff_dict, equip);
    }
    for (const auto& [suit_id, worn] : suits) {
        const PetEquipSuitVO* suit = table.GetPetEquipSuitVO(suit_id);
        if (suit)
            equip_suit_buff_list.AddRange(ItemAt(suit->trigger_id, ReachedSuitStep(suit->number, worn)));
    }
}

}  // namespace game
