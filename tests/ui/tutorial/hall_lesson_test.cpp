#include <gmock/gmock.h>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/messages/account_records.h"
#include "net/messages/story.h"
#include "tests/battle/test_tables.h"
#include "tests/support/allocations.h"
#include "tests/ui/screen_test.h"
#include "ui/base/long_press.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/level_up_reward_ui.h"
#include "ui/main/level_up_tips.h"
#include "ui/tutorial/tutorial_main_ui.h"

namespace game {
namespace {

using testing::Contains;

// A new player comes into the hall.
class HallLessonTest : public ScreenTest {
  protected:
    HallLessonTest() {
        TutorialDBManager::is_on = true;
        Store<UserCurrentDBVO>().level = 1;
        Store<UserCurrentDBVO>().exp = 0;
        Store<CampaignProgress>().SetGveLevelInfo({.guide_level_open = true});
        TutorialDBManager::Instance().SetDataStep({});
        lesson.Init();
        LoadScene("main");
        canvas = MainSceneCanvasUI::Instance();
        hall().Open();
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
        runtime.Frame();
    }
    ~HallLessonTest() override {
        TutorialDBManager::is_on = false;
        lesson.Clear();
    }

    MainUI& hall() { return *canvas->mainUI; }
    TeachOverlay& overlay() { return *canvas->tutorialUI->overlay; }
    bool IsDark() { return overlay().total_gob.Active(); }
    void Pass(double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) runtime.Frame();
    }
    static bool IsOver() { return TutorialDBManager::Instance().IsFinishGroup(TutorialType::MAIN, 0); }

    TutorialMainManager& lesson = TutorialMainManager::Instance();
    MainSceneCanvasUI* canvas = nullptr;
};

TEST_F(HallLessonTest, NothingElseCanBePressed) {
    Pass(0.5);
    ASSERT_TRUE(IsDark());
    TapCalmly(PixelOf(*hall().ButtonNamed("mail_button")));
    TapCalmly(PixelOf(*hall().ButtonNamed("level_reward_button")));
    Pass(0.5);
    EXPECT_EQ(lesson.current_step_id, 0);
    EXPECT_FALSE(HallScreens::Held<LevelUpRewardUI>().Active());
}

TEST_F(HallLessonTest, ComesWhenANewLevelHasBeenRead) {
    lesson.Clear();
    overlay().ClearUI();
    Pass(0.5);
    hall().Close();
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = {.level = 1}});
    hall().Open();
    lesson.MainInit();
    EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
    const auto is_told = [] { return HallScreens::Held<LevelUpTipUI>().Active(); };
    ASSERT_TRUE(Wait([&] { return IsDark() || is_told(); }));
    ASSERT_TRUE(is_told());
    EXPECT_FALSE(Wait([this] { return IsDark() && engine::Area::Of(*overlay().total_gob)->Opacity() > 0; }));
    HallScreens::Held<LevelUpTipUI>()->OnClose();
    EXPECT_TRUE(Wait([this] { return IsDark(); }));
}

TEST_F(HallLessonTest, LocksNobodyIn) {
    const engine::LogCapture log;
    Pass(1);
    hall().start_button.SetActive(false);
    Pass(9);
    EXPECT_TRUE(IsDark());
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "hall 0"), 0);
    Pass(2);
    EXPECT_FALSE(IsDark());
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "hall 0"), 1);
    // It's back, and so is the lesson.
    hall().start_button.SetActive(true);
    Pass(1);
    EXPECT_TRUE(IsDark());
    // A message has to be read first.
    canvas->error_ui->OpenError("?");
    Pass(1);
    EXPECT_FALSE(IsDark());
    TapCalmly(PixelOf(*hall().start_button));  // which nothing follows
    Pass(11);
    canvas->error_ui->Close();
    Pass(1);
    EXPECT_TRUE(IsDark());
}

TEST_F(HallLessonTest, ATouchThatNothingFollowsGivesTheScreenBack) {
    // The hall still opens the page, but nobody hears of it.
    const engine::LogCapture log;
    TaughtStep step{.name = "refused"};
    TutorialFinishVO& finish = step.finishs.emplace_back();
    finish.finish_type = "hero_level";
    lesson.Clear();
    overlay().ClearUI();
    overlay().teach_mask->Hole(ScreenTarget("mainUI/pet_button"));
    overlay().TutorialStepStart(std::move(step));
    overlay().teach_mask->Hole(ScreenTarget("mainUI/pet_button"));
    Pass(30);
    EXPECT_TRUE(IsDark()) << "whoever reads slowly has all the time";
    Press(hall().pet_button);
    Pass(11);
    EXPECT_FALSE(IsDark());
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "refused"), 1);
}

// As that which raises a hero, when he comes to a break.
TEST_F(HallLessonTest, AButtonThatGoesWhileItIsHeldWasPressed) {
    Pass(0.5);
    const engine::Widget<LongPress> press = LongPress::On(hall().start_button);
    press->held = [this] { hall().start_button.SetActive(false); };
    press->clicks_too = true;
    const engine::Vec2 place = engine::Area::Of(hall().start_button->Object())->ScreenRect().Center();
    for (int frame = 0; frame < 60; ++frame) Hold(place);
    ASSERT_EQ(lesson.current_step_id, 0);
    Hover(place);
    EXPECT_NE(lesson.current_step_id, 0);
}

// Players are taught for minutes, and their devices are old.
TEST_F(HallLessonTest, AsksForNoMemoryWhileNothingChanges) {
    if (!test::counts_allocations) GTEST_SKIP();
    constexpr int frames = 240;
    const auto asked = [&] {
        Pass(3);
        const int before = test::Allocations();
        for (int frame = 0; frame < frames; ++frame) runtime.Frame();
        return test::Allocations() - before;
    };
    const int taught = asked();
    ASSERT_TRUE(IsDark());
    lesson.Clear();
    overlay().ClearUI();
    // The hand is painted anew as it taps, and ten times a second it's seen what lies over the button.
    EXPECT_LT(taught - asked(), frames);
}

// The player goes into a battle that teaches, if the table has one.
TEST_F(HallLessonTest, LeadsIntoABattle) {
    const TestTable<TutorialBaseConfigManager, TutorialBaseConfigVO> levels{"tutorial_base_config",
                                                                            R"({"opengve": 1})"};
    const auto run = [&](const char* kind) {
        const TestTable<TutorialMainConfigManager, TutorialMainConfigVO> table{
            "tutorial_main_config",
            engine::Concat(R"({"gobattletutorial": {"gobattletutorial_a": {"battle_type": ")", kind, R"("}},
                "step": [{"id": 0, "group": 5, "record": 0, "return_step": -1,
                          "commonds": ["gobattletutorial_a"], "finish_type": "start_finish"}]})")};
        sent.clear();
        TutorialDBManager::Instance().SetTutorialResetValue(TutorialType::MAIN, 5);
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
        Pass(0.2);
        return std::ranges::count(sent, C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK.id) > 0;
    };
    EXPECT_TRUE(run("gve"));
    EXPECT_FALSE(run("gve_channel")) << "has no level";
    EXPECT_FALSE(run("something else"));
}

TEST_F(HallLessonTest, CanBeSkipped) {
    Pass(0.5);
    const engine::Vec2 place =
        engine::Area::Of(overlay().tutorial_finish_button->Object())->ScreenRect().Center();
    Tap(place);
    Hover(place);
    Tap(place);
    EXPECT_TRUE(overlay().skip_gob.Active()) << "who presses twice hasn't answered";
    Press(overlay().skip_gob->btn_confirm);
    EXPECT_TRUE(IsOver());
    Pass(1);
    EXPECT_FALSE(IsDark());
    EXPECT_TRUE(lesson.IsIdle());
}

TEST_F(HallLessonTest, WhoHasLostHisFirstBattleIsToldWhatHelps) {
    const auto come_back = [this] {
        lesson.LeaveHall();
        lesson.MainInit();
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
        Pass(0.5);
    };
    TutorialDBManager::Instance().SetTutorialFinishValue(TutorialType::BASE, 0);
    come_back();
    EXPECT_EQ(lesson.current_step_id, 21);
    lesson.FinishCurretTutorial();
    come_back();
    EXPECT_TRUE(lesson.IsIdle()) << "once is enough";
}

// He has raised a hero by himself; the next lesson only points, and locks nothing.
TEST_F(HallLessonTest, WhoKnowsItIsOnlyShownTheWay) {
    lesson.Clear();
    Store<UserCurrentDBVO>().level = 2;
    GveHeroInfo& hero = Store<HeroCollection>().gve_card_package[600100];
    hero.level = 3;
    hero.count = -1;
    lesson.MainInit();
    EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
    Pass(1);
    EXPECT_TRUE(IsOver());
    EXPECT_TRUE(TutorialDBManager::Instance().IsFinishGroup(TutorialType::MAIN, 1));
    EXPECT_TRUE(TeachOverlay::NextTouch().has_value());
    const auto place = [](const auto& widget) { return engine::Area::Of(widget->Object())->ScreenRect(); };
    EXPECT_FALSE(place(overlay().guider_gob).Overlaps(place(hall().chatMainSmallUI))) << "friends may write";
    EXPECT_FALSE(place(overlay().guider_gob).Overlaps(place(overlay().tutorial_finish_button)));
    Press(hall().ButtonNamed("level_reward_button"));
    Pass(1);
    EXPECT_TRUE(HallScreens::Held<LevelUpRewardUI>().Active());
}

}  // namespace
}  // namespace game
