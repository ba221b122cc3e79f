// The shared unit tables of a battle: 4,096 units, nine reads of a field to one change of it in place.
#include <tbb/concurrent_hash_map.h>

#include "base/concurrent_ref_dictionary.h"
#include "benchmarks/pairs.h"

namespace {

using engine::BigInt;

constexpr int units = 4096;

struct Health {
    tolvi::Cell<int> type_bit;
    tolvi::Cell<BigInt> hp = 1'000'000;
    tolvi::Cell<BigInt> total_hp = 1'000'000;
};
struct PlainHealth {
    int type_bit = 0;
    BigInt hp = 1'000'000;
    BigInt total_hp = 1'000'000;
};

struct Ours {
    tolvi::ConcurrentRefDictionary<int, Health> table;
    Ours() {
        for (int id = 1; id <= units; ++id) table.TryAdd(id, {});
    }
    void Change(int id) { table.TryGetRefValue(id)->hp -= 1; }
    int64_t Read(int id) const { return table.TryGetRefValue(id)->hp.Get().ToLong(); }
};

struct Theirs {
    using Table = tbb::concurrent_hash_map<int, PlainHealth>;
    Table table;
    Theirs() {
        for (int id = 1; id <= units; ++id) table.emplace(id, PlainHealth());
    }
    void Change(int id) {
        Table::accessor found;
        table.find(found, id);
        found->second.hp -= 1;
    }
    int64_t Read(int id) const {
        Table::const_accessor found;
        table.find(found, id);
        return found->second.hp.ToLong();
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
        int64_t sum = 0;
        for (int i = 0; i < 9; ++i) sum += side.Read(draw.Next());
        side.Change(draw.Next());
        benchmark::DoNotOptimize(sum);
    }
}

// The battle thread changes, the main thread reads.
template <class Side>
void OneWritesOneReads(benchmark::State& state) {
    Side& side = Shared<Side>();
    Draw draw(state.thread_index());
    for (auto _ : state) {
        if (state.thread_index() == 0) {
            side.Change(draw.Next());
        } else {
            benchmark::DoNotOptimize(side.Read(draw.Next()));
        }
    }
}

BENCHMARK_PAIR(one_thread, ReadsAndChanges<Ours>, ReadsAndChanges<Theirs>);
BENCHMARK_PAIR(eight_threads, ReadsAndChanges<Ours>, ReadsAndChanges<Theirs>, ->Threads(8));
BENCHMARK_PAIR(one_writes_one_reads, OneWritesOneReads<Ours>, OneWritesOneReads<Theirs>, ->Threads(2));

}  // namespace
