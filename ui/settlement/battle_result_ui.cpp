#include "ui/settlement/battle_result_ui.h"

#include "app/services/sound_play_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/templates/fields.h"
#include "ui/settlement/settlement_events.h"

namespace game {

FIELDS(BattleResultUI, win_effect, lose_effect, close_gob, btn_close);

namespace {

struct Animations {
    const char* comes;
    const char* stays;
};
Animations AnimationsOfBattle() {
    if (BattleUserDBManager::Instance().userDB.is_bsyz()) return {"animation5", "animation6"};
    return {"animation", "animation2"};
}

}  // namespace

void BattleResultUI::Open(bool is_win) {
    constexpr int32_t fanfare = 322, lament = 323;
    Object().SetActive(true);
    btn_close->SetInteractable(false);
    close_gob.SetActive(false);
    win_effect.SetActive(is_win);
    lose_effect.SetActive(!is_win);
    // A skipped battle ends without a sound.
    if (BattleUserDBManager::Instance().IsShowEffect()) {
        SoundPlayManager::Instance().PlayFunctionSound(is_win ? fanfare : lament);
    }
    const Widget<engine::Figure>& effect = is_win ? win_effect : lose_effect;
    effect->ClearTracks();
    effect->Play(AnimationsOfBattle().comes).completed.Add(Bind<&BattleResultUI::Stay>(this));
}

void BattleResultUI::Stay() {
    (win_effect.Active() ? win_effect : lose_effect)->Play(AnimationsOfBattle().stays, engine::Wrap::Loop);
    close_gob.SetActive(true);
    EVENT_DEFINE::BUTTON_CONTINUE_PLAY_ANIMATION_OVER.Raise();
}

}  // namespace game
