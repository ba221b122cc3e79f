#include "ui/heroes/handbook/handbook_list.h"

#include <algorithm>
#include <functional>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/lookups.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"

namespace game {

namespace {

bool IsAtHand(int32_t hero) {
    const HeroCollection& heroes = Store<HeroCollection>();
    return heroes.HasGveHero(hero) || heroes.IsUseExpericeHeroCard(hero);
}

// Order of heroes by how soon the player can have them.
int32_t OpenState(int32_t hero) {
    if (IsAtHand(hero)) return 3;
    if (HandbookFilter::IsOfActivity(hero)) return 0;
    return Store<HeroCollection>().heroStateInfo.next_hero_dict.Has(hero) ? 1 : 2;
}

int64_t WorthOf(int32_t hero, int32_t order) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const int64_t level = heroes.GetGveHeroCardLevel(hero), quality = heroes.GetHeroCardQuality(hero);
    const int64_t colour = HeroUtils::ColourOf(hero);
    const int64_t usual = 1'600'000 * int64_t{heroes.GetState(hero)} + (IsAtHand(hero) ? 1'500'000 : 0) +
                          10'000 * quality + 100 * level + 150'000 * int64_t{OpenState(hero)} +
                          410'000 * colour - (hero - 600'000) / 100;
    constexpr int64_t above_all = 8'000'000;
    switch (order) {
        case HandbookFilter::low_levels:
            return usual - above_all * level;
        case HandbookFilter::high_levels:
            return usual + above_all * level;
        case HandbookFilter::low_qualities:
            return usual - above_all * quality;
        case HandbookFilter::high_qualities:
            return usual + above_all * quality;
        default:
            return usual;
    }
}

}  // namespace

bool HandbookFilter::IsOfActivity(int32_t hero) {
    const NewHeroStateInfo& state = Store<HeroCollection>().heroStateInfo;
    return Has(state.activity_hero_list, hero) && !Has(state.up_hero_list, hero);
}

std::vector<int32_t> HandbookFilter::Known() {
    const HeroCollection& heroes = Store<HeroCollection>();
    std::vector<int32_t> known;
    for (const int32_t hero : heroes.all_hero_list) {
        if (heroes.heroStateInfo.IsShowHero(hero) || heroes.HasGveHero(hero)) known.push_back(hero);
    }
    return known;
}

std::vector<int32_t> HandbookFilter::Apply(const std::vector<int32_t>& heroes) const {
    struct Entry {
        int64_t worth;
        int32_t hero;
    };
    std::vector<Entry> entries;
    for (const int32_t hero : heroes) {
        const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(hero);
        const bool fits = data && (type == -1 || (data->hero_style >> (type & 31) & 1) != 0) &&
                          (attribute == -1 || data->main_attribute == attribute) &&
                          (colour == -1 || data->colour == colour) &&
                          (!only_owned || Store<HeroCollection>().HasGveHero(hero));
        if (fits) entries.push_back({WorthOf(hero, order), hero});
    }
    std::ranges::stable_sort(entries, std::greater(), &Entry::worth);
    std::vector<int32_t> sorted;
    for (const Entry& entry : entries) sorted.push_back(entry.hero);
    return sorted;
}

}  // namespace game
