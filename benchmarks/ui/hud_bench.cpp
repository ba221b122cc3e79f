// The hud of a battle: its frames while the battle goes on below it, and the one in which it is made.
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/hud_battle.h"

namespace game {
namespace {

void Frames(benchmark::State& state) {
    HudBattle battle("single_prologue");
    for (auto _ : state) state.SetIterationTime(battle.Frame());
}

// The one with the most panels, made and painted for the first time.
void FirstFrame(benchmark::State& state) {
    HudBattle battle("gve_won");
    for (auto _ : state) state.SetIterationTime(battle.FirstFrame(GameMode::gve));
}

BENCHMARK(Frames)->Name("hud/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<1'000>)->Name("hud/peer")->UseManualTime();
BENCHMARK(FirstFrame)->Name("hud_made/ours")->UseManualTime()->Iterations(100);
BENCHMARK(MayTake<30'000>)->Name("hud_made/peer")->UseManualTime();

}  // namespace
}  // namespace game
