#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/heroes/pool_shop_commands.h"
#include "battle/commands/sharing.h"
#include "battle/commands/sharing_commands.h"
#include "battle/loop/battle_config_manager.h"

// Where players fight each other, the heroes of a shop come from a pool that all of them draw on: that of the
// mode's BaseGameDataInBattleManager. All else is as in other shops.
namespace game {

namespace InGameShopManager {

constexpr auto& RefreshHeroPoolShop = RefreshHeroShop;
constexpr auto& BuyPoolHero = BuyHero;
constexpr auto& SellHeroPoolFromBackPack = SellHeroFromBackPack;
constexpr auto& SellHeroPoolFromBattle = SellHeroFromBattle;
constexpr auto& BuySharePoolHero = BuyShareHero;

Refusal PvpLevelUpPopulation(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const int32_t level = actor.vo->population_level();
    if (BattleConfigManager::Instance().PoplationIsHighestLevel(level)) return Refusal::highest_level;
    return actor.vo->PopLevelUp();
}

}  // namespace InGameShopManager

namespace command_rows {

constexpr CommandRow pool_shop_rows[] = {
    {command::refresh_hero_shop, versus, cmd<&InGameShopManager::RefreshHeroPoolShop>},
    {command::buy_hero_shop, versus, cmd<&InGameShopManager::BuyPoolHero>},
    {command::sell_hero_from_backpack, versus, cmd<&InGameShopManager::SellHeroPoolFromBackPack>},
    {command::sell_hero_from_battle, versus, cmd<&InGameShopManager::SellHeroPoolFromBattle>},
    {command::pvp_population_level_up, versus, cmd<&InGameShopManager::PvpLevelUpPopulation>},
    {command::buy_share_shop_hero, versus, cmd<&InGameShopManager::BuySharePoolHero>},
};
extern const CommandRows pool_shop = pool_shop_rows;

}  // namespace command_rows

}  // namespace game
