// Every screen that can be looked at by itself, opened for the first time and with something in it, on a
// screen that shows nothing else: how long the slowest takes, from the press to the last pixel.
#include <algorithm>
#include <chrono>

#include "app/feature.h"
#include "app/scenes/scene_contents.h"
#include "app/trials/screen_preview.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "tools/pack_content/sample_content.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hero_preview_manager.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

// Until it has been painted.
double Open(const std::string& address) {
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    HallScreens::Define();
    runtime.Frame();
    const auto begin = Clock::now();
    BuildScreenPreview(address);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();  // it's asked for, it has come, it's filled
    glFinish();
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

void SlowestScreen(benchmark::State& state) {
    ReadContent();
    for (auto _ : state) {
        double slowest = 0;
        for (const Feature* feature : Features()) {
            for (const TrialRow& row : feature->trials) {
                // Those of battles have a bench of their own.
                if (!row.fill || !row.address.starts_with("test/")) continue;
                const double seconds = Open(std::string(row.address));
                if (seconds > slowest) state.SetLabel(std::string(row.address));
                slowest = std::max(slowest, seconds);
            }
        }
        state.SetIterationTime(slowest);
    }
}

// Nobody does anything: 60 of these a second are 5% of one core.
void IdleHall(benchmark::State& state) {
    ReadContent();
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    DefineScenes();
    const auto scene = runtime.LoadScene("main");
    runtime.Run([&] { return scene->Done(); });
    HeroPreviewManager::Instance()->ShowPet(false);
    MainSceneCanvasUI::Instance()->mainUI->Open();
    for (int frame = 0; frame < 200; ++frame) runtime.Frame();
    for (auto _ : state) {
        const auto begin = Clock::now();
        runtime.Frame();
        glFinish();
        state.SetIterationTime(std::chrono::duration<double>(Clock::now() - begin).count());
    }
}

BENCHMARK(SlowestScreen)->Name("screens/ours")->UseManualTime()->Iterations(3);
BENCHMARK(MayTake<100'000>)->Name("screens/peer")->UseManualTime();
BENCHMARK(IdleHall)->Name("hall_idle/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<833>)->Name("hall_idle/peer")->UseManualTime();

}  // namespace
}  // namespace game
