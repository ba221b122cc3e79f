#include "engine/math/random.h"

#include <gmock/gmock.h>

#include "engine/core/error.h"

namespace engine {
namespace {

using testing::ElementsAre;

// What the definition of the generator gives for this seed.
TEST(SeededRandom, DrawsTheKnownSequence) {
    SeededRandom random(static_cast<uint32_t>(-1));
    std::vector<int32_t> draws;
    for (int i = 0; i < 8; ++i) draws.push_back(random.Range(0, 100));
    EXPECT_THAT(draws, ElementsAre(85, 89, 38, 19, 10, 0, 71, 57));

    random = SeededRandom(5489);
    draws.clear();
    for (int i = 0; i < 8; ++i) draws.push_back(random.Range(3, 1));
    EXPECT_THAT(draws, ElementsAre(1, 2, 2, 1, 1, 2, 1, 1));

    random = SeededRandom(5489);
    EXPECT_EQ(random.Range(INT32_MIN, INT32_MAX), -397877842);
    EXPECT_EQ(random.Range(INT32_MIN, INT32_MAX), -1856548997);
}

TEST(SeededRandom, DrawsWholeFixedNumbers) {
    SeededRandom random(5489);
    std::vector<int32_t> draws;
    for (int i = 0; i < 8; ++i) draws.push_back(random.Range(Fixed(3), Fixed(-3)).ToInt());
    EXPECT_THAT(draws, ElementsAre(1, -3, 2, 2, -3, 2, 2, -2));
    for (int i = 0; i < 100; ++i) EXPECT_EQ(random.Range(Fixed::Of("2.5"), Fixed::Of("2.6")), 2);
}

TEST(SeededRandom, ACopyGoesOnFromTheSamePlace) {
    SeededRandom random(1);
    for (int i = 0; i < 1000; ++i) random.Range(0, 10);
    SeededRandom copy = random;
    for (int i = 0; i < 1000; ++i) ASSERT_EQ(copy.Range(0, 1'000'000), random.Range(0, 1'000'000));
}

TEST(SeededRandom, RefusesAnEmptyRange) {
    EXPECT_THROW(SeededRandom(1).Range(4, 4), Error);
}

}  // namespace
}  // namespace engine
