/*
 * Runs the same damage calculation on our big integers and on Boost's, with the integer type as
 * the only difference.
 */
#include <boost/multiprecision/cpp_int.hpp>
#include <random>

#include "benchmarks/pairs.h"
#include "engine/math/big_int.h"

namespace {

// One tick's damage: each unit loses a percentage of an attack, and the health of all is summed up.
template <class Integer>
void DamageUnits(benchmark::State& state) {
    // The default seed gives both types the same numbers.
    std::mt19937_64 random;
    std::vector<Integer> health(1000);
    // The shift leaves 48 bits, so the signed value is never negative.
    for (Integer& units : health) units = static_cast<int64_t>(random() >> 16);
    const Integer attack = 123'456;
    for (auto _ : state) {
        Integer total = 0;
        int64_t percent = 50;
        for (Integer& units : health) {
            // The percentage rises from 50 to 1049 along the units, so damage goes from 61,728 to
            // 1,295,053.
            const Integer damage = attack * percent++ / 100;
            // Health stops at zero and carries over into the next iteration.
            units = units > damage ? Integer(units - damage) : Integer(0);
            total += units;
        }
        benchmark::DoNotOptimize(total);
    }
    state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(health.size()));
}

void Health(benchmark::State& state) {
    DamageUnits<engine::BigInt>(state);
}
void LibraryHealth(benchmark::State& state) {
    DamageUnits<boost::multiprecision::cpp_int>(state);
}
BENCHMARK_PAIR(big_int_health, Health, LibraryHealth);

}  // namespace
