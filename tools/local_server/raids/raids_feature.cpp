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
#include "tools/local_server/heroes/formations.h"
#include "tools/local_server/raids/raid_results.h"
#include "tools/local_server/refusals.h"

// Raids that a player fights among robots, with all rooms on his own machine, and the rewards of all raids.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A raid that has begun. This is saved, as clients only report the result.
struct BegunRaid {
    int32_t battle_level = 0;  // of the first room
    bool is_open = false;      // else it's fought to try it, and brings nothing
    bool is_together = false;  // with friends: the server itself knows how it ends

    static const tolvi::RecordType Type;
};
RECORD(BegunRaid, battle_level, is_open, is_together);
struct RaidRecords {
    tolvi::OrderedMap<std::string, BegunRaid> begun;  // by the battle's id
    std::vector<int32_t> won;                         // battle levels
    int64_t day = 0;
    tolvi::OrderedMap<int32_t, std::string> emptied;  // battles that have brought its items today, by level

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

// What a raid has taught is told where raids are chosen, as the result of a battle shows nothing else.
Messages TellRaids(const Asked& asked) {
    Messages messages = TellProgress(asked);
    messages.push_back(Say(answer::PACKAGE_GVE_EQUIP_SYNC, MakingOf(asked)));
    return messages;
}

void KeepBegun(const Asked& asked, const std::string& uid, const RaidPhases& phase, bool is_together) {
    constexpr size_t remembered = 30;
    const RaidConfigVO& raids = asked.service.tables.Get<RaidConfigVO>();
    asked.players.Change(asked.player, raid_records, [&](RaidRecords& records, Player&) {
        records.begun[uid] = {.battle_level = BattleOf(raids, phase),
                              .is_open = !MissingBefore(raids, phase, records.won),
                              .is_together = is_together};
        if (records.begun.Count() > remembered) records.begun.Remove(std::string(records.begun.Keys()[0]));
    });
}

Messages BeginRaid(const Asked& asked, const C2S_RaidStartChallenge& wanted) {
    const RaidConfigVO& raids = asked.service.tables.Get<RaidConfigVO>();
    const RaidPhases* phase =
        FirstWhere(raids.raid_phases, &RaidPhases::level, wanted.level, &RaidPhases::phase, wanted.phase,
                   &RaidPhases::difficulty, wanted.difficulty);
    if (!phase) return {Refuse(answer::RAID_START_CHALLENGE_ERROR, refused::NoSuchLevel)};
    const std::string uid = BeginBattle(asked);
    KeepBegun(asked, uid, *phase, false);
    return {Say(answer::RAID_START_CHALLENGE, {.value = uid})};
}

// The rewards of a victory. Items only come with the first one of a day.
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

void KeepVictory(RaidRecords& records, const std::string& uid, const BegunRaid& raid) {
    if (!Has(records.won, raid.battle_level)) records.won.push_back(raid.battle_level);
    records.BeginDay();
    records.emptied.Add(raid.battle_level, uid);
}

std::vector<D2D_BattleArrayDetail> HeroesIn(const C2S_RaidBattleResult& result, int32_t player) {
    std::vector<D2D_BattleArrayDetail> heroes;
    if (const C2S_IntArrHolder* used = result.used_heroes.Find(player)) {
        for (const int32_t hero : used->int_arr) heroes.push_back({.hero_id = hero});
    }
    return heroes;
}

// Gives the rewards of a raid. One that never began brings nothing.
Settled SettleRaid(const Asked& asked, const C2S_RaidChallengeResult& told, const BegunRaid* raid) {
    const Goods prize = raid ? PrizeOf(asked, told.battle_uid, *raid) : Goods();
    Settled settled = SettleWith(asked, told.battle_uid, [&](Changes& all) {
        Settled one = Settle(asked, all, told.battle_uid, raid && told.result.is_win, prize);
        if (one.is_won && raid->is_open)
            KeepVictory(all.Of(asked.player, raid_records), told.battle_uid, *raid);
        return one;
    });
    if (raid) {
        LoneBattle battle{.mode = GameMode::raid,
                          .level = raid->battle_level,
                          .is_won = settled.is_won,
                          .wave = told.result.wave_index,
                          .heroes = HeroesIn(told.result, asked.player)};
        for (const int32_t mate : told.result.used_heroes.Keys()) {
            if (raid->is_together && mate != asked.player && asked.players.Find(mate))
                battle.mates[mate] = HeroesIn(told.result, mate);
        }
        MeetEnemies<RaidBattleConfigVO>(asked, raid->battle_level);
        LogBattle(asked, told.battle_uid, std::move(battle));
        if (settled.is_won && raid->is_open) settled.messages.push_back(TellProgress(asked)[0]);
    }
    settled.messages.push_back(Say(answer::RAID_CHALLENGE_RESULT,
                                   ReportOf(asked, settled, told.battle_uid, told.result.wave_index)));
    return settled;
}

// Only believes the client if the player has fought alone. For other raids the server knows the result
// itself.
Messages SettleLoneRaid(const Asked& asked, const C2S_RaidChallengeResult& told) {
    const RaidRecords records = asked.players.Find(asked.player, raid_records);
    const BegunRaid* raid = records.begun.Find(told.battle_uid);
    if (raid && raid->is_together) return {};
    return SettleRaid(asked, told, raid).messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::RAID_START_CHALLENGE, BeginRaid>(),
    OnEnd<ask::RAID_CHALLENGE_RESULT, SettleLoneRaid>(),
    On<ask::RAID_PROGRESS, TellRaids>(),
};

}  // namespace

void BeginRaidTogether(const Asked& asked, const std::string& battle_uid, int32_t battle_level) {
    const RaidPhases* phase = PhaseWith(asked.service.tables.Get<RaidConfigVO>(), battle_level);
    if (phase) KeepBegun(asked, battle_uid, *phase, true);
}
Settled SettleRaidTogether(const Asked& asked, const std::string& battle_uid,
                           const C2S_RaidBattleResult& result) {
    const RaidRecords records = asked.players.Find(asked.player, raid_records);
    return SettleRaid(asked, {.battle_uid = battle_uid, .result = result}, records.begun.Find(battle_uid));
}

std::vector<int32_t> RaidsWonBy(const Asked& asked) {
    const RaidConfigVO& raids = asked.service.tables.Get<RaidConfigVO>();
    std::vector<int32_t> levels;
    for (const int32_t battle : asked.players.Find(asked.player, raid_records).won) {
        const RaidPhases* phase = PhaseWith(raids, battle);
        if (phase && !FirstWhere(raids.raid_phases, &RaidPhases::level, phase->level, &RaidPhases::phase,
                                 phase->phase + 1))
            levels.push_back(phase->level);
    }
    return levels;
}

namespace server_features {
extern const ServerFeature raids{.answers = answers, .after_login = TellProgress};
}

}  // namespace game
