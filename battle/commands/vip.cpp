/*
 * Records the cards and first charges a player has bought and hands out what they bring.
 * VipPrivilege notes the cards, then passes their privileges one by one to Apply, which changes
 * the player at once or files a reward under a wave. BuyFirstCharge puts heroes on a waiting list,
 * from which ReceiveVipHero later moves them to the bench.
 */
#include "battle/commands/vip.h"

#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/vip_commands.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/gve_players.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"

// What players have paid for.
namespace game {

namespace {

constexpr int32_t first_card = 1, mgve_card = 2;

// What the card brings at once, or for a later wave. Others read the rest when they need it.
void Apply(PlayerInGameVO& player, const VipPrivilegeVO& privilege) {
    const engine::Fixed first = ItemAt(privilege.num, 0);
    // The by-wave cases read the two numbers as a pair: 5 and 3 store grade 3 under wave 5. A
    // later privilege of the same type for wave 5 replaces the 3.
    const int32_t wave = first.ToInt(), grade = ItemAt(privilege.num, 1).ToInt();
    switch (static_cast<VIP_PRIVILEGE_TYPE>(privilege.vip_type)) {
        case VIP_PRIVILEGE_TYPE::POPULATION_LIMIT:
            // Gets no number from the privilege, so the new limit has to come from what the player
            // already holds.
            return player.SetPopulationData();
        case VIP_PRIVILEGE_TYPE::GOLD_ADD:
            // Gold keeps the fraction of the number, while soul below takes it as a whole one.
            return player.SetGold(player.gold() + first);
        case VIP_PRIVILEGE_TYPE::SOUL_ADD:
            return player.SetSoul(player.soul() + first.ToInt());
        case VIP_PRIVILEGE_TYPE::ENEMY_LIMIT:
            return BaseGameDataInBattleManager::Of(player.game_mode)->SetEnemyLimit();
        case VIP_PRIVILEGE_TYPE::SOUL_UP:
            return player.UpdateSoul();
        case VIP_PRIVILEGE_TYPE::EQUIPMENT_BY_WAVE:
            player.vip_add_equip_by_wave[wave] = grade;
            return;
        case VIP_PRIVILEGE_TYPE::EXCLUSIVE_EQUIP_BY_WAVE:
            player.vip_add_exclusive_equip_by_wave[wave] = grade;
            return;
        case VIP_PRIVILEGE_TYPE::ADD_HERO_BY_WAVE:
            player.vip_add_hero_by_wave[wave] = grade;
            return;
        default:
            return;
    }
}

}  // namespace

Refusal InGameShopManager::VipPrivilege(int32_t session_id, const std::vector<int32_t>& vip_types) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    // Must come before Apply, as some cases there only recompute a value and are not told which
    // card was bought.
    actor.vo->AddVipType(vip_types);
    for (const int32_t card : vip_types) {
        // In this family just one card brings anything: of cards 1 and 2, only 2 is applied. The
        // other is still recorded above and named in the success event.
        if (IsMode(actor.vo->game_mode, ModeFamily::mgve) && card != mgve_card) continue;
        auto* previewer = dynamic_cast<GvePlayerInGameVO*>(actor.vo);
        if (previewer && card == first_card) previewer->VipResourceReceive();
        for (const VipPrivilegeVO* privilege : ShopConfigManager::Instance().GetVipPrivileges(card)) {
            Apply(*actor.vo, *privilege);
        }
    }
    actor.Refresh();
    actor.Tell(EVENT_DEFINE::BUY_VIP_SUCCESS, vip_types);
    return Refusal::none;
}

// Only records the cards: no privilege is applied and nothing is refreshed.
Refusal InGameShopManager::BoughtVip(int32_t session_id, const std::vector<int32_t>& vips) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    actor.vo->AddBoughtVips(vips);
    return Refusal::none;
}

Refusal InGameShopManager::BuyFirstCharge(int32_t session_id, const std::vector<int32_t>& first_charges) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    for (const int32_t skin_id : first_charges) {
        // An unknown skin is skipped, and the remaining heroes still arrive.
        if (!HeroConfigManager::Instance().HasHero(skin_id)) continue;
        BaseGameDataInBattleManager::Of(actor.vo->game_mode)->Cards().AddHeroToCardPool(session_id, skin_id);
        actor.vo->vip_add_heros.Add(skin_id);
    }
    EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id).Queue();
    EVENT_DEFINE::BUY_FIRST_CHARGE_SUCCESS(session_id).Queue();
    return Refusal::none;
}

Refusal InGameShopManager::ReceiveVipHero(int32_t session_id, int32_t hero_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto waiting = actor.vo->vip_add_heros.GetReadOnlyArray();
    if (hero_index < 0 || hero_index >= waiting.Count()) return Refusal::not_on_offer;
    // The list holds skins, and the player's current hero for the skin is looked up only now, at
    // the time of receiving.
    const int32_t hero = actor.vo->GetCurrentHeroIDBySkinID(waiting[hero_index]);
    if (!actor.vo->AddToHeroBackpack(hero)) return Refusal::bench_full;
    // Removed only once the bench has taken the hero, so a full bench loses nothing.
    actor.vo->vip_add_heros.RemoveAt(hero_index);
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

// The masks subtract modes with & ~: receiving a hero works in the coop modes except mgve, where
// cards can still be bought.
constexpr CommandRow vip_rows[] = {
    {command::receive_vip_hero, coop & ~mgve, cmd<&InGameShopManager::ReceiveVipHero>},
    {command::buy_vip, gve | endless | mgve | raid | prologue, cmd<&InGameShopManager::VipPrivilege>},
    {command::bought_vip, coop & ~(bsyz | jskp), cmd<&InGameShopManager::BoughtVip>},
    {command::buy_first_charge, gve, cmd<&InGameShopManager::BuyFirstCharge>},
};
extern const CommandRows vip = vip_rows;

}  // namespace command_rows

}  // namespace game
