/*
 * Declares the training actions, which take the session id first and answer with a Refusal, where
 * none means the request was carried out. Some take a session id only to fit the common shape and
 * don't use it.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/refusal.h"

namespace game {

// What players may do only in training, where nothing has a price.
namespace InGameShopManager {

Refusal TrainAddGold(int32_t session_id, int32_t count);
Refusal TrainAddSoul(int32_t session_id, int32_t count);
Refusal TrainBuyHero(int32_t session_id, int32_t skin_id);
Refusal TrainBuyEquipment(int32_t session_id, int32_t equipment_id);
Refusal TrainBuyAlchemyEquipment(int32_t session_id, int32_t equipment_id);
Refusal TrainHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star, int32_t ditai_index,
                          const std::vector<int32_t>& equips);
Refusal TrainMakeEnemy(int32_t session_id, int32_t wave_index, int32_t game_level);  // -1: all waves
// Both names are references to TrainMakeEnemy, so a change to it reaches them too.
inline constexpr auto& EndlessTrainMakeEnemy = TrainMakeEnemy;
inline constexpr auto& BSYZTrainMakeEnemy = TrainMakeEnemy;
Refusal PvpTrainMakeEnemy(int32_t session_id, int32_t wave_index);
Refusal TrainKillAllEnemy(int32_t session_id);
Refusal TrainClearDamageRecord(int32_t session_id);

}  // namespace InGameShopManager

}  // namespace game
