/*
 * Compares a whole frame of the runtime with bare virtual calls of the same step method, which
 * shows what the runtime adds per component.
 */
#include <memory>
#include <vector>

#include "benchmarks/pairs.h"
#include "engine/scene/runtime.h"

namespace engine {
namespace {

constexpr int object_count = 10'000;

class Mover : public Component {
  public:
    void OnStep() override { place += speed; }

    float place = 0;
    float speed = 1;
};

struct Crowd {
    Crowd() {
        for (int i = 0; i < object_count; ++i) {
            movers.push_back(&SceneObject::Make("mover").Add<Mover>());
        }
        // Whatever the first frame does once for new objects stays out of the timing.
        runtime.Frame();
    }

    Runtime runtime;
    std::vector<Mover*> movers;
};

void WholeFrame(benchmark::State& state) {
    Crowd crowd;
    for (auto _ : state) crowd.runtime.Frame();
}

void PlainStepCalls(benchmark::State& state) {
    const Crowd crowd;
    const std::vector<Component*> components(crowd.movers.begin(), crowd.movers.end());
    for (auto _ : state) {
        for (Component* component : components) component->OnStep();
        // Makes the compiler treat the changed places as observed, so it can't drop the steps.
        benchmark::ClobberMemory();
    }
}

BENCHMARK_PAIR(frame_of_10000_steps, WholeFrame, PlainStepCalls);

}  // namespace
}  // namespace engine
