#include "app/trials/auto_player.h"

#include <algorithm>
#include <string_view>
#include <unordered_set>
#include <utility>

#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "app/trials/auto_fighter.h"
#include "app/trials/start_times.h"
#include "app/tutorials/battle_lesson.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointer.h"
#include "net/messages/developer.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/mode_card.h"
#include "ui/settlement/battle_clean_ui.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {

using engine::Control;
using engine::Runtime;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Messages and rewards come first, whatever else there is to do.
constexpr Way messages[] = {
    {"btn_confirm"}, {"confirm_button"}, {"close_button"}, {"goto_button"}, {"close_tips_gob"}};

// Whoever is taught fights where the hall leads him.
bool is_led = false;
std::string lessons_folder;

// Into the hall, or where one looks for another room.
constexpr Way out_of_room[] = {{"quit_button"}};

// What is offered on the field of the last one.
constexpr Way no_other_battle[] = {{"button_close"}};

// Where the player would touch it, if that reaches it.
bool CanTouch(SceneObject& object, Vec2& place) {
    const auto* area = object.Get<engine::Area>();
    const Control* control = object.Get<Control>();
    if (!area || !control || !control->Visible() || !control->Interactable()) return false;
    place = area->ScreenRect().Center();
    return engine::Pointer::HitOf(object, place) != nullptr;
}

// Touches in one frame, and lets go in the next. People aren't so fast: what would be taken for a double tap
// is done again.
void Tap(Vec2 place) {
    engine::Display& display = engine::Display::Current();
    for (bool was_too_fast = true; was_too_fast;) {
        display.Feed({.pointer = place, .held = true, .pressed = true});
        Runtime::Current().Frame();
        const engine::Pointer& pointer = engine::Pointer::Current();
        was_too_fast = pointer.IgnoresPress() || pointer.IgnoresClick();
        display.Feed({.pointer = place, .released = true});
        Runtime::Current().Frame();
    }
}

void Drag(Vec2 from, Vec2 to) {
    constexpr int frames = 4;
    for (int frame = 0; frame <= frames; ++frame) {
        const Vec2 place = from + (to - from) * (static_cast<float>(frame) / frames);
        engine::Display::Current().Feed({.pointer = place, .held = true, .pressed = frame == 0});
        Runtime::Current().Frame();
    }
    engine::Display::Current().Feed({.pointer = to, .released = true});
    Runtime::Current().Frame();
}

// The names of all that is active on canvases.
using Names = std::unordered_set<std::string_view>;

void AddNames(const SceneObject& object, Names& names) {
    names.insert(object.Name());
    if (!object.Filled()) return;
    for (const SceneObject* child : object.Children()) {
        if (child->Active()) AddNames(*child, names);
    }
}

Names PresentNames() {
    Names names;
    for (const engine::Canvas* canvas : engine::Canvas::All()) AddNames(canvas->Object(), names);
    return names;
}

// Of the ways that are good towards any state, or only of those towards this one. Answers what was touched,
// or nothing. Most ways are about something that isn't there, and looking for each takes long.
std::string_view TakeWay(std::span<const Way> ways, const Names& present, std::string_view towards = {}) {
    for (const Way& way : ways) {
        if (way.towards != towards || !(way.in.empty() || CurrentState::Is(way.in))) continue;
        if (!present.contains(way.widget)) continue;
        Vec2 place;
        for (engine::Canvas* canvas : engine::Canvas::All()) {
            SceneObject* widget = canvas->Object().FindBelow(
                way.widget, false, [&](SceneObject& object) { return CanTouch(object, place); });
            if (!widget) continue;
            const auto* field = widget->Get<engine::InputField>();
            const auto* toggle = widget->Get<engine::Toggle>();
            if ((field && !field->Value().empty()) || (toggle && toggle->On())) continue;
            Tap(place);
            if (field) {
                engine::Display::Current().Feed({.pointer = place, .text = std::string(way.text)});
                Runtime::Current().Frame();
            }
            return way.widget;
        }
    }
    return {};
}

// By the button that leads to the state, or to where one looks for its room. Modes that a new player would
// have to wait for are entered at once, as if he had passed what comes before.
std::string_view LeaveHallFor(std::string_view state) {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (const RoomRules* room = Rooms::PreparedIn(state); room && !HallMode::To(state)) state = room->entry;
    if (hall && CurrentState::Is("GAME_STATE_MAIN") && HallMode::IsClosed(state)) {
        Server::Send(C2S_MESSAGE_TYPE::UNLOCK_ALL_BATTLE_LEVEL);
        EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(state));
        return "a mode of a later level";
    }
    const bool into_next = is_led && state == "GAME_STATE_PLAYING";
    const Widget<Button> button = !hall       ? Widget<Button>()
                                  : into_next ? hall->mainUI->start_button
                                              : hall->mainUI->ButtonTo(state);
    if (hall && CurrentState::Is("GAME_STATE_MAIN") && !button && HallMode::To(state)) {
        EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(state));
        return "a mode that isn't in the hall's column";
    }
    Vec2 place;
    if (!button || !CanTouch(button->Object(), place)) return {};
    Tap(place);
    return "the way out of the hall";
}

void KeepLesson() {
    static int number = 0;
    if (lessons_folder.empty()) return;
    const std::string digits = std::to_string(1000 + ++number);
    const std::string file = engine::Concat(lessons_folder, '/', digits.substr(1), ".png");
    if (!engine::WriteFile(file, engine::EncodePng(engine::Display::Current().Screen().Capture())))
        engine::Throw(engine::ErrorKind::Io, engine::Concat("cannot write ", file));
}

}  // namespace

void BeLed(const std::string& folder) {
    is_led = true;
    lessons_folder = folder;
}

std::string_view MakeMove(std::string_view towards) {
    if (const auto pull = TeachOverlay::NextPull()) {
        Drag(pull->from, pull->to);
        return "what a tutorial shows to pull";
    }
    if (const std::optional<Vec2> place = TeachOverlay::NextTouch()) {
        KeepLesson();
        Tap(*place);
        return "what a tutorial points at";
    }
    std::string_view touched;
    Names present = PresentNames();
    for (const Feature* feature : Features()) {
        if (touched.empty()) touched = TakeWay(feature->ways, present, towards);
    }
    const RoomRules* room = Rooms::PreparedIn(CurrentState::Name());
    if (touched.empty() && room && (towards == "GAME_STATE_MAIN" || towards == room->entry))
        touched = TakeWay(out_of_room, present);
    // Who looks for opponents doesn't close the page on which he waits for them.
    const bool awaits_opponents = towards == "GAME_STATE_PLAYING" && Rooms::Present().is_match;
    if (touched.empty() && !awaits_opponents) touched = TakeWay(messages, present);
    // What a tutorial is about to ask for, he leaves to it.
    const BattleLesson* lesson = BattleLesson::Running();
    const bool is_taught_next = BattleLesson::IsAhead() || (lesson && lesson->next_step_delay > 0);
    if (touched.empty() && !is_taught_next && CurrentState::Is("GAME_STATE_PLAYING")) {
        FightOn();
        present = PresentNames();
    }
    for (const Feature* feature : Features()) {
        if (touched.empty()) touched = TakeWay(feature->ways, present);
    }
    return touched;
}

void PlayUntil(const std::string& state, StartTimes* times) {
    constexpr double patience = 60;      // seconds without another state or wave
    constexpr double settled_for = 1.5;  // seconds until its screen has come in
    Runtime& runtime = Runtime::Current();
    double next_move = 0, there_since = -1, went_on_at = runtime.Clock().real_total;
    std::string step;
    bool is_fighting = false, was_taught = false;
    // Seconds between two moves. Pictures are taken of what has come in, but nobody wins a battle so slowly.
    const auto pause = [&] {
        const bool awaits_pictures = !lessons_folder.empty() && (!is_fighting || BattleLesson::Running());
        return times ? 0 : awaits_pictures ? 1.5 : 0.15;
    };
    runtime.Run([&] {
        const double now = runtime.Clock().real_total;
        // One lesson may lead into the next battle.
        const bool has_fought = std::exchange(is_fighting, CurrentState::Is("GAME_STATE_PLAYING"));
        if (is_led && is_fighting && !has_fought) HurryBattle();
        std::string present =
            engine::Concat(CurrentState::Name(), ' ', StatisticsManager::Instance().GetCurrentWave());
        if (present != step) went_on_at = now;
        step = std::move(present);
        if (now > went_on_at + patience) {
            KeepLesson();  // where he is stuck
            engine::Throw(
                engine::ErrorKind::InvalidOperation,
                engine::Concat("the game does not get to ", state, ", it stays in ", CurrentState::Name()));
        }
        if (times && there_since < 0) times->SetStep(CurrentState::Name());
        if (CurrentState::Is(state)) {
            // What a battle leads to begins on the field, and most of it is seen in the hall.
            const BattleCanvasUI* field = BattleCanvasUI::Instance();
            const bool has_result = field && field->battleCleanUI->btn_continue->Visible();
            const bool is_on_its_way = field && !has_result && state != "GAME_STATE_PLAYING";
            const bool is_taught = TeachOverlay::IsTeaching() || BattleLesson::Running();
            // The frame that ends a lesson may be long, and lead into the next battle.
            if (there_since < 0 || is_on_its_way || is_taught || was_taught) there_since = now;
            was_taught = is_taught;
            if (is_on_its_way) TakeWay(no_other_battle, PresentNames());
            if (is_taught && now >= next_move) {
                MakeMove(state);
                next_move = now + pause();
            }
            return now - there_since > settled_for;
        }
        if (now >= next_move) {
            std::string_view touched = MakeMove(state);
            if (touched.empty()) touched = LeaveHallFor(state);
            if (times && !touched.empty()) times->OnMove(touched);
            next_move = now + pause();
        }
        return false;
    });
}

void PressAll(std::string_view widgets) {
    constexpr double patience = 5, settles = 0.7;  // seconds
    Runtime& runtime = Runtime::Current();
    while (!widgets.empty()) {
        const std::string_view name = widgets.substr(0, widgets.find(','));
        widgets.remove_prefix(std::min(widgets.size(), name.size() + 1));
        const Way way[] = {{name}};
        const double began = runtime.Clock().real_total;
        runtime.Run([&] {
            if (runtime.Clock().real_total > began + patience)
                engine::Throw(engine::ErrorKind::Argument, engine::Concat("nobody can press ", name));
            return !TakeWay(way, PresentNames()).empty();
        });
        const double pressed = runtime.Clock().real_total;
        runtime.Run([&] { return runtime.Clock().real_total > pressed + settles; });
    }
}

}  // namespace game
