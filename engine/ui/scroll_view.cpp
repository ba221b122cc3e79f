#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

constexpr float notch = 60;      // points that a notch of the wheel moves
constexpr float slowdown = 3;    // of a flick: after a third of a second a third of its speed is left
constexpr float standstill = 8;  // points a second
constexpr float crawl = 60;      // points a second, at which a row can still be aimed at

Area* ContentOf(const SceneObject& view) {
    return view.ChildCount() > 0 ? Area::Of(view.Child(0)) : nullptr;
}

}  // namespace

void ScrollView::OnCreate() {
    Graphic::OnCreate();
    Area::Of(Object())->SetClips(true);
}

void ScrollView::OnHide() {
    Stop();
    held_ = false;
}

Vec2 ScrollView::AlongAxes(Vec2 way) const {
    return {axes_ == Axes::Vertical ? 0 : way.x, axes_ == Axes::Horizontal ? 0 : way.y};
}

Vec2 ScrollView::Range() const {
    Area* content = ContentOf(Object());
    if (!content) return {};
    content->FitNow();
    const Vec2 beyond = content->Size() - Area::Of(Object())->Size();
    return AlongAxes({std::max(0.0f, beyond.x), std::max(0.0f, beyond.y)});
}

void ScrollView::SetOffset(Vec2 offset) {
    const Vec2 range = Range();
    const Vec2 allowed = {std::clamp(offset.x, 0.0f, range.x), std::clamp(offset.y, 0.0f, range.y)};
    if (Area* content = ContentOf(Object())) {
        AreaLayout layout = content->Layout();
        const Vec2 size = content->Size();
        const Vec2 corner = {-allowed.x, allowed.y};  // upper left, from that of the window
        layout.position = corner + size * (layout.pivot - Vec2{0, 1});
        layout.anchor_min = layout.anchor_max = {0, 1};
        layout.size = size;
        content->SetLayout(layout);
    }
    if (std::exchange(range_, range) != range || offset_ != allowed) Repaint();
    if (std::exchange(offset_, allowed) == allowed) return;
    OnMoved();
    moved.Raise(Normalized());
}

void ScrollView::Paint(const Sheet& sheet) {
    constexpr float worth_telling = 8;  // points
    if (axes_ != Axes::Vertical || range_.y < worth_telling) return;
    const float room = sheet.area.height, width = sheet.Size(3);
    const float seen = std::max(sheet.Size(24), room * room / (room + sheet.Size(range_.y)));
    sheet.list.Box(
        {sheet.area.width + sheet.Size(5), (room - seen) * (1 - offset_.y / range_.y), width, seen},
        look::note.WithAlpha(0.6f), width / 2);
}

Vec2 ScrollView::Normalized() const {
    const Vec2 range = Range();
    return {range.x > 0 ? offset_.x / range.x : 0, range.y > 0 ? 1 - offset_.y / range.y : 1};
}

bool ScrollView::CanFollow(Vec2 pull) const {
    constexpr float worth_seeing = 1;  // point
    const Vec2 range = Range();
    const auto room = [](float pull, float before, float behind) {
        return pull > 0 ? before : pull < 0 ? behind : 0;
    };
    return std::max(room(pull.x, offset_.x, range.x - offset_.x),
                    room(-pull.y, offset_.y, range.y - offset_.y)) >= worth_seeing;
}

void ScrollView::SetNormalized(Vec2 position) {
    Stop();
    const Vec2 range = Range();
    SetOffset(range * Vec2{position.x, 1 - position.y});
}

bool ScrollView::Wants(PointerStep step) const {
    switch (step) {
        case PointerStep::Press:
        case PointerStep::BeginDrag:
        case PointerStep::Drag:
        case PointerStep::EndDrag:
            return movable_;
        case PointerStep::Wheel:
            // A row that fits leaves it to the list that it lies in.
            return movable_ && (axes_ != Axes::Horizontal || Range().x > 0);
        default:
            return false;
    }
}

// One within another takes only the drags along its own axis.
bool ScrollView::PassOn(Vec2 way) const {
    const bool sideways = std::abs(way.x) >= std::abs(way.y);
    if (axes_ == Axes::Both || sideways == (axes_ == Axes::Horizontal)) return false;
    SceneObject* parent = Object().Parent();
    return parent && Pointer::Current().PassDragTo(*parent);
}

void ScrollView::BeginPress() {
    was_moving_ = Length(speed_) > crawl;
    if (speed_ != Vec2()) Stop();
}

void ScrollView::OnPointer(const PointerEvent& event) {
    const float points = 1 / CanvasScale();
    // The content follows the finger: to the right and up.
    const Vec2 way = AlongAxes(Vec2{-event.moved.x, event.moved.y} * points);
    switch (event.step) {
        case PointerStep::Press:
            Stop();
            break;
        case PointerStep::BeginDrag:
            if (PassOn(event.position - event.pressed_at)) return;
            held_ = true;
            Stop();
            break;
        case PointerStep::Drag: {
            const auto seconds = std::max(1e-3f, static_cast<float>(Runtime::Current().Clock().real_delta));
            speed_ = Lerp(speed_, way / seconds, 0.5f);
            SetOffset(offset_ + way);
            break;
        }
        case PointerStep::EndDrag:
            held_ = false;
            break;
        case PointerStep::Wheel:
            Stop();
            SetOffset(offset_ + (axes_ == Axes::Horizontal ? Vec2{event.wheel.x - event.wheel.y, 0}
                                                           : Vec2{event.wheel.x, -event.wheel.y}) *
                                    notch);
            break;
        default:
            break;
    }
}

void ScrollView::OnLateStep() {
    // At rest there is still something to do when the content has become shorter.
    if (speed_ == Vec2() && laid_out_ == Object().Changes()) return;
    const auto seconds = static_cast<float>(Runtime::Current().Clock().real_delta);
    speed_ = speed_ * std::exp(-slowdown * seconds);
    if (Length(speed_) < standstill) speed_ = {};
    const Vec2 before = offset_;
    SetOffset(held_ ? offset_ : offset_ + speed_ * seconds);
    if (!held_ && offset_ == before) speed_ = {};  // at its end
    laid_out_ = Object().Changes();
}

template const ComponentType& ComponentType::Of<ScrollView>();

}  // namespace engine
