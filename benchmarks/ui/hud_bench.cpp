// The hud of the prologue while a battle goes on below it.
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/hud_battle.h"

namespace game {
namespace {

void Frames(benchmark::State& state) {
    HudBattle battle("single_prologue");
    for (auto _ : state) state.SetIterationTime(battle.Frame());
}

BENCHMARK(Frames)->Name("hud/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<1'000>)->Name("hud/peer")->UseManualTime();

}  // namespace
}  // namespace game
