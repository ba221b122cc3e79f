#pragma once

#include <string_view>

#include "base/game_event_manager.h"
#include "battle/loop/battle_user_db_manager.h"

namespace game {

// Tells the screens in the next frame of the main thread, unless nothing is shown of this battle.
template <class... Arguments>
void Show(std::string_view event, const Arguments&... arguments) {
    if (!BattleUserDBManager::Instance().IsShowEffect()) return;
    tolvi::GameEventManager::Instance().DispatchEventASync(event, arguments...);
}

}  // namespace game
