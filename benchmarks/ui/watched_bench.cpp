// A busy battle on its thread, and whether somebody watches it. Ticks count as what they need of the
// processor; the peer may take a tenth more than those that nobody watches.
#include <atomic>
#include <thread>

#include "battle/recordings/battle_replay.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "ui/battle/battle_stage.h"

namespace game {
namespace {

constexpr int32_t first_frame = 1800, frames = 150;

class Battle {
  public:
    explicit Battle(bool is_watched) : is_watched_(is_watched) {
        BattleScene::LoadTables();
        const std::string recording = ContentFolder() + "/battles/tower_busy.json";
        run_ = ReplayRun::Begin(RecordedBattle::Read(engine::ReadTextFile(recording).value()),
                                [](std::string_view path) { return SampleContent().Resource(path); },
                                {.missed_frames = first_frame, .ticked = [this](double seconds) {
                                     seconds_ = seconds;
                                     ++ticks_;
                                 }});
        if (is_watched_) BattleStage::Instance().Enter({.battle = run_->Start(), .cameras = nullptr});
    }
    ~Battle() {
        run_.reset();
        BattleStage::Instance().Clear();
    }

    // Of the next tick, during which the screen shows a frame.
    double Tick() {
        const int before = ticks_;
        run_->Step();
        if (is_watched_) BattleStage::Instance().Update();
        runtime_.Frame();
        while (ticks_ == before) std::this_thread::yield();
        return seconds_;
    }

  private:
    const engine::WorldScope world_{std::make_shared<engine::World>()};
    const bool is_watched_;
    engine::Runtime runtime_;
    engine::Display display_{Screen(), runtime_};
    std::atomic<double> seconds_ = 0;
    std::atomic<int> ticks_ = 0;
    std::unique_ptr<ReplayRun> run_;
};

template <bool is_watched>
void Ticks(benchmark::State& state) {
    constexpr double allowance = is_watched ? 1 : 1.1;
    Battle battle(is_watched);
    for (auto _ : state) state.SetIterationTime(allowance * battle.Tick());
}
BENCHMARK(Ticks<true>)->Name("watched/ours")->UseManualTime()->Iterations(frames);
BENCHMARK(Ticks<false>)->Name("watched/peer")->UseManualTime()->Iterations(frames);

}  // namespace
}  // namespace game
