#include "battle/commands/equipment/equipment_purchase.h"

#include <algorithm>

#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/equipment/equipment_prices.h"
#include "battle/commands/equipment/equipment_purchase_commands.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/draws.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/items/shop_config_manager.h"

// Equipment that players buy, or take from their perks.
namespace game {

namespace {

// Of "BATTLE_TIP_SUPER_EQUI".
enum ExclusiveSource : int32_t { BOX = 0, BLACK_STORE = 1 };

void ShowBought(std::string_view name) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    Show(EVENT_DEFINE::TIPS, texts.GetString(name) + texts.GetString("GVE_WARNING_02"));
}

void ShowExclusive(const Actor& actor, const PlayerInBattleEquipmentVO& item, ExclusiveSource source) {
    if (item.hero_config_id == -1) return;
    Show(EVENT_DEFINE::BATTLE_TIP_SUPER_EQUI, actor.session_id, item.hero_config_id, item.equipment_config_id,
         static_cast<int32_t>(source));
}

// With some buffs, every so many purchases cost one of the player's heroes a star.
void CountPurchase(const Actor& actor) {
    StatisticsManager::Instance().AddBuyEquipCount(actor.session_id);
    const int32_t count = ++actor.vo->bought_equipment;
    const int32_t every = actor.vo->GetBuffValue(TriggerBuffType::buy_equip_reduce_hero_star).ToInt();
    if (every == 0 || count % every != 0) return;
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    if (field.Count() == 0) return;
    const int32_t place = tolvi::FakeRandom::Range(0, field.Count());
    InGameShopManager::LevelDownHeroInBattle(actor.session_id, field[place], 1);
}

Equipment DrawFromBox(const Actor& actor, const BlackStoreVO& box) {
    const int32_t item_level = DrawPlace(box.equipment_probability);
    const Equipment item = InGameShopManager::CreateBattleEquipmentVO(actor.session_id, item_level);
    if (item) actor.vo->equipment_backpack.Add(item);
    return item;
}

Refusal WhyNotBuyBox(const Actor& actor, const BlackStoreVO* box) {
    if (!actor) return Refusal::no_such_player;
    if (!box || box->equipment_probability.empty()) return Refusal::not_on_offer;
    return actor.vo->EquipmentIsFull() ? Refusal::backpack_full : Refusal::none;
}

}  // namespace

Refusal InGameShopManager::BuyRandomEquipmentBox(int32_t session_id, int32_t level) {
    const Actor actor(session_id);
    const BlackStoreVO* box = ShopConfigManager::Instance().GetEquipmentShopByLevel(level);
    if (const Refusal refusal = WhyNotBuyBox(actor, box); refusal != Refusal::none) return refusal;
    if (!actor.vo->Pay(box->res_type, EquipmentPrices::Box(*actor.vo, *box))) return TooPoor(box->res_type);
    const engine::Fixed luck = actor.vo->GetGuildSkillLevelEffect("guild_skill_7");
    const int32_t items = luck != 0 && tolvi::FakeRandom::IsInRandom0_100(luck * 100) ? 2 : 1;
    for (int32_t i = 0; i < items; ++i) {
        const Equipment item = DrawFromBox(actor, *box);
        if (!item) continue;
        CountPurchase(actor);
        StatisticsManager::Instance().AddObtainEquip(session_id, item->equipment_config_id);
        if (!actor.IsLocal()) continue;
        ShowBought(box->name);
        ShowExclusive(actor, *item, BOX);
    }
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

// For gold, and one item at a time.
Refusal InGameShopManager::PveBuyRandomEquipmentBox(int32_t session_id, int32_t level) {
    const Actor actor(session_id);
    const BlackStoreVO* box = ShopConfigManager::Instance().GetEquipmentShopByLevel(level);
    if (const Refusal refusal = WhyNotBuyBox(actor, box); refusal != Refusal::none) return refusal;
    if (!actor.vo->Pay(static_cast<int32_t>(BattleCurrencyType::gold), EquipmentPrices::Box(*actor.vo, *box)))
        return Refusal::no_gold;
    if (const Equipment item = DrawFromBox(actor, *box)) {
        if (actor.IsLocal()) ShowBought(box->name);
        ShowExclusive(actor, *item, BOX);
    }
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

Refusal InGameShopManager::BuyBlackStoreEquipment(int32_t session_id, int32_t smid) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->EquipmentIsFull()) return Refusal::backpack_full;
    PlayerInGameManager& players = *PlayerInGameManager::Instance();
    auto& store = players.black_store.items;
    const int32_t place = store.GetReadOnlyArray().FindIndex(
        [&](const Equipment& offer) { return offer && offer->smid == smid; });
    if (place == -1) return Refusal::not_on_offer;
    const Equipment item = store[place];
    const BlackStoreVO* row = ShopConfigManager::Instance().GetEquipmentShopByLevel(item->level);
    if (!row) return Refusal::not_on_offer;
    const int32_t price = EquipmentPrices::Item(*actor.vo, *row);
    if (!actor.vo->Pay(row->res_type, price)) return TooPoor(row->res_type);

    actor.vo->equipment_backpack.Add(item);
    CountPurchase(actor);
    store.Set(place, nullptr);
    if (static_cast<BattleCurrencyType>(row->res_type) == BattleCurrencyType::gold) {
        actor.vo->trigger_dispatch.DoPlayerBuyBlackStoreEquipment(smid, item->level,
                                                                  item->equipment_config_id, price);
    }
    StatisticsManager::Instance().AddObtainEquip(session_id, item->equipment_config_id);
    const EquipmentConfigVO* config =
        ShopConfigManager::Instance().TryGetEquipmentVOByID(item->equipment_config_id);
    if (config && actor.IsLocal()) ShowBought(config->name);
    Show(EVENT_DEFINE::BATTLE_TIP_SUPER_EQUI_QUICK, actor.vo->name, item->equipment_config_id, session_id);
    ShowExclusive(actor, *item, BLACK_STORE);
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK);
    players.RefreshScreens();
    return Refusal::none;
}

Refusal InGameShopManager::ReceiveHykesEquip(int32_t session_id, int32_t equip_sm_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->EquipmentIsFull()) return Refusal::backpack_full;
    const Equipment item = actor.vo->hykes_equip.GetReadOnlyArray().Find(
        [&](const Equipment& offer) { return offer->smid == equip_sm_id; });
    if (!item) return Refusal::not_on_offer;
    actor.vo->equipment_backpack.Add(item);
    actor.vo->hykes_equip.Remove(item);
    CelebrateExclusive(session_id, item->level);
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow equipment_purchase_rows[] = {
    {command::buy_box, (coop | versus) & ~bsyz, cmd<&InGameShopManager::BuyRandomEquipmentBox>},
    {command::buy_box, pve, cmd<&InGameShopManager::PveBuyRandomEquipmentBox>},
    {command::buy_equipment, gve | endless | mgve | raid | pve,
     cmd<&InGameShopManager::BuyBlackStoreEquipment>},
    {command::receive_hykes_equip, coop | versus, cmd<&InGameShopManager::ReceiveHykesEquip>},
};
extern const CommandRows equipment_purchase = equipment_purchase_rows;

}  // namespace command_rows

}  // namespace game
