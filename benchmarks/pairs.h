#pragma once

#include <benchmark/benchmark.h>

// BENCHMARK_PAIR(dispatch, OurDispatch, TheirDispatch): two functions that do the same work, ours and a
// peer's. They are measured in turns within one run; the report ends with "ratio dispatch R", where R above 1
// means that ours is faster. Each program has this main() by itself. More can be asked of both at the end, as
// in BENCHMARK_PAIR(dispatch, OurDispatch, TheirDispatch, ->Threads(8)).
#define BENCHMARK_PAIR(name, ours, peer, ...)                                                 \
    BENCHMARK(ours)->Name(#name "/ours")->UseRealTime()->MeasureProcessCPUTime() __VA_ARGS__; \
    BENCHMARK(peer)->Name(#name "/peer")->UseRealTime()->MeasureProcessCPUTime() __VA_ARGS__

// The peer of what has a limit: it takes that long.
template <int microseconds>
void MayTake(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(microseconds * 1e-6);
}
