#include <gtest/gtest.h>
#include <utility>

#include "tests/battle/raid/local_raid.h"

// The second difficulty: all enemies have more health, and nobody has more time for them.
namespace game {
namespace {

class HardRaids : public ::testing::TestWithParam<std::pair<int32_t, int32_t>> {};

TEST_P(HardRaids, CanBeWon) {
    const auto [level, phase] = GetParam();
    constexpr int32_t tries = 3;  // with other luck
    LocalRaid::Result fights;
    for (int32_t seed = 1; seed <= tries && !fights.won; ++seed)
        fights = LocalRaid{.level = level, .phase = phase, .difficulty = 2}.Play(seed);
    EXPECT_TRUE(fights.won);
    EXPECT_LT(fights.seconds, 240);
}
INSTANTIATE_TEST_SUITE_P(Phases, HardRaids,
                         ::testing::Values(std::pair(1, 2), std::pair(2, 2), std::pair(3, 2), std::pair(4, 0),
                                           std::pair(4, 1), std::pair(4, 2)));

}  // namespace
}  // namespace game
