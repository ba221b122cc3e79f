#include "battle/modes/crystal.h"

#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"

namespace game {

void Crystal::TakeDamage(int32_t damage) {
    const int32_t own_player = BattleUserDBManager::Instance().current_session_id;
    left -= damage;
    StatisticsManager::Instance().SetPlayerHP(own_player, true, left, total);
    EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(own_player).Queue();
}

}  // namespace game
