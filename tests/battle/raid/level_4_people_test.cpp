#include <gtest/gtest.h>

#include "tests/battle/raid/local_raid.h"

// A person with robots beside him, on his own machine.
namespace game {
namespace {

class RaidLevel4People : public ::testing::TestWithParam<int32_t> {};

TEST_P(RaidLevel4People, WinWhenTheyFightAndLoseWhenTheySleep) {
    const LocalRaid::Result fights = LocalRaid{.level = 4, .phase = GetParam()}.Play();
    EXPECT_TRUE(fights.won);
    EXPECT_LT(fights.seconds, 200);
    const LocalRaid::Result sleeps =
        LocalRaid{.level = 4, .phase = GetParam(), .answers = false, .style = {.most_actions = 0}}.Play();
    EXPECT_FALSE(sleeps.won);
    EXPECT_LT(sleeps.seconds, 300);
}
INSTANTIATE_TEST_SUITE_P(Phases, RaidLevel4People, ::testing::Values(0, 1, 2));

}  // namespace
}  // namespace game
