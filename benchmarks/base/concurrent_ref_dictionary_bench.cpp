// The shared unit tables of a battle: 4,096 units, nine reads of a field to one change of it in place.
#include <tbb/concurrent_hash_map.h>

#include "base/concurrent_ref_dictionary.h"
#include "benchmarks/pairs.h"
#include "engine/math/fixed_vector.h"

namespace {

using engine::Fixed;
using engine::FixedVec3;

constexpr int units = 4096;

struct Transform {
    tolvi::Cell<FixedVec3> position;
    tolvi::Cell<FixedVec3> forward;
    tolvi::Cell<FixedVec3> scale;
};
struct PlainTransform {
    FixedVec3 position;
    FixedVec3 forward;
    FixedVec3 scale;
};

struct Ours {
    tolvi::ConcurrentRefDictionary<int, Transform> table;
    Ours() {
        for (int id = 1; id <= units; ++id) table.TryAdd(id, {});
    }
    void Move(int id, const FixedVec3& step) { table.TryGetRefValue(id)->position += step; }
    FixedVec3 Position(int id) const { return table.TryGetRefValue(id)->position; }
};

struct Theirs {
    using Table = tbb::concurrent_hash_map<int, PlainTransform>;
    Table table;
    Theirs() {
        for (int id = 1; id <= units; ++id) table.emplace(id, PlainTransform());
    }
    void Move(int id, const FixedVec3& step) {
        Table::accessor found;
        table.find(found, id);
        found->second.position = found->second.position + step;
    }
    FixedVec3 Position(int id) const {
        Table::const_accessor found;
        table.find(found, id);
        return found->second.position;
    }
};

// The units in an order without a pattern.
class Draw {
  public:
    explicit Draw(int thread) : state_(thread * 2654435761u + 1) {}
    int Next() {
        state_ = state_ * 1664525u + 1013904223u;
        return static_cast<int>(state_ >> 20) + 1;
    }

  private:
    uint32_t state_;
};

template <class Side>
Side& Shared() {
    static Side& side = *new Side;
    return side;
}

template <class Side>
void ReadsAndChanges(benchmark::State& state) {
    Side& side = Shared<Side>();
    Draw draw(state.thread_index());
    for (auto _ : state) {
        for (int i = 0; i < 9; ++i) benchmark::DoNotOptimize(side.Position(draw.Next()));
        side.Move(draw.Next(), {1, 0, 1});
    }
}

// The battle thread changes, the main thread reads.
template <class Side>
void OneWritesOneReads(benchmark::State& state) {
    Side& side = Shared<Side>();
    Draw draw(state.thread_index());
    for (auto _ : state) {
        if (state.thread_index() == 0) {
            side.Move(draw.Next(), {1, 0, 1});
        } else {
            benchmark::DoNotOptimize(side.Position(draw.Next()));
        }
    }
}

BENCHMARK_PAIR(one_thread, ReadsAndChanges<Ours>, ReadsAndChanges<Theirs>);
BENCHMARK_PAIR(eight_threads, ReadsAndChanges<Ours>, ReadsAndChanges<Theirs>, ->Threads(8));
BENCHMARK_PAIR(one_writes_one_reads, OneWritesOneReads<Ours>, OneWritesOneReads<Theirs>, ->Threads(2));

}  // namespace
