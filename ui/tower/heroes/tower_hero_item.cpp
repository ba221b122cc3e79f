#include "ui/tower/heroes/tower_hero_item.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_attributes.h"

namespace game {

void TowerHeroItem::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(star_text, In(price_gob, price_text)));
}

void TowerHeroItem::SetData(const Hero& hero, const engine::Callback<void(int32_t)>& chosen) {
    hero_id_ = hero.id;
    chosen_ = chosen;
    const TowerInfo& climb = TowerDBManager::Instance().towerInfo;
    const TowerOwnedHeroInfo owned = climb.GetOwnedHeroInfo(hero.id);
    const int32_t skin = TowerSkinOf(hero.id);
    ShowSkin(skin);
    const bool is_own = !TowerDBManager::Instance().is_activity;
    SetGrowth({.level = owned.level,
               .quality = owned.quality,
               .is_lent = is_own && Store<HeroCollection>().HeroResonance(skin)});
    hero_quality_item.SetActive(owned.quality > 0);  // dark stars look like those of the climb
    Mark({.chosen = hero.is_chosen});
    const TowerHeroInfo* fighter = climb.GetHeroInfo(hero.id);
    star_text.SetActive(fighter != nullptr);
    if (fighter) star_text->SetValue(engine::Concat("★", fighter->star + 1));
    price_gob.SetActive(hero.price >= 0);
    price_text->SetValue(engine::Concat(hero.price));
    price_text->SetColor(hero.can_pay ? engine::look::text : engine::look::bad);
}

void TowerHeroItem::OnClickAction() {
    if (chosen_) chosen_(hero_id_);
}

std::vector<int32_t> SortTowerHeroes(std::vector<int32_t> heroes) {
    constexpr int64_t first_hero = 600000;
    const auto worth = [](int32_t id) {
        const TowerOwnedHeroInfo owned = TowerDBManager::Instance().towerInfo.GetOwnedHeroInfo(id);
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id);
        return int64_t{200000} * FieldOf(hero, &HeroDataVO::colour) + int64_t{10000} * owned.quality +
               int64_t{100} * owned.level - (id - first_hero) / 100;
    };
    std::stable_sort(heroes.begin(), heroes.end(), [&](int32_t a, int32_t b) { return worth(a) > worth(b); });
    return heroes;
}

std::vector<int32_t> TowerFighters() {
    const auto worth = [](int32_t id) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id);
        return int64_t{FieldOf(hero, &HeroDataVO::colour)} * 1'000'000 +
               FieldOf(hero, &HeroDataVO::hero_config_id);
    };
    std::vector<int32_t> heroes = TowerDBManager::Instance().towerInfo.choosed_heroes.Keys();
    std::stable_sort(heroes.begin(), heroes.end(), [&](int32_t a, int32_t b) { return worth(a) > worth(b); });
    return heroes;
}

std::vector<int32_t> TowerEquipmentOf(int32_t hero) {
    std::vector<int32_t> worn;
    const TowerHeroInfo* fighter = TowerDBManager::Instance().towerInfo.GetHeroInfo(hero);
    if (!fighter) return worn;
    for (const auto& [slot, id] : fighter->equipment_backpack) worn.push_back(id);
    return worn;
}

int64_t TowerHeroAttack(int32_t hero, std::span<const int32_t> equipment) {
    const TowerOwnedHeroInfo owned = TowerDBManager::Instance().towerInfo.GetOwnedHeroInfo(hero);
    const int32_t skin = TowerSkinOf(hero);
    HeroAttributes strength = HeroAttributes::Of(skin, owned.quality, owned.level, owned.star);
    strength.Wear(skin, equipment);
    return strength.attack.ToLong();
}

int32_t TowerSkinOf(int32_t hero) {
    return HeroConfigManager::Instance().GetSpecialHeroBattleId(
        TowerDBManager::Instance().towerInfo.GetOwnedHeroInfo(hero).skin_id);
}

std::string TowerHeroFacts(int32_t hero) {
    const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(TowerSkinOf(hero));
    return TextOf("TOWER_HERO_FACTS",
                  {TextOf(engine::Concat("TOWER_ATTRIBUTE_", FieldOf(data, &HeroDataVO::main_attribute))),
                   std::to_string(TowerHeroAttack(hero, TowerEquipmentOf(hero))),
                   std::to_string(HeroAttributes::RangeOf(TowerSkinOf(hero)).ToLong())});
}

}  // namespace game
