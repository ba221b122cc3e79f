#include "app/battles/clear_battle.h"

#include "app/services/scene_object_pool_manager.h"
#include "app/services/sound_play_manager.h"
#include "base/async_action_manager.h"
#include "base/invoke_delegate_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "ui/battle/battle_stage.h"

namespace game {

void ClearBattle() {
    // First whoever changes or shows the battle, then what they work with.
    LocalServerManager::Instance().Stop();
    BattleSyncFrameManager::Instance().Stop();
    BattleStage::Instance().Clear();
    tolvi::AsyncActionManager::Instance().Clear();
    tolvi::InvokeDelegateManager::Instance().Clear();
    SceneObjectPoolManager::Instance().Clear();
    SoundPlayManager::Instance().Clear();
    MapDataConfigManager::Instance().Clear();
    BattleConfigManager::Instance().Clear();
    BattleUserDBManager::Instance().ClearButtonFunction();
}

}  // namespace game
