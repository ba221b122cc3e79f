#include "engine/ui/pull_to_refresh.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/scene_object.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

Edge EdgeOf(float pull) {
    return pull > 0 ? Edge::Start : Edge::End;
}

}  // namespace

void PullToRefresh::OnCreate() {
    Graphic::OnCreate();
    SetBlocksTouches(false);
}

bool PullToRefresh::Wants(PointerStep step) const {
    return step == PointerStep::Drag || step == PointerStep::EndDrag || step == PointerStep::Wheel;
}

bool PullToRefresh::IsAt(Edge edge) const {
    if (List().Fits()) return true;
    const Vec2 place = List().Normalized();
    const float from_start = List().Vertical() ? 1 - place.y : place.x;
    return edge == Edge::Start ? from_start <= 0 : from_start >= 1;
}

float PullToRefresh::PullOf(const PointerEvent& event) const {
    const Vec2 way = event.position - event.pressed_at;
    return (List().Vertical() ? -way.y : way.x) / CanvasScale() / distance;
}

void PullToRefresh::OnPointer(const PointerEvent& event) {
    switch (event.step) {
        case PointerStep::Drag: {
            const float pull = PullOf(event);
            Show(IsAt(EdgeOf(pull)) ? pull : 0);
            break;
        }
        case PointerStep::EndDrag: {
            const float pull = std::exchange(shown_, 0);
            Repaint();
            if (std::abs(pull) >= 1) pulled.Raise(EdgeOf(pull));
            break;
        }
        case PointerStep::Wheel:
            Turn(event.wheel);
            break;
        default:
            break;
    }
}

// The list has moved already, if it could.
void PullToRefresh::Turn(Vec2 wheel) {
    const float way = wheel.y != 0 ? wheel.y : -wheel.x;  // above 0 towards the start
    if (way != 0 && List().Offset() == offset_ && IsAt(EdgeOf(way))) pulled.Raise(EdgeOf(way));
}

void PullToRefresh::OnLateStep() {
    offset_ = List().Offset();
}

void PullToRefresh::Show(float pull) {
    if (std::exchange(shown_, pull) != pull) Repaint();
}

void PullToRefresh::Paint(const Sheet& sheet) {
    if (shown_ == 0) return;
    const bool is_sideways = !List().Vertical();
    const float part = std::min(std::abs(shown_), 1.0f);
    const float width = sheet.Size(3);
    const float all = is_sideways ? sheet.area.height : sheet.area.width;
    const float length = all * part, from = (all - length) / 2;
    // Just beyond the edge: what is in the list lies in front.
    const bool is_low = is_sideways == (shown_ > 0);
    const float room = is_sideways ? sheet.area.width : sheet.area.height;
    const float place = is_low ? -sheet.Size(5) : room + sheet.Size(2);
    const Rect line = is_sideways ? Rect{place, from, width, length} : Rect{from, place, length, width};
    sheet.list.Box(line, part < 1 ? look::note : look::gold, width / 2);
}

}  // namespace engine
