#include "tools/local_server/mgve/mgve_runs.h"

#include <tuple>

#include "base/serialization/own_records.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/mgve/mgve_ranks.h"

namespace game {

RECORD(MgveRuns, week, best, received_wave_rewards);

MgveRuns MgveRuns::Of(const Asked& asked) {
    MgveRuns runs = asked.players.Find(asked.player, mgve_runs);
    return runs.week == Calendar::ThisWeek() ? runs : MgveRuns{.week = Calendar::ThisWeek()};
}

S2C_MGVERankPlayerInfo MgveRuns::RunOf(int32_t player, const C2S_SendGVEBattleResult& result) {
    constexpr int32_t frames = 30;  // a second
    const C2S_FightStatistics* const own = result.statistics.Find(player);
    return {.session_id = player,
            .wave_index = result.wave_index,
            .use_time = result.end_frame / frames,
            .damage = own ? own->final_damage : engine::BigInt()};
}

void MgveRuns::Keep(const Asked& asked, const C2S_SendGVEBattleResult& result) {
    PayPlaces(asked.service);  // if that has failed at midnight: it needs last week's runs
    const S2C_MGVERankPlayerInfo run = RunOf(asked.player, result);
    const MgveRuns before = Of(asked);
    asked.players.Change(asked.player, mgve_runs, [&](MgveRuns& runs, Player&) {
        runs = before;
        if (runs.best.session_id == 0 || IsBetter(run, runs.best)) runs.best = run;
    });
}

bool IsBetter(const S2C_MGVERankPlayerInfo& run, const S2C_MGVERankPlayerInfo& other) {
    return std::tuple(run.damage, run.wave_index, other.use_time) >
           std::tuple(other.damage, other.wave_index, run.use_time);
}

}  // namespace game
