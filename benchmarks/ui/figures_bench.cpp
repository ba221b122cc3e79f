// 500 figures that march, each in a frame of its own: what the graphics driver needs for them, beside twice
// what it needs for the same ones when they stand still.
#include <chrono>
#include <cmath>

#include "benchmarks/pairs.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "ui/battle/units/figure_shapes.h"
#include "ui/battle/units/gpu_skinning_animation.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

constexpr int columns = 25, rows = 20;

class Parade {
  public:
    explicit Parade(bool is_still) : material_(is_still ? "Faceted" : "Figure") {
        engine::SceneObject& eye = engine::SceneObject::Make("eye");
        eye.Add<engine::Camera>().field_of_view = 34;
        eye.SetPosition({0, 40, -40});
        eye.SetRotation(engine::Quaternion::FromEuler({45, 0, 0}));
        material_.Set(engine::PropertyIdOf("_GPUSkinning_TextureMatrix"),
                      engine::Ref<engine::Texture>(motion_.Table()));
        material_.Set(engine::PropertyIdOf("_GPUSkinning_TextureSize_NumPixelsPerFrame"),
                      engine::Vec4{GPUSkinningAnimation::texels_a_frame, static_cast<float>(motion_.Frames()),
                                   GPUSkinningAnimation::texels_a_frame, 0});
        for (int i = 0; i < 5; ++i) Frame();
    }

    double Frame() {
        seconds_ += 1.0f / 60;
        const engine::PropertyId frame = engine::PropertyIdOf("_GPUSkinning_FrameIndex_PixelSegmentation");
        const auto begin = Clock::now();
        for (int i = 0; i < columns * rows; ++i) {
            const auto shift = static_cast<float>(i);
            properties_.Set(frame, static_cast<float>(motion_.FrameAt(Clip::Move, seconds_ + shift / 7)));
            const engine::Vec3 place = {(shift - static_cast<float>(i / columns * columns) - 12) * 1.5f, 0,
                                        static_cast<float>(i / columns - 10) * 1.5f};
            display_.World().Draw(*figure_, material_, engine::Matrix::Placement(place, {}, {1, 1, 1}),
                                  properties_);
        }
        runtime_.Frame();
        glFinish();
        return std::chrono::duration<double>(Clock::now() - begin).count();
    }

  private:
    engine::Runtime runtime_;
    engine::Display display_{Screen(), runtime_};
    GPUSkinningAnimation motion_;
    const std::unique_ptr<engine::Mesh> figure_ = MakeFigure(ShapeOf("enemy/goblin"), FigureDetail::Plain);
    engine::Material material_;
    engine::PropertySet properties_;
    float seconds_ = 0;
};

void Marching(benchmark::State& state) {
    Parade parade(false);
    for (auto _ : state) state.SetIterationTime(parade.Frame());
}
void StandingTwice(benchmark::State& state) {
    Parade parade(true);
    for (auto _ : state) state.SetIterationTime(2 * parade.Frame());
}
BENCHMARK(Marching)->Name("figures/ours")->UseManualTime()->Iterations(100);
BENCHMARK(StandingTwice)->Name("figures/peer")->UseManualTime()->Iterations(100);

}  // namespace
}  // namespace game
