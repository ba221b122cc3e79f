#include "ui/tutorial/guide_ui.h"

#include <gmock/gmock.h>

#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/core/log.h"
#include "net/messages/account.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/gve/gve_main_ui.h"
#include "ui/gve/room_player_ui.h"
#include "ui/jskp/jskp_level_ui.h"
#include "ui/scripts/hosted_screen_ui.h"
#include "ui/tower/tower_main_ui.h"

namespace game {
namespace {

// By their trials (app/feature.h), as players see them.
template <class Screen>
void Open(std::string_view trial) {
    HallScreens::Open<Screen>([trial](Screen& screen) {
        for (const Feature* feature : Features()) {
            for (const TrialRow& row : feature->trials) {
                if (row.address == trial) row.fill(screen);
            }
        }
    });
}
void OpenTower() {
    HallScreens::Open<TowerMainUI>([](TowerMainUI& tower) {
        tower.Open(TowerUI::HOME);
        tower.homeUI->TakeSummary({.unlock_difficultys = {1}});
    });
}
constexpr struct {
    std::string_view state;
    void (*open)();
} pages[] = {
    {"GAME_STATE_TOWER_MAIN", OpenTower},
    {"GAME_STATE_GVE_CREATROOM", [] { Open<GveMainUI>("test/gve"); }},
    {"GAME_STATE_GVE_PREPAER", [] { Open<RoomPlayerUI>("test/room"); }},
    {"GAME_STATE_STORY_PREPAER", [] { Open<HostedScreenUI>("test/hosted"); }},
    {"GAME_STATE_STONE_PREPARE", [] { Open<HostedScreenUI>("test/hosted"); }},
    {"GAME_STATE_WORLD_BOSS_PREPAER", [] { Open<HostedScreenUI>("test/hosted"); }},
    {"GAME_STATE_JSKP_PREPAER", [] { Open<JSKPLevelUI>("test/jskp_levels"); }},
};

struct GuideUITest : ScreenTest {
    GuideUITest() {
        TutorialDBManager::is_on = true;
        UserDBManager::Instance().is_init_main_ui_control = true;
        TutorialDBManager::Instance().SetDataStep({~0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, ~0, 0});
        LoadScene("main");
        canvas = MainSceneCanvasUI::Instance();
        canvas->mainUI->Open();
    }
    ~GuideUITest() override {
        guides.ClearMain();
        TutorialDBManager::is_on = false;
    }
    void Pass(double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) runtime.Frame();
    }
    // How many things are pointed at.
    int Count() const {
        int count = 0;
        for (const SceneObject* piece : canvas->guideUI->rootobj->Children())
            count += piece->Visible() ? 1 : 0;
        return count;
    }
    static bool IsKept(int32_t step) {
        return TutorialDBManager::Instance().IsFinishGroup(TutorialType::GUIDE_MAIN, step);
    }

    GuideManager& guides = GuideManager::Instance();
    MainSceneCanvasUI* canvas = nullptr;
};

// All that the table has, on the real screens, so that a field of another name is found here.
TEST_F(GuideUITest, EachPageExplainsItselfOnce) {
    const engine::LogCapture log;
    for (const GuideStepVO& step : GuideConfigManager::Instance().GetMainStepData()) {
        const GuideConditionVO* where =
            GuideConfigManager::Instance().GetConditionDataByID(step.conditions[0]);
        const auto* page = std::ranges::find(pages, where->condition_value[0],
                                             [](const auto& row) { return std::string(row.state); });
        ASSERT_NE(page, std::end(pages)) << where->condition_value[0] << ": a new page needs a row here";
        page->open();
        Await([] { return !engine::Assets::Current().IsLoading(); });
        // News come first.
        if (SceneObject* news = canvas->MainSceneFind("hallOpenTipUIRoot/di_yu_mo_shi_jie_suo"))
            news->SetActive(false);
        Pass(0.2);
        EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise(std::string(page->state));
        Pass(0.2);
        EXPECT_EQ(Count(), 1) << page->state;
        EXPECT_FALSE(IsKept(step.id));
        // The button that it points at tells by itself.
        const std::string& key = step.finishs.Find(0)->finish_value[0];
        const SceneObject* button = canvas->MainSceneFind(key);
        ASSERT_TRUE(button) << key;
        Press(*button->Get<engine::Button>());
        EXPECT_TRUE(IsKept(step.id)) << key;
        Pass(0.2);
        EXPECT_EQ(Count(), 0) << page->state;
        EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise("GAME_STATE_MAIN");
        canvas->InitUI();
        canvas->mainUI->Open();
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "guide"), 0);
    EXPECT_THAT(sent, testing::Contains(C2S_MESSAGE_TYPE::UPDATE_TUTORIAL));
}

// Pages that scripts would bring share a screen. What speaks of one of them isn't seen on another.
TEST_F(GuideUITest, GoesWithItsPage) {
    constexpr int32_t story = 3, stones = 4;
    Open<HostedScreenUI>("test/hosted");
    Await([] { return !engine::Assets::Current().IsLoading(); });
    EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise("GAME_STATE_STORY_PREPAER");
    Pass(1);
    EXPECT_EQ(Count(), 1);
    HallScreens::Close<HostedScreenUI>();
    Pass(1);
    Open<HostedScreenUI>("test/hosted");
    EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise("GAME_STATE_STONE_PREPARE");
    Pass(1);
    EXPECT_EQ(Count(), 1);
    EXPECT_FALSE(IsKept(story));
    Pass(7);
    EXPECT_TRUE(IsKept(story)) << "though nobody has seen it for most of its time";
    EXPECT_FALSE(IsKept(stones));
}

}  // namespace
}  // namespace game
