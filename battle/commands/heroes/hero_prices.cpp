#include "battle/commands/heroes/hero_prices.h"

#include <algorithm>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/loop/mode_family.h"

namespace game {

namespace {

using Column = int32_t HeroDataVO::*;
struct Columns {
    uint32_t modes;
    Column cost, special_cost, sell;
};
constexpr Columns columns[] = {
    {ModeFamily::versus, &HeroDataVO::pvp_cost, &HeroDataVO::pvp_cost, &HeroDataVO::pvp_sell},
    {ModeFamily::gve | ModeFamily::endless | ModeFamily::raid, &HeroDataVO::gve_cost, &HeroDataVO::gve_cost,
     &HeroDataVO::gve_sell},
    {ModeFamily::prologue, &HeroDataVO::gve_cost, nullptr, &HeroDataVO::gve_sell},
    {ModeFamily::mgve, &HeroDataVO::mgve_cost, &HeroDataVO::mgve_cost, &HeroDataVO::mgve_sell},
    {ModeFamily::jskp, nullptr, nullptr, &HeroDataVO::gve_sell},
};

int32_t ValueOf(const PlayerInGameVO& player, const HeroDataVO& hero, Column Columns::*kind) {
    const auto row = std::find_if(std::begin(columns), std::end(columns), [&](const Columns& candidate) {
        return IsMode(player.game_mode, candidate.modes);
    });
    return row != std::end(columns) && row->*kind ? hero.*(row->*kind) : 0;
}

engine::Fixed Discounted(const PlayerInGameVO& player, int32_t value) {
    return value * (1 - player.GetBuffValue(TriggerBuffType::store_props_discount) / 100);
}

}  // namespace

int32_t HeroPrices::Purchase(const PlayerInGameVO& player, const HeroDataVO& hero) {
    return std::max(0, Discounted(player, ValueOf(player, hero, &Columns::cost)).ToInt());
}

int32_t HeroPrices::SpecialPurchase(const PlayerInGameVO& player, const HeroDataVO& hero) {
    return ValueOf(player, hero, &Columns::special_cost);
}

int32_t HeroPrices::Listed(const PlayerInGameVO& player, const HeroDataVO& hero) {
    return ValueOf(player, hero, &Columns::cost);
}

int32_t HeroPrices::Sale(const PlayerInGameVO& player, const HeroDataVO& hero, int32_t heroes) {
    return std::max(0, (Discounted(player, ValueOf(player, hero, &Columns::sell)) * heroes).ToInt());
}

int32_t HeroPrices::FieldSale(const PlayerInGameVO& player, const BasicHero& hero) {
    // There a merge gives two stars.
    const bool is_quick = IsMode(player.game_mode, ModeFamily::prologue);
    const int32_t heroes = (is_quick ? hero.star / 2 : hero.star.Get()) + 1;
    return hero.heroConfigData ? Sale(player, *hero.heroConfigData, heroes) : 0;
}

}  // namespace game
