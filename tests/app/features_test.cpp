#include <gmock/gmock.h>

#include "app/feature.h"

namespace game {
namespace {

std::string ProblemOf(std::vector<const Feature*> features) {
    try {
        CheckFeatures(features);
        return {};
    } catch (const std::exception& problem) {
        return problem.what();
    }
}

TEST(Features, TwoWithTheSameRowAreAnErrorThatNamesIt) {
    static constexpr StateRow states[] = {{"GAME_STATE_MAIL", nullptr}};
    static constexpr HallScreenRow screens[] = {{"mainui/mail", "mailUIRoot", nullptr}};
    static constexpr HallScreenRow same_root[] = {{"mainui/letters", "mailUIRoot", nullptr}};
    static constexpr MessageHandler handlers[] = {{501, nullptr}};
    const Feature mail{.screens = screens, .states = states, .handlers = handlers};
    EXPECT_EQ(ProblemOf({&mail}), "");
    const struct {
        Feature other;
        const char* problem;
    } cases[] = {{{.states = states}, "GAME_STATE_MAIL"},
                 {{.screens = same_root}, "mailUIRoot"},
                 {{.handlers = handlers}, "501"}};
    for (const auto& c : cases) EXPECT_THAT(ProblemOf({&mail, &c.other}), testing::HasSubstr(c.problem));
}

TEST(Features, OfTheGameClaimNothingTwice) {
    EXPECT_EQ(ProblemOf({Features().begin(), Features().end()}), "");
}

}  // namespace
}  // namespace game
