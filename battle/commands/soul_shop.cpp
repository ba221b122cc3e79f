#include "battle/commands/soul_shop.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "base/fake_random.h"
#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/constants/battle_game_utils.h"
#include "config/constants/battle_notice.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

// What players do with their souls: buffs for the whole battle, and new offers.
namespace game {

using engine::Fixed;
using tolvi::FakeRandom;

namespace {

constexpr int32_t sold = -1;
constexpr int32_t most_soul_buffs = 3;
constexpr int32_t new_buffs_price = 200;
constexpr int32_t new_store_price = 300;

constexpr auto gold = static_cast<int32_t>(BattleCurrencyType::gold);
constexpr auto soul = static_cast<int32_t>(BattleCurrencyType::soul);

int32_t PlaceOf(const PlayerInGameVO& player, int32_t buff) {
    return player.soul_buff.GetReadOnlyArray().FindIndex(
        [&](const SoulBuffVO& owned) { return owned.soul_buff_index == buff; });
}

Refusal RefreshStore(const Actor& actor, int32_t res_type) {
    if (!actor) return Refusal::no_such_player;
    if (!actor.vo->Pay(res_type, InGameShopManager::NewStorePrice(*actor.vo))) return TooPoor(res_type);
    PlayerInGameManager::Instance()->black_store.Refresh(actor.vo->game_mode);
    actor.Refresh();
    Show(EVENT_DEFINE::BATTLE_TIP_INFO,
         tolvi::StringData::Instance().GetString("REFRESH_SHOP",
                                                 {BattleGameUtils::ClearColor(actor.vo->name)}),
         actor.vo->is_blue_team, 1);
    return Refusal::none;
}

}  // namespace

int32_t InGameShopManager::SoulBuffPrice(const PlayerInGameVO& player, int32_t buff) {
    const BuffShopVO* row = ShopConfigManager::Instance().GetBuffShopVOByID(buff);
    const int32_t place = PlaceOf(player, buff);
    const int32_t level = place == -1 ? 0 : player.soul_buff[place].soul_buff_level;
    const int32_t less = player.GetBuffValue(TriggerBuffType::reduce_soul_buff_cost).ToInt();
    return (FieldOf(row, &BuffShopVO::cost) - less) * (level + 1);
}

// Each purchase of the same buff costs more than the one before, and is worth more.
Refusal InGameShopManager::AddSoulBuff(int32_t session_id, int32_t soul_buff_shop_index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const auto offers = actor.vo->soul_buff_shop.GetReadOnlyArray();
    if (soul_buff_shop_index < 0 || soul_buff_shop_index >= offers.Count()) return Refusal::not_on_offer;
    const int32_t buff = offers[soul_buff_shop_index];
    const BuffShopVO* row = ShopConfigManager::Instance().GetBuffShopVOByID(buff);
    if (!row) return Refusal::not_on_offer;

    const int32_t place = PlaceOf(*actor.vo, buff);
    // Screens ask, too, but the third kind may still be on its way to them.
    if (place == -1 && actor.vo->soul_buff.Count() >= most_soul_buffs) return Refusal::slots_full;
    SoulBuffVO owned = place == -1 ? SoulBuffVO{.soul_buff_index = buff} : actor.vo->soul_buff[place];
    if (!actor.vo->Pay(row->cost_type, SoulBuffPrice(*actor.vo, buff))) return TooPoor(row->cost_type);
    owned.soul_buff_level += 1;
    owned.soul_buff_count += owned.soul_buff_level;
    if (place == -1) {
        actor.vo->soul_buff.Add(owned);
    } else {
        actor.vo->soul_buff.Set(place, owned);
    }
    actor.vo->soul_buff_shop.Set(soul_buff_shop_index, sold);
    StatisticsManager::Instance().AddBuySoulBuffNum(session_id, buff);
    actor.Refresh();
    actor.vo->UpdateSoulBuffList();
    return Refusal::none;
}

Refusal InGameShopManager::RemoveSoulBuff(int32_t session_id, int32_t soul_buff_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const int32_t place = PlaceOf(*actor.vo, soul_buff_id);
    if (place != -1) {
        actor.vo->soul_buff.RemoveAt(place);
        actor.Refresh();
    }
    actor.vo->UpdateSoulBuffList();
    return Refusal::none;
}

// Buffs that the player has may come first.
void InGameShopManager::RefreshSoulShop(PlayerInGameVO& player) {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    std::vector<int32_t> candidates(table.GetBuffShopVOS().Count());
    std::iota(candidates.begin(), candidates.end(), 0);
    std::vector<int32_t> offers;
    const auto offer = [&](std::vector<int32_t>::iterator candidate) {
        offers.push_back(*candidate);
        candidates.erase(candidate);
    };
    Fixed chance;
    if (player.GetBuffValue(TriggerBuffType::add_soul_shop_refresh_had_soul_buff_probability, chance)) {
        for (const SoulBuffVO& owned : player.soul_buff.GetReadOnlyArray()) {
            if (!FakeRandom::IsInRandom0_100(chance)) continue;
            const auto found = std::find(candidates.begin(), candidates.end(), owned.soul_buff_index);
            if (found != candidates.end()) offer(found);
        }
    }
    while (offers.size() < PlayerInGameVO::soul_offers && !candidates.empty()) {
        offer(candidates.begin() + FakeRandom::Range(0, static_cast<int32_t>(candidates.size())));
    }
    offers.resize(PlayerInGameVO::soul_offers, sold);
    for (int32_t place = 0; place < static_cast<int32_t>(offers.size()); ++place) {
        player.soul_buff_shop.Set(place, offers[static_cast<size_t>(place)]);
    }
    player.next_refresh_soul_shop_index = TimeUtils::GetCurrentTimeIndex() + table.GetRefreshSoulShopCD();
    player.RefreshScreen();
}

int32_t InGameShopManager::NewSoulBuffsPrice(const PlayerInGameVO& player) {
    return new_buffs_price - player.GetBuffValue(TriggerBuffType::reduce_soul_buff_shop_refresh_cost).ToInt();
}

Refusal InGameShopManager::RefreshSoulShopBySpendSoul(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!actor.vo->Pay(soul, NewSoulBuffsPrice(*actor.vo))) return Refusal::no_soul;
    RefreshSoulShop(*actor.vo);
    return Refusal::none;
}

std::optional<int32_t> InGameShopManager::SoulLevelPrice(const PlayerInGameVO& player) {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const int32_t level = player.soul_shop_level;
    const int32_t limit = player.soul_shop_level_limit +
                          player.GetBuffValue(TriggerBuffType::add_soul_shop_level_limit).ToInt();
    const SoulShop* row = table.GetSoulShopDataByLevel(level);
    if (level >= limit || table.SoulIsHighestLevel(level) || !row) return std::nullopt;
    const Fixed less = player.GetBuffValue(TriggerBuffType::reduce_soul_shop_level_up_cost);
    return (row->res_up_cost * (1 - less / 100)).ToInt();
}

Refusal InGameShopManager::SoulShopLevelUP(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const std::optional<int32_t> price = SoulLevelPrice(*actor.vo);
    if (!price) return Refusal::highest_level;
    const int32_t level = actor.vo->soul_shop_level;
    const int32_t type = ShopConfigManager::Instance().GetSoulShopDataByLevel(level)->res_cost_type;
    if (!actor.vo->Pay(type, *price)) return TooPoor(type);
    actor.vo->soul_shop_level = level + 1;
    actor.Refresh();
    ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(session_id), BattleNotice::more_souls);
    TellGuide(session_id, EVENT_DEFINE::GUIDE_PLAYERACTION,
              static_cast<int32_t>(GuideAction::soul_shop_level_up));
    return Refusal::none;
}

Fixed InGameShopManager::NewStorePrice(const PlayerInGameVO& player) {
    if (IsMode(player.game_mode, ModeFamily::pve)) {
        return FieldOf(
            SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::PVE_REFRESH_BLACK_STORE_COST),
            &SystemVO::intvalue);
    }
    const Fixed less =
        IsMode(player.game_mode, ModeFamily::endless)
            ? player.GetBuffValue(TriggerBuffType::endless_change_refresh_black_store_list_cost)
            : Fixed();
    return new_store_price * (1 - less / 100);
}

Refusal InGameShopManager::RefreshBlackStoreBySoul(int32_t session_id) {
    return RefreshStore(Actor(session_id), soul);
}

Refusal InGameShopManager::PveRefreshBlackStore(int32_t session_id) {
    return RefreshStore(Actor(session_id), gold);
}

namespace command_rows {

constexpr CommandRow soul_shop_rows[] = {
    {command::refresh_equipment_shop, gve | endless | mgve | raid,
     cmd<&InGameShopManager::RefreshBlackStoreBySoul>},
    {command::refresh_equipment_shop, pve, cmd<&InGameShopManager::PveRefreshBlackStore>},
    {command::soul_shop_level_up, (coop | versus) & ~bsyz, cmd<&InGameShopManager::SoulShopLevelUP>},
    {command::refresh_soul_shop, (coop | versus) & ~endless,
     cmd<&InGameShopManager::RefreshSoulShopBySpendSoul>},
    {command::buy_soul_buff, gve | mgve | raid | prologue, cmd<&InGameShopManager::AddSoulBuff>},
    {command::uninstall_soul_buff, coop & ~(endless | bsyz), cmd<&InGameShopManager::RemoveSoulBuff>},
};
extern const CommandRows soul_shop = soul_shop_rows;

}  // namespace command_rows

}  // namespace game
