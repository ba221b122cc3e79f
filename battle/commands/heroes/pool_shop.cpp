#include "battle/commands/command_tables.h"

// Where players fight each other, the heroes of a shop come from a pool that all of them draw on.
namespace game {

namespace command_rows {

constexpr CommandRow pool_shop_rows[] = {
    {Code::refresh_hero_shop, pvp, to_come("RefreshHeroPoolShop")},
    {Code::refresh_hero_shop, angels, to_come("AngleAndDemonRefreshHeroPoolShop")},
    {Code::buy_hero_shop, pvp, to_come("BuyPoolHero")},
    {Code::buy_hero_shop, angels, to_come("AngleAndDemonBuyPoolHero")},
    {Code::sell_hero_from_backpack, pvp, to_come("SellHeroPoolFromBackPack")},
    {Code::sell_hero_from_backpack, angels, to_come("AngleAndDemonSellHeroPoolFromBackPack")},
    {Code::sell_hero_from_battle, pvp, to_come("SellHeroPoolFromBattle")},
    {Code::sell_hero_from_battle, angels, to_come("AngleAndDemonSellHeroPoolFromBattle")},
    {Code::pvp_population_level_up, pvp, to_come("PvpLevelUpPopulation")},
    {Code::pvp_population_level_up, angels, to_come("AngleAndDemonLevelUpPopulation")},
    {Code::buy_share_shop_hero, pvp, to_come("BuySharePoolHero")},
    {Code::buy_share_shop_hero, angels, to_come("AngleAndDemonBuySharePoolHero")},
};
const CommandRows pool_shop = pool_shop_rows;

}  // namespace command_rows

}  // namespace game
