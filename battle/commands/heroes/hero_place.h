#pragma once

#include <cstdint>
#include <vector>

#include "battle/commands/actor.h"
#include "config/records/heroes.h"

namespace game {

// Whether the player may place this hero there now: the pad is free, and there is room for the hero.
Refusal WhyNotPlace(const Actor& actor, int32_t skin_id, int32_t ditai_index);
// Tells the screens of a new hero.
void ShowPlaced(const Actor& actor, int32_t hero_smid, const HeroDataVO& config, int32_t ditai_index);

// How the players of modes without a shop place heroes and take them back.
namespace InGameShopManager {

Refusal PveGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
Refusal StoryGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
Refusal StoneGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
Refusal TowerGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index);
Refusal PveHerosGoBattleFromBackPack(int32_t session_id,
                                     const std::vector<int32_t>& heroes_and_pads);  // in turn
Refusal StoryPutBattleHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star,
                                   int32_t ditai_index, const std::vector<int32_t>& equips);
Refusal JSKPHerosGoBattleFromBackPack(int32_t session_id);
Refusal JskpEnemyGoBattleFromEnemyBackPack(int32_t session_id, int32_t smid, int32_t door_index);
Refusal PveSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
Refusal StorySellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
Refusal StoneSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);
Refusal TowerSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id);

}  // namespace InGameShopManager

}  // namespace game
