#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/players/player_items.h"
#include "battle/players/refusal.h"
#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;
struct Actor;

// Anima stones, and the magic formations that they fill: a hero who wears one makes those around it stronger.
namespace InGameShopManager {

Anima CreatAnima(int32_t anima_config_id);   // null for an unknown one
Anima CreatAnimaByQuality(int32_t quality);  // by chance
// What a boss leaves for the player on whose side it walked.
void AlchemyEquipBossDropAnima(int32_t enemy_owner_session_id, const std::string& enemy_config_id,
                               engine::FixedVec3 pos);

// Two stones become one: first the same ones, then those of one level.
Refusal AutoSynthesisAnima(int32_t session_id, const std::vector<int32_t>& sell_ids);
// There they stay.
Refusal PutAnimaIntoMagicFormation(int32_t session_id, int32_t sm_id, int32_t magic_formation_id,
                                   int32_t index);
// Only a full one.
Refusal LoadMagicFormationToHero(int32_t session_id, int32_t hero_sm_id, int32_t magic_formation_id);

}  // namespace InGameShopManager

// When the hero leaves the field.
void TakeOffMagicFormation(const Actor& actor, BasicHero& hero);

}  // namespace game
