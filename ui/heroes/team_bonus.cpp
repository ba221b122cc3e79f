#include "ui/heroes/team_bonus.h"

#include <charconv>
#include <cmath>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"

namespace game {

namespace {

std::string Rounded(float percent) {
    const double value = std::nearbyint(double{percent} * 100) / 100;
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

}  // namespace

int32_t TeamBonus::Of(int32_t hero) {
    const HeroCollection& heroes = Store<HeroCollection>();
    if (!heroes.HasGveHero(hero)) return 0;
    const auto& qualities = CardConfigManager::Instance().GetHeroQualityProperty(hero);
    return FieldOf(RowAt(qualities, heroes.GetHeroCardQuality(hero)),
                   &GveHeroDataPropertyVO::final_damage_num);
}

int32_t TeamBonus::OfAll() {
    int32_t points = 0;
    for (const int32_t hero : Store<HeroCollection>().all_hero_list) points += Of(hero);
    return points;
}

std::optional<std::string> TeamBonus::Text(int32_t points) {
    const SystemVO* worth = Setting(SYSTEMCONFIG_ID::HERO_QUALITY_ADDITION);
    if (!worth) return {};
    return "+" + Rounded(static_cast<float>(worth->intvalue) / 100 * static_cast<float>(points)) + "%";
}

std::string TeamBonus::Percent(const engine::Fixed& share) {
    return Rounded((share * 100).ToFloat()) + "%";
}

}  // namespace game
