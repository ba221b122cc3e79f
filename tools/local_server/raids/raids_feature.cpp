#include <string>
#include <utility>
#include <vector>

#include "base/serialization/own_records.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"
#include "net/messages/raid_alone.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/refusals.h"

// Raids that somebody fights among robots, all rooms on his own machine.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A client only tells how a battle has ended.
struct BegunRaid {
    int32_t battle_level = 0;  // of the first room
    bool is_open = false;      // else it's fought to try it, and brings nothing

    static const tolvi::RecordType Type;
};
RECORD(BegunRaid, battle_level, is_open);
struct RaidRecords {
    tolvi::OrderedMap<std::string, BegunRaid> begun;  // by the battle's id
    std::vector<int32_t> won;                         // battle levels
    int64_t day = 0;
    tolvi::OrderedMap<int32_t, std::string> emptied;  // which battle has brought a level's items that day

    void BeginDay() {
        const int64_t today = Calendar::Today();
        if (std::exchange(day, today) != today) emptied.Clear();
    }

    static const tolvi::RecordType Type;
};
RECORD(RaidRecords, begun, won, day, emptied);
constexpr Kept<RaidRecords> raid_records{"raids"};

Messages TellProgress(const Asked& asked) {
    RaidRecords records = asked.players.Find(asked.player, raid_records);
    records.BeginDay();
    return {Say(answer::RAID_PROGRESS, {.won = records.won, .emptied = records.emptied.Keys()})};
}

Messages BeginRaid(const Asked& asked, const C2S_RaidStartChallenge& wanted) {
    constexpr size_t remembered = 30;
    const RaidConfigVO& raids = asked.service.tables.Get<RaidConfigVO>();
    const RaidPhases* phase =
        FirstWhere(raids.raid_phases, &RaidPhases::level, wanted.level, &RaidPhases::phase, wanted.phase,
                   &RaidPhases::difficulty, wanted.difficulty);
    if (!phase) return {Refuse(answer::RAID_START_CHALLENGE_ERROR, refused::NoSuchLevel)};
    const std::string uid = BeginBattle(asked);
    asked.players.Change(asked.player, raid_records, [&](RaidRecords& records, Player&) {
        records.begun[uid] = {.battle_level = BattleOf(raids, *phase),
                              .is_open = !MissingBefore(raids, *phase, records.won)};
        if (records.begun.Count() > remembered) records.begun.Remove(std::string(records.begun.Keys()[0]));
    });
    return {Say(answer::RAID_START_CHALLENGE, {.value = uid})};
}

// Items come with the first victory of a day.
Goods PrizeOf(const Asked& asked, const std::string& uid, const BegunRaid& raid) {
    const RaidConfigVO& raids = asked.service.tables.Get<RaidConfigVO>();
    const RaidPhaseRoom* room =
        FirstWhere(raids.phase_rooms, &RaidPhaseRoom::battle_level, raid.battle_level);
    if (!room || !raid.is_open) return {};
    const RaidShowRewards* prize =
        FirstWhere(raids.show_rewards, &RaidShowRewards::level, room->level, &RaidShowRewards::phase,
                   room->phase, &RaidShowRewards::difficulty, room->difficulty);
    if (!prize) return {};
    Goods goods = GoodsOf(prize->resource, prize->item_rewards);
    RaidRecords records = asked.players.Find(asked.player, raid_records);
    records.BeginDay();
    const std::string* first = records.emptied.Find(raid.battle_level);
    if (first && *first != uid) goods.items.clear();
    return goods;
}

void KeepVictory(const Asked& asked, const std::string& uid, const BegunRaid& raid) {
    asked.players.Change(asked.player, raid_records, [&](RaidRecords& records, Player&) {
        if (!Has(records.won, raid.battle_level)) records.won.push_back(raid.battle_level);
        records.BeginDay();
        records.emptied.Add(raid.battle_level, uid);
    });
}

// One that never began brings nothing.
Messages SettleRaid(const Asked& asked, const C2S_RaidChallengeResult& told) {
    const RaidRecords records = asked.players.Find(asked.player, raid_records);
    const BegunRaid* raid = records.begun.Find(told.battle_uid);
    Settled settled = Settle(asked, told.battle_uid, raid && told.result.is_win,
                             raid ? PrizeOf(asked, told.battle_uid, *raid) : Goods());
    if (raid) {
        LoneBattle battle{.mode = GameMode::raid,
                          .level = raid->battle_level,
                          .is_won = settled.is_won,
                          .wave = told.result.wave_index};
        if (const C2S_IntArrHolder* heroes = told.result.used_heroes.Find(asked.player)) {
            for (const int32_t hero : heroes->int_arr) battle.heroes.push_back({.hero_id = hero});
        }
        MeetEnemies<RaidBattleConfigVO>(asked, raid->battle_level);
        LogBattle(asked, told.battle_uid, std::move(battle));
        if (settled.is_won && raid->is_open) {
            KeepVictory(asked, told.battle_uid, *raid);
            settled.messages.push_back(TellProgress(asked)[0]);
        }
    }
    settled.messages.push_back(Say(answer::RAID_CHALLENGE_RESULT,
                                   ReportOf(asked, settled, told.battle_uid, told.result.wave_index)));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::RAID_START_CHALLENGE, BeginRaid>(),
    On<ask::RAID_CHALLENGE_RESULT, SettleRaid>(),
    On<ask::RAID_PROGRESS, TellProgress>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature raids{.answers = answers, .after_login = TellProgress};
}

}  // namespace game
