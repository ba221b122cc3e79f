#include "ui/heroes/growth/hero_level_up_ui.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/quality/hero_quick_quality_up_ui.h"
#include "ui/heroes/team_bonus.h"

namespace game {

FIELDS(HeroLevelUpUI, current_quality_item, current_quality_text,
       In(next_gob, next_quality_item, next_quality_text), full_gob, propertyListAdapter, effectListAdapter,
       growthCost, quick_quality_up_button);

void HeroLevelUpUI::OnShow() {
    HeroPage::OnShow();
    effectListAdapter->SetNormalizedPosition(1);
    Listen(quick_quality_up_button, Callback<void()>([this] {
               HallScreens::Open<HeroQuickQualityUpUI>(
                   [hero = HeroUtils::GetHeroOriginalId(skin_)](HeroQuickQualityUpUI& window) {
                       window.Open(hero);
                   });
           }));
}

void HeroLevelUpUI::UpdateInfo(int32_t skin) {
    skin_ = skin;
    quick_quality_up_button.SetActive(HeroQuickQualityUpUI::CostOf(HeroUtils::GetHeroOriginalId(skin)) !=
                                      nullptr);
    const HeroCollection& heroes = Store<HeroCollection>();
    const int32_t colour = HeroUtils::ColourOf(skin);
    const int32_t quality = heroes.GetHeroCardQuality(skin);
    const HeroStep step = HeroStep::ToQuality(skin);
    const bool has_next = step.to != HeroStep::To::Nothing;
    current_quality_item->SetQuality(quality, colour);
    current_quality_text->SetValue(TextOf("HERO_QUALITY", {std::to_string(quality)}));
    next_gob.SetActive(has_next);
    full_gob.SetActive(heroes.HasGveHero(skin) && !has_next);
    next_quality_item->SetQuality(quality + 1, colour);
    next_quality_text->SetValue(TextOf("HERO_QUALITY", {std::to_string(quality + 1)}));
    FillProperties(skin, colour);
    UpdataLvUpEffect(skin);
    growthCost.SetActive(heroes.HasGveHero(skin));
    growthCost->Show(step);
}

void HeroLevelUpUI::FillProperties(int32_t skin, int32_t colour) {
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(skin);
    const bool has_next = quality < config.GetHeroQualityLimit(colour);
    const int32_t next = has_next ? quality + 1 : quality;
    const auto& rows = config.GetHeroQualityProperty(skin);
    const GveHeroDataPropertyVO *now = RowAt(rows, quality), *then = RowAt(rows, next);
    const auto limit = [&](int32_t at) { return std::to_string(config.GetHeroLvLimit(colour, at) + 1); };
    std::vector<QualityEffectRow::Shown> shown = {
        {.name = TextOf("HERO_LEVEL_LIMIT"), .before = limit(quality), .after = has_next ? limit(next) : ""}};
    const struct {
        const char* name;
        engine::Fixed GveHeroDataPropertyVO::*factor;
    } factors[] = {{"HERO_ATTACK", &GveHeroDataPropertyVO::base_damage},
                   {"HERO_STRENGTH", &GveHeroDataPropertyVO::strength},
                   {"HERO_AGILITY", &GveHeroDataPropertyVO::agility},
                   {"HERO_INTELLIGENCE", &GveHeroDataPropertyVO::intelligence}};
    for (const auto& [name, factor] : factors) {
        shown.push_back({.name = TextOf(name),
                         .before = TeamBonus::Percent(FieldOf(now, factor)),
                         .after = has_next ? TeamBonus::Percent(FieldOf(then, factor)) : ""});
    }
    const int32_t points = FieldOf(then, &GveHeroDataPropertyVO::final_damage_num) -
                           FieldOf(now, &GveHeroDataPropertyVO::final_damage_num);
    if (const auto bonus = TeamBonus::Text(points); bonus && has_next)
        shown.push_back({.name = TextOf("HERO_TEAM_BONUS"), .after = *bonus});
    FillLater(propertyListAdapter, [this, shown] { propertyListAdapter->SetItems(shown); });
}

void HeroLevelUpUI::UpdataLvUpEffect(int32_t skin) {
    const std::vector<QualityEffectRow::Shown> effects = QualityEffectRow::EffectsOf(skin);
    FillLater(effectListAdapter, [this, effects] { effectListAdapter->SetItems(effects); });
}

}  // namespace game
