#include "tools/local_server/endless/abyss.h"

#include <algorithm>
#include <utility>

#include "base/number_set.h"
#include "base/serialization/own_records.h"
#include "config/constants/resources.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/endless.h"
#include "engine/core/text.h"
#include "net/messages/endless.h"
#include "tools/local_server/alchemy/alchemy.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/learning.h"

namespace game {

RECORD(AbyssLevel, level, furthest, furthest_alone, paid_once, is_passed, day, paid_today, sweeps);
RECORD(AbyssRecords, levels, is_all_open, battle_uid, resources, items);

void AbyssLevel::BeginDay() {
    if (std::exchange(day, Calendar::Today()) != Calendar::Today()) paid_today = sweeps = 0;
}

AbyssLevel& AbyssRecords::Of(int32_t level) {
    const auto known = std::ranges::find(levels, level, &AbyssLevel::level);
    AbyssLevel& found = known != levels.end() ? *known : levels.emplace_back(AbyssLevel{.level = level});
    found.BeginDay();
    return found;
}

namespace {

constexpr int32_t no_key = -1;
constexpr int64_t experience_of_wave = 6;

const EndlessLevelCampaignConfigVO& Table(const Asked& asked) {
    return asked.service.tables.Get<EndlessLevelCampaignConfigVO>();
}

// Only the types of conditions that levels of the abyss have (see app/text/unlock_conditions.cpp).
bool IsMet(const ConditionLimit& condition, const Player& player, AbyssRecords& records) {
    constexpr int32_t player_level = 1, passed = 15, reached = 16;
    const std::string_view value = condition.value;
    const size_t comma = std::min(value.find(','), value.size());
    int32_t first = 0, wave = 0;
    if (!engine::ParseNumber(value.substr(0, comma), first)) return false;
    switch (condition.type) {
        case player_level:
            return player.character.level >= first;
        case passed:
            return records.Of(first).is_passed;
        case reached:
            return comma < value.size() && engine::ParseNumber(value.substr(comma + 1), wave) &&
                   records.Of(first).furthest >= wave;
        default:
            return false;
    }
}

void Add(const StageRewardInfo& reward, Goods& all) {
    AddUp(all, GoodsOf(reward.resource_rewards, reward.item_rewards));
}

// The bands of waves that are rewarded. They depend on the key with which the level was opened.
const std::vector<std::string>& BandsOf(const EndlessLevelCampaignConfigVO& table, int32_t level,
                                        int32_t key) {
    static const std::vector<std::string> none;
    const EndlessKeyInfo* opened_by = FirstWhere(table.key_info, &EndlessKeyInfo::id, key);
    if (opened_by) return opened_by->wave_show_id;
    const StageReward* stage = table.stage_map_reward_list.Find(level);
    return stage ? stage->wave_show_id : none;
}

int32_t KeyOf(const EndlessLevelCampaignConfigVO& table, const AbyssLevel& level) {
    constexpr int32_t with_keys = 1, of_its_own = 1, waves_for_better = 10;
    const EndlessLevelInfo* info = FirstWhere(table.level_info, &EndlessLevelInfo::level, level.level);
    if (!info || info->endless_type != with_keys) return no_key;
    const EndlessKeyInfo* best = nullptr;
    for (const EndlessKeyInfo& key : table.key_info) {
        const bool has_it = key.level <= 1 + level.furthest / waves_for_better;
        if (key.key_type == of_its_own && has_it && (!best || best->level < key.level)) best = &key;
    }
    return best ? best->id : no_key;
}

// The one that has opened the room. All players there carry its burdens, and are paid for it.
int32_t KeyOf(const Room& room) {
    constexpr int32_t first = 1;
    const S2C_EndlessGVERoomKeyInfo* key =
        room.own.Get<S2C_EndlessGVERoomInfo>().index_to_key_info.Find(first);
    return key ? key->goods_id : no_key;
}

}  // namespace

Goods PayToday(const EndlessLevelCampaignConfigVO& table, AbyssLevel& level, int32_t wave, int32_t key) {
    Goods goods;
    for (const std::string& id : BandsOf(table, level.level, key)) {
        const StageRewardInfo* band = table.stage_reward_info.Find(id);
        if (band && band->wave_min > level.paid_today && band->wave_min <= wave) Add(*band, goods);
    }
    level.paid_today = std::max(level.paid_today, wave);
    return goods;
}

namespace {

void PayOnce(const EndlessLevelCampaignConfigVO& table, AbyssLevel& level, int32_t wave, Goods& goods) {
    const StageReward* stage = table.stage_map_reward_list.Find(level.level);
    if (!stage) return;
    for (const std::string& id : stage->first_wave_id) {
        const StageRewardInfo* reward = table.stage_reward_info.Find(id);
        if (!reward || reward->wave_min > wave || Has(level.paid_once, reward->wave_min)) continue;
        level.paid_once.push_back(reward->wave_min);
        Add(*reward, goods);
    }
    // The abyss can't be won, so a level counts as passed from this wave on.
    const StageRewardInfo* passed = table.stage_reward_info.Find(stage->reward_first_win_id);
    if (!passed || passed->wave_max > wave || std::exchange(level.is_passed, true)) return;
    Add(*passed, goods);
}

}  // namespace

S2C_EGVEAlchemyInfo AbyssOf(const Asked& asked) {
    S2C_EGVEAlchemyInfo info = AlchemyOf(asked);
    AbyssRecords records = asked.players.Find(asked.player, abyss_records);
    const Player self = asked.Self();
    for (const EndlessLevelInfo& row : Table(asked).level_info) {
        const AbyssLevel level = records.Of(row.level);
        std::vector<int32_t> missing;
        for (const ConditionLimit& condition : row.limit)
            missing.push_back(records.is_all_open || IsMet(condition, self, records) ? 0 : 1);
        if (std::ranges::find(missing, 1) == missing.end()) {
            tolvi::AddNumber(info.unlock_level, row.level - 1);
        } else {
            info.level_unlock_info[row.level] = {.is_lock = std::move(missing)};
        }
        if (level.is_passed) tolvi::AddNumber(info.passed_level, row.level - 1);
        if (level.furthest == 0) continue;
        info.level_infos.push_back(
            {.level = row.level, .received_stages = level.paid_once, .max_stage = level.furthest});
        info.level_to_recevied_wave[row.level] = level.paid_today;
        info.level_to_sweep_info[row.level] = level.sweeps;
        info.level_to_stage_info[row.level] = level.furthest_alone;
    }
    return info;
}

Said OpenWholeAbyss(const Asked& asked) {
    asked.players.Change(asked.player, abyss_records,
                         [](AbyssRecords& records, Player&) { records.is_all_open = true; });
    return Say(S2C_MESSAGE_TYPE::GET_ALCHEMY_INFO, AbyssOf(asked));
}

Settled SettleAbyss(const Asked& asked, const Room& room, const RoomMember& self) {
    const EndlessLevelCampaignConfigVO& table = Table(asked);
    const StageReward* reward = table.stage_map_reward_list.Find(room.level);
    const Lesson lesson(asked, FieldOf(reward, &StageReward::hero_exp));
    return ToldByResult(SettleWith(asked, room.battle_uid, [&](Changes& changes) {
        AbyssRecords& records = changes.Of(asked.player, abyss_records);
        if (std::exchange(records.battle_uid, room.battle_uid) != room.battle_uid) {
            AbyssLevel& level = records.Of(room.level);
            const int32_t wave = self.wave_index;
            Goods all = PayToday(table, level, wave, KeyOf(room));
            PayOnce(table, level, wave, all);
            level.furthest = std::max(level.furthest, wave);
            if (room.is_alone) level.furthest_alone = std::max(level.furthest_alone, wave);
            records.resources = std::move(all.resources);
            records.items = std::move(all.items);
        }
        Goods goods{.resources = records.resources, .items = records.items};
        goods.resources.push_back(
            {.type = Resource::experience, .count = experience_of_wave * self.wave_index});
        return SettleLevel(asked, changes, room.battle_uid, self.is_won, {.each = goods, .defeat = goods},
                           lesson);
    }));
}

int32_t KeyInUse(const Asked& asked, int32_t level) {
    AbyssRecords records = asked.players.Find(asked.player, abyss_records);
    return KeyOf(Table(asked), records.Of(level));
}

}  // namespace game
