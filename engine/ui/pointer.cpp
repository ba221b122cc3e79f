#include "engine/ui/pointer.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "engine/core/guard.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press_taker.h"

namespace engine {

namespace {

std::vector<PointerHandler*> HandlersOf(const SceneObject& object, PointerStep step) {
    std::vector<PointerHandler*> handlers;
    for (const auto& component : object.Components()) {
        auto* handler = component->Visible() ? dynamic_cast<PointerHandler*>(component.get()) : nullptr;
        if (handler && handler->Wants(step)) handlers.push_back(handler);
    }
    return handlers;
}

// Any of these steps.
SceneObject* NearestThatWants(std::initializer_list<PointerStep> steps, SceneObject* object) {
    const auto wants = [&](PointerStep step) { return !HandlersOf(*object, step).empty(); };
    while (object && std::none_of(steps.begin(), steps.end(), wants)) object = object->Parent();
    return object;
}
SceneObject* NearestThatWants(PointerStep step, SceneObject* object) {
    return NearestThatWants({step}, object);
}

// Of the object and all above it.
std::vector<PressTaker*> PressTakersOf(const SceneObject* object) {
    std::vector<PressTaker*> takers;
    for (; object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            if (auto* taker = dynamic_cast<PressTaker*>(component.get())) takers.push_back(taker);
        }
    }
    return takers;
}

}  // namespace

void Pointer::OnCreate() {
    Runtime::Current().Plug(Phase::Pointer, Bind<&Pointer::Follow>(this));
}

std::vector<SceneObject*> Pointer::HitsAt(Vec2 position) {
    std::vector<SceneObject*> hits;
    hits.reserve(16);  // in each frame, and mostly enough
    const std::vector<Canvas*>& canvases = Canvas::All();
    for (size_t i = canvases.size(); i > 0; --i) canvases[i - 1]->ListAt(position, hits);
    return hits;
}

SceneObject* Pointer::HitOf(const SceneObject& object, Vec2 position) {
    const std::vector<SceneObject*> hits = HitsAt(position);
    return !hits.empty() && hits.front()->IsBelow(object) ? hits.front() : nullptr;
}

bool Pointer::HasStrayed(Vec2 from, Vec2 to) {
    constexpr float slip = 10;  // points
    const std::vector<Canvas*>& canvases = Canvas::All();
    return Distance(from, to) > slip * (canvases.empty() ? 1 : canvases.back()->Scale());
}

bool Pointer::Send(SceneObject& object, const PointerEvent& event) {
    SceneObject* target = NearestThatWants(event.step, &object);
    if (!target) return false;
    const Ref<SceneObject> alive = target;
    for (PointerHandler* handler : HandlersOf(*target, event.step)) {
        if (alive) Guard("pointer event", [&] { handler->OnPointer(event); });
    }
    return true;
}

void Pointer::Tell(const Ref<SceneObject>& object, PointerStep step) {
    event_.step = step;
    // Only those that have asked for it: what they have missed is no news to the objects above them.
    if (object && !HandlersOf(*object, step).empty()) Send(*object, PointerEvent(event_));
}

void Pointer::Follow() {
    if (!Display::Exists()) return;
    const Input& input = Display::Current().CurrentInput();
    event_.moved = input.pointer - event_.position;
    event_.position = input.pointer;
    event_.wheel = input.wheel;
    // Let go within a frame that took long, a tap isn't a long press.
    if (!input.released) event_.held = down_ ? Runtime::Current().Clock().real_total - pressed_when_ : 0;
    if (input.pressed) by_finger_ = !input.touches.empty() && input.touches[0].finger != Touch::mouse;

    const std::vector<SceneObject*> hits = HitsAt(input.pointer);
    event_.hit = hits.empty() ? nullptr : hits.front();
    over_interface_ = !hits.empty();
    ignores_press_ = false;

    Hover();
    WatchLastClick(input);
    if (down_) Move();
    if (down_ && input.released) Release();
    if (input.pressed) Press();
    // A quick tap begins and ends within one frame.
    if (down_ && !input.held) Release();
    // A finger that has left the screen is over nothing.
    if (by_finger_ && !down_) Tell(std::exchange(hovered_, nullptr), PointerStep::Leave);
    if (input.wheel != Vec2() && event_.hit) {
        event_.step = PointerStep::Wheel;
        Send(*event_.hit, PointerEvent(event_));
    }
}

void Pointer::Hover() {
    const Ref<SceneObject> now = NearestThatWants(PointerStep::Enter, event_.hit.Get());
    if (now == hovered_) return;
    Tell(std::exchange(hovered_, now), PointerStep::Leave);
    Tell(now, PointerStep::Enter);
}

bool Pointer::IsQuick() const {
    return Runtime::Current().Clock().real_total < last_click_when_ + double_tap;
}

SceneObject* Pointer::Meant() const {
    return NearestThatWants(PointerStep::Click, event_.hit.Get());
}

void Pointer::WatchLastClick(const Input& input) {
    constexpr double usual_frame = 0.1;
    constexpr double patience = 2;  // seconds for which somebody waits for what he has clicked
    const FrameClock& clock = Runtime::Current().Clock();
    // While the page that a click opens is made, which may take long, the player sees nothing of it.
    const double lost = std::max(clock.real_delta - usual_frame, 0.0);
    last_click_when_ += lost;
    there_since_ += lost;
    // Whoever goes elsewhere, or turns the wheel, has seen what is there when he comes back.
    if (input.wheel != Vec2() || HasStrayed(last_click_at_, event_.position))
        last_click_when_ = there_since_ = never;
    if (clock.real_total > last_click_when_ + patience) return;
    SceneObject* meant = Meant();
    if (there_.Is(meant)) return;
    there_ = {meant, !meant};
    there_since_ = clock.real_total;
}

bool Pointer::IsUnseen() const {
    return Runtime::Current().Clock().real_total < there_since_ + unseen && !last_clicked_.Is(Meant());
}

void Pointer::Press() {
    ignores_click_ = false;
    ignores_press_ = IsUnseen();
    if (ignores_press_) return;
    down_ = true;
    dragging_ = false;
    event_.pressed_at = event_.position;
    event_.held = 0;
    pressed_when_ = Runtime::Current().Clock().real_total;
    pressed_ =
        NearestThatWants({PointerStep::Press, PointerStep::Hold, PointerStep::Release}, event_.hit.Get());
    clicked_ = Meant();
    dragged_ = NearestThatWants(PointerStep::Drag, event_.hit.Get());
    if (!clicked_ || !last_clicked_.Is(clicked_.Get()) || !IsQuick()) taps_ = 0;
    ignores_click_ = ++taps_ == 2 && std::ranges::any_of(HandlersOf(*clicked_, PointerStep::Click),
                                                         &PointerHandler::TakesTwoTapsAsOne);
    for (PressTaker* taker : PressTakersOf(event_.hit.Get())) taker->BeginPress();
    Tell(pressed_, PointerStep::Press);
}

void Pointer::Forget(const SceneObject& object) {
    if (clicked_ && clicked_->IsBelow(object)) clicked_ = nullptr;
    for (Clicked* clicked : {&last_clicked_, &there_}) {
        if (clicked->object && clicked->object->IsBelow(object)) *clicked = {};
    }
}

void Pointer::Move() {
    Tell(pressed_, PointerStep::Hold);
    if (!dragging_ && HasStrayed(event_.pressed_at, event_.position)) {
        dragging_ = true;
        if (dragged_ && dragged_ != clicked_) {
            // A list that is pulled by one of its buttons: the button is not meant.
            clicked_ = nullptr;
            if (pressed_ != dragged_) Tell(std::exchange(pressed_, nullptr), PointerStep::Release);
        }
        Tell(dragged_, PointerStep::BeginDrag);
    }
    if (dragging_ && event_.moved != Vec2()) Tell(dragged_, PointerStep::Drag);
}

void Pointer::Release() {
    down_ = false;
    const Ref<SceneObject> clicked = std::exchange(clicked_, nullptr);
    const bool over_it =
        clicked == Meant() && std::ranges::none_of(PressTakersOf(clicked.Get()), &PressTaker::HasTakenPress);
    Tell(std::exchange(pressed_, nullptr), PointerStep::Release);
    if (over_it && (clicked || !dragging_)) {
        last_clicked_ = there_ = {clicked, !clicked};
        last_click_at_ = event_.position;
        last_click_when_ = Runtime::Current().Clock().real_total;
        if (!ignores_click_) Tell(clicked, PointerStep::Click);
    }
    if (std::exchange(dragging_, false)) Tell(dragged_, PointerStep::EndDrag);
    dragged_ = nullptr;
}

bool Pointer::PassDragTo(SceneObject& object) {
    SceneObject* heir = down_ ? NearestThatWants(PointerStep::Drag, &object) : nullptr;
    if (!heir) return false;
    dragging_ = true;
    clicked_ = nullptr;
    dragged_ = heir;
    if (pressed_ != heir) Tell(std::exchange(pressed_, nullptr), PointerStep::Release);
    Tell(dragged_, PointerStep::BeginDrag);
    return true;
}

}  // namespace engine
