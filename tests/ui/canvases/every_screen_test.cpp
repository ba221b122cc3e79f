#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "net/udp_net_manager.h"
#include "tests/ui/screen_test.h"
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

    // Opens it, presses all that can be pressed, and closes it.
    void Try(SceneObject& screen) {
        screen.SetActive(false);
        runtime.Frame();
        const size_t listeners = Listeners();
        screen.SetActive(true);
        runtime.Frame();
        std::vector<Ref<Button>> buttons;
        ListButtons(screen, buttons);
        for (const Ref<Button>& button : buttons) {
            if (!button || !button->Visible()) continue;
            Tap(engine::Area::Of(button->Object())->ScreenRect().Center());
            screen.SetActive(true);
        }
        screen.SetActive(false);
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
    std::vector<Ref<SceneObject>> screens;
    for (SceneObject* top : runtime.FindScene(scene)->Roots()) ListScreens(*top, screens);
    EXPECT_FALSE(screens.empty());
    for (const Ref<SceneObject>& screen : screens) screen->SetActive(false);
    for (const Ref<SceneObject>& screen : screens) {
        SCOPED_TRACE(screen->Path());
        Try(*screen);
    }
}

INSTANTIATE_TEST_SUITE_P(Scenes, EveryScreen, testing::Values("logo", "login", "main", "battle_clean"));

}  // namespace

}  // namespace game
