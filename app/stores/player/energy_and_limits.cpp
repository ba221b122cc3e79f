#include "app/stores/player/energy_and_limits.h"

#include <algorithm>

#include "app/stores/player/held_records.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/spending_limits.h"
#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

const UserCurrentDBVO& User() {
    return Store<UserCurrentDBVO>();
}
int32_t Privilege(int32_t kind) {
    return ShopConfigManager::Instance().GetNoblePrivilege(User().noble_level, kind);
}
int64_t Spent() {
    return Store<HeldRecords>().loginfinishInfo.recharged_money;
}
// The first limit that forbids the player to pay so much, or null.
const AgeAntiData* Forbidding(const std::vector<AgeAntiData>& limits, int32_t price) {
    const auto limit = std::ranges::find_if(limits, [&](const AgeAntiData& limit) {
        return SpendingLimit{limit.age, limit.money_everylimit, limit.money_onelimit}.Forbids(
            price, User().trueage, Spent());
    });
    return limit == limits.end() ? nullptr : &*limit;
}
bool HasIdled(int64_t limit) {
    return Server::Now() >= UDPNetManager::Instance().LastSendMessageTime() + limit;
}

}  // namespace

int32_t EnergyAndLimits::GetMaxEnergy() const {
    return User().energy_max + Privilege(ForNobles::energy);
}
int32_t EnergyAndLimits::GetTopMaxEnergy() const {
    return User().energy_topmax;
}
int32_t EnergyAndLimits::GetBuyEnergyMaxCount() const {
    return User().energy_buy_init_count + Privilege(ForNobles::energy_purchases);
}
int32_t EnergyAndLimits::GetBuyEnergyCurrentCount() const {
    return Store<CampaignProgress>().gveLevelInfo.buy_energy_times;
}
int32_t EnergyAndLimits::GetNoblelevelByBuyEnergyCountUp() const {
    return ShopConfigManager::Instance().GetNobleLevelWithMore(User().noble_level,
                                                               ForNobles::energy_purchases);
}
int64_t EnergyAndLimits::GetEnergyRecoveryTime() const {
    return User().energy_recovery_time;
}
int32_t EnergyAndLimits::GetEnergyRecoveryValue() const {
    return User().energy_recovery_value;
}
int32_t EnergyAndLimits::GetDoubleRewardCount() const {
    return User().double_reward_maxcount;
}
void EnergyAndLimits::SendBuyEnergy() const {
    Server::Send(C2S_MESSAGE_TYPE::BUY_ENERGY_HOT, C2S_BuyItmes{.buy_count = 1});
}
void EnergyAndLimits::SendBuyStoryStamina() const {
    Server::Send(C2S_MESSAGE_TYPE::BUY_STORY_STAMINA, C2S_BuyItmes{.buy_count = 1});
}

bool EnergyAndLimits::IsShowAntiIndulgeTip(int32_t need_money) const {
    return Forbidding(antiAgelist, need_money) != nullptr;
}
void EnergyAndLimits::ShowAntiTip(int32_t need_money) const {
    const AgeAntiData* limit = Forbidding(antiAgelist, need_money);
    if (!limit) return;
    EVENT_DEFINE::ANTI_INDULGE_TIP.Raise(limit->tips, limit->money_everylimit - Spent(),
                                         limit->money_everylimit != 0);
}
void EnergyAndLimits::SendAntiTimeLimit() {
    Server::Send(C2S_MESSAGE_TYPE::UNDER_AGE_TIME_LIMIT);
    isFightAnti = true;
}

void EnergyAndLimits::SetLimitsFromTables() {
    antiAgelist.clear();
    for (const SYSTEMCONFIG_ID id :
         {SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT8, SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT16,
          SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT18}) {
        const SystemVO* limit = Setting(id);
        if (!limit) {
            engine::LogWarning("Antilimit==", id, " error");
            break;
        }
        antiAgelist.push_back(
            {limit->intvalue, ItemAt(limit->param, 0), ItemAt(limit->param, 1), limit->qq_group_key});
    }
    if (const SystemVO* minutes = Setting(SYSTEMCONFIG_ID::OFFLINE_DUBLE_MAX)) {
        OfflineMax = minutes->intvalue * int64_t{60'000};
    }
}

void EnergyAndLimits::SetNoControlMaxTime() {
    leaderNoOperateMaxTime = 600'000;
    playerNoOperateMaxTime = 15'000;
    const SystemVO* leader_seconds = Setting(SYSTEMCONFIG_ID::LEADER_NOCONTROL_MAXTIME);
    if (!leader_seconds) return engine::LogWarning("leaderNoControlMaxTime==LEADER_NOCONTROL_MAXTIME error");
    leaderNoOperateMaxTime = leader_seconds->intvalue * int64_t{1000};
    const SystemVO* player_seconds = Setting(SYSTEMCONFIG_ID::ROOM_PLAYER_NOSTART_TIME);
    if (!player_seconds) return engine::LogWarning("playerNoControlMaxTime==ROOM_PLAYER_NOSTART_TIME error");
    playerNoOperateMaxTime = player_seconds->intvalue * int64_t{1000};
}
bool EnergyAndLimits::IsLeaderNoOperate() const {
    return HasIdled(leaderNoOperateMaxTime);
}
bool EnergyAndLimits::IsPlayerNoOperate() const {
    return HasIdled(playerNoOperateMaxTime);
}

}  // namespace game
