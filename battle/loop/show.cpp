#include "battle/loop/show.h"

#include "battle/loop/battle_sync_frame_manager.h"

namespace game {

bool IsShownLive() {
    const BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    // The main thread hears a moment later that frames are missing.
    return BattleUserDBManager::Instance().IsShowEffect() && !frames.IsChaseFrame() &&
           frames.state() == SyncFrameState::NORMAL;
}

}  // namespace game
