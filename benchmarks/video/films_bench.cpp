// A hero of 720 x 720 pixels moves at 30 pictures a second, transparent around him, on a full screen: what
// that takes of a processor for each second, on all threads together, and how long he lets himself be waited
// for. The peers are what we allow.
#include <cmath>
#include <ctime>

#include "benchmarks/pairs.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widget.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_films/film_writer.h"
#include "tools/pack_films/mask_writer.h"
#include "tools/pack_films/moving_portrait.h"
#include "video/background_video_player.h"

namespace game {
namespace {

// Paints a portrait, lets it move for three seconds of film and packs the pictures with their
// masks into one file in a temporary folder. A stage then plays that file on an offscreen display.
// It measures in two ways: the time on the clock from asking for the film to its first picture,
// and the processor time of the whole process while a second of film is drawn. Moves reports the
// second, Appears the first.
constexpr int size = 720, rate = MovingPortrait::rate;

// Something round with folds and hair.
engine::Image Painting() {
    engine::Image painting(400, 400);
    for (int y = 0; y < 400; ++y) {
        for (int x = 0; x < 400; ++x) {
            const auto u = static_cast<float>(x), v = static_cast<float>(y);
            // The edge waves nine times around the middle, between 130 and 170 pixels from it.
            const float edge = 150 + 20 * std::sin(std::atan2(v - 200, u - 200) * 9);
            // Fades out over one pixel: with the edge at 150, a distance of 149 gives 1, 149.5
            // gives 0.5 and 150 gives 0.
            const float inside = std::clamp(edge - std::hypot(u - 200, v - 200), 0.0f, 1.0f);
            const float fold = std::sin(u / 9 + 3 * std::sin(v / 31)) + 0.4f * std::sin(v / 2 + u / 5);
            // A fold lies within -1.4 and 1.4, so it changes the base by 56 at most: 80 stays
            // within 24 and 136, 150 within 94 and 206. A base below 56 or above 199 could leave
            // the range of a byte.
            const auto light = [&](float base) { return static_cast<uint8_t>(base + 40 * fold); };
            painting.At(x, y) = {light(150), light(110), light(80), static_cast<uint8_t>(255 * inside)};
        }
    }
    return painting;
}

engine::Bytes Film(const std::string& folder) {
    const MovingPortrait hero(Painting(), size);
    std::vector<AlphaMask> masks;
    // Each picture is drawn only once: its mask is put aside while the film is written, for
    // WriteMasks to fetch later.
    const auto draw = [&](int index) {
        engine::Image picture = hero.Picture(MovingPortrait::Motion::Idle, index);
        masks.push_back(MaskOf(picture));
        return picture;
    };
    const engine::Bytes film =
        WriteFilm({.width = size, .height = size, .count = 3 * rate, .draw = draw}, folder);
    // The film has to be written first, as that fills the masks. They are found by index, which
    // holds only if WriteFilm asks for the pictures once each and in order.
    return PackFilm(film,
                    WriteMasks({.width = size, .height = size, .count = 3 * rate, .draw = [&](int index) {
                                    return masks[static_cast<size_t>(index)];
                                }}));
}

// Seconds of the clock that is asked for: 2 s and 500,000,000 ns give 2.5. Only differences
// between two readings of the same clock mean something here.
double Clock(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

class Stage {
  public:
    Stage() {
        engine::SetPackagedFolder(folder_.Path());
        engine::WriteFile(folder_ / "hero.avpk", Film(folder_.Path()));
        engine::SceneObject& canvas = engine::SceneObject::Make("canvas");
        canvas.Add<engine::Canvas>();
        // 280 = (1280 - 720) / 2 puts him in the middle of the display, whose full height he
        // takes.
        film_ = engine::AddWidget<BackgroundVideoPlayer>(canvas, "film",
                                                         engine::AreaLayout::At(280, 0, size, size));
        // The callback holds on to this stage, so the stage must stay where it is as long as the
        // film may call it.
        film_->first_frame.Add([this] { is_seen_ = true; });
    }

    // Answers how long it takes until he's there.
    double Begin() {
        // Has to come before ChangeVideo; otherwise the picture seen last time would end the wait
        // at once.
        is_seen_ = false;
        const double start = Clock(CLOCK_MONOTONIC);
        film_->ChangeVideo("hero.avpk");
        runtime_.Run([this] { return is_seen_; });
        return Clock(CLOCK_MONOTONIC) - start;
    }
    // Of all threads, for a second of the film.
    double Work() {
        const double start = Clock(CLOCK_PROCESS_CPUTIME_ID);
        for (int i = 0; i < rate; ++i) {
            // Tells the runtime how much time has passed, so that rate frames make one second of
            // film however long they really take.
            runtime_.Frame(1.0 / rate);
            glFinish();
        }
        return Clock(CLOCK_PROCESS_CPUTIME_ID) - start;
    }

  private:
    // The order of the members matters: the display needs the host and the runtime, so it comes
    // after both. The folder comes first and so goes last, after all that may still read the film.
    const test::TemporaryFolder folder_;
    std::unique_ptr<engine::Host> host_ = engine::Host::MakeOffscreen(1280, 720);
    engine::Runtime runtime_;
    engine::Display display_{*host_, runtime_};
    engine::Ref<BackgroundVideoPlayer> film_;
    bool is_seen_ = false;
};

void Moves(benchmark::State& state) {
    Stage stage;
    stage.Begin();
    // Shared by all players, so it's set back below; otherwise benchmarks that run later would
    // wait too.
    engine::VideoPlayer::game_waits = true;  // no picture is left out
    // One second goes by uncounted, so that the start of the film isn't part of the result.
    stage.Work();
    for (auto _ : state) state.SetIterationTime(stage.Work());
    engine::VideoPlayer::game_waits = false;
}
void Appears(benchmark::State& state) {
    Stage stage;
    for (auto _ : state) state.SetIterationTime(stage.Begin());
}

BENCHMARK(Moves)->Name("film/ours")->UseManualTime()->Iterations(3);
BENCHMARK(MayTake<333'000>)->Name("film/peer")->UseManualTime();
BENCHMARK(Appears)->Name("film_begins/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<100'000>)->Name("film_begins/peer")->UseManualTime();

}  // namespace
}  // namespace game
