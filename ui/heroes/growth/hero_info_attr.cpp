#include "ui/heroes/growth/hero_info_attr.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"
#include "ui/main/hall_events.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(HeroBreakMark, passed_gob, next_gob, level_text);
FIELDS(HeroInfoAttr, Hidden(hero_lv_animation), hero_level, lv_limit, hero_exp_text, exp_bar, break_template,
       resonance_button, hero_styles, infoAttr, next_text, btn_attr_tip, infoSkill, growthCost,
       lvup_exp_text);

namespace {

// The bar above the hall shows how much the player has of what breaks cost: for the best heroes these are
// other items.
void CountWhatHeBreaksWith(int32_t colour) {
    constexpr int32_t first_break = 4;
    const CardConfigManager& config = CardConfigManager::Instance();
    const HeroLevelUpVO* own =
        config.GetHeroLevelUpVO(colour == HeroColour::red ? HeroColour::red : HeroColour::blue, first_break);
    const HeroLevelUpVO* other =
        config.GetHeroLevelUpVO(colour == HeroColour::red ? HeroColour::blue : HeroColour::red, first_break);
    for (const auto list : {&HeroLevelUpVO::cost_item, &HeroLevelUpVO::cost_item_replace}) {
        const ItemRewardConfigVO* shown = own ? RowAt(own->*list, 0) : nullptr;
        const ItemRewardConfigVO* before = other ? RowAt(other->*list, 0) : nullptr;
        if (shown && before) EVENT_DEFINE::REFRESH_RESOURCE_TOP_ITEM.Raise(before->id, shown->id);
    }
}

}  // namespace

void HeroInfoAttr::OnShow() {
    HeroPage::OnShow();
    Listen(btn_attr_tip, [] { HelpTipUI::ShowHelpTip("HERO_ATTRIBUTES_HELP"); });
    Listen(resonance_button, [] { YVKBridgeManager::Instance().OpenHeroResonanceUI(); });
    if (hero_level) engine::Area::Of(hero_level->Object())->SetFit(engine::Area::Fit::Width);
    if (growthCost) growthCost->growthButton->raised = Bind<&HeroInfoAttr::ShowRise>(this);
}

bool HeroInfoAttr::HasResonance() {
    const FunctionOpening& functions = Store<FunctionOpening>();
    const HeroCollection& heroes = Store<HeroCollection>();
    const auto rare = std::ranges::count_if(heroes.all_hero_list, [&](int32_t hero) {
        return HeroUtils::ColourOf(hero) >= HeroColour::orange && heroes.HasGveHero(hero);
    });
    return functions.IsFunctionOpen(GameFunction::resonance) &&
           !functions.IsFunctionOff(GameFunction::resonance) &&
           rare >= HeroResonanceConfigManager::Instance().GetMainSlotNum();
}

void HeroInfoAttr::UpdateInfo(int32_t skin) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(skin);
    const int32_t level = heroes.GetGveHeroCardLevel(skin);
    const int32_t limit = config.GetHeroLvLimit(colour, heroes.GetHeroCardQuality(skin));
    const HeroStep step = HeroStep::ToLevel(skin);
    hero_level->SetValue(std::to_string(level + 1));
    lv_limit->SetValue(TextOf("HERO_OF_LEVELS", {std::to_string(limit + 1)}));
    const bool is_level = step.to == HeroStep::To::Level;
    const int64_t learned = heroes.GetHeroCardExp(skin), needed = heroes.LevelNeed(colour, level);
    hero_exp_text->SetValue(step.is_lent                     ? TextOf("HERO_LEVEL_LENT")
                            : !heroes.HasGveHero(skin)       ? ""
                            : is_level                       ? engine::Concat(learned, " / ", needed)
                            : step.to == HeroStep::To::Break ? TextOf("HERO_AT_BREAK")
                                                             : TextOf("SYSTEM_TIPS_24"));
    lvup_exp_text->SetValue(
        is_level && step.IsOpen() ? engine::Concat(heroes.GetHeroExpPool(), " / ", step.experience) : "");
    if (std::exchange(level_, level) != level) before_rise_ = learned_;
    learned_ = !heroes.HasGveHero(skin) ? 0
               : is_level && needed > 0
                   ? std::min(static_cast<float>(learned) / static_cast<float>(needed), 1.F)
                   : 1;
    const bool is_highest = heroes.HasGveHero(skin) && step.to == HeroStep::To::Nothing;
    resonance_button.SetActive(step.is_lent ||
                               (is_highest && colour >= HeroColour::orange && HasResonance()));
    CountWhatHeBreaksWith(colour);
    if (filled_ >= 1) exp_bar->SetValue(learned_);
    ShowWay(colour, level);
    ShowHeroStyles(hero_styles, skin);
    infoAttr->ShowOwn(skin);
    FillLater(infoSkill, [this, skin] {
        const HeroCollection& owned = Store<HeroCollection>();
        infoSkill->SetHero(
            skin, owned.GetHeroCardQuality(skin), [&](int32_t member) { return owned.HasGveHero(member); },
            [skin](bool is_skill, const std::string& id) {
                HallScreens::Open<HeroInfoSkillFetterDetailUI>(
                    [=](HeroInfoSkillFetterDetailUI& detail) { detail.Open(skin, is_skill, id); });
            });
    });
    growthCost.SetActive(heroes.HasGveHero(skin));
    growthCost->Show(step);
}

void HeroInfoAttr::ShowWay(int32_t colour, int32_t level) {
    const CardConfigManager& config = CardConfigManager::Instance();
    std::vector<int32_t> breaks;
    const int32_t highest = config.GetHeroLvLimit(colour, config.GetHeroQualityLimit(colour));
    next_text.SetActive(level < highest);
    for (int32_t at = 0; at < highest; ++at) {
        if (FieldOf(config.GetHeroLevelUpVO(colour, at), &HeroLevelUpVO::is_break) == 1) breaks.push_back(at);
    }
    const auto next = std::ranges::lower_bound(breaks, level) - breaks.begin();
    breaks_.Show(break_template, breaks, [&](HeroBreakMark& mark, int32_t at, int index) {
        mark.passed_gob.SetActive(index < next);
        mark.next_gob.SetActive(index == next);
        mark.level_text->SetValue(std::to_string(at + 1));
    });
}

// After a new level, the bar fills before it begins again.
void HeroInfoAttr::ShowRise() {
    filled_ = 0;
    if (!hero_lv_animation) return;
    hero_lv_animation.SetActive(true);
    engine::Area& light = *engine::Area::Of(hero_lv_animation->Object());
    engine::StopTweensOf(light);
    light.SetOpacity(1);
    engine::PlayTween(engine::FadeTo(light, 0, 0.8f));
}

void HeroInfoAttr::OnStep() {
    constexpr float seconds = 0.3F;
    if (filled_ >= 1) return;
    filled_ = std::min(filled_ + static_cast<float>(engine::Runtime::Current().Clock().delta) / seconds, 1.F);
    exp_bar->SetValue(filled_ < 1 ? std::lerp(before_rise_, 1.F, filled_) : learned_);
}

}  // namespace game
