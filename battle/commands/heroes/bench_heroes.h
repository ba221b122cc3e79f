#pragma once

#include <cstdint>

#include "battle/players/refusal.h"
#include "config/constants/game_mode.h"

namespace game {

// What players do with the heroes from their bench: place and merge them, move them, and sell them again.
namespace InGameShopManager {

Refusal GoBattleFromBackPack(int32_t session_id, int32_t backpack_index, int32_t ditai_index);
Refusal SellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
Refusal SellAllHero(int32_t session_id);
Refusal LevelUpInBattleAndBackPack(int32_t session_id, int32_t backpack_index,
                                   int32_t hero_in_battle_field_index);
int32_t StarsOfCard(GameMode mode);  // that it brings the hero
Refusal LevelUpBattleAndBattle(int32_t session_id, int32_t level_up_hero_smid, int32_t destory_hero_smid);
Refusal ChangeHeroPositionInBattle(int32_t session_id, int32_t hero_smid, int32_t ditai_index);
inline constexpr auto& EndlessSellHeroFromBattle = SellHeroFromBattle;
inline constexpr auto& EndlessLevelUpBattleAndBattle = LevelUpBattleAndBattle;

}  // namespace InGameShopManager

}  // namespace game
