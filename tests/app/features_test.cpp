#include <gtest/gtest.h>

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

TEST(Features, TwoWithTheSameRowAreAnErrorThatNamesBoth) {
    static constexpr StateRow states[] = {{"GAME_STATE_MAIL", nullptr}};
    static constexpr HallScreenRow screens[] = {{"mainui/mail", "mailUIRoot", nullptr}};
    static constexpr HallScreenRow same_root[] = {{"mainui/letters", "mailUIRoot", nullptr}};
    static constexpr MessageHandler handlers[] = {{501, nullptr}};
    const Feature mail{
        .screens = screens, .states = states, .handlers = handlers, .file = "ui/mail/mail_feature.cpp"};
    EXPECT_EQ(ProblemOf({&mail}), "");
    const struct {
        Feature other;
        const char* problem;
    } cases[] = {{{.states = states}, "state GAME_STATE_MAIL"},
                 {{.screens = same_root}, "root mailUIRoot"},
                 {{.handlers = handlers}, "message 501"}};
    for (const auto& c : cases) {
        EXPECT_EQ(ProblemOf({&mail, &c.other}),
                  std::string("mail_feature.cpp and features_test.cpp both have the ") + c.problem);
    }
}

TEST(Features, OfTheGameClaimNothingTwice) {
    EXPECT_EQ(ProblemOf({Features().begin(), Features().end()}), "");
}

}  // namespace
}  // namespace game
