// The screen of each phase of the raids while it's fought: what the slowest one adds to a frame on the
// processor, so beside the same battle whose hud goes without it.
#include <algorithm>
#include <ctime>

#include "benchmarks/pairs.h"
#include "benchmarks/ui/hud_battle.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {
namespace {

constexpr const char* recordings[] = {"raid_won",     "raid_1_1_won", "raid_1_2_won", "raid_2_1_won",
                                      "raid_2_2_won", "raid_3_1_won", "raid_3_2_won", "raid_4_0_won",
                                      "raid_4_1_won", "raid_4_2_won"};

enum class Screen { There, Absent };

double Frame(const char* recording, Screen phase, benchmark::State& state) {
    constexpr int32_t before_end = 900, watched = 600;  // frames
    HudBattle battle(recording, GameMode::raid, before_end);
    auto* screen = BattleHud::Current()->Object().GetBelow<RaidBattlePhaseUI>(true);
    if (!screen || !screen->Phase()) {
        state.SkipWithError("a phase has no screen");
        return 0;
    }
    if (phase == Screen::Absent) screen->Object().Destroy();
    const std::clock_t start = std::clock();
    for (int32_t frame = 0; frame < watched; ++frame) battle.Frame();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / watched;
}

void Phases(benchmark::State& state) {
    for (auto _ : state) {
        double slowest = 0;
        for (const char* recording : recordings) {
            const double seconds =
                Frame(recording, Screen::There, state) - Frame(recording, Screen::Absent, state);
            state.counters[recording] = seconds * 1000;  // ms
            slowest = std::max(slowest, seconds);
        }
        state.SetIterationTime(slowest);
    }
}

BENCHMARK(Phases)->Name("raids_screen/ours")->UseManualTime()->Iterations(1)->Repetitions(1);
BENCHMARK(MayTake<1'000>)->Name("raids_screen/peer")->UseManualTime();

}  // namespace
}  // namespace game
