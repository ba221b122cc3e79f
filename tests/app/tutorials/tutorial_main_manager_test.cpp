#include "app/tutorials/tutorial_main_manager.h"

#include <gmock/gmock.h>

#include "app/stores/belongings/hero_collection.h"
#include "app/tutorials/hall_facts.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "tests/app/stores/store_test.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::Callback;
using testing::ElementsAre;
using TutorialTable = TestTable<TutorialMainConfigManager, TutorialMainConfigVO>;

// Without a hall: writes down which steps are shown.
struct TutorialMainTest : StoreTest {
    TutorialMainTest() {
        TutorialDBManager::is_on = true;
        EVENT_DEFINE::TUTORIAL_STEP_START_MAIN.Listen(note_);
    }
    ~TutorialMainTest() override {
        TutorialDBManager::is_on = false;
        EVENT_DEFINE::TUTORIAL_STEP_START_MAIN.Ignore(note_);
        lesson.Clear();
    }
    void Enter(const std::string& state) {
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise(state);
        Pass();
    }
    void Pass(int frames = 5) {
        while (frames-- > 0) lesson.Update(0.1f);
    }
    void Click(const std::string& button) {
        EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise(button);
        Pass();
    }

    TutorialMainManager& lesson = TutorialMainManager::Instance();
    std::vector<int32_t> shown;

  private:
    const Callback<void(tolvi::In<StepMainVO>)> note_ = [this](tolvi::In<StepMainVO> step) {
        shown.push_back(step->id);
    };
};

TEST_F(TutorialMainTest, AGroupIsTaughtOnceAndBeginsAnewUntilThen) {
    const TutorialTable table{"tutorial_main_config", R"({
        "condition": {"here": {"condition_type": "into_state", "condition_value": ["HERE"]}},
        "step": [
            {"id": 0, "group": 1, "record": -1, "return_step": -1, "commonds": ["tips_a"],
             "condition": ["here"], "finish_type": "click_button", "finish_value": ["a"], "delay": 0.3},
            {"id": 1, "group": 1, "record": 0, "return_step": -1, "commonds": ["tips_b"],
             "condition": ["here"], "finish_type": "click_button", "finish_value": ["b"]},
            {"id": 2, "group": 2, "record": 0, "return_step": -1, "commonds": ["tips_c"],
             "condition": ["here"], "finish_type": "click_any"}]})"};
    Enter("ELSEWHERE");
    EXPECT_THAT(shown, ElementsAre());
    Enter("HERE");
    Click("b");
    EXPECT_THAT(shown, ElementsAre(0));
    EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise("a");
    Pass(2);
    EXPECT_THAT(shown, ElementsAre(0)) << "it waits a little";
    Pass();
    EXPECT_THAT(shown, ElementsAre(0, 1));
    Enter("HERE");
    EXPECT_THAT(shown, ElementsAre(0, 1, 0));
    Click("a");
    Click("b");
    EXPECT_THAT(shown, ElementsAre(0, 1, 0, 1, 2));
    EXPECT_TRUE(TutorialDBManager::Instance().IsFinishGroup(TutorialType::MAIN, 1));
    Enter("HERE");
    EXPECT_THAT(shown, ElementsAre(0, 1, 0, 1, 2, 2));
    lesson.FinishCurretTutorial();
    EXPECT_TRUE(lesson.IsFinish());
    Enter("HERE");
    EXPECT_FALSE(lesson.IsRuning());
}

// Steps that lead to each other, or back to themselves.
TEST_F(TutorialMainTest, NoStepRunsInCircles) {
    const TutorialTable table{"tutorial_main_config", R"({
        "step": [
            {"id": 0, "group": 1, "record": -1, "return_step": -1, "commonds": ["tips_a"],
             "finish_type": "start_finish"},
            {"id": 1, "group": 1, "record": -1, "return_step": -1, "commonds": ["tips_b"],
             "finish_type": "start_finish"}]})"};
    Enter("HERE");
    Pass(100);
    EXPECT_THAT(shown, ElementsAre(0, 1));
    EVENT_DEFINE::ON_MAINTUTORIAL_ITEM_EVENT.Raise();
    Pass(100);
    EXPECT_THAT(shown, ElementsAre(0, 1, 0, 1));
}

TEST_F(TutorialMainTest, AWrongButtonShowsTheStepAgain) {
    const TutorialTable table{"tutorial_main_config", R"({
        "step": [
            {"id": 0, "group": 1, "record": -1, "return_step": 0, "commonds": ["tips_a"],
             "finish_type": "item_num", "finish_value": ["100001", ">=", "3"]},
            {"id": 1, "group": 1, "record": 0, "return_step": -1, "commonds": ["unknown"],
             "condition": ["unknown"], "finish_type": "unknown"}]})"};
    Enter("HERE");
    Click("a");
    EXPECT_THAT(shown, ElementsAre(0, 0));
}

TEST_F(TutorialMainTest, AsksAboutThePlayer) {
    LoadSampleTables();
    Store<UserCurrentDBVO>().level = 10;
    Store<UserCurrentDBVO>().exp = 499;
    auto& hero = Store<HeroCollection>().gve_card_package[600100];
    hero.level = 5;
    hero.count = -1;
    TutorialDBManager::Instance().SetDataStep({0b110});
    const struct {
        const char* word;
        StepValues values;
        std::optional<bool> holds;
    } cases[] = {
        {"playlevel", {"10"}, true},
        {"playlevel", {"11"}, false},
        {"playlevel", {"x"}, false},
        {"playlevel", {}, false},
        {"exp", {"<", "10", "500"}, true},
        {"exp", {"<", "10", "499"}, false},
        {"exp", {">", "9", "9999"}, true},
        {"exp", {"=", "1", "1"}, true},
        {"havehero", {"600100"}, true},
        {"nohavehero", {"600100"}, false},
        {"haverandowhero", {"x", "600200", "600100"}, true},
        {"nohaverandowhero", {"600200"}, true},
        {"herolevel", {"600100", ">=", "5"}, true},
        {"herolevel", {"600100", "<", "5"}, false},
        {"herolevel", {"600100", "!=", "5"}, true},
        {"herolevel", {"600100", "=", "6"}, true},
        {"herolevel", {"600200", "!=", "5"}, false},
        {"finishgroup", {"1", "2", "x"}, true},
        {"finishgroup", {"1", "3"}, false},
        {"finishgroup", {"x"}, false},
        {"weather", {"rain"}, std::nullopt},
    };
    for (const auto& [word, values, holds] : cases)
        EXPECT_EQ(HallFact(word, values, true), holds) << word << ' ' << testing::PrintToString(values);
}

}  // namespace
}  // namespace game
