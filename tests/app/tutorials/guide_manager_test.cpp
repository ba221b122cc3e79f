/*
 * Runs the guide on small tables written as JSON and checks which hints appear, when they go and
 * what is remembered. The fixture turns the show and clear events into short strings that the
 * tests collect with Seen. State changes, button events and Update drive the steps. The guide and
 * the events are shared between tests, so the destructor clears the one and stops listening to the
 * others.
 */
#include "app/tutorials/guide_manager.h"

#include <gmock/gmock.h>

#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/core/text.h"
#include "tests/app/stores/store_test.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::Callback;
using testing::ElementsAre;
using testing::IsEmpty;
using GuideTable = TestTable<GuideConfigManager, GuideConfigVO>;

// Without screens: writes down what is shown, "+0 showarrow_a", and what goes, "-0".
struct GuideManagerTest : StoreTest {
    GuideManagerTest() {
        TutorialDBManager::is_on = true;
        UserDBManager::Instance().is_init_main_ui_control = true;
        EVENT_DEFINE::GUIDE_UI_SHOW.Listen(show_);
        EVENT_DEFINE::GUIDE_UI_CLEAR.Listen(clear_);
    }
    // The events outlive the fixture while the callbacks hold this, so they have to be taken off
    // here. Clearing the guide first keeps a running step from reaching the next test.
    ~GuideManagerTest() override {
        guide.ClearMain();
        EVENT_DEFINE::GUIDE_UI_SHOW.Ignore(show_);
        EVENT_DEFINE::GUIDE_UI_CLEAR.Ignore(clear_);
        TutorialDBManager::is_on = false;
    }
    // The zero lets the guide act on the new state without time passing for steps that end by
    // time.
    void Enter(const std::string& state) {
        EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise(state);
        guide.Update(0);
    }
    // Empties the list as well, so a check sees only what came since the last one.
    std::vector<std::string> Seen() { return std::exchange(seen_, {}); }
    static bool IsKept(TutorialType word, int32_t step) {
        return TutorialDBManager::Instance().IsFinishGroup(word, step);
    }

    GuideManager& guide = GuideManager::Instance();

  private:
    std::vector<std::string> seen_;
    const Callback<void(GuideGameMode, int32_t, std::string)> show_ = [this](GuideGameMode, int32_t step,
                                                                             const std::string& id) {
        seen_.push_back(engine::Concat('+', step, ' ', id));
    };
    const Callback<void(int32_t)> clear_ = [this](int32_t step) {
        seen_.push_back(engine::Concat('-', step));
    };
};

TEST_F(GuideManagerTest, AHintComesOnceAndOnlyWhereItBelongs) {
    // Step 1 needs state B and a finished step 0, so the first B shows only step 2. Step 3 has no
    // condition, yet with its group of -1 it is not shown.
    const GuideTable table{"guide_config", R"({"openguide": 1,
        "condition": {"a": {"condition_type": "into_state", "condition_value": ["A"]},
                      "b": {"condition_type": "into_state", "condition_value": ["B"]},
                      "then": {"condition_type": "stepfinish", "condition_value": ["0"]}},
        "mainstep": [
            {"id": 0, "conditions": ["a"], "commonds": ["showarrow_a"], "record": 1, "finishs": [["time", ["2"]]]},
            {"id": 1, "conditions": ["b", "then"], "commonds": ["showborder_b"], "record": 1,
             "finishs": [["touch_button", ["go"]]]},
            {"id": 2, "group": 2, "conditions": ["b"], "commonds": ["showarrow_each_time"], "record": 1,
             "finishs": [["touch_button", ["go"]]]},
            {"id": 3, "group": -1, "commonds": ["showarrow_never"]}]})"};
    guide.RunMain();
    EXPECT_FALSE(guide.isRuning());
    Enter("B");
    EXPECT_THAT(Seen(), ElementsAre("+2 showarrow_each_time"));
    Enter("A");
    EXPECT_THAT(Seen(), ElementsAre("+0 showarrow_a"));
    // Step 0 ends after a time of 2, so three updates of 1 are enough.
    for (int frame = 0; frame < 3; ++frame) guide.Update(1);
    EXPECT_THAT(Seen(), ElementsAre("-0"));
    EXPECT_TRUE(IsKept(TutorialType::GUIDE_MAIN, 0));
    // The server has never heard of it.
    sent.clear();
    TutorialDBManager::Instance().UpDataStep({});
    EXPECT_TRUE(IsKept(TutorialType::GUIDE_MAIN, 0));
    // What the answer lacks is sent to the server instead of being forgotten.
    EXPECT_EQ(sent.size(), 1u);
    Enter("B");
    EXPECT_THAT(Seen(), ElementsAre("+1 showborder_b"));
    EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise("elsewhere");
    EXPECT_THAT(Seen(), IsEmpty());
    EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise("go");
    // Both open steps wait for the same button, so one press ends them together.
    EXPECT_THAT(Seen(), ElementsAre("-2", "-1"));
    EXPECT_FALSE(guide.isRuning());
    EXPECT_FALSE(IsKept(TutorialType::GUIDE_MAIN, 2));

    // Only step 2 comes back: it was not kept, although its record is 1 like that of the others.
    guide.RunMain();
    Enter("B");
    EXPECT_THAT(Seen(), ElementsAre("+2 showarrow_each_time"));
}

TEST_F(GuideManagerTest, WhatIsLearnedWithoutAConnectionIsToldWithTheNextOne) {
    const GuideTable table{"guide_config", R"({"openguide": 1, "mainstep": [
        {"id": 0, "commonds": ["showarrow_a"], "record": 1, "finishs": [["touch_button", ["go"]]]}]})"};
    guide.RunMain();
    Enter("A");
    sent.clear();
    // With no server the finished step can only be kept locally.
    Server::ReplaceForTest(nullptr, [] { return now; });
    EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise("go");
    EXPECT_TRUE(IsKept(TutorialType::GUIDE_MAIN, 0));
    Server::ReplaceForTest(this, [] { return now; });
    // The first call sends the waiting step, and the second finds nothing left to send.
    for (int time = 0; time < 2; ++time) guide.SendNetSave();
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(GuideManagerTest, WhoeverIsTaughtNothingGetsNoHints) {
    const GuideTable table{"guide_config",
                           R"({"openguide": 1, "mainstep": [{"id": 0, "commonds": ["showarrow_a"]}]})"};
    // The step has no condition to wait for, so it is this switch that keeps it away.
    TutorialDBManager::is_on = false;
    guide.RunMain();
    Enter("A");
    EXPECT_THAT(Seen(), IsEmpty());
}

}  // namespace
}  // namespace game
