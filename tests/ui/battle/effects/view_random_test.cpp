#include "ui/battle/effects/view_random.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Lt;

TEST(ViewRandom, BeginsTheSameWithTheSameSeed) {
    int64_t seed = 0;
    EXPECT_EQ(Randomizer::next(seed, 32), 0);
    EXPECT_EQ(seed, 11);
    EXPECT_EQ(Randomizer::Int(seed, 0), 0);
    EXPECT_EQ(Randomizer::Range(seed, 5, 5), 5);
}

TEST(ViewRandom, StaysWithinItsBounds) {
    int64_t seed = 1;
    RandomUtils numbers;
    for (int i = 0; i < 100'000; ++i) {
        ASSERT_THAT(Randomizer::Int(seed, 1'500'000'000), AllOf(Ge(0), Lt(1'500'000'000)));
        ASSERT_THAT(Randomizer::Range(seed, -8, 8), AllOf(Ge(-8), Lt(8)));
        ASSERT_THAT(Randomizer::Float(seed, 2, 3), AllOf(Ge(2), Lt(3)));
        // Also where the product of the seed is larger than 32 bits.
        ASSERT_THAT(numbers.NextInt(-3, 4), AllOf(Ge(-3), Lt(4)));
    }
}

}  // namespace
}  // namespace game
