#include <gmock/gmock.h>

#include "app/feature.h"
#include "base/game_event_manager.h"
#include "engine/core/log.h"
#include "net/udp_net_manager.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/canvases/scene_canvases.h"

namespace game {

namespace {

using engine::Ref;

void ListButtons(const SceneObject& object, std::vector<Ref<Button>>& buttons) {
    if (auto* button = object.Get<Button>()) buttons.push_back(button);
    for (const SceneObject* child : object.Children()) ListButtons(*child, buttons);
}

void ListScreens(const SceneObject& object, std::vector<Ref<SceneObject>>& screens) {
    for (SceneObject* child : object.Children()) {
        if (child->Get<engine::View>()) {
            screens.push_back(child);
        } else {
            ListScreens(*child, screens);
        }
    }
}

class EveryScreen : public ScreenTest, public testing::WithParamInterface<const char*> {
  protected:
    static size_t Listeners() {
        return static_cast<size_t>(tolvi::GameEventManager::Instance().HeardEvents()) +
               UDPNetManager::Instance().HandledTypes();
    }

    // Those that come when somebody asks for them.
    void OpenHallScreens() {
        for (const Feature* feature : Features()) {
            for (const HallScreenRow& row : feature->screens) {
                SceneObject* root = MainSceneCanvasUI::Instance()->MainSceneFind(row.root);
                ASSERT_TRUE(root) << row.root;
                const auto screen = engine::Assets::Current().Instantiate(std::string(row.address), root);
                runtime.Run([&] { return screen->Done(); });
            }
        }
    }

    // Opens it, presses all that can be pressed, and closes it with those that it has opened.
    std::vector<Ref<Button>> PressAll(SceneObject& screen, const std::vector<Ref<SceneObject>>& screens) {
        screen.SetActive(true);
        runtime.Frame();
        std::vector<Ref<Button>> buttons;
        ListButtons(screen, buttons);
        for (const Ref<Button>& button : buttons) {
            if (!button || !button->Visible()) continue;
            TapCalmly(engine::Area::Of(button->Object())->ScreenRect().Center());
            screen.SetActive(true);
        }
        for (const Ref<SceneObject>& open : screens) open->SetActive(false);
        return buttons;
    }

    void Try(SceneObject& screen, const std::vector<Ref<SceneObject>>& screens) {
        screen.SetActive(true);  // what it hears for life
        screen.SetActive(false);
        runtime.Frame();
        size_t listeners = 0;
        std::vector<Ref<Button>> buttons;
        // What is opened or asked for the first time hears things for life, and another press may lead
        // further.
        for (int times = 0; times < 4 && Listeners() != listeners; ++times) {
            listeners = Listeners();
            buttons = PressAll(screen, screens);
        }
        EXPECT_EQ(Listeners(), listeners) << "somebody listens still";
        for (const Ref<Button>& button : buttons) {
            EXPECT_TRUE(!button || button->clicked.Count() == 0) << button->Object().Path();
        }
        runtime.Frame();
    }
};

TEST_P(EveryScreen, LeavesNothingBehindWhenItCloses) {
    const std::string scene = GetParam();
    runtime.DefineScene(scene, [&](engine::Scene&) { BuildCanvases(scene); });
    LoadScene(scene);
    if (scene == "main") OpenHallScreens();
    std::vector<Ref<SceneObject>> screens;
    for (SceneObject* top : runtime.FindScene(scene)->Roots()) ListScreens(*top, screens);
    EXPECT_FALSE(screens.empty());
    for (const Ref<SceneObject>& screen : screens) screen->SetActive(false);
    for (const Ref<SceneObject>& screen : screens) {
        SCOPED_TRACE(screen->Path());
        Try(*screen, screens);
    }
}

INSTANTIATE_TEST_SUITE_P(Scenes, EveryScreen, testing::Values("logo", "login", "main", "battle_clean"));

}  // namespace

}  // namespace game
