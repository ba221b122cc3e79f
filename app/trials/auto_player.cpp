#include "app/trials/auto_player.h"

#include <string_view>

#include "app/states/current_state.h"
#include "app/trials/start_times.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointer.h"

namespace game {

using engine::Control;
using engine::Runtime;
using engine::SceneObject;
using engine::Vec2;

namespace {

// What a new player does, by the names of what is pressed. The first one that can be touched is next.
struct Move {
    std::string_view widget;
    std::string_view text = {};  // to type there
};
constexpr Move moves[] = {
    {"btn_confirm"},
    {"close_button"},
    // ---- an account, made by itself
    {"toggle_agreement"},
    {"btn_enter_game"},
    {"btn_auto_register"},
    {"btn_register"},
    // ---- into the game
    {"start_game_button"},
    {"field", "晨星"},
    {"ok_button"},
};

// Where the player would touch it, if that reaches it.
bool CanTouch(SceneObject& object, Vec2& place) {
    const auto* area = object.Get<engine::Area>();
    const Control* control = object.Get<Control>();
    if (!area || !control || !control->Visible() || !control->Interactable()) return false;
    place = area->ScreenRect().Center();
    const std::vector<SceneObject*> hits = engine::Pointer::HitsAt(place);
    return !hits.empty() && (hits.front() == &object || hits.front()->IsBelow(object));
}

SceneObject* FindBelow(SceneObject& object, std::string_view name, Vec2& place) {
    if (!object.Active()) return nullptr;
    if (object.Name() == name && CanTouch(object, place)) return &object;
    for (SceneObject* child : object.Children()) {
        if (SceneObject* found = FindBelow(*child, name, place)) return found;
    }
    return nullptr;
}

// Touches in one frame, and lets go in the next.
void Tap(Vec2 place) {
    engine::Display& display = engine::Display::Current();
    display.Feed({.pointer = place, .held = true, .pressed = true});
    Runtime::Current().Frame();
    display.Feed({.pointer = place, .released = true});
    Runtime::Current().Frame();
}

}  // namespace

std::string_view MakeMove() {
    for (const Move& move : moves) {
        Vec2 place;
        for (engine::Canvas* canvas : engine::Canvas::All()) {
            SceneObject* widget = FindBelow(canvas->Object(), move.widget, place);
            if (!widget) continue;
            const auto* field = widget->Get<engine::InputField>();
            const auto* toggle = widget->Get<engine::Toggle>();
            if ((field && !field->Value().empty()) || (toggle && toggle->On())) continue;
            Tap(place);
            if (field) {
                engine::Display::Current().Feed({.pointer = place, .text = std::string(move.text)});
                Runtime::Current().Frame();
            }
            return move.widget;
        }
    }
    return {};
}

void PlayUntil(const std::string& state, StartTimes* times) {
    const double pause = times ? 0 : 0.15;  // seconds between two moves
    constexpr double patience = 60;         // seconds without the state
    constexpr double settled_for = 1.5;     // seconds until its screen has come in
    Runtime& runtime = Runtime::Current();
    double next_move = 0, there_since = -1;
    runtime.Run([&] {
        const double now = runtime.Clock().real_total;
        if (now > patience) {
            engine::Throw(
                engine::ErrorKind::InvalidOperation,
                engine::Concat("the game does not get to ", state, ", it stays in ", CurrentState::Name()));
        }
        if (times && there_since < 0) times->SetStep(CurrentState::Name());
        if (CurrentState::Is(state)) {
            if (there_since < 0) there_since = now;
            return now - there_since > settled_for;
        }
        if (now >= next_move) {
            const std::string_view touched = MakeMove();
            if (times && !touched.empty()) times->OnMove(touched);
            next_move = now + pause;
        }
        return false;
    });
}

}  // namespace game
