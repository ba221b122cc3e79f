#include "battle/loop/show.h"

#include "battle/loop/battle_sync_frame_manager.h"

namespace game {

bool IsShownLive() {
    return BattleUserDBManager::Instance().IsShowEffect() &&
           !BattleSyncFrameManager::Instance().IsChaseFrame();
}

}  // namespace game
