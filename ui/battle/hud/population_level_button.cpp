#include "ui/battle/hud/population_level_button.h"

#include <algorithm>
#include <optional>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/shared_events.h"
#include "config/constants/sound_define.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

FIELDS(PopulationLevelButton,
       Hidden(In(population_level_gob, population_level_up_button, population_level_text,
                 population_limit_text, txt_pop_exp, current_pop_exp, population_level_up_cost_gold,
                 population_level_up_cost_soul, population_wave_text,
                 Hidden(In(population_level_up_bkg, population_level_up_left)))));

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
    const BattleHud* hud = BattleHud::Current();
    const bool is_told =
        hud && !hud->Rules().has_population_of_waves &&
        !IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::angels) &&
        TimeUtils::GetCurrentTimeIndex() < first_seconds && population_level_gob.Active() &&
        !DragItem::IsDragging() && !hud->HasCardsCovered();
    population_level_up_bkg.SetActive(is_told);
    if (is_told) FrameCountdown::On(population_level_up_left)->Until(first_seconds);
}

void PopulationLevelButton::Refresh(const PlayerInGameVO& me) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const BattleHud* hud = BattleHud::Current();
    const std::optional<PlayerInGameVO::PopulationPrice> price = me.NextPopulationPrice();
    const bool is_used = BattleUserDBManager::Instance().HasFunction(ButtonFunctionType::POPULATION);
    const int32_t level = me.population_level();
    const PopulationShop* now = config.GetPopulationShopDataByLevel(level);
    population_level_gob.SetActive(hud && now && me.max_population_level > 0 && is_used);
    if (!population_level_gob.Active()) return;
    const char* const word = IsMode(me.game_mode, ModeFamily::versus) ? "SYSTEM_TIPS_67" : "LV";
    population_level_text->SetValue(engine::Concat(TextOf(word), level + 1));
    const bool comes_by_itself = hud->Rules().has_population_of_waves;
    population_wave_text.SetActive(comes_by_itself);
    population_level_up_cost_gold.SetActive(!comes_by_itself && me.add_exp_cost_gold > 0);
    population_level_up_cost_soul.SetActive(!comes_by_itself && me.add_exp_cost_soul > 0);

    const bool is_full = !price || config.PoplationIsHighestLevel(level);
    const Price gold = {BattleCurrencyType::gold, is_full ? 0 : price->gold};
    const Price soul = {BattleCurrencyType::soul, is_full ? 0 : price->soul};
    population_level_up_button->SetInteractable(!is_full && OwnPlayer::CanPay(gold) &&
                                                OwnPlayer::CanPay(soul));
    if (is_full) return ShowFull();
    const PopulationShop* next = config.GetPopulationShopDataByLevel(level + 1);
    population_limit_text->SetValue(
        engine::Concat('+', FieldOf(next, &PopulationShop::population_up) - now->population_up));
    population_level_up_cost_gold->Set(gold);
    population_level_up_cost_soul->Set(soul);
    if (comes_by_itself) return SetPopulationWave(me, now->exp);
    txt_pop_exp->SetValue(engine::Concat(me.current_pop_exp.Get(), '/', now->exp));
    ShowProgress(me.current_pop_exp, now->exp);
}

// The bar neither begins empty nor ends full.
void PopulationLevelButton::ShowProgress(int32_t done, int32_t whole) const {
    const float share = whole > 0 ? static_cast<float>(done) / static_cast<float>(whole) : 1;
    current_pop_exp->SetValue(share * 0.7f + 0.15f);
}

void PopulationLevelButton::ShowFull() const {
    population_limit_text->SetValue(TextOf("SYSTEM_TIPS_68"));
    population_wave_text->SetValue(TextOf("SYSTEM_TIPS_24"));
    txt_pop_exp->SetValue("-");
    current_pop_exp->SetValue(1);
    population_level_up_cost_gold->SetNone("--");
    population_level_up_cost_soul->SetNone("--");
}

// Tells the wave that has started, as the battle's own number is that of the wave announced next, and the one
// that brings more room.
void PopulationLevelButton::SetPopulationWave(const PlayerInGameVO& me, int32_t exp) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const bool is_lesson = battle.is_single_prologue() &&
                           TutorialDBManager::Instance().IsSinglePrologueTutorial(battle.battle_level);
    const int32_t exp_a_wave = std::max(me.pop_wave_add_exp.Get(), 1);
    const int32_t wave = std::max(me.current_wave.Get(), is_lesson ? 1 : 0);
    const int32_t first = std::max(wave - me.current_pop_exp / exp_a_wave, 0);
    next_levelup_wave_ = wave + (exp - me.current_pop_exp + exp_a_wave - 1) / exp_a_wave;
    txt_pop_exp->SetValue(engine::Concat(wave, '/', next_levelup_wave_));
    population_wave_text->SetValue(TextOf("SYSTEM_TIPS_1012", {std::to_string(next_levelup_wave_)}));
    ShowProgress(wave - first, next_levelup_wave_ - first);
}

void PopulationLevelButton::PopulationLevelUp() const {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    const HudRules& rules = hud->Rules();
    if (rules.has_population_of_waves)
        EVENT_DEFINE::TIPS.Raise(TextOf("JX_TPS_1109", {std::to_string(next_levelup_wave_)}));
    if (!rules.population_command || !SendCommand(*rules.population_command)) return;
    // Duels are silent.
    if (!IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus))
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_renkoujingyanzengjia);
}

}  // namespace game
