#include "app/trials/wanderer.h"

#include <random>
#include <vector>

#include "app/states/current_state.h"
#include "app/trials/auto_fighter.h"
#include "app/trials/auto_player.h"
#include "engine/core/log.h"
#include "engine/render/display.h"
#include "engine/render/host.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/settings/setting_ui.h"

namespace game {

namespace {

using engine::Runtime;
using engine::SceneObject;
using engine::Vec2;

void ListControls(SceneObject& object, std::vector<SceneObject*>& controls) {
    if (!object.Active()) return;
    if (object.Get<engine::Control>() && object.Get<engine::Area>()) controls.push_back(&object);
    for (SceneObject* child : object.Children()) ListControls(*child, controls);
}

class Wanderer {
  public:
    void Move() {
        const int choice = Upto(100);
        if (choice < 80) return Touch();
        if (choice < 97) return Pull();
        engine::Display::Current().Feed({.keys = {{engine::Key::Escape}}});
    }

  private:
    int Upto(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }
    Vec2 SomePlace() {
        const engine::Host& screen = engine::Display::Current().Screen();
        return {static_cast<float>(Upto(screen.Width())), static_cast<float>(Upto(screen.Height()))};
    }

    void Touch() {
        std::vector<SceneObject*> controls;
        for (engine::Canvas* canvas : engine::Canvas::All()) ListControls(canvas->Object(), controls);
        Vec2 place = SomePlace();
        if (!controls.empty()) {
            const SceneObject& control =
                *controls[static_cast<size_t>(Upto(static_cast<int>(controls.size())))];
            place = control.Get<engine::Area>()->ScreenRect().Center();
            engine::LogDebug("touches ", control.Path());
        }
        Pull(place, place);
    }
    void Pull() {
        const Vec2 from = SomePlace();
        Pull(from, SomePlace());
    }
    static void Pull(Vec2 from, Vec2 to) {
        engine::Display& display = engine::Display::Current();
        display.Feed({.pointer = from, .held = true, .pressed = true});
        Runtime::Current().Frame();
        if (from != to) {
            display.Feed({.pointer = to, .held = true});
            Runtime::Current().Frame();
        }
        display.Feed({.pointer = to, .released = true});
    }

    std::mt19937 random_;  // the same way each time, as far as the server answers at the same moments
};

// A battle takes minutes, and quitting or another account would be the end.
void StayIn(const MainSceneCanvasUI& hall) {
    for (const Widget<Button>& button : {hall.mainUI->quit_button, hall.mainUI->start_button})
        button.SetActive(false);
    hall.mainUI->modes_gob.SetActive(false);
    if (const auto settings = HallScreens::Held<SettingUI>()) settings->btn_quit_account.SetActive(false);
}

}  // namespace

void Wander(int seconds) {
    Runtime& runtime = Runtime::Current();
    const double end = runtime.Clock().real_total + seconds;
    Wanderer wanderer;
    while (runtime.Clock().real_total < end && !runtime.QuitAsked()) {
        if (const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance()) {
            StayIn(*hall);
            wanderer.Move();
        } else if (CurrentState::Is("GAME_STATE_PLAYING")) {
            HurryBattle();
            PlayUntil("GAME_STATE_MAIN");
        } else {
            MakeMove();
        }
        const double next = runtime.Clock().real_total + 0.05;
        runtime.Run([&] { return runtime.Clock().real_total >= next; });
    }
}

}  // namespace game
