#include "battle/loop/battle_setting_manager.h"

#include "battle/loop/battle_sync_frame_manager.h"

namespace game {

bool BattleSettingManager::IsLive() {
    return !BattleSyncFrameManager::Instance().IsChaseFrame();
}

}  // namespace game

INSTANCE(game::BattleSettingManager)
