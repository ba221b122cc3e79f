#include <string>

#include "base/serialization/record_fields.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"
#include "net/messages/raid_alone.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/refusals.h"

// Raids that somebody fights among robots, all rooms on his own machine.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A client only tells how a battle has ended.
struct BegunRaids {
    tolvi::OrderedMap<std::string, int32_t> levels;  // of the first room's battle, by the battle's id

    static const tolvi::RecordType Type;
};
const tolvi::RecordType BegunRaids::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"levels", offsetof(BegunRaids, levels), tolvi::value_type<tolvi::OrderedMap<std::string, int32_t>>},
    };
    return tolvi::MakeRecordType<BegunRaids>("BegunRaids", fields);
}();
constexpr Kept<BegunRaids> begun_raids{"raids"};

Messages BeginRaid(const Asked& asked, const C2S_RaidStartChallenge& wanted) {
    constexpr size_t remembered = 30;
    const RaidPhaseRoom* room =
        FirstWhere(asked.service.tables.Get<RaidConfigVO>().phase_rooms, &RaidPhaseRoom::level, wanted.level,
                   &RaidPhaseRoom::phase, wanted.phase, &RaidPhaseRoom::difficulty, wanted.difficulty);
    if (!room) return {Refuse(answer::RAID_START_CHALLENGE_ERROR, Refused::NoSuchLevel)};
    const std::string uid = BeginBattle(asked);
    asked.players.Change(asked.player, begun_raids, [&](BegunRaids& begun, Player&) {
        begun.levels[uid] = room->battle_level;
        if (begun.levels.Count() > remembered) begun.levels.Remove(std::string(begun.levels.Keys()[0]));
    });
    return {Say(answer::RAID_START_CHALLENGE, {.value = uid})};
}

Goods PrizeOf(const Asked& asked, int32_t battle_level) {
    const RaidConfigVO& raids = asked.service.tables.Get<RaidConfigVO>();
    const RaidPhaseRoom* room = FirstWhere(raids.phase_rooms, &RaidPhaseRoom::battle_level, battle_level);
    if (!room) return {};
    const RaidShowRewards* prize =
        FirstWhere(raids.show_rewards, &RaidShowRewards::level, room->level, &RaidShowRewards::phase,
                   room->phase, &RaidShowRewards::difficulty, room->difficulty);
    return prize ? GoodsOf(prize->resource, prize->item_rewards) : Goods();
}

// One that never began brings nothing.
Messages SettleRaid(const Asked& asked, const C2S_RaidChallengeResult& told) {
    const BegunRaids begun = asked.players.Find(asked.player, begun_raids);
    const int32_t* level = begun.levels.Find(told.battle_uid);
    Settled settled =
        Settle(asked, told.battle_uid, level && told.result.is_win, level ? PrizeOf(asked, *level) : Goods());
    if (level) {
        LoneBattle battle{.mode = GameMode::raid,
                          .level = *level,
                          .is_won = settled.is_won,
                          .wave = told.result.wave_index};
        if (const C2S_IntArrHolder* heroes = told.result.used_heroes.Find(asked.player)) {
            for (const int32_t hero : heroes->int_arr) battle.heroes.push_back({.hero_id = hero});
        }
        MeetEnemies(asked, GameMode::raid, *level);
        LogBattle(asked, told.battle_uid, std::move(battle));
    }
    settled.messages.push_back(Say(answer::RAID_CHALLENGE_RESULT,
                                   ReportOf(asked, settled, told.battle_uid, told.result.wave_index)));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::RAID_START_CHALLENGE, BeginRaid>(),
    On<ask::RAID_CHALLENGE_RESULT, SettleRaid>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature raids{.answers = answers};
}

}  // namespace game
