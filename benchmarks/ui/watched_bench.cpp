// A busy battle on its thread, and whether somebody watches it. Ticks count as what they need of the
// processor; the peer may take a tenth more than those that nobody watches.
#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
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

struct Shown {
    engine::Runtime runtime;
    engine::Display display{Screen(), runtime};
};

// In a world of its own.
class Battle {
  public:
    explicit Battle(bool is_watched) : is_watched_(is_watched) {
        const engine::WorldScope world(world_);
        BattleScene::LoadTables();
        const std::string recording = ContentFolder() + "/battles/tower_busy.json";
        run_ = ReplayRun::Begin(RecordedBattle::Read(engine::ReadTextFile(recording).value()),
                                [](std::string_view path) { return SampleContent().Resource(path); },
                                {.missed_frames = first_frame, .ticked = [this](double seconds) {
                                     seconds_ = seconds;
                                     ++ticks_;
                                 }});
        if (!is_watched_) return;
        screen_.emplace();
        BattleStage::Instance().Enter({.battle = run_->Start(), .cameras = nullptr});
    }
    ~Battle() {
        const engine::WorldScope world(world_);
        run_.reset();
        if (is_watched_) BattleStage::Instance().Clear();
        screen_.reset();
    }

    void Step() {
        const engine::WorldScope world(world_);
        before_ = ticks_;
        run_->Step();
        if (!is_watched_) return;
        BattleStage::Instance().Update();
        screen_->runtime.Frame();
    }
    // Of the tick that the step began.
    double Seconds() const {
        while (ticks_ == before_) std::this_thread::yield();
        return seconds_;
    }

  private:
    const std::shared_ptr<engine::World> world_ = std::make_shared<engine::World>();
    const bool is_watched_;
    std::optional<Shown> screen_;
    std::atomic<double> seconds_ = 0;
    std::atomic<int> ticks_ = 0;
    int before_ = 0;
    std::unique_ptr<ReplayRun> run_;
};

// Both battles go on at the same time, while the picture of one of them is drawn: that keeps the processor
// and its caches busy for both.
template <bool is_watched>
void Ticks(benchmark::State& state) {
    constexpr double allowance = is_watched ? 1 : 1.1;
    Battle alone(false), watched(true);
    for (auto _ : state) {
        alone.Step();
        watched.Step();
        const double seconds[] = {alone.Seconds(), watched.Seconds()};
        state.SetIterationTime(allowance * seconds[is_watched]);
    }
}
BENCHMARK(Ticks<true>)->Name("watched/ours")->UseManualTime()->Iterations(frames);
BENCHMARK(Ticks<false>)->Name("watched/peer")->UseManualTime()->Iterations(frames);

}  // namespace
}  // namespace game
