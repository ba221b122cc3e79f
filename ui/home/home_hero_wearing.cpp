#include "ui/home/home_hero_wearing.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/text/labels.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "app/text/text_rules.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(HomeHeroEquipItem, colour, icon, suit_txt);
FIELDS(HomeHeroEquipSiteItem, Hidden(light_effect_gob), bg_box_color, site_icon, equip_item, site_name,
       part_level_text);
FIELDS(HomeHeroEquipUI, site_items);
FIELDS(HomeHeroRuneWearingUI, runeCells);

// ---- equipment

void HomeHeroEquipItem::SetData(int32_t equip_id) {
    constexpr int32_t first_chapter = 1;
    const PetConfigManager& config = PetConfigManager::Instance();
    const GveNewEquipVO* equip = config.GetNewEquipVO(equip_id);
    icon.SetActive(equip != nullptr);
    if (equip) SetAddressableRawImage(icon, equip->icon);
    colour->SetColor(equip ? QualityColors::GetEquipmentColorByLevel(equip->quality) : engine::look::line);
    const GveNewEquipSuitVO* suit =
        equip && equip->suit_id > 0 ? config.GetHeroEquipSuitVO(equip->suit_id) : nullptr;
    suit_txt.SetActive(suit != nullptr);
    if (!suit) return;
    const std::string name = TextOf(suit->name);
    const std::string_view shown =
        equip->chapter == first_chapter ? std::string_view(name) : TextRules::GetSuitNameSimple(name);
    suit_txt->SetValue(engine::Concat(shown, Labels::GetChineseNum(10 - equip->group_id)));
}

void HomeHeroEquipSiteItem::SetData(const Shown& shown) {
    constexpr int32_t glows_from = 4;
    const HeroEquipPartConfigManager& levels = HeroEquipPartConfigManager::Instance();
    const PetEquipPosVO* place = PetConfigManager::Instance().GetEquipPosVO(shown.pos);
    const int32_t colour = shown.level > 0
                               ? FieldOf(levels.GetLevelUpVO(std::min(shown.level, levels.GetMaxLevel())),
                                         &HeroEquipPartLevelUpVO::colour)
                               : 0;
    light_effect_gob.SetActive(colour >= glows_from);
    bg_box_color->SetColor(shown.level > 0 ? QualityColors::GetEquipmentColorByLevel(colour)
                                           : engine::look::line);
    site_name->SetValue(TextOf(FieldOf(place, &PetEquipPosVO::name)));
    site_icon.SetActive(shown.equip_id == 0);
    if (place)
        SetAddressableRawImage(site_icon, place->icon,
                               {place->icon.substr(place->icon.rfind('/') + 1), engine::look::line});
    part_level_text->SetValue(shown.level > 0 ? engine::Concat('+', shown.level) : "");
    equip_item.SetActive(shown.equip_id != 0);
    if (shown.equip_id != 0) equip_item->SetData(shown.equip_id);
}

namespace {

int32_t GetPartLevel(const tolvi::OrderedMap<int32_t, int32_t>& levels, int32_t pos) {
    const int32_t* level = levels.Find(pos);
    return level ? *level : 0;
}

}  // namespace

void HomeHeroEquipUI::Open(const tolvi::OrderedMap<int32_t, S2C_GveEquip>& worn,
                           const tolvi::OrderedMap<int32_t, int32_t>& levels) {
    Object().SetActive(true);
    std::vector<HomeHeroEquipSiteItem::Shown> sites;
    for (const PetEquipPosVO& place : PetConfigManager::Instance().GetEquipPosList()) {
        // These places belong to pets.
        if (place.id > 10 && place.id < 15) continue;
        const S2C_GveEquip* equip = worn.Find(place.id);
        sites.push_back(
            {.pos = place.id, .level = GetPartLevel(levels, place.id), .equip_id = equip ? equip->id : 0});
    }
    FillLater(site_items, [list = site_items, sites] { list->SetItems(sites); });
}

// ---- accessories

void HomeHeroAccessoriesUI::Open(int32_t hero, const std::vector<S2C_HeroAccessoryCommonInfo>& worn) {
    worn_ = worn;
    HeroAccessoriesUI::Open(hero);
    ChooseItem(0);
}

std::optional<ShownAccessory> HomeHeroAccessoriesUI::Worn(int32_t, int32_t site) const {
    const auto piece =
        std::find_if(worn_.rbegin(), worn_.rend(), [site](const auto& one) { return one.site == site; });
    if (piece == worn_.rend()) return {};
    return ShownAccessory{piece->config_id, piece->star};
}

void HomeHeroAccessoriesUI::Press(int32_t site) {
    if (Worn(Hero(), site)) ChooseItem(site);
}

// ---- souls

void HomeHeroSoulUI::Open(const S2C_OthersHomeHeroInfo& hero) {
    level_ = hero.hero_info.level + 1;
    souls_ = HeroSoulInfo(hero.soul_info);
    ShownSoulsUI::Open(hero.hero_info.hero_id);
}

SoulRow::Shown HomeHeroSoulUI::SoulAt(int32_t soul, int32_t slot) const {
    return {.soul = soul,
            .hero_level = level_,
            .is_open = (static_cast<uint32_t>(souls_.slot_unlock) >> slot & 1) != 0,
            .state = SoulState::Of(souls_.hero_soul_item_dict.Find(slot))};
}

void HomeHeroSoulUI::ShowSoul(const SoulRow::Shown& soul) {
    std::vector<SoulBuffRow::Shown> places = SoulBuffRow::Of(soul.soul, soul.state);
    // A closed place behind an open one tells what it would add.
    for (size_t place = 1; place < places.size(); ++place) {
        if (places[place - 1].is_open && !places[place].is_open)
            places[place].adds = SoulTexts::DescribePlace(soul.soul, static_cast<int32_t>(place));
    }
    soulInfoUI->SetData(soul.soul, places, soul.state);
}

// ---- runes

void HomeHeroRuneWearingUI::Open(const std::vector<S2C_HeroRuneCommonInfo>& runes) {
    Object().SetActive(true);
    for (size_t i = 0; i < runeCells.size(); ++i) runeCells[i]->SetEmpty(static_cast<int32_t>(i));
    for (const S2C_HeroRuneCommonInfo& rune : runes) {
        const size_t place = rune.site == 1 ? 0 : 1;
        const HeroRuneInfo shown(0, {.level = rune.level, .buffs = rune.buffs});
        runeCells[place]->SetData(&shown, static_cast<int32_t>(place), true);
    }
}

}  // namespace game
