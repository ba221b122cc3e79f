#include "ui/settlement/battle_result_ui.h"

#include "app/services/sound_play_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BattleResultUI, win_gob, lose_gob, btn_close);

void BattleResultUI::Open(bool is_win) {
    constexpr int32_t fanfare = 322, lament = 323;
    Object().SetActive(true);
    win_gob.SetActive(is_win);
    lose_gob.SetActive(!is_win);
    // A battle that was skipped ends in silence.
    if (BattleUserDBManager::Instance().IsShowEffect()) {
        SoundPlayManager::Instance().PlayFunctionSound(is_win ? fanfare : lament);
    }
}

}  // namespace game
