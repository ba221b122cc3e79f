// What the hall teaches in the first half hour, through the real screens: a field of another name is found
// here.
#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/messages/account.h"
#include "tests/app/road/troubled_test.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {
namespace {

struct HallLessonsTest : TroubledTest {
    ~HallLessonsTest() override { TutorialDBManager::is_on = false; }

    // As if his first battle, with which he begins, were over.
    void ComeIntoHall() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        TutorialDBManager::is_on = true;
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
    }
    static bool LeadsIntoBattle(const StepMainVO& step) {
        return step.finish_type == "click_button" && step.finish_value[0].ends_with("/start_button");
    }
    // What a step looks at stands where the table says.
    void ExpectSeen(const StepMainVO& step) {
        for (const std::string& command : step.commonds) {
            const MaskVO* mask = TutorialMainConfigManager::Instance().GetMaskDataByID(command);
            for (const std::string& path : mask ? mask->mask_path : std::vector<std::string>())
                EXPECT_TRUE(Await([&] { return ScreenTarget(path).Find().has_value(); })) << path;
        }
    }
    // Whatever the hand points at, until all is taught. In between he wins, whatever he fights.
    void FollowTheHand(const std::function<void()>& before_each = {}) {
        int quiet = 0;
        ASSERT_TRUE(Await(
            [&] {
                const StepMainVO* step = lesson.GetCurrentStep();
                const bool is_shown = step && TeachOverlay::NextTouch();
                quiet = step || !lesson.IsIdle() ? 0 : quiet + 1;
                if (is_shown && (taught.empty() || taught.back() != step->id)) {
                    taught.push_back(step->id);
                    ExpectSeen(*step);
                    if (before_each) before_each();
                } else if (is_shown && LeadsIntoBattle(*step)) {
                    lesson.FinishCurretTutorial();
                    Win();
                } else if (is_shown && ++frame % 4 == 0 && UDPNetManager::Instance().IsConnected()) {
                    MakeMove();
                }
                if (TutorialDBManager::Instance().IsFinish(TutorialType::MAIN)) return true;
                if (quiet > 60) {
                    quiet = 0;
                    Win();
                }
                return false;
            },
            100))
            << testing::PrintToString(taught);
    }
    void Win() {
        Servers().Game().Do([player = Store<UserCurrentDBVO>().session_id] {
            GameService& service = Servers().Service();
            service.For(player).players.Change(player, [](Player& self) { self.character.level = 3; });
            service.Tell(player,
                         Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, service.For(player).Self().character));
        });
        ASSERT_TRUE(Await([] { return Store<UserCurrentDBVO>().level == 3; }));
        lesson.LeaveHall();
        // Whoever plays by himself (--until) has to find the way out of there, too.
        if (IsThere("GAME_STATE_TOWER_MAIN")) {
            ASSERT_EQ(Play(), "");
            ASSERT_TRUE(IsThere("GAME_STATE_MAIN"));
            return;
        }
        if (!IsThere("GAME_STATE_MAIN")) return EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MAIN");
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
    }
    // On the server.
    static int32_t Known() {
        std::optional<int32_t> word;
        Servers().Game().Do([&word, player = Store<UserCurrentDBVO>().session_id] {
            const std::vector<int32_t> words =
                Servers().Service().For(player).Self().character.tutorial_steps;
            word = words.empty() ? 0 : words[0];
        });
        return word.value_or(0);
    }

    TutorialMainManager& lesson = TutorialMainManager::Instance();
    std::vector<int32_t> taught;
    int frame = 0;
};

constexpr int32_t all_groups = 0b1111'1111;

TEST_F(HallLessonsTest, LeadOnAfterEachBattle) {
    ASSERT_NO_FATAL_FAILURE(ComeIntoHall());
    FollowTheHand();
    EXPECT_THAT(taught, testing::ElementsAre(0, 2, 3, 4, 6, 7, 8, 9, 11, 12, 14, 15, 17, 18, 19));
    EXPECT_TRUE(Await([] { return Known() == all_groups; }));
}

// Whose cards pay for a new quality is offered that first.
TEST_F(HallLessonsTest, RaiseAHeroAsHeCanBeRaised) {
    ASSERT_NO_FATAL_FAILURE(ComeIntoHall());
    Servers().Game().Do([] {
        Servers().GetPlayers().Change(Store<UserCurrentDBVO>().session_id, [](Player& player) {
            for (auto&& [id, hero] : player.heroes.gve_card_package) hero.hero_card_num = 500;
            Players::Give(player, {{{.type = 0, .count = 100'000}}}, {});
        });
    });
    Server::Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    FollowTheHand();
    EXPECT_THAT(taught, testing::ElementsAre(0, 2, 23, 6, 7, 8, 9, 11, 12, 14, 15, 17, 18, 19));
    EXPECT_TRUE(Await([] { return Known() == all_groups; }));
}

TEST_F(HallLessonsTest, SurviveACutAtEveryStep) {
    ASSERT_NO_FATAL_FAILURE(ComeIntoHall());
    FollowTheHand(LoseConnection);
    EXPECT_TRUE(Await([] { return Known() == all_groups; })) << testing::PrintToString(taught);
}

}  // namespace
}  // namespace game
