#include <gtest/gtest.h>

#include "tests/battle/level_trial.h"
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
TEST(Scan, Scan) {
    const int32_t phase = std::atoi(std::getenv("PH"));
    struct { const char* who; ScriptedPlayer::Style style; bool answers; } all[] = {
        {"good", players::good, true}, {"beginner", players::beginner, true}, {"clumsy", players::clumsy, true},
        {"watches", players::only_watches, true}, {"sleeps", {.most_actions = 0}, false}};
    for (auto& one : all)
        for (int seed = 1; seed < 4; ++seed) {
            const auto r = LocalRaid{.level = 4, .phase = phase, .answers = one.answers, .style = one.style}.Play(seed);
            std::printf("RES %d %s %s %d\n", phase, one.who, r.won ? "won" : "lost", r.seconds);
        }
}
INSTANTIATE_TEST_SUITE_P(Phases, RaidLevel4People, ::testing::Values(0, 1, 2));

}  // namespace
}  // namespace game
