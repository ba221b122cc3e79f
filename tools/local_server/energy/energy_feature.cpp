#include <algorithm>

#include "base/number_set.h"
#include "base/utils.h"
#include "config/constants/privileges.h"
#include "config/managers/levels/gve_level_type.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/recharge/daily_purchases.h"
#include "tools/local_server/recharge/privileges.h"

namespace game {

namespace {

constexpr int32_t full = 180;

struct Energy {
    int32_t above_full = 0;  // it comes back by itself up to 0, for nobles further
    int64_t since = 0;       // when the last of it came back, in ms
    Purchases purchases;
    int32_t week_times = 0;  // victories in levels of the week
    int64_t week = 0;

    int32_t Has() const { return full + above_full; }
    int32_t WeekTimes() const { return week == Calendar::ThisWeek() ? week_times : 0; }
    void Recover(int32_t most_above_full);

    static const tolvi::RecordType Type;
};
const tolvi::RecordType Energy::Type = [] {
    ALL_FIELDS(Energy, above_full, since, purchases, week_times, week);
    static constexpr tolvi::Field fields[] = {
        FIELD_AS("bought", Energy, above_full), FIELD_AS("purchases", Energy, purchases.count),
        FIELD_AS("day", Energy, purchases.day), EACH_FIELD(Energy, since, week_times, week)};
    return tolvi::MakeRecordType<Energy>("Energy", fields);
}();
constexpr Kept<Energy> energy{"energy"};

void Energy::Recover(int32_t most_above_full) {
    constexpr int64_t pause = 6 * 60'000;  // ms
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    since = std::min(since, now);  // this clock was ahead once
    const int64_t back =
        std::clamp<int64_t>((now - since) / pause, 0, std::max(most_above_full - above_full, 0));
    above_full += static_cast<int32_t>(back);
    since = above_full < most_above_full ? since + back * pause : now;
}

bool IsMet(const ConditionLimit& condition, const Player& player) {
    constexpr int32_t passed_level = 9;
    int32_t level = 0;
    return condition.type == passed_level && engine::ParseNumber(condition.value, level) &&
           tolvi::HasNumber(player.character.passed_gve_level, level - 1);
}

}  // namespace

S2C_GVEInfo OpenLevels(const Asked& asked, const Player& player) {
    S2C_GVEInfo info;
    for (const LevelInfo& level : asked.service.tables.Get<LevelCampaignConfigVO>().level_info) {
        std::vector<int32_t> missing;
        for (const ConditionLimit& condition : level.limit)
            missing.push_back(IsMet(condition, player) ? 0 : 1);
        if (std::ranges::find(missing, 1) == missing.end()) {
            tolvi::AddNumber(info.unlock_gve_level, level.level - 1);
        } else {
            info.unlock_info_map[level.level] = {.is_lock = missing};
        }
    }
    return info;
}

Said TellLevels(const Asked& asked) {
    const Energy has = asked.players.Find(asked.player, energy);
    const LevelRecords records = asked.players.Find(asked.player, level_records);
    S2C_GVEInfo info = OpenLevels(asked, asked.Self());
    info.level_infos = records.levels;
    info.multiple_reward_num = records.multiple;
    info.offline_time_sum = records.time_away;
    info.last_energy_time = has.since;
    info.guide_level_open = true;
    info.energy = has.Has();
    info.week_challenge_times = has.WeekTimes();
    info.buy_energy_times = has.purchases.Today();
    return Say(S2C_MESSAGE_TYPE::GVE_INFO, info);
}

Messages TellEnergy(const Asked& asked) {
    asked.players.Change(asked.player, energy, [&](Energy& has, Player& player) {
        has.Recover(Privilege(asked, player, ForNobles::energy));
        has.above_full += Players::TakeRefill(player, Players::energy);
    });
    return {TellLevels(asked)};
}

namespace {

const LevelInfo* LevelOf(const Asked& asked, int32_t id) {
    return FirstWhere(asked.service.tables.Get<LevelCampaignConfigVO>().level_info, &LevelInfo::level, id);
}

}  // namespace

int32_t TimesPaid(const Asked& asked, int32_t level, int32_t most) {
    const LevelInfo* info = LevelOf(asked, level);
    const int32_t price = FieldOf(info, &LevelInfo::energy);
    Energy has = asked.players.Find(asked.player, energy);
    if (Is(info, GVELevelType::WEEKCHALLENGE)) {
        if (has.WeekTimes() >= asked.service.tables.Get<LevelCampaignConfigVO>().week_challenge_count)
            return 0;
        return has.WeekTimes() == 0 && GodPrivilege(asked, asked.Self(), ForGods::double_week) > 0 ? 2 : 1;
    }
    if (price <= 0 || (!Is(info, GVELevelType::NORMAL) && !Is(info, GVELevelType::PROLOGUE))) return 1;
    has.Recover(Privilege(asked, asked.Self(), ForNobles::energy));
    return std::clamp(has.Has() / price, 0, most);
}

void PayForVictory(const Asked& asked, Changes& all, int32_t level, int32_t times) {
    const LevelInfo* info = LevelOf(asked, level);
    Energy& has = all.Of(asked.player, energy);
    has.Recover(Privilege(asked, all.Of(asked.player), ForNobles::energy));
    has.above_full -= std::min(FieldOf(info, &LevelInfo::energy) * times, has.Has());
    if (Is(info, GVELevelType::WEEKCHALLENGE)) {
        has.week_times = has.WeekTimes() + 1;
        has.week = Calendar::ThisWeek();
    }
}

int32_t WeekTimes(const Asked& asked) {
    return asked.players.Find(asked.player, energy).WeekTimes();
}

namespace {

Messages SellEnergy(const Asked& asked) {
    SoldPack sold;
    S2C_UserInfo character;
    asked.players.Change(asked.player, energy, [&](Energy& has, Player& player) {
        sold = SellPack(asked, player, has.purchases, SYSTEMCONFIG_ID::ENERGY_BUY_INFO,
                        SYSTEMCONFIG_ID::ENERGY_COUNT, ForNobles::energy_purchases);
        if (sold.count == 0) return;
        has.above_full += sold.count;
        character = player.character;
    });
    if (sold.count == 0) return {Refuse(S2C_MESSAGE_TYPE::BUY_ENERGY_HOT_ERROR, sold.why_not)};
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, character), TellLevels(asked),
            Say(S2C_MESSAGE_TYPE::BUY_ENERGY_HOT)};
}

constexpr ServerAnswer answers[] = {
    On<C2S_MESSAGE_TYPE::GVE_INFO, TellEnergy>(),
    On<C2S_MESSAGE_TYPE::BUY_ENERGY_HOT, SellEnergy>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature energy{.answers = answers, .after_return = TellEnergy};
}

}  // namespace game
