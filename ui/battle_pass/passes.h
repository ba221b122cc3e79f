#pragma once

#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "config/managers/lobby/battle_pass_config_manager.h"

// The pass of the season and that of the player, for all screens of the battle pass.
namespace game {

inline const BattlePassSimpleInfo& PassOfPlayer() {
    return Store<Offers>().user_battle_pass_info.simple_info;
}
inline const BattlePassConfigVO& PassOfSeason() {
    return BattlePassConfigManager::Instance().GetBattlePassConfigVO();
}

}  // namespace game
