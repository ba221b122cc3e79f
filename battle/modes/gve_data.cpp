#include "battle/modes/gve_data.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_game_event_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/wave_events.h"
#include "config/constants/battle_notice.h"

namespace game {

void GVEGameDataInBattleManager::Init(const BattleStart& start) {
    CoopData::Init(start);
    InitPet(BattleUserDBManager::Instance().current_session_id, *start.map);
}

bool GVEGameDataInBattleManager::HasEnd() const {
    return game_mode_ != GameMode::tutorial && game_mode_ != GameMode::train;
}

void GVEGameDataInBattleManager::FrameUpdate() {
    if (HasEnd()) CoopData::FrameUpdate();
}

void GVEGameDataInBattleManager::OnWaveStart(int32_t wave, int32_t time_index) {
    CoopData::OnWaveStart(wave, time_index);
    BattleGameEventManager::Instance().SetWave(wave);
    if (wave != BattleConfigManager::Instance().GetLowResourcesWave()) return;
    ShowLive(EVENT_DEFINE::COMMON_ANI_ONCE_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             BattleNotice::less_gold, wave);
}

}  // namespace game

INSTANCE(game::GVEGameDataInBattleManager)
