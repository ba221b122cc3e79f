/*
 * Times division and sine of fixed-point numbers against plain counterparts. Both sides of a pair
 * go through the same list of numbers, made once from a default seed, and take neighbours as
 * operands.
 */
#include <random>

#include "benchmarks/pairs.h"
#include "engine/math/fixed.h"

namespace {

using engine::Fixed;

// Board coordinates, health shares and the like: up to a thousand, with all 32 fraction bits.
const std::vector<Fixed>& Numbers() {
    static const std::vector<Fixed> numbers = [] {
        std::mt19937_64 random;
        std::vector<Fixed> result(1024);
        // The shift leaves 42 bits, of which 32 are the fraction, so values reach 1024. Adding 1
        // keeps zero out, as each number but the first also serves as a divisor.
        for (Fixed& number : result) number = Fixed::FromRaw(static_cast<int64_t>(random() >> 22) + 1);
        return result;
    }();
    return numbers;
}

template <class Operation>
void ForAllPairs(benchmark::State& state, Operation operation) {
    const std::vector<Fixed>& numbers = Numbers();
    for (auto _ : state) {
        // Starts at 1 because each step looks back: 1024 numbers make 1023 pairs.
        for (size_t i = 1; i < numbers.size(); ++i) {
            benchmark::DoNotOptimize(operation(numbers[i - 1], numbers[i]));
        }
    }
    state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(numbers.size() - 1));
}

void Divide(benchmark::State& state) {
    ForAllPairs(state, [](Fixed a, Fixed b) { return a / b; });
}
void DividePlainly(benchmark::State& state) {
    __extension__ using Wide = __int128;
    ForAllPairs(state, [](Fixed a, Fixed b) {
        // Shifting a raw value of up to 42 bits by 32 more needs some 74 bits, hence the wide
        // type.
        return static_cast<int64_t>((Wide{a.Raw()} << Fixed::fraction_bits) / b.Raw());
    });
}
BENCHMARK_PAIR(fixed_division, Divide, DividePlainly);

// What code without the need for equal results on every machine would use.
void Sine(benchmark::State& state) {
    ForAllPairs(state, [](Fixed a, Fixed) { return Sin(a); });
}
void LibrarySine(benchmark::State& state) {
    ForAllPairs(state, [](Fixed a, Fixed) { return std::sin(a.ToDouble()); });
}
BENCHMARK_PAIR(fixed_sine, Sine, LibrarySine);

}  // namespace
