#include "ui/battle/hud/population_level_button.h"

#include <algorithm>
#include <optional>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/shared_events.h"
#include "config/constants/sound_define.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

FIELDS(PopulationLevelButton,
       Hidden(In(population_level_gob, population_level_up_button, gain_text, current_pop_exp,
                 population_level_up_cost_gold, population_level_up_cost_soul, population_wave_text,
                 Hidden(In(population_level_up_bkg, population_level_up_left)))));

int32_t PopulationLevelButton::GetNextPopUpWave(const PlayerInGameVO& me, const PopulationShop& level) {
    const int32_t exp_a_wave = me.pop_wave_add_exp;
    if (exp_a_wave <= 0) return 0;
    // The wave that has started: the battle's own number is that of the wave announced next.
    return std::max(0, me.current_wave.Get()) +
           (level.exp - me.current_pop_exp + exp_a_wave - 1) / exp_a_wave;
}

void PopulationLevelButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(population_level_up_button, Bind<&PopulationLevelButton::PopulationLevelUp>(this));
    Listen(EVENT_DEFINE::POPULATION_SHOW_LIMIT, Bind<&PopulationLevelButton::SetPopulationLimit>(this));
    Listen(EVENT_DEFINE::POPULATION_LIMIT_TIPS, Bind<&PopulationLevelButton::ShowPopulationLimitTips>(this));
    SetPopulationLimit(false);
}

// Called with true when the player has no room for a hero: marks the button where he gets it.
void PopulationLevelButton::SetPopulationLimit(bool show) const {
    population_level_up_button->SetStyle(show ? Button::Style::Chosen : Button::Style::Plain);
}

void PopulationLevelButton::ShowPopulationLimitTips() const {
    if (!population_level_gob.Active()) return;
    SceneObject& button = *population_level_gob;
    engine::PlayTween(engine::InTurn(
        {engine::ScaleTo(button, {1.2f, 1.2f, 1}, 0.12f), engine::ScaleTo(button, {1, 1, 1}, 0.2f)}));
}

void PopulationLevelButton::OnStep() {
    OwnPlayerView::OnStep();
    constexpr int32_t first_seconds = 450;  // frames
    const bool is_told = next_levelup_wave_ == 0 && TimeUtils::GetCurrentTimeIndex() < first_seconds &&
                         population_level_up_button->Interactable();
    population_level_up_bkg.SetActive(is_told);
    if (is_told) FrameCountdown::On(population_level_up_left)->Until(first_seconds);
}

void PopulationLevelButton::Refresh(const PlayerInGameVO& me) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const BattleHud* hud = BattleHud::Current();
    const std::optional<PlayerInGameVO::PopulationPrice> price = me.NextPopulationPrice();
    const bool is_used =
        BattleUserDBManager::Instance().GetBattleFunctionByType(ButtonFunctionType::POPULATION).state !=
        ButtonFunctionValue::HIDE;
    const int32_t level = me.population_level();
    const PopulationShop* now = config.GetPopulationShopDataByLevel(level);
    population_level_gob.SetActive(hud && now && me.max_population_level > 0 && is_used);
    if (!population_level_gob.Active()) return;
    const bool is_full = !price || config.PoplationIsHighestLevel(level);
    population_level_up_button->SetInteractable(!is_full);
    if (is_full) return ShowFull();
    const PopulationShop* next = config.GetPopulationShopDataByLevel(level + 1);
    if (!next) return population_level_gob.SetActive(false);
    ShowGain(next->population_up - now->population_up);
    current_pop_exp->SetValue(now->exp > 0 ? static_cast<float>(me.current_pop_exp) / now->exp : 1);

    const bool comes_by_itself = hud->Rules().has_population_of_waves;
    SetPopulationWave(comes_by_itself ? GetNextPopUpWave(me, *now) : 0);
    population_wave_text.SetActive(comes_by_itself);
    population_level_up_cost_gold.SetActive(!comes_by_itself && me.add_exp_cost_gold > 0);
    population_level_up_cost_soul.SetActive(!comes_by_itself && me.add_exp_cost_soul > 0);
    population_level_up_cost_gold->Set({BattleCurrencyType::gold, price->gold});
    population_level_up_cost_soul->Set({BattleCurrencyType::soul, price->soul});
}

// Some levels bring no room, they only make better heroes likelier.
void PopulationLevelButton::ShowGain(int32_t room) {
    brings_room_ = room > 0;
    gain_text->SetValue(brings_room_ ? TextOf("ROOM_GROWS", {std::to_string(room)}) : TextOf("ODDS_GROW"));
}

void PopulationLevelButton::ShowFull() {
    gain_text->SetValue(TextOf("POPULATION"));
    current_pop_exp->SetValue(1);
    population_level_up_cost_gold.SetActive(false);
    population_level_up_cost_soul.SetActive(false);
    population_wave_text.SetActive(true);
    population_wave_text->SetValue(TextOf("SYSTEM_TIPS_68"));
}

void PopulationLevelButton::SetPopulationWave(int32_t wave) {
    next_levelup_wave_ = wave;
    population_wave_text->SetValue(TextOf("SYSTEM_TIPS_1012", {std::to_string(wave)}));
}

void PopulationLevelButton::PopulationLevelUp() {
    constexpr int32_t raised_sound = SOUND_DEFINE::function_renkoujingyanzengjia;
    const BattleHud* hud = BattleHud::Current();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!hud || !me) return;
    const HudRules& rules = hud->Rules();
    if (rules.has_population_of_waves) {
        const std::string wave = std::to_string(next_levelup_wave_);
        const char* const gain = brings_room_ ? "JX_TPS_1109" : "ODDS_RISE_IN_WAVE";
        EVENT_DEFINE::TIPS.Raise(TextOf(gain, {wave}));
    } else {
        const auto price = me->NextPopulationPrice();
        if (!price || !OwnPlayer::CanBuy({BattleCurrencyType::gold, price->gold}) ||
            !OwnPlayer::CanBuy({BattleCurrencyType::soul, price->soul}))
            return;
    }
    if (rules.population_command && SendCommand(*rules.population_command))
        SoundPlayManager::Instance().PlayFunctionSound(raised_sound);
}

}  // namespace game
