#include "app/stores/belongings/illustrated_book.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/lookups.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/illustrated_rules.h"
#include "config/managers/lobby/player_config_manager.h"

namespace game {

void IllustratedBook::Update(const S2C_Illustrated& told) {
    state = told;
    is_known = true;
    MarkNews();
}

int32_t IllustratedBook::DrawCount(int32_t entry) const {
    return ValueOf(state.draw_map, entry);
}

bool IllustratedBook::CanDrawHero(int32_t skin) const {
    const HeroCollection& heroes = Store<HeroCollection>();
    return heroes.HasGveHero(skin) &&
           IllustratedRules::CanDrawHero(heroes.GetHeroCardQuality(skin),
                                         DrawCount(HeroUtils::GetHeroOriginalId(skin)));
}

bool IllustratedBook::CanDrawAccessory(int32_t accessory) const {
    return IllustratedRules::CanDrawAccessory(Store<Accessories>().GetPetAccessoryStar(accessory),
                                              DrawCount(accessory));
}

bool IllustratedBook::HasReward() const {
    return IllustratedRules::NextReward(PlayerConfigManager::Instance().GetIllustrated(), state.exp,
                                        state.dawn_exp) != nullptr;
}

void IllustratedBook::MarkNews() const {
    if (!is_known) return;
    RedDotManager& dots = RedDotManager::Instance();
    const HeroCollection& heroes = Store<HeroCollection>();
    const auto is_listed = [&](int32_t hero) {
        return heroes.all_hero_list.empty() || Has(heroes.all_hero_list, hero);
    };
    dots.Mark(RedDotType::ILLUSTRATE_HERO,
              std::ranges::any_of(heroes.gve_card_package.Keys(),
                                  [&](int32_t hero) { return is_listed(hero) && CanDrawHero(hero); }));
    dots.Mark(RedDotType::ILLUSTRATE_PET_ACCESSORY,
              std::ranges::any_of(PetConfigManager::Instance().GetPetAccessoryList(),
                                  [this](int32_t id) { return CanDrawAccessory(id); }));
    dots.Mark(RedDotType::ILLUSTRATE_BOX, HasReward());
}

}  // namespace game
