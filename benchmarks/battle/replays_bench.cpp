// The busiest recorded battle of each mode, caught up by a client that joins at its end: 250 times
// faster than it was played.
#include "battle/recordings/battle_replay.h"
#include "benchmarks/battle/battle_scene.h"
#include "engine/io/files.h"

namespace game {
namespace {

// For each recording two benchmarks are registered: CatchUp replays the battle and times it, and
// MayTakeAsRecorded reports the time allowed, worked out from the length of the same recording.
// Both get the name of the recording as an argument and read its file themselves, outside the
// timed part.
constexpr double frames_per_second = 30, faster = 250;

RecordedBattle Read(std::string_view recording) {
    return RecordedBattle::Read(
        engine::ReadTextFile(engine::Concat(ContentFolder(), "/battles/", recording, ".json")).value());
}

void CatchUp(benchmark::State& state, std::string_view recording) {
    BattleScene::LoadTables();
    const RecordedBattle battle = Read(recording);
    for (auto _ : state) {
        // A new world for each pass, so that nothing is left of the battle before; making it is
        // not timed.
        const engine::WorldScope world(std::make_shared<engine::World>());
        const auto start = std::chrono::steady_clock::now();
        // All frames of the battle count as missed, so the whole replay is catching up.
        const BattleOutcome outcome =
            Replay(battle, [](std::string_view path) { return SampleContent().Resource(path); },
                   {.shows_effects = false, .missed_frames = battle.frames});
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        // A quick replay proves nothing if it ends in another outcome.
        if (outcome != battle.expected) state.SkipWithError("the battle went another way than recorded");
    }
}

void MayTakeAsRecorded(benchmark::State& state, std::string_view recording) {
    // A battle of 36,000 frames lasted 1,200 seconds and may take 4.8.
    const double seconds = Read(recording).frames / frames_per_second / faster;
    for (auto _ : state) state.SetIterationTime(seconds);
}

// Registers while the namespace's constants are initialised, before main runs; the value itself is
// of no use. The names are literals, so the views of them stay valid until the benchmarks run.
const bool registered = [] {
    for (const std::string_view recording :
         {"tower_busy", "stone_won", "single_prologue", "pve_won", "gve_robots", "mgve_won", "endless_won",
          "bsyz_won", "jskp_lost", "pvp_robots", "angels_lost"}) {
        const auto add = [&](std::string_view side, void (*run)(benchmark::State&, std::string_view)) {
            benchmark::RegisterBenchmark(engine::Concat(recording, side).c_str(), run, recording)
                ->UseManualTime()
                ->Iterations(1);
        };
        add("/ours", CatchUp);
        add("/peer", MayTakeAsRecorded);
    }
    return true;
}();

}  // namespace
}  // namespace game
