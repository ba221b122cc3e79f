// The map of a climb: how long it takes to open, and how long an event is on its way to the player after the
// server has told of it. All of it is painted by then.
#include <chrono>

#include "app/scenes/scene_contents.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/trials/screen_preview.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/hall_screens.h"
#include "ui/tower/tower_main_ui.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

// A climb whose map has been seen before it's measured only has to be drawn again, so each time is the first.
template <class Act>
double First(const std::string& address, const Act& act) {
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    HallScreens::Define();
    runtime.Frame();
    BuildScreenPreview(address);
    for (int frame = 0; frame < 30; ++frame) runtime.Frame();
    TowerMapUI* map = nullptr;
    for (engine::Canvas* canvas : engine::Canvas::All()) {
        if (!map) map = canvas->Object().GetBelow<TowerMapUI>(true);
    }
    const auto begin = Clock::now();
    act(*map);
    runtime.Frame();
    glFinish();
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

S2C_TowerInfo FirstFloor() {
    S2C_TowerInfo climb{.hp = 20, .chapter = 1, .level = 1, .difficulty = 1, .start_sign = true};
    climb.all_step_events[1].chapter_all_step_events = {{111, 1}, {112, 1}, {121, 4}, {122, 2}, {123, 5}};
    return climb;
}

void MapOpens(benchmark::State& state) {
    ReadContent();
    for (auto _ : state) {
        state.SetIterationTime(First("mainui/zhan_lue", [](TowerMapUI& map) {
            TowerDBManager::Instance().UpdateTowerInfo(FirstFloor());
            map.Open(false);
        }));
    }
}

void NodeAnswers(benchmark::State& state) {
    ReadContent();
    for (auto _ : state) {
        state.SetIterationTime(First("test/tower_map", [](TowerMapUI& map) {
            TowerInfo& climb = TowerDBManager::Instance().towerInfo;
            S2C_TowerChoosePathResult path{.chapter = 1, .chapter_level = 3};
            path.step_choose_history[1].int_arr = {111, 122, 131};
            path.current_event = {.event_type = 4, .options_event = {.option_ids = {1101, 1102, 1103}}};
            climb.UpdatePath(path);
            map.ChoosePathFinish();
        }));
    }
}

BENCHMARK(MapOpens)->Name("tower_map/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<100'000>)->Name("tower_map/peer")->UseManualTime();
BENCHMARK(NodeAnswers)->Name("tower_node/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<16'667>)->Name("tower_node/peer")->UseManualTime();

}  // namespace
}  // namespace game
