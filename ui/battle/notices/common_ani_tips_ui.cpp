#include "ui/battle/notices/common_ani_tips_ui.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "config/constants/battle_notice.h"
#include "config/constants/sound_define.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

using engine::Area;

FIELDS(CommonAniTipsUI, Hidden(In(tips_animation, icon_mark, txt_desc)));

namespace {

// Notices that don't look like most, which are red, with crossed swords, for two seconds.
constexpr struct Row {
    int32_t type;
    std::string_view icon = "crossed-swords";
    float seconds = 2;
    engine::Color color = engine::Hex(0xff9a90);
} rows[] = {
    {.type = BattleNotice::first_enemies, .icon = "stopwatch", .seconds = 3},
    {.type = BattleNotice::boss, .icon = "crowned-skull"},  // the boss of a wave
    {.type = BattleNotice::gold_boss,
     .icon = "two-coins",
     .seconds = 3},  // a boss who drops gold when he is hit
    {.type = BattleNotice::less_gold, .icon = "two-coins", .seconds = 5},  // less gold from now on
    {.type = BattleNotice::more_souls, .icon = "spectre", .color = engine::look::good},
    {.type = BattleNotice::limited_boss, .icon = "crowned-skull"},  // a boss who has to fall in time
    {.type = BattleNotice::enemies_soon, .seconds = 3},             // enemies come in so many seconds
    {.type = BattleNotice::limited_raid_boss,
     .icon = "crowned-skull",
     .seconds = 3},  // the same boss in raids
    // Who has to fall first in raids, which takes longer to read.
    {.type = BattleNotice::dragons_guards, .seconds = 3},
    {.type = BattleNotice::enemy_with_gold, .icon = "two-coins"},  // somebody with full pockets
    {.type = BattleNotice::clones_protect_king, .seconds = 3},
    {.type = BattleNotice::tasks_begin, .seconds = 3},
    {.type = BattleNotice::clones_fallen, .seconds = 3},
};
constexpr Row usual{.type = 0};

const Row& RowOf(int32_t type) {
    const auto* row =
        std::find_if(std::begin(rows), std::end(rows), [&](const Row& known) { return known.type == type; });
    return row == std::end(rows) ? usual : *row;
}

// The notice of the first enemies also says how the battle is lost.
std::string TipOf(int32_t type) {
    const BattleUserDB& db = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(db.current_game_mode);
    const int32_t limit = battle ? battle->GetEnemyLimit() : 0;
    if (type != BattleNotice::first_enemies) {
        const std::string key = engine::Concat("ANIMATION_TIPS_", type);
        // Some types have no text: they are only counted or heard.
        return tolvi::StringData::Instance().TryGetStringIndex(key) ? TextOf(key) : "";
    }
    if (db.is_jskp()) {
        const int32_t cities = JSKPGameDataInBattleManager::Instance().max_phase() + 1;
        return TextOf("JSKP_FIRST_MONSTERS", {std::to_string(cities)});
    }
    if (battle && IsTraining(db.current_game_mode)) {  // where any number may stay
        const bool has_base = battle->BaseOf(db.is_blue_team).total > 0;
        return TextOf(has_base ? "ENEMIES_COME" : "ENEMIES_TO_TRAIN_WITH");
    }
    if (limit <= 0) return TextOf("ENEMIES_COME");
    return TextOf("ANIMATION_TIPS_3", {std::to_string(limit)});
}

}  // namespace

void CommonAniTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    const int32_t own_id = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::COMMON_ANI_TIPS(own_id), Bind<&CommonAniTipsUI::ShowAnimation>(this));
    Listen(EVENT_DEFINE::COMMON_ANI_ONCE_TIPS(own_id), Bind<&CommonAniTipsUI::ShowTipsOnceOfWave>(this));
    Listen(EVENT_DEFINE::COMMON_ANI_EVERYONE_TIPS, Bind<&CommonAniTipsUI::ShowCountdownTipsAni>(this));
}

void CommonAniTipsUI::OnHide() {
    BasicUIScreen::OnHide();
    engine::StopTween(playing_);
    Hide();
    animation_type_wave_.clear();
    countdown_ = 0;
}

void CommonAniTipsUI::ShowTipsOnceOfWave(int32_t type, int32_t wave) {
    const auto [last, is_new] = animation_type_wave_.try_emplace(type, wave);
    if (!is_new && std::exchange(last->second, wave) == wave) return;
    ShowAnimation(type);
}

void CommonAniTipsUI::ShowCountdownTipsAni() {
    ShowAnimation(BattleNotice::player_left);
}

void CommonAniTipsUI::ShowAnimation(int32_t type) {
    if (type < BattleNotice::first_enemies || type > BattleNotice::last || type == BattleNotice::untold)
        return;
    const std::string text = TipOf(type);
    if (text.empty()) return;
    const Row& row = RowOf(type);
    Show(text, row.icon, row.color, row.seconds);
    if (type != BattleNotice::first_enemies) return;
    countdown_ = 3;
    CancelCall(Bind<&CommonAniTipsUI::CountDown>(this));  // of an earlier countdown
    CountDown();
}

void CommonAniTipsUI::ShowText(std::string_view key, std::string_view icon, engine::Color color,
                               float seconds) {
    Show(TextOf(key), icon, color, seconds);
}

void CommonAniTipsUI::Show(const std::string& text, std::string_view icon, engine::Color color,
                           float seconds) {
    icon_mark->SetSprite({.name = std::string(icon)});
    icon_mark->SetTint(color);
    txt_desc->SetValue(text);
    txt_desc->SetColor(color);
    Play(seconds);
}

void CommonAniTipsUI::CountDown() {
    if (countdown_ == 0) return;
    --countdown_;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_daojishi);
    if (countdown_ > 0) CallLater(1, Bind<&CommonAniTipsUI::CountDown>(this));
}

void CommonAniTipsUI::Play(float seconds) {
    constexpr float comes = 0.15f, goes = 0.3f;
    engine::StopTween(playing_);
    if (!tips_animation) return;
    tips_animation.SetActive(true);
    Area& area = *Area::Of(*tips_animation);
    area.SetOpacity(0);
    tips_animation->SetLocalScale({1.25f, 1.25f, 1});
    playing_ = engine::PlayTween(
        engine::InTurn({engine::Together({engine::FadeTo(area, 1, comes),
                                          engine::ScaleTo(*tips_animation, {1, 1, 1}, comes)}),
                        engine::FadeTo(area, 0, goes).After(seconds)})
            .WhenDone(Bind<&CommonAniTipsUI::Hide>(this)));
}

}  // namespace game
