/*
 * Draws numbers from one seeded generator that belongs to the battle's world. SetRandomSeed has to
 * come first; after that, both Range overloads go through Draw, which asks DrawGuard, counts,
 * takes the number and reports it. The percent test and the picking are built on Range, so their
 * draws are guarded and counted too.
 */
#include "base/fake_random.h"

#include <atomic>
#include <optional>

#include "base/draw_guard.h"
#include "engine/core/error.h"
#include "engine/core/world.h"
#include "engine/math/random.h"

namespace tolvi {

namespace {

struct Source {
    std::optional<engine::SeededRandom> generator;
    std::atomic<int32_t> index{0};
};

Source& SourceOfThisBattle() {
    return engine::World::Own<Source>();
}

int64_t Traced(int32_t value) {
    return value;
}
int64_t Traced(engine::Fixed value) {
    return value.Raw();
}

// Equal bounds count as a draw, but take nothing from the generator.
template <class Number>
Number Draw(Number min, Number max) {
    DrawGuard::BeforeDraw();
    Source& source = SourceOfThisBattle();
    if (!source.generator) {
        engine::Throw(engine::ErrorKind::InvalidOperation, "drew before the battle was seeded");
    }
    // Counted only after both checks, so a draw refused by them leaves the count as it was.
    ++source.index;
    const Number drawn = min == max ? min : source.generator->Range(min, max);
    DrawGuard::AfterDraw(DrawGuard::Source::Random, Traced(drawn));
    return drawn;
}

}  // namespace

void FakeRandom::SetRandomSeed(int32_t seed) {
    Source& source = SourceOfThisBattle();
    source.generator.emplace(static_cast<uint32_t>(seed));
    source.index = 0;
}

int32_t FakeRandom::Range(int32_t min, int32_t max) {
    return Draw(min, max);
}

engine::Fixed FakeRandom::Range(engine::Fixed min, engine::Fixed max) {
    return Draw(min, max);
}

bool FakeRandom::IsInRandom0_100(int32_t value) {
    // With 30, the draws 0 to 29 come true. Zero and less still cost a draw, although the answer
    // is then always false.
    return value >= 100 || Range(0, 100) < value;
}

std::vector<int32_t> FakeRandom::NoRepeatRandom(int32_t count, std::span<const int32_t> source_array) {
    const int32_t length = static_cast<int32_t>(source_array.size());
    if (count < 0 || count > length) engine::Throw(engine::ErrorKind::Argument, "picked more than there is");
    std::vector<int32_t> left(source_array.begin(), source_array.end());
    std::vector<int32_t> picked;
    // Picking all of 7, 8, 9 with draws of 0: 7 is picked and 9 moves to its place, then 9 is
    // picked and 8 moves there, then Range(0, 0) gives 8 and still counts as a draw.
    for (int32_t last = length - 1; last >= length - count; --last) {
        // The last one left cannot be drawn. Every client and every replay counts on it.
        const int32_t drawn = Range(0, last);
        picked.push_back(left[drawn]);
        left[drawn] = left[last];
    }
    return picked;
}

int32_t FakeRandom::index() {
    return SourceOfThisBattle().index;
}

}  // namespace tolvi
