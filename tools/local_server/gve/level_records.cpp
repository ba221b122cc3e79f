#include "tools/local_server/gve/level_records.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <utility>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "net/messages/account.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/rooms/room_answers.h"
#include "tools/local_server/system_settings.h"

namespace game {

RECORD(LevelRecords, levels, multiple, time_away, seen_at, battle_uid, run, is_paid, helps, times, once,
       help_day);

namespace {

template <class Row>
Row& RowOf(std::vector<Row>& rows, int32_t Row::*key, int32_t level) {
    const auto known = std::ranges::find(rows, level, key);
    if (known != rows.end()) return *known;
    rows.emplace_back().*key = level;
    return rows.back();
}

// The player's damage to the last boss, who appears after the victory.
engine::BigInt FinalDamage(const S2C_GVERankPlayerInfo& run, int32_t player) {
    const auto self = std::ranges::find(run.player_arr, player, &S2C_GVERankPlayerRoomInfo::session_id);
    return self == run.player_arr.end() ? engine::BigInt() : self->damage;
}

void Add(const Goods& more, std::vector<S2C_UserResourcesVO>& resources, std::vector<S2C_ItemReward>& items) {
    Goods all{std::move(resources), std::move(items)};
    AddUp(all, more);
    resources = std::move(all.resources);
    items = std::move(all.items);
}

void AddWaves(const LevelCampaignConfigVO& table, int32_t reached, S2C_GVELevelInfo& level,
              S2C_UserReward& once) {
    const StageReward* stage = table.stage_map_reward_list.Find(level.level);
    if (!stage) return;
    for (const std::string& id : stage->first_wave_id) {
        const StageRewardInfo* reward = table.stage_reward_info.Find(id);
        if (!reward || reward->wave_min > reached || Has(level.received_stages, reward->wave_min)) continue;
        level.received_stages.push_back(reward->wave_min);
        Add(GoodsOf(reward->resource_rewards, reward->item_rewards), once.first_wave_resource,
            once.first_wave_item);
    }
}

// Each tier of damage is rewarded once, and the highest one that was reached after each battle.
void AddDamage(const LevelCampaignConfigVO& table, const engine::BigInt& damage, S2C_GVELevelInfo& level,
               S2C_UserReward& once) {
    const FinalDamageRewardInfo* highest = nullptr;
    for (const FinalDamageRewardInfo& tier : table.final_damage_reward_info) {
        if (tier.level != level.level || damage < tier.damage) continue;
        if (!highest || highest->damage < tier.damage) highest = &tier;
        if (level.drawn_damage < tier.damage) {
            Add(GoodsOf(tier.first_resource_rewards, tier.first_item_rewards), once.first_damage_resource,
                once.first_damage_item);
        }
    }
    if (highest)
        Add(GoodsOf(highest->resource_rewards, highest->item_rewards), once.damage_resource,
            once.damage_item);
    if (level.drawn_damage < damage) level.drawn_damage = damage;
    once.final_damage = damage;
}

// Returns whether the number has changed.
bool BeginDayOfHelp(LevelRecords& records, Player& player) {
    if (std::exchange(records.help_day, Calendar::Today()) == Calendar::Today()) return false;
    return std::exchange(player.character.assist_times, 0) != 0;
}

// The reward for helping a new player, by the waves that were beaten. It's limited to some battles a day.
void AddHelp(const ServerTables& tables, LevelRecords& records, Player& player, S2C_UserReward& once) {
    const AssistReward* furthest = nullptr;
    for (const AssistReward& row : tables.Get<LevelCampaignConfigVO>().assist_reward) {
        if (row.wave <= records.run.wave_index && (!furthest || furthest->wave < row.wave)) furthest = &row;
    }
    if (!furthest) return;
    const int32_t most = FieldOf(Setting(tables, SYSTEMCONFIG_ID::NEWROOM_MAXCOUNT), &SystemVO::intvalue);
    BeginDayOfHelp(records, player);
    int32_t& today = player.character.assist_times;
    if (today >= most) return;
    ++today;
    once.assist_resource = GoodsOf(furthest->resource_rewards, {}).resources;
}

}  // namespace

void KeepRun(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result) {
    constexpr int64_t frames = 30;  // a second
    S2C_GVERankPlayerInfo run{.gve_level = room.level,
                              .wave_index = result.wave_index,
                              .waste_time = int64_t{result.end_frame} * 1000 / frames,
                              .result_time = int64_t{std::time(nullptr)} * 1000,
                              .is_win = result.is_win};
    for (const auto& [player, statistics] : result.statistics) {
        if (room.Find(player))
            run.player_arr.push_back({.session_id = player, .damage = statistics.final_damage});
    }
    const bool helps = room.leader != asked.player && !IsNewcomer(asked.Self()) &&
                       IsNewcomer(asked.service.For(room.leader).Self());
    asked.players.Change(asked.player, level_records, [&](LevelRecords& records, Player&) {
        if (records.battle_uid == room.battle_uid) return;
        records.battle_uid = room.battle_uid;
        records.run = run;
        records.is_paid = false;
        records.helps = helps;
    });
}

int32_t TimesOfRun(const Asked& asked, const std::string& battle_uid) {
    const LevelRecords records = asked.players.Find(asked.player, level_records);
    if (records.battle_uid != battle_uid) return 1;
    return records.is_paid ? records.times : TimesPaid(asked, records.run.gve_level, records.multiple);
}

PaidRun PayRun(const Asked& asked, Changes& all, const std::string& battle_uid, int32_t times,
               const Goods& victory) {
    LevelRecords& records = all.Of(asked.player, level_records);
    if (records.battle_uid != battle_uid) return {};
    if (records.is_paid) return {.once = records.once};
    const auto& table = asked.service.tables.Get<LevelCampaignConfigVO>();
    Player& player = all.Of(asked.player);
    const S2C_GVERankPlayerInfo& run = records.run;
    S2C_GVELevelInfo& level = RowOf(records.levels, &S2C_GVELevelInfo::level, run.gve_level);
    level.max_stage = std::max(level.max_stage, run.wave_index);
    PaidRun paid;
    S2C_UserReward& once = paid.once;
    AddWaves(table, run.wave_index, level, once);
    if (run.is_win) AddDamage(table, FinalDamage(run, player.id), level, once);
    // Only if the player was away for at least as long as the battle took.
    if (run.is_win && times > 0 && records.time_away > 0 && records.time_away >= run.waste_time) {
        Add(victory, once.offline_resource, once.offline_item);
        records.time_away -= run.waste_time;
    }
    if (records.helps) AddHelp(asked.service.tables, records, player, once);
    Goods goods{.resources = once.first_wave_resource, .items = once.first_wave_item};
    AddUp(goods, {once.offline_resource, once.offline_item});
    AddUp(goods, {once.assist_resource, {}});
    AddUp(goods, {once.first_damage_resource, once.first_damage_item});
    AddUp(goods, {once.damage_resource, once.damage_item});
    if (!goods.resources.empty() || !goods.items.empty())
        paid.messages = Players::Give(player, goods.resources, goods.items);
    records.is_paid = true;
    records.times = times;
    records.once = once;
    return paid;
}

namespace {

// Whether the player is in a battle. Then he counts as present, even without a connection.
bool IsInBattle(GameService& service, int32_t player) {
    const Room* room = service.rooms.Of(player);
    return room && room->Find(player)->IsInBattle();
}

}  // namespace

Messages BeginDayOfHelp(const Asked& asked) {
    bool is_changed = false;
    asked.players.Change(asked.player, level_records, [&](LevelRecords& records, Player& player) {
        is_changed = BeginDayOfHelp(records, player);
    });
    if (!is_changed) return {};
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
}

Messages NoteReturn(const Asked& asked) {
    constexpr int64_t minute = 60'000;  // ms
    const int64_t most = minute * FieldOf(Setting(asked.service.tables, SYSTEMCONFIG_ID::OFFLINE_DUBLE_MAX),
                                          &SystemVO::intvalue);
    asked.players.Change(asked.player, level_records, [&](LevelRecords& records, Player&) {
        const int64_t now = tolvi::Utils::GetCurrentMillisecond();
        const bool was_there = records.seen_at == 0 || IsInBattle(asked.service, asked.player);
        // He is seen once a minute (SeeWhoIsThere), so that he may have been there for as long after it.
        const int64_t away = was_there ? 0 : std::max<int64_t>(now - records.seen_at - minute, 0);
        records.time_away = std::min(records.time_away + away, most);
        records.seen_at = now;
    });
    return BeginDayOfHelp(asked);
}

void SeeWhoIsThere(GameService& service) {
    if (!service.Allows("see who is there", 0, 1, std::chrono::minutes(1))) return;
    std::vector<int32_t> there = service.Online();
    for (const auto& [id, room] : service.rooms.All()) {
        for (const RoomMember& member : room.members) {
            if (member.IsInBattle() && !member.is_company) there.push_back(member.player);
        }
    }
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    service.For(0).players.Change([&](Changes& all) {
        for (const int32_t player : there) all.Of(player, level_records).seen_at = now;
    });
}

}  // namespace game
