// Every screen that can be looked at by itself, opened for the first time and with something in it: how long
// the slowest takes, from the press to the last pixel.
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/trials/screen_preview.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_hall.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/render/icons.h"
#include "engine/scene/runtime.h"
#include "tools/pack_content/sample_content.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/tutorial/tutorial_main_ui.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

// What ./run has made, as a player has it. Without it plain shapes take its place.
std::string Made(std::string_view name) {
    return engine::Concat(ContentFolder(), "/../build/packed/", name);
}

// Until all of it has been painted. A battle behind it goes on already.
double Open(const TrialRow& row) {
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    if (engine::FolderExists(Made("art"))) UseArt(Made("art"));
    HallScreens::Define();
    const std::string address(row.address);
    engine::SceneObject& canvas = BuildBehindScreen(address);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    glFinish();
    const auto begin = Clock::now();
    AddScreen(canvas, address);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();  // it's asked for, it has come, it's filled
    if (engine::Assets::Current().IsLoading()) {
        runtime.Run([] { return !engine::Assets::Current().IsLoading(); });
        runtime.Frame();
    }
    glFinish();
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

void SlowestScreen(benchmark::State& state) {
    ReadContent();
    engine::Icons::Shared().Load(Made("icons.txt"));
    for (auto _ : state) {
        std::vector<std::pair<double, std::string_view>> screens;
        for (const Feature* feature : Features()) {
            for (const TrialRow& row : feature->trials) {
                // Those of battles have a bench of their own.
                if (!row.address.starts_with("test/")) continue;
                std::array times = {Open(row), Open(row), Open(row)};
                std::ranges::sort(times);
                screens.emplace_back(times[1], row.address);
            }
        }
        std::ranges::sort(screens, std::greater());
        std::string slowest;
        screens.resize(std::min<size_t>(screens.size(), 3));
        for (const auto& [seconds, address] : screens) {
            slowest += engine::Concat(address, ' ', std::lround(seconds * 1000), " ms  ");
        }
        state.SetLabel(slowest);
        state.SetIterationTime(screens.front().first);
    }
}

// Nobody does anything: 60 of these a second are 5% of one core.
void IdleHall(benchmark::State& state) {
    ReadContent();
    Hall hall;
    for (auto _ : state) state.SetIterationTime(hall.Frames(1));
}

// What it costs a frame to be taught: the same with the dark, the hand and whoever speaks, less that without
// them.
void Lesson(benchmark::State& state) {
    constexpr int settles = 200, taps = 960;  // frames
    ReadContent();
    Hall hall;
    TutorialDBManager::is_on = true;
    TutorialMainManager& lesson = TutorialMainManager::Instance();
    for (auto _ : state) {
        lesson.Clear();
        MainSceneCanvasUI::Instance()->tutorialUI->overlay->ClearUI();
        hall.Frames(settles);
        const double without = hall.Frames(taps);
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
        hall.Frames(settles);
        if (!TeachOverlay::IsTeaching()) state.SkipWithError("nobody is taught");
        state.SetIterationTime(std::max((hall.Frames(taps) - without) / taps, 1e-6));
    }
}

BENCHMARK(SlowestScreen)->Name("screens/ours")->UseManualTime()->Iterations(1)->Repetitions(1);
BENCHMARK(MayTake<100'000>)->Name("screens/peer")->UseManualTime();
BENCHMARK(IdleHall)->Name("hall_idle/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<833>)->Name("hall_idle/peer")->UseManualTime();
BENCHMARK(Lesson)->Name("lesson/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<200>)->Name("lesson/peer")->UseManualTime();

}  // namespace
}  // namespace game
