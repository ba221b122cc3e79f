#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "app/feature.h"
#include "battle/loop/mode_rows.h"
#include "tools/pack_content/sample_content.h"
#include "ui/main/hall_mode.h"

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
    static constexpr HallMode card{.state = "GAME_STATE_DUEL"};
    static constexpr BattleMode modes[] = {{.mode = GameMode::wpvp, .card = &card}};
    static constexpr BattleMode same_card[] = {{.mode = GameMode::pvp_fair, .card = &card}};
    const Feature mail{.screens = screens,
                       .states = states,
                       .handlers = handlers,
                       .modes = modes,
                       .file = "ui/mail/mail_feature.cpp"};
    EXPECT_EQ(ProblemOf({&mail}), "");
    const struct {
        Feature other;
        const char* problem;
    } cases[] = {{{.states = states}, "state GAME_STATE_MAIL"},
                 {{.screens = same_root}, "root mailUIRoot"},
                 {{.handlers = handlers}, "message 501"},
                 {{.modes = modes}, "mode 5"},
                 {{.modes = same_card}, "card GAME_STATE_DUEL"}};
    for (const auto& c : cases) {
        EXPECT_EQ(ProblemOf({&mail, &c.other}),
                  std::string("mail_feature.cpp and features_test.cpp both have the ") + c.problem);
    }
}

TEST(Features, OfTheGameClaimNothingTwice) {
    EXPECT_EQ(ProblemOf({Features().begin(), Features().end()}), "");
}

// A button that names another one leads nowhere.
TEST(Features, HaveEachStateThatSourcesName) {
    for (const char* folder : {"", "/../app", "/../ui"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(ContentFolder() + folder)) {
            std::ifstream source(file.path());
            for (std::string text; std::getline(source, text, '"');) {
                if (text.starts_with("GAME_STATE_")) EXPECT_TRUE(HasState(text)) << text << " in " << file;
            }
        }
    }
}

// Whoever builds a battle finds out here what its player would miss.
TEST(Features, EveryBattleCanBeSeenAndSettled) {
    for (const ModeRows* family : AllModeRows()) {
        for (const ModeRow& mode : *family) {
            if (!mode.battle) continue;
            EXPECT_NE(FindBattleMode(mode.mode), nullptr) << mode.name;
            EXPECT_TRUE(HasState(mode.settlement.state)) << mode.name;
        }
    }
}

}  // namespace
}  // namespace game
