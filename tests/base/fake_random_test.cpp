/*
 * Checks the battle's random numbers against fixed results for fixed seeds. Besides the values it
 * pins the draw counter, index, which must agree between machines: some calls count without using
 * the generator, and some don't count at all.
 */
#include "base/fake_random.h"

#include <gmock/gmock.h>

#include "engine/core/error.h"
#include "engine/core/world.h"

namespace tolvi {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;

class FakeRandomTest : public ::testing::Test {
  protected:
    // A battle of its own, so that nothing is left over from another test.
    engine::WorldScope battle{std::make_shared<engine::World>()};
};

TEST_F(FakeRandomTest, CountsDrawsAlsoThoseThatTakeNothingFromTheGenerator) {
    // Without a seed even an empty range, which needs no random number, is refused.
    EXPECT_THROW(FakeRandom::Range(5, 5), engine::Error);
    FakeRandom::SetRandomSeed(12345);
    EXPECT_EQ(FakeRandom::Range(0, 100), 45);
    EXPECT_EQ(FakeRandom::Range(5, 5), 5);
    EXPECT_EQ(FakeRandom::Range(Fixed::Of("2.5"), Fixed::Of("2.5")), Fixed::Of("2.5"));
    EXPECT_EQ(FakeRandom::Range(0, 100), 90);
    // The two empty ranges were counted but took nothing: 45 and 90 are neighbours in the
    // generator's row.
    EXPECT_EQ(FakeRandom::index(), 4);

    // Certain chances are not counted, impossible ones are.
    EXPECT_TRUE(FakeRandom::IsInRandom0_100(100));
    EXPECT_EQ(FakeRandom::index(), 4);
    EXPECT_FALSE(FakeRandom::IsInRandom0_100(0));                   // 42
    EXPECT_FALSE(FakeRandom::IsInRandom0_100(Fixed::Of("-0.5")));   // 76
    // The chance is cut to 42, and the draw of 42 isn't below it. Compared with 42.99 it would
    // have passed.
    EXPECT_FALSE(FakeRandom::IsInRandom0_100(Fixed::Of("42.99")));  // 42: the fraction does not count
    EXPECT_TRUE(FakeRandom::IsInRandom0_100(69));                   // 68
    EXPECT_EQ(FakeRandom::index(), 8);

    FakeRandom::SetRandomSeed(12345);
    EXPECT_EQ(FakeRandom::index(), 0);
    EXPECT_EQ(FakeRandom::Range(0, 100), 45);
}

TEST_F(FakeRandomTest, PicksWithoutRepeating) {
    FakeRandom::SetRandomSeed(7);
    const std::vector<int32_t> source = {10, 20, 30, 40, 50, 60};
    EXPECT_THAT(FakeRandom::NoRepeatRandom(6, source), ElementsAre(30, 60, 10, 20, 40, 50));
    EXPECT_EQ(FakeRandom::index(), 6);
    EXPECT_THAT(FakeRandom::NoRepeatRandom(0, source), ElementsAre());
    // Refused before anything is drawn, so index stays at 6.
    EXPECT_THROW(FakeRandom::NoRepeatRandom(7, source), engine::Error);
    EXPECT_EQ(FakeRandom::index(), 6);
    EXPECT_EQ(FakeRandom::Range(0, 1000), 673);
    // Never the last one.
    for (int i = 0; i < 50; ++i) EXPECT_EQ(FakeRandom::NoRepeatRandom(1, {source.begin(), 2})[0], 10);
}

}  // namespace
}  // namespace tolvi
