// Instance() is read in the hottest loops: the manager of a thread's world, beside a plain static.
#include "base/singleton.h"
#include "benchmarks/pairs.h"

namespace {

struct OfTheWorld : tolvi::WorldSingleton<OfTheWorld> {
    int value = 1;
};

struct OfTheProcess {
    static OfTheProcess& Instance() {
        static OfTheProcess& one = *new OfTheProcess;
        return one;
    }
    int value = 1;
};

template <class Manager>
void Read(benchmark::State& state) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    for (auto _ : state) {
        for (int i = 0; i < 100; ++i) benchmark::DoNotOptimize(Manager::Instance().value);
    }
}

BENCHMARK_PAIR(instance, Read<OfTheWorld>, Read<OfTheProcess>);

}  // namespace

INSTANCE(OfTheWorld)
