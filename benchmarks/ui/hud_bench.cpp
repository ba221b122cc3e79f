// The hud of a battle: its frames while the battle goes on below it, and the one in which it is made.
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/hud_battle.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "ui/tutorial/teach_overlay.h"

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

// What it costs a frame to be taught: the same with the dark, its holes, the hand, the way to a pad and
// whoever speaks, less that without them.
void Lesson(benchmark::State& state) {
    constexpr int settles = 60, watched = 600;  // frames
    HudBattle battle("single_prologue");
    const auto frames = [&](int count) {
        double seconds = 0;
        for (int frame = 0; frame < count; ++frame) seconds += battle.Frame();
        return seconds;
    };
    SceneObject& screen = *BattleHud::Current()->Object().FindBelow("overlay");
    TeachOverlay& overlay = *screen.Get<TeachOverlay>();
    static constexpr OverlayRow row = {
        .tables = TeachTables::Of<TutorialBattleConfigManager, TutorialBattleConfigVO>(),
        .finish = [] {},
        .skip = [] {}};
    overlay.Serve(row);
    for (auto _ : state) {
        overlay.ClearUI();
        frames(settles);
        const double without = frames(watched);
        for (const char* command : {"mask_field", "arrowmove_place", "tips_place"})
            overlay.CommondShow(command);
        overlay.TutorialStepStart({.name = "bench", .finishs = {}});
        frames(settles);
        if (!TeachOverlay::IsTeaching()) state.SkipWithError("nobody is taught");
        state.SetIterationTime(std::max((frames(watched) - without) / watched, 1e-6));
    }
}

BENCHMARK(Lesson)->Name("battle_lesson/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<200>)->Name("battle_lesson/peer")->UseManualTime();
BENCHMARK(Frames)->Name("hud/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<1'000>)->Name("hud/peer")->UseManualTime();
BENCHMARK(FirstFrame)->Name("hud_made/ours")->UseManualTime()->Iterations(100);
BENCHMARK(MayTake<30'000>)->Name("hud_made/peer")->UseManualTime();

}  // namespace
}  // namespace game
