#pragma once

#include <string_view>

#include "base/game_event_manager.h"
#include "battle/loop/battle_user_db_manager.h"

namespace game {

// A row of a config table as the argument of an event. It stays for the whole run, so nobody needs a copy.
template <class T>
struct TableRow {
    const T* row;

    const T& operator*() const { return *row; }
    const T* operator->() const { return row; }
};

// Tells the screens in the next frame of the main thread, unless nothing is shown of this battle.
template <class... Arguments>
void Show(std::string_view event, const Arguments&... arguments) {
    if (!BattleUserDBManager::Instance().IsShowEffect()) return;
    tolvi::GameEventManager::Instance().DispatchEventASync(event, arguments...);
}

// Whether the player watches what happens now: not while the battle is skipped, or catches up on frames.
bool IsShownLive();
// The same for what would come too late otherwise, as sounds and animations.
template <class... Arguments>
void ShowLive(std::string_view event, const Arguments&... arguments) {
    if (IsShownLive()) tolvi::GameEventManager::Instance().DispatchEventASync(event, arguments...);
}

}  // namespace game
