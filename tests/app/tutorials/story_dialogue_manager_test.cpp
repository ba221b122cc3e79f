#include "app/tutorials/story_dialogue_manager.h"

#include <gtest/gtest.h>

#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/tutorial_events.h"
#include "base/game_event_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "tests/battle/sample_tables.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using engine::Callback;
constexpr int32_t won = 0, lost = 1;

struct Step {
    std::vector<std::string> conditions, commands;
    std::string finish = "start_finish";
    std::string value = {};
    int32_t delay = 0;
};

// Plays a dialogue and writes down what it says: "+dialogue_1" appears, "-" clears, "pause", "=0" is the end.
class StoryDialogueTest : public testing::Test {
  protected:
    StoryDialogueTest() {
        EVENT_DEFINE::STORYDIALOGUE_UI_SHOW.Listen(show_);
        EVENT_DEFINE::STORYDIALOGUE_UI_CLEAR.Listen(clear_);
        EVENT_DEFINE::STORYDIALOGUE_PAUSE.Listen(pause_);
        EVENT_DEFINE::STORYDIALOGUE_BATTLERESULT.Listen(result_);
    }
    ~StoryDialogueTest() override {
        dialogue_.Clear();
        EVENT_DEFINE::STORYDIALOGUE_UI_SHOW.Ignore(show_);
        EVENT_DEFINE::STORYDIALOGUE_UI_CLEAR.Ignore(clear_);
        EVENT_DEFINE::STORYDIALOGUE_PAUSE.Ignore(pause_);
        EVENT_DEFINE::STORYDIALOGUE_BATTLERESULT.Ignore(result_);
        TimeUtils::SetCurrentTimeIndex(0);
    }

    void Begin(const std::vector<Step>& steps) {
        StoryDialogueConfigVO table;
        table.level.Add();  // levels begin with 1
        StoryDialogueLevelVO& level = table.level.Add();
        const struct {
            const char *id, *type;
            std::vector<std::string> values;
        } conditions[] = {{"wave_2", "wave", {"=", "2"}},
                          {"wave_2_later", "wavetime", {"2", "10"}},
                          {"rat", "makeenemy", {"rat", "5"}},
                          {"won", "battlefinish", {"0"}},
                          {"lost", "battlefinish", {"1"}}};
        for (const auto& [id, type, values] : conditions) {
            StoryDialogueConditionVO& condition = table.condition.Add(id);
            condition.condition_type = type;
            condition.condition_value = values;
        }
        for (const Step& step : steps) {
            const std::string id = std::to_string(level.steps.size());
            level.steps.push_back(id);
            StoryDialogueStepVO& row = table.step.Add(id);
            row.conditions = step.conditions;
            row.commonds = step.commands;
            row.finish_type = step.finish;
            if (!step.value.empty()) row.finish_value = {step.value};
            row.delay = step.delay;
        }
        ASSERT_TRUE(ReplaceTable<StoryDialogueConfigManager>(table));
        dialogue_.Init(1, 812);
        EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
        Frames(1);
    }
    void Frames(int count) {
        for (; count > 0; --count) {
            if (!is_paused_) TimeUtils::SetCurrentTimeIndex(TimeUtils::GetCurrentTimeIndex() + 1);
            tolvi::GameEventManager::Instance().MainThreadUpdate();
            dialogue_.FrameUpdate(1.0f / 30);
        }
        tolvi::GameEventManager::Instance().MainThreadUpdate();
    }
    std::string Said() { return std::exchange(said_, ""); }

    StoryDialogueManager& dialogue_ = StoryDialogueManager::Instance();
    bool is_paused_ = false;

  private:
    std::string said_;
    Callback<void(std::string)> show_ = [this](const std::string& id) { said_ += "+" + id + " "; };
    Callback<void()> clear_ = [this] { said_ += "- "; };
    Callback<void(bool)> pause_ = [this](bool is_paused) {
        is_paused_ = is_paused;
        said_ += is_paused ? "pause " : "on ";
    };
    Callback<void(int32_t)> result_ = [this](int32_t exit) { said_ += "=" + std::to_string(exit) + " "; };
};

TEST_F(StoryDialogueTest, ArrowsStayOnTheFirstOfAKind) {
    constexpr int32_t boss = 4;
    Begin({{.finish = "click_any"}, {.finish = "click_any"}, {.finish = "click_any"}});
    EXPECT_EQ(dialogue_.GetEnemy(boss), -1);
    for (const int32_t enemy : {10, 11}) EVENT_DEFINE::STORYDIALOGUE_ENEMY_TYPE.Raise(boss, enemy);
    EXPECT_EQ(dialogue_.GetEnemy(boss), 10);
    EVENT_DEFINE::STORYDIALOGUE_CLEAR_ENEMYLIST.Raise();
    EXPECT_EQ(dialogue_.GetEnemy(boss), 10) << "until the next step begins";
    dialogue_.FinishCurretStep();
    EXPECT_EQ(dialogue_.GetEnemy(boss), -1);

    EVENT_DEFINE::STORYDIALOGUE_ENEMY_TYPE.Raise(boss, 12);
    EVENT_DEFINE::STORYDIALOGUE_CLEAR_ENEMYLIST.Raise();
    EVENT_DEFINE::STORYDIALOGUE_ENEMY_TYPE.Raise(boss, 13);
    dialogue_.FinishCurretStep();
    EXPECT_EQ(dialogue_.GetEnemy(boss), 13) << "he came after the other one had been pointed at";
}

TEST_F(StoryDialogueTest, StepsFollowWhenThePlayerHasReadThem) {
    Begin({{{}, {"dialogue_1"}, "click_any", "", 3},
           {{}, {"pause", "dialogue_2"}, "click_any"},
           {{}, {}, "empty"}});
    EXPECT_EQ(Said(), "+dialogue_1 ");
    Frames(50);
    EVENT_DEFINE::STORYDIALOGUE_DIALOGUE_FINISH.Raise();  // ends only what goes on by itself
    EXPECT_EQ(dialogue_.GetCurrentStepFinishType(), "click_any");
    dialogue_.FinishCurretStep();
    Frames(2);
    EXPECT_EQ(Said(), "- ");
    Frames(2);
    EXPECT_EQ(Said(), "pause +dialogue_2 ");
    dialogue_.FinishCurretStep();
    Frames(1);
    EXPECT_EQ(Said(), "on - ");
}

TEST_F(StoryDialogueTest, WhatAStepWaitsFor) {
    const struct {
        const char* condition;
        int frames;  // until it begins
    } cases[] = {{"wave_2", 1}, {"wave_2_later", 11}, {"rat", 26}};
    for (const auto& awaited : cases) {
        SCOPED_TRACE(awaited.condition);
        TimeUtils::SetCurrentTimeIndex(100);
        Begin({{{awaited.condition}, {"dialogue_1"}, "click_any"}});
        EVENT_DEFINE::STORYDIALOGUE_WAVE_CHANAGED.Queue(1);
        Frames(30);
        EXPECT_EQ(Said(), "");
        EVENT_DEFINE::STORYDIALOGUE_WAVE_CHANAGED.Queue(2);
        EVENT_DEFINE::STORYEVENT_REFRESH_ENEMY_TIME.Queue("rat", TimeUtils::GetCurrentTimeIndex() + 21);
        Frames(awaited.frames - 1);
        EXPECT_EQ(Said(), "");
        Frames(1);
        EXPECT_EQ(Said(), "+dialogue_1 ");
        dialogue_.Clear();
        Frames(1);
        EXPECT_EQ(Said(), "- ");
    }
}

TEST_F(StoryDialogueTest, WhatEndsAStep) {
    const struct {
        const char *finish, *value;
        void (*end)();
    } cases[] = {
        {"auto_finish", "", [] { EVENT_DEFINE::STORYDIALOGUE_DIALOGUE_FINISH.Raise(); }},
        {"animation_finish", "", [] { EVENT_DEFINE::STORYDIALOGUE_ANIMATION_FINISH.Raise(7); }},
        {"addscenefinish", "hills", [] { EVENT_DEFINE::STORYDIALOGUE_ADDSCENE_FINISH.Raise("hills"); }},
        {"touch_button", "BattleCanvasUI/battleUI",
         [] { EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise("BattleCanvasUI/battleUI"); }},
    };
    for (const auto& last : cases) {
        SCOPED_TRACE(last.finish);
        Begin({{{}, {}, last.finish, last.value}, {{}, {"dialogue_1"}, "click_any"}});
        EVENT_DEFINE::STORYDIALOGUE_ADDSCENE_FINISH.Raise("somewhere else");
        EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise("another");
        Frames(3);
        EXPECT_EQ(Said(), "");
        last.end();
        Frames(1);
        EXPECT_EQ(Said(), "- +dialogue_1 ");
        dialogue_.Clear();
        Frames(1);
        Said();
    }
}

// Also one that has stopped the battle, whose frames don't count then.
TEST_F(StoryDialogueTest, StepsLastAsLongAsTheySay) {
    Begin({{{}, {"pause"}, "delay_finish", "20"}, {{}, {"dialogue_1"}, "click_any"}});
    EXPECT_EQ(Said(), "pause ");
    Frames(18);
    EXPECT_EQ(Said(), "");
    Frames(3);
    EXPECT_EQ(Said(), "on - +dialogue_1 ");
}

// Who was announced before it stood still comes that much later.
TEST_F(StoryDialogueTest, NobodyComesWhileTheBattleStandsStill) {
    TimeUtils::SetCurrentTimeIndex(100);
    Begin({{{}, {"pause"}, "click_any"}, {{"rat"}, {"dialogue_1"}, "click_any"}});
    EVENT_DEFINE::STORYEVENT_REFRESH_ENEMY_TIME.Queue("rat", 110);
    Frames(60);
    EXPECT_EQ(Said(), "pause ");
    dialogue_.FinishCurretStep();
    Frames(5);
    EXPECT_EQ(Said(), "on - ");
    Frames(30);
    EXPECT_EQ(Said(), "+dialogue_1 ");
}

// Nobody waits for it for ever, however the table goes on.
TEST_F(StoryDialogueTest, HasTheLastWord) {
    const Step talk{{}, {"dialogue_1"}, "click_any"}, victory{{"won"}, {"dialogue_2"}, "click_any"},
        defeat{{"lost"}, {"dialogue_3"}, "click_any"}, tells{{}, {"battleresult"}}, end{{}, {}, "empty"},
        never{{"wave_2"}, {"dialogue_3"}, "click_any"};
    const struct {
        const char* name;
        std::vector<Step> steps;
        int32_t exit;
        const char *at_once, *when_read;
    } cases[] = {
        {"no dialogue", {}, won, "=0 ", ""},
        {"it's over already", {end}, lost, "=1 ", ""},
        {"speaks of the victory", {talk, victory, tells, end}, won, "- +dialogue_2 ", "=0 - - "},
        {"not of the defeat", {talk, victory, tells, end}, lost, "- =1 ", ""},
        {"or of that", {talk, victory, tells, defeat, end}, lost, "- =1 ", ""},
        {"after what wasn't read yet", {talk, talk, victory}, lost, "- +dialogue_1 ", "=1 - "},
        {"what can't come any more", {talk, never, victory, tells}, won, "- +dialogue_2 ", "=0 - - "},
        {"tells nothing at the end", {talk, victory}, won, "- +dialogue_2 ", "=0 - "},
        {"only the end", {talk, victory, end}, won, "- +dialogue_2 ", "=0 - "},
    };
    for (const auto& told : cases) {
        SCOPED_TRACE(told.name);
        Begin(told.steps);
        Said();
        EVENT_DEFINE::STORYDIALOGUE_BATTLE_FINISH.Raise(told.exit);
        Frames(3);
        EXPECT_EQ(Said(), told.at_once);
        dialogue_.FinishCurretStep();
        Frames(4);
        EXPECT_EQ(Said(), told.when_read);
        dialogue_.Clear();
    }
}

// Without the talk, or as fast as the battle goes.
TEST_F(StoryDialogueTest, CanBeSkipped) {
    for (const bool is_quick : {false, true}) {
        SCOPED_TRACE(is_quick);
        Begin({{{}, {"dialogue_1"}, "click_any"},
               {{}, {"pause", "showimage_1", "addscene_1"}, "click_any"},
               {{"won"}, {"dialogue_2"}, "click_any"}});
        Said();
        if (is_quick) {
            dialogue_.SetQuickRun();
        } else {
            EVENT_DEFINE::STORYDIALOGUE_PASSRUN.Raise();
        }
        Frames(2);
        EXPECT_EQ(Said(), is_quick ? "- pause on +addscene_1 - " : "- +addscene_1 - ");
        EVENT_DEFINE::STORYDIALOGUE_BATTLE_FINISH.Raise(won);
        Frames(3);
        EXPECT_NE(Said().find("=0"), std::string::npos);
        dialogue_.Clear();
    }
}

}  // namespace
}  // namespace game
