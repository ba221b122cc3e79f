#pragma once

#include "base/event.h"
#include "battle/loop/battle_user_db_manager.h"

namespace game {

// Tells the screens in the next frame of the main thread, unless nothing is shown of this battle.
template <class Event, class... Arguments>
void Show(const Event& event, const Arguments&... arguments) {
    if (BattleUserDBManager::Instance().IsShowEffect()) event.Queue(arguments...);
}

// Whether the player watches what happens now: not while the battle is skipped, or catches up on frames.
bool IsShownLive();
// The same for what would come too late otherwise, as sounds and animations.
template <class Event, class... Arguments>
void ShowLive(const Event& event, const Arguments&... arguments) {
    if (IsShownLive()) event.Queue(arguments...);
}

}  // namespace game
