#include "ui/story/story_dialogue_ui.h"

#include "app/text/text_of.h"
#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "base/game_event_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/records/guide.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "tests/battle/sample_tables.h"
#include "tests/ui/screen_test.h"
#include "ui/base/typed_text.h"

namespace game {
namespace {

TEST(TypedText, MarksOfColorsAreNoLetters) {
    const std::string_view text = "嗨 <color=#ff0000>ab</color>c";
    const struct {
        int letters;
        std::string_view shown;
    } cases[] = {{0, ""}, {1, "嗨"}, {3, "嗨 <color=#ff0000>a"}, {5, text}, {9, text}};
    for (const auto& [letters, shown] : cases)
        EXPECT_EQ(text.substr(0, BytesOfLetters(text, letters)), shown) << letters;
    EXPECT_EQ(BytesOfLetters("a < b", 3), 3u);
}

struct StoryDialogueUITest : ScreenTest {
    StoryDialogueUITest() {
        SceneObject& canvas = SceneObject::Make("canvas");
        canvas.Add<engine::Canvas>(0);
        SceneObject& object = SceneObject::Make("dialogue", canvas);
        screen = engine::MakeView<StoryDialogueUI>(object);
        screen->Object().SetActive(true);
        // Of the second level, the second speaker has two lines.
        dialogue.Init(2, 812);
        EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
    }
    ~StoryDialogueUITest() override { dialogue.Clear(); }

    void Play(double seconds) {
        for (const double end = runtime.Clock().total + seconds; runtime.Clock().total < end;) {
            dialogue.FrameUpdate(0);
            tolvi::GameEventManager::Instance().MainThreadUpdate();
            runtime.Frame();
        }
    }
    std::string Shown() const {
        if (!screen->guider_gob.Active()) return "nothing";
        return TypedText::On(screen->desc_text)->IsDone() ? screen->desc_text->Value() : "a part";
    }

    StoryDialogueManager& dialogue = StoryDialogueManager::Instance();
    engine::Ref<StoryDialogueUI> screen;
};

TEST_F(StoryDialogueUITest, ATouchGoesOnFromLineToLine) {
    Play(3);
    EXPECT_EQ(Shown(), TextOf("STORY_TALK_2_1"));
    Press(screen->tutorial_bkg_button);
    Play(0.3);
    EXPECT_EQ(Shown(), "a part");
    Press(screen->tutorial_goto_button);  // too early: he can't have read it
    EXPECT_EQ(Shown(), "a part");
    Play(0.3);
    Press(screen->tutorial_goto_button);
    EXPECT_EQ(Shown(), TextOf("STORY_TALK_2_2"));
    Press(screen->tutorial_goto_button);
    Play(3);
    EXPECT_EQ(Shown(), TextOf("STORY_TALK_2_3"));
    Press(screen->tutorial_goto_button);
    Play(0.1);
    EXPECT_EQ(Shown(), "nothing");
    EXPECT_FALSE(screen->tutorial_bkg_button.Active()) << "the battle can't be touched";
    Press(screen->tutorial_finish_button);
    Press(screen->skip_gob->btn_confirm);
    EXPECT_FALSE(screen->tutorial_finish_button.Active()) << "nothing is left to skip";
}

// Tables name it by its path. Without it the story goes on all the same.
TEST_F(StoryDialogueUITest, WaitsForAButtonAsLongAsItCanBePressed) {
    StoryDialogueConfigVO table;
    table.level.Add();
    table.level.Add().steps = {"press", "talk"};
    StoryDialogueStepVO& press = table.step.Add("press");
    press.id = "press";
    press.finish_type = "click_button";
    press.finish_value = {"tools/start_button"};
    StoryDialogueStepVO& talk = table.step.Add("talk");
    talk.commonds = {"dialogue_1"};
    talk.finish_type = "click_any";
    table.dialogue.Add("dialogue_1").des = {"STORY_TALK_1_1"};
    ASSERT_TRUE(ReplaceTable<StoryDialogueConfigManager>(table));
    SceneObject& canvas = SceneObject::Make("below");
    canvas.Add<engine::Canvas>(-1);
    SceneObject& tools = SceneObject::Make("tools", canvas);
    tools.Add<engine::Area>(engine::AreaLayout::Fill());
    auto& start = engine::AddWidget<engine::Button>(tools, "start_button",
                                                    engine::AreaLayout::At(600, 400, 120, 60), "start");
    for (const bool is_there : {true, false}) {
        SCOPED_TRACE(is_there);
        start.SetInteractable(is_there);
        dialogue.Init(1, 812);
        EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
        Play(5);
        EXPECT_EQ(dialogue.GetCurrentStepFinishType(), "click_button");
        EXPECT_FALSE(screen->tutorial_bkg_button.Active()) << "it can't be reached";
        if (is_there) {
            Press(start);
            Play(0.2);
        } else {
            Play(6);
        }
        EXPECT_EQ(dialogue.GetCurrentStepFinishType(), "click_any");
        dialogue.Clear();
        Play(0.1);
    }
    StoryDialogueConfigManager::Instance().Read(SampleContent().Resource("storydialogue_config.bytes"));
}

TEST_F(StoryDialogueUITest, AnArrowMakesRoomForTheNextOfItsKind) {
    constexpr int32_t boss = 5, first = 10, second = 11;
    StoryDialogueConfigVO table;
    table.level.Add();
    table.level.Add().steps = {"point"};
    StoryDialogueStepVO& point = table.step.Add("point");
    point.commonds = {"showarrow_boss"};
    point.finish_type = "click_any";
    ShowArrowVO& arrow = table.showarrow.Add("showarrow_boss");
    arrow.is_solider = boss;
    arrow.type = "uilabel_up_mid";
    ASSERT_TRUE(ReplaceTable<StoryDialogueConfigManager>(table));
    dialogue.Init(1, 812);
    EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
    Play(0.3);
    for (const int32_t enemy : {first, second}) {
        EVENT_DEFINE::STORYDIALOGUE_ENEMY_TYPE.Raise(boss, enemy);
        Play(0.3);
        EXPECT_EQ(dialogue.GetEnemy(boss), enemy);
    }
    StoryDialogueConfigManager::Instance().Read(SampleContent().Resource("storydialogue_config.bytes"));
}

TEST_F(StoryDialogueUITest, GoesOnByItselfOnlyWhileThePlayerIsNotAsked) {
    StoryDialogueConfigVO table;
    table.level.Add();
    table.level.Add().steps = {"talk"};
    StoryDialogueStepVO& talk = table.step.Add("talk");
    talk.commonds = {"dialogue_1"};
    talk.finish_type = "auto_finish";
    table.dialogue.Add("dialogue_1").des = {"STORY_TALK_1_1"};
    ASSERT_TRUE(ReplaceTable<StoryDialogueConfigManager>(table));
    dialogue.Init(1, 812);
    EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
    Play(0.3);
    Press(screen->tutorial_finish_button);
    Play(10);
    EXPECT_TRUE(screen->skip_gob.Active());
    Press(screen->skip_gob->btn_cancel);
    Play(10);
    EXPECT_EQ(Shown(), "nothing");
    StoryDialogueConfigManager::Instance().Read(SampleContent().Resource("storydialogue_config.bytes"));
}

TEST_F(StoryDialogueUITest, ThePlayerSkipsIt) {
    Play(0.3);
    Press(screen->tutorial_finish_button);
    Press(screen->skip_gob->btn_confirm);
    Play(0.1);
    EXPECT_EQ(Shown(), "nothing");
    EXPECT_TRUE(dialogue.isPassRun());
}

// The battle's own screens are hidden then, and can't be touched.
TEST_F(StoryDialogueUITest, WhatIsSeenOnTheFieldHasTheScreenForItself) {
    StoryDialogueConfigVO table;
    table.level.Add();
    const std::pair<const char*, bool> steps[] = {{"addscene_fire", true},
                                                  {"showborder_gate", true},
                                                  {"showborder_button", false},
                                                  {"showarrow_gate", false}};
    for (const auto& [command, hides] : steps) {
        table.level.Add().steps = {command};
        StoryDialogueStepVO& step = table.step.Add(command);
        step.id = command;
        step.commonds = {command};
        step.finish_type = "delay_finish";
        step.finish_value = {"1000"};
    }
    table.addscene.Add("addscene_fire").sub_scene_name = "field/ember";
    table.showborder.Add("showborder_gate").position = {-5, 1, 8};
    table.showborder.Add("showborder_button").path = "hud/setting_button";
    table.showarrow.Add("showarrow_gate").cur_pos = {-5, 1, 8};
    ASSERT_TRUE(ReplaceTable<StoryDialogueConfigManager>(table));
    int32_t level = 0;
    for (const auto& [command, hides] : steps) {
        dialogue.Init(++level, 812);
        EVENT_DEFINE::STORYDIALOGUE_STARTRUN.Raise();
        Play(0.3);
        EXPECT_EQ(screen->tutorial_bkg_button.Active(), hides) << command;
        dialogue.Clear();
        Play(0.1);
        EXPECT_FALSE(screen->tutorial_bkg_button.Active()) << command;
    }
}

}  // namespace
}  // namespace game
