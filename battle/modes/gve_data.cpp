#include "battle/modes/gve_data.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_game_event_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/wave_events.h"

namespace game {

void GVEGameDataInBattleManager::Init(const BattleStart& start) {
    CoopData::Init(start);
    InitPet(BattleUserDBManager::Instance().current_session_id, *start.map);
}

bool GVEGameDataInBattleManager::HasWaves() const {
    return game_mode_ != GameMode::tutorial && game_mode_ != GameMode::train;
}

void GVEGameDataInBattleManager::FrameUpdate() {
    if (HasWaves()) CoopData::FrameUpdate();
}

void GVEGameDataInBattleManager::OnWaveStart(int32_t wave, int32_t time_index) {
    constexpr int32_t low_resources_tip = 9;
    CoopData::OnWaveStart(wave, time_index);
    BattleGameEventManager::Instance().SetWave(wave);
    if (wave != BattleConfigManager::Instance().GetLowResourcesWave()) return;
    Show(EVENT_DEFINE::COMMON_ANI_ONCE_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
         low_resources_tip, wave);
}

void GVEGameDataInBattleManager::QuitGame() {
    if (!End()) return;
    const bool is_win = !HasWaves();
    EVENT_DEFINE::GVE_BATTLE_RESULT.Raise(
        {.is_quit = true,
         ._quit_type = is_win ? GVE_BATTLE_RESULTVO::LEFT_TRAINING : GVE_BATTLE_RESULTVO::LEFT,
         ._result = ResultOf(is_win)});
}

void GVEGameDataInBattleManager::Tell(const C2S_SendGVEBattleResult& result) const {
    EVENT_DEFINE::GVE_BATTLE_RESULT.Raise({._result = result});
}

}  // namespace game

INSTANCE(game::GVEGameDataInBattleManager)
