#include "tools/local_server/mgve/mgve_runs.h"

#include <utility>

#include "base/serialization/own_records.h"
#include "tools/local_server/calendar.h"

namespace game {

RECORD(MgveRuns, week, best, received_wave_rewards);

MgveRuns MgveRuns::Of(const Asked& asked) {
    MgveRuns runs = asked.players.Find(asked.player, mgve_runs);
    return runs.week == Calendar::ThisWeek() ? runs : MgveRuns{.week = Calendar::ThisWeek()};
}

void MgveRuns::Keep(const Asked& asked, const C2S_SendGVEBattleResult& result) {
    constexpr int32_t frames = 30;  // a second
    S2C_MGVERankPlayerInfo run{
        .session_id = asked.player, .wave_index = result.wave_index, .use_time = result.end_frame / frames};
    for (const auto& [player, statistics] : result.statistics)
        if (player == asked.player) run.damage = statistics.final_damage;
    const auto is_better = [](const S2C_MGVERankPlayerInfo& one, const S2C_MGVERankPlayerInfo& other) {
        if (one.damage != other.damage) return one.damage > other.damage;
        return std::pair(one.wave_index, -one.use_time) > std::pair(other.wave_index, -other.use_time);
    };
    const MgveRuns before = Of(asked);
    asked.players.Change(asked.player, mgve_runs, [&](MgveRuns& runs, Player&) {
        runs = before;
        if (runs.best.session_id == 0 || is_better(run, runs.best)) runs.best = run;
    });
}

}  // namespace game
