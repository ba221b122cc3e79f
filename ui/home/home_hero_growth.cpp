#include "ui/home/home_hero_growth.h"

#include <string>

#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "ui/heroes/hero_traits.h"

namespace game {

FIELDS(HomeHeroInfoAttr, hero_level, lv_limit, hero_styles, infoAttr, next_text);
FIELDS(HomeHeroLevelUpUI, effectListAdapter);

void HomeHeroInfoAttr::Open(const S2C_HomeHeroInfo& info) {
    Object().SetActive(true);
    UpdateInfo(info);
}

void HomeHeroInfoAttr::UpdateInfo(const S2C_HomeHeroInfo& info) {
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(info.hero_id);
    const int32_t limit = config.GetHeroLvLimit(colour, info.quality);
    const int32_t highest = config.GetHeroLvLimit(colour, config.GetHeroQualityLimit(colour));
    hero_level->SetValue(std::to_string(info.level + 1));
    lv_limit->SetValue(TextOf("HERO_OF_LEVELS", {std::to_string(limit + 1)}));
    ShowHeroStyles(hero_styles, info.wear_skin_id);
    next_text.SetActive(info.level < highest);
    infoAttr->Show({.skin = info.wear_skin_id,
                    .quality = info.quality,
                    .level = info.level,
                    .has_next = info.level < highest});
}

void HomeHeroLevelUpUI::Open(const S2C_HomeHeroInfo& info) {
    Object().SetActive(true);
    FillLater(effectListAdapter, [list = effectListAdapter,
                                  effects = QualityEffectRow::EffectsOf(info.wear_skin_id, info.quality)] {
        list->SetItems(effects);
    });
}

}  // namespace game
