#include "battle/modes/pve_data.h"

#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/statistics/statistics_manager.h"

namespace game {

void PveGameDataInBattleManager::Init(const BattleStart& start) {
    InitCardPool(CardPools::RedCards::AtOnce);
    InitPet(BattleUserDBManager::Instance().current_session_id, *start.map);
    Start(start.game_mode, start.battle_level, 1, start.season_heroes);
}

void PveGameDataInBattleManager::Gameover(bool is_blue_win) {
    if (!End()) return;
    StatisticsManager& statistics = StatisticsManager::Instance();
    statistics.SetDataWhenBattleResult();
    statistics.SetMVP(BattleUserDBManager::Instance().current_session_id);
    EVENT_DEFINE::PVE_BATTLE_RESULT.Raise(is_blue_win);
}

}  // namespace game

INSTANCE(game::PveGameDataInBattleManager)
