#include "ui/heroes/hero_attributes.h"

#include <algorithm>

#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

// What the main attribute adds to each hit; any other value than 0 to 2 means all three.
Fixed BonusOf(int32_t main_attribute, const HeroAttributes& hero) {
    const Fixed attributes[] = {hero.strength, hero.agility, hero.intelligence};
    if (main_attribute < 0 || main_attribute > 2) return attributes[0] + attributes[1] + attributes[2];
    return attributes[main_attribute] * SystemConfigManager::Instance().GetMainAttributeCoefficient();
}

}  // namespace

HeroAttributes HeroAttributes::Of(int32_t skin, int32_t quality, int32_t level, int32_t star) {
    const CardConfigManager& growth = CardConfigManager::Instance();
    HeroAttributes hero{.strength = growth.strength(skin, quality, level, star),
                        .agility = growth.agility(skin, quality, level, star),
                        .intelligence = growth.intelligence(skin, quality, level, star),
                        .attack = growth.base_damage(skin, quality, level, star),
                        .energy = growth.mp(skin, quality, level, star),
                        .critical_rate = growth.critical_hit_rate(skin, quality, level, star),
                        .critical_damage = growth.critical_hit_damage(skin, quality, level, star)};
    const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(skin);
    hero.attack += BonusOf(FieldOf(data, &HeroDataVO::main_attribute), hero);
    return hero;
}

void HeroAttributes::Wear(int32_t skin, std::span<const int32_t> equipment) {
    HeroAttributes worn;
    for (const int32_t id : equipment) {
        const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
        if (!item) continue;
        worn.strength += item->strength;
        worn.agility += item->agility;
        worn.intelligence += item->intelligence;
    }
    strength += worn.strength;
    agility += worn.agility;
    intelligence += worn.intelligence;
    const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(skin);
    attack += BonusOf(FieldOf(data, &HeroDataVO::main_attribute), worn);
}

HeroAttributes HeroAttributes::Highest(int32_t skin, int32_t star) {
    const CardConfigManager& growth = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(skin);
    const int32_t quality = growth.GetHeroQualityLimit(colour);
    return Of(skin, quality, growth.GetHeroLvLimit(colour, quality), star);
}

Fixed HeroAttributes::RangeOf(int32_t skin) {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    const Fixed strikes = FieldOf(hero, &HeroDataVO::attack_range);
    return std::max<Fixed>(strikes == -1 ? FieldOf(hero, &HeroDataVO::skill_range) : strikes, 0);
}

int64_t HeroAttributes::Percent(const Fixed& share) {
    // Fractions such as a tenth are a little too small as fixed numbers.
    return (share * 100 + Fixed::Of("0.001")).ToLong();
}

}  // namespace game
