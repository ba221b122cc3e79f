#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/players/player_items.h"
#include "engine/math/fixed_vector.h"

namespace game {

// What players do in a battle. Each operation looks the player up, refuses what is not allowed or not theirs,
// and answers 1 when it did its work. Refused, it answers 0 and has changed nothing: no state, no draw, no
// id.
class InGameShopManager : public tolvi::WorldSingleton<InGameShopManager> {
  public:
    // Heroes of towers. `skin_id` is on the player's bench.
    int32_t TowerGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
    int32_t TowerSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
    int32_t StoneGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
    int32_t StoneSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);

    // What triggers do with the heroes and the equipment of a player.
    int32_t DoMakeHero(int32_t session_id, int32_t hero_config_id, int32_t star, int32_t level,
                       int32_t quality,
                       int32_t ditai_index);  // answers its id
    int32_t DoSwapHero(int32_t hero_smid, int32_t new_hero_skin_id, int32_t new_hero_star);
    int32_t DeleteHero(int32_t session_id, int32_t hero_smid);
    int32_t LevelDownHeroInBattle(int32_t session_id, int32_t hero_smid, int32_t reduce_star);
    int32_t ChangeCardPool(int32_t session_id, int32_t remove_hero_config_id, int32_t new_hero_config_id);
    int32_t PutHeroCardInHand(int32_t session_id, int32_t hero_config_id);
    int32_t PutHeroCardInHandByColor(int32_t session_id, int32_t color);
    Equipment CreatEqipment(int32_t equipment_config_id);  // null for an unknown one
    int32_t DropEquipInGround(int32_t session_id, int32_t equip_config_id, engine::FixedVec3 pos);
    int32_t DropEquipsByEquipLevel(int32_t session_id, const std::vector<int32_t>& equip_level_list,
                                   engine::FixedVec3 pos);

    int32_t UpdateHeroEquipMax(int32_t session_id, int32_t hero_smid, int32_t count);

    // Skills cast by hand.
    bool HandUseSkill(int32_t hero_smid, engine::FixedVec3 pos);
    int32_t SetUseHeroSkillType(int32_t session_id, int32_t hero_smid, int32_t use_skill_type);
    int32_t HandUseSkillToGround(int32_t session_id, int32_t hero_smid, int32_t ditai_index);

    int32_t PetEmoji(int32_t session_id, int32_t emoji_id, int32_t item_id);
};

}  // namespace game
