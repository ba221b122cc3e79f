#include "ui/battle/training/replay_ui.h"

#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "engine/templates/fields.h"
#include "ui/battle/training/battle_speed.h"

namespace game {

FIELDS(ReplayUI, speed_button);

void ReplayUI::OnShow() {
    constexpr int first = 2;
    BasicUIScreen::OnShow();
    Object().SetActive(IsWatching());
    if (!IsWatching()) return;
    for (size_t i = 0; i < speed_button.size(); ++i)
        Listen(speed_button[i], [this, i] { SetTrainSpeed(battle_speeds[i]); });
    SetTrainSpeed(first);
}

bool ReplayUI::IsWatching() {
    return IsReplay(BattleUserDBManager::Instance().userDB.current_game_mode);
}

void ReplayUI::SetTrainSpeed(int speed) {
    SetBattleSpeed(speed, speed_button);
}

}  // namespace game
