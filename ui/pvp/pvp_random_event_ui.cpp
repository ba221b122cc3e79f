#include "ui/pvp/pvp_random_event_ui.h"

#include <algorithm>

#include "app/game.h"
#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(RandomEventItem, chosen_gob, icon, event_text);
FIELDS(PvpRandomEventUI, events, In(result_gob, name_text, desc_text), txt_progress, logo_state_scroll);
FIELDS(PvpEventCanvasUI, pvpRandomEventUI);

namespace {

const RandomConfigDataVO* EventOf(int32_t id) {
    return RandomEventConfigManager::Instance().GetRandomConfigDataVO(id);
}

}  // namespace

void RandomEventItem::SetData(int32_t event_id) {
    const RandomConfigDataVO* event = EventOf(event_id);
    ShowAsset(icon, FieldOf(event, &RandomConfigDataVO::icon));
    event_text->SetValue(TextOf(FieldOf(event, &RandomConfigDataVO::name)));
    SetChosen(false);
}

bool PvpRandomEventUI::IsFor(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    return row && (row->scene == GameScene::pvp_scene || row->scene == GameScene::angle_and_demon_scene);
}

void PvpRandomEventUI::RollInHall() {
    HallScreens::Open<PvpRandomEventUI>([](PvpRandomEventUI& screen) {
        // Word that a friend begins a battle, perhaps this one, shows anew who wants to be another.
        screen.Object().Parent()->GetOrAdd<engine::StaysInFront>().order = -3;  // behind lessons and messages
        screen.Open(BattleUserDBManager::Instance().userDB.pvp_random_event_id, false);
    });
}

void PvpRandomEventUI::CloseInHall() {
    HallScreens::Close<PvpRandomEventUI>();
}

void PvpRandomEventUI::Open(int32_t pvp_random_event, bool is_result) {
    constexpr int32_t sound = SOUND_DEFINE::function_duizhansuijixiang;
    Object().SetActive(true);
    Restart();
    for (size_t place = 0; place < events.size(); ++place)
        events[place]->SetData(static_cast<int32_t>(place));
    event_ = static_cast<size_t>(std::clamp(pvp_random_event, 0, static_cast<int32_t>(events.size()) - 1));
    const RandomConfigDataVO* event = EventOf(pvp_random_event);
    name_text->SetValue(TextOf(FieldOf(event, &RandomConfigDataVO::name)));
    desc_text->SetValue(TextOf(FieldOf(event, &RandomConfigDataVO::desc)));
    result_gob.SetActive(is_result);
    logo_state_scroll.SetActive(is_result);
    txt_progress.SetActive(is_result);
    is_rolling_ = !is_result;
    rolled_ = 0;
    Light(is_result ? event_ : 0);
    SoundPlayManager::Instance().PlayFunctionSound(sound);
}

void PvpRandomEventUI::Light(size_t place) {
    for (size_t i = 0; i < events.size(); ++i) events[i]->SetChosen(i == place);
}

// The light goes round three times, slower and slower.
void PvpRandomEventUI::OnStep() {
    constexpr double roll = 4;  // seconds
    constexpr size_t rounds = 3;
    GlidingProgressUI::OnStep();
    if (!is_rolling_) return;
    rolled_ = std::min(rolled_ + engine::Runtime::Current().Clock().delta, roll);
    const double left = 1 - rolled_ / roll;
    const auto way = static_cast<double>(rounds * events.size() + event_);
    Light(static_cast<size_t>(way * (1 - left * left * left) + 1e-6) % events.size());
    if (left > 0) return;
    is_rolling_ = false;
    result_gob.SetActive(true);
}

// Only on the way into a battle: this canvas is also shown on the way back.
void PvpEventCanvasUI::OnShow() {
    View::OnShow();
    const Game* game = Game::Instance();
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (game && game->scenes.IsEnteringBattle() && PvpRandomEventUI::IsFor(battle.current_game_mode))
        pvpRandomEventUI->Open(battle.pvp_random_event_id, true);
}

}  // namespace game
