#include "ui/heroes/attribute_panel.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"

namespace game {

FIELDS(AttributeRow, icon, name_text, bar, value_text, add_text);
FIELDS(AttributePanel, rows, row_template);

using engine::Concat;
using engine::Fixed;

namespace {

struct Attribute {
    std::string_view row, icon;
    uint32_t color;
    const char* name;              // text key
    Fixed HeroAttributes::*value;  // null: the range, which never grows
    bool is_share = false;         // told in percent
};
constexpr Attribute attributes[] = {
    {"attack", "sword-brandish", 0xff9068, "HERO_ATTACK", &HeroAttributes::attack},
    {"strength", "biceps", 0xe8ae4f, "HERO_STRENGTH", &HeroAttributes::strength},
    {"agility", "run", 0x6bd694, "HERO_AGILITY", &HeroAttributes::agility},
    {"ntelligence", "brain", 0x6fc3ff, "HERO_INTELLIGENCE", &HeroAttributes::intelligence},
    {"magic", "drop", 0x9a8cff, "HERO_MAGIC", &HeroAttributes::energy},
    {"crit_chance", "bullseye", 0xe07ad8, "HERO_CRITICAL_RATE", &HeroAttributes::critical_rate, true},
    {"crit_damage", "spiky-explosion", 0xf07070, "HERO_CRITICAL_DAMAGE", &HeroAttributes::critical_damage,
     true},
    {"attack_range", "convergence-target", 0xffcf54, "HERO_RANGE", nullptr},
};

// The name and the colour of an attribute. Those of a skill's cost differ between mana, rage and energy.
std::string NameOf(const Attribute& attribute, int32_t skin) {
    constexpr int32_t magic = 872;  // rage and energy follow
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    return attribute.value == &HeroAttributes::energy && hero
               ? TextOf(Concat("SYSTEM_TIPS_", magic + hero->mp_type))
               : TextOf(attribute.name);
}

engine::Color ColorOf(const Attribute& attribute, int32_t skin) {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    return attribute.value == &HeroAttributes::energy && hero ? QualityColors::GetHeroMpColor(hero->mp_type)
                                                              : engine::Hex(attribute.color);
}

// The value as it's shown, without its fraction.
int64_t Whole(const Fixed& value, const Attribute& attribute) {
    return attribute.is_share ? HeroAttributes::Percent(value) : value.ToLong();
}

std::string ValueText(int64_t whole, const Attribute& attribute) {
    return Concat(whole, attribute.is_share ? "%" : "");
}

}  // namespace

void AttributePanel::Show(const ShownAttributes& hero) {
    const HeroAttributes now = HeroAttributes::Of(hero.skin, hero.quality, hero.level, hero.star);
    const HeroAttributes most = HeroAttributes::Highest(hero.skin, hero.star);
    const HeroAttributes next =
        hero.has_next ? HeroAttributes::Of(hero.skin, hero.quality, hero.level + 1, hero.star) : now;
    std::vector<Attribute> shown(std::begin(attributes), std::end(attributes));
    shown.resize(std::min(shown.size(), static_cast<size_t>(std::max(rows, 0))));
    rows_.Show(row_template, shown, [&](AttributeRow& row, const Attribute& attribute) {
        row.Object().SetName(std::string(attribute.row));
        row.icon->SetSprite({.name = std::string(attribute.icon)});
        const engine::Color color = ColorOf(attribute, hero.skin);
        row.icon->SetTint(color);
        row.bar->SetColors(color, color);
        row.name_text->SetValue(NameOf(attribute, hero.skin));
        const Fixed value = attribute.value ? now.*attribute.value : HeroAttributes::RangeOf(hero.skin);
        const Fixed highest = attribute.value ? most.*attribute.value : value;
        const int64_t shown_value = Whole(value, attribute);
        // Of whole numbers, so that he has as much more afterwards as was promised.
        const int64_t gain = attribute.value ? Whole(next.*attribute.value, attribute) - shown_value : 0;
        row.value_text->SetValue(ValueText(shown_value, attribute));
        row.bar->SetValue(highest > 0 ? (value / highest).ToFloat() : 0);
        row.add_text->SetValue(gain > 0 ? Concat('+', ValueText(gain, attribute)) : "");
    });
}

void AttributePanel::ShowOwn(int32_t skin) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(skin);
    const int32_t level = heroes.GetGveHeroCardLevel(skin);
    const int32_t highest = config.GetHeroLvLimit(colour, config.GetHeroQualityLimit(colour));
    Show({.skin = skin,
          .quality = heroes.GetHeroCardQuality(skin),
          .level = level,
          .has_next = level < highest});
}

}  // namespace game
