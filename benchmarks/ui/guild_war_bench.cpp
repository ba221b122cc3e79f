// The map of the guild war in full swing: 21 cities, and 60 teams on their way. What a frame takes until all
// that is to be drawn is known, with its labels in their places; and the whole frame, to the last pixel, also
// while somebody pulls the map: then all of it is drawn anew.
#include <chrono>
#include <cmath>

#include "app/scenes/scene_contents.h"
#include "benchmarks/pairs.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "ui/battle/field/camera_events.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/sample_war.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

class War {
  public:
    War() {
        ReadContent();
        AskForNoPictures();
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime_.Run([&] { return files->Done(); });
        DefineScenes();
        const auto scene = runtime_.LoadScene(std::string(GuildWarSceneCanvasUI::scene));
        runtime_.Run([&] { return scene->Done(); });
        BeginSampleWar(60);
        runtime_.Plug(engine::Phase::Start, [this] { begin_ = Clock::now(); });
        runtime_.Plug(engine::Phase::LayoutAgain, [this] { known_ = Clock::now(); });
        for (int i = 0; i < 120; ++i) Frame();  // the eye comes down
    }

    struct Seconds {
        double known, whole;
    };
    Seconds Frame(bool is_pulled = false) {
        SendSampleTeams();
        const auto way = static_cast<float>(runtime_.Clock().total);
        if (is_pulled) EVENT_DEFINE::FORCE_MOVE_CAMERA.Raise({30 * std::sin(way), 0, 15 * std::cos(way)});
        const auto seconds = [](auto duration) { return std::chrono::duration<double>(duration).count(); };
        const auto begin = Clock::now();
        runtime_.Frame();
        glFinish();
        return {seconds(known_ - begin_), seconds(Clock::now() - begin)};
    }

  private:
    engine::Runtime runtime_;
    engine::Display display_{Screen(), runtime_};
    Clock::time_point begin_, known_;
};

template <double War::Seconds::*part, bool is_pulled = false>
void Frames(benchmark::State& state) {
    War war;
    for (auto _ : state) state.SetIterationTime(war.Frame(is_pulled).*part);
}

BENCHMARK(Frames<&War::Seconds::known>)->Name("guild_war/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<1'000>)->Name("guild_war/peer")->UseManualTime();
BENCHMARK(Frames<&War::Seconds::whole>)->Name("guild_war_frame/ours")->UseManualTime()->Iterations(600);
BENCHMARK(MayTake<16'000>)->Name("guild_war_frame/peer")->UseManualTime();
BENCHMARK(Frames<&War::Seconds::whole, true>)
    ->Name("guild_war_pulled/ours")
    ->UseManualTime()
    ->Iterations(200);
BENCHMARK(MayTake<16'000>)->Name("guild_war_pulled/peer")->UseManualTime();

}  // namespace
}  // namespace game
