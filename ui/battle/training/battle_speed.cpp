#include "ui/battle/training/battle_speed.h"

#include <algorithm>

#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"

namespace game {

void SetBattleSpeed(int speed, const std::array<Widget<Button>, battle_speeds.size()>& buttons) {
    BattleUserDBManager::Instance().game_speed = speed;
    LocalServerManager::Instance().SetFrameDelay(speed);
    MarkButton(buttons, static_cast<size_t>(std::ranges::find(battle_speeds, speed) - battle_speeds.begin()));
}

}  // namespace game
