// What it costs a frame to be taught: the hall with the dark, the hand and whoever speaks over it, less the
// same hall without them.
#include <algorithm>
#include <chrono>

#include "app/scenes/scene_contents.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/tutorial/tutorial_main_ui.h"

namespace game {
namespace {

// Loads the main scene, opens the hall and measures the mean time of a frame twice in each
// iteration: first with the lesson cleared away, then with it started by the event of the game's
// state. The difference is what is reported. Both measurements go through the same lambda, which
// lets the screen settle before its clock starts, so what starting or clearing costs stays mostly
// out of the mean.
void Lesson(benchmark::State& state) {
    ReadContent();
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    DefineScenes();
    const auto scene = runtime.LoadScene("main");
    runtime.Run([&] { return scene->Done(); });
    MainSceneCanvasUI::Instance()->mainUI->Open();
    const auto frames = [&] {
        constexpr int settles = 200, counted = 960;  // ten taps of the hand
        for (int frame = 0; frame < settles; ++frame) runtime.Frame();
        const auto begin = std::chrono::steady_clock::now();
        for (int frame = 0; frame < counted; ++frame) runtime.Frame();
        // Once for all counted frames: it waits for drawing that is still queued, and its cost is
        // spread over 960 frames.
        glFinish();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() / counted;
    };
    TutorialDBManager::is_on = true;
    TutorialMainManager& lesson = TutorialMainManager::Instance();
    for (auto _ : state) {
        // Both have to be emptied, the manager and the overlay: from the second iteration on, the
        // lesson of the one before is still there.
        lesson.Clear();
        MainSceneCanvasUI::Instance()->tutorialUI->overlay->ClearUI();
        const double without = frames();
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
        const double with = frames();
        // A lesson that didn't start would cost nothing and look like a very good result.
        if (!TeachOverlay::IsTeaching()) state.SkipWithError("nobody is taught");
        // Noise can make the difference negative: 2.00 ms without and 1.99 ms with would give
        // -0.01 ms, and 0.001 ms is reported instead.
        state.SetIterationTime(std::max(with - without, 1e-6));
    }
}

BENCHMARK(Lesson)->Name("lesson/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<200>)->Name("lesson/peer")->UseManualTime();

}  // namespace
}  // namespace game
