#include "ui/tutorial/pointing_hand.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/math/quaternion.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "ui/base/drag_item.h"

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

void PointingHand::PointAt(ScreenTarget target) {
    target_ = std::move(target);
    seconds_ = 0;
    Object().SetActive(true);
    OnLateStep();
}

void PointingHand::OnLateStep() {
    constexpr float along = 0.3f;  // the edge of what is wide
    constexpr float on_it = 14;    // points from there to the tip of the finger
    const auto* canvas = Object().GetAbove<engine::Canvas>();
    // The hand is hidden while the player drags something.
    const std::optional<Rect> seen = canvas && !DragItem::IsDragging() ? target_.Find() : std::nullopt;
    Vec3 place = {-1e5f, -1e5f, 0};
    float degrees = 0;
    if (seen) {
        const float scale = canvas->Scale();
        const float size = engine::Area::Of(Object())->Size().x * scale;
        const Rect screen = engine::Area::Of(canvas->Object())->ScreenRect();
        const bool from_above = seen->Max().y + size < screen.Max().y;
        const bool from_left = seen->x + seen->width * along > size;
        const Vec2 way = {from_left ? -1.0f : 1.0f, from_above ? 1.0f : -1.0f};  // from the tip to the hand
        const float depth = std::min(on_it * scale, seen->height / 2);
        const Vec2 tip = {seen->x + seen->width * (from_left ? along : 1 - along),
                          from_above ? seen->Max().y - depth : seen->y + depth};
        const Vec2 middle = tip + way * (size / 2);
        place = {std::round(middle.x), std::round(middle.y), 0};
        // The picture's finger points to the lower right.
        degrees = from_above ? (from_left ? 0.0f : -90.0f) : (from_left ? 90.0f : 180.0f);
    }
    // Moving the object makes the whole canvas lay itself out again, so only the painting moves during a tap.
    if (std::exchange(placed_, place) != place) {
        Object().SetLocalRotation(engine::Quaternion::AngleAxis(degrees, {0, 0, 1}));
        Object().SetPosition(place);
    }
    constexpr float tap = 0.8f, rest = 0.8f, lifts = 12;  // seconds; points
    seconds_ = std::fmod(seconds_ + static_cast<float>(engine::Runtime::Current().Clock().delta), tap + rest);
    const float turn = std::min(seconds_ / tap, 1.0f) * 2 * std::numbers::pi_v<float>;
    const float lifted = std::round(lifts * (1 - std::cos(turn)) / 2);
    if (std::exchange(lifted_, lifted) != lifted) Repaint();
}

void PointingHand::Paint(const engine::Sheet& sheet) {
    const float lifted = sheet.Size(lifted_);
    sheet.list.Icon("pointing", sheet.area.Moved({-lifted, lifted}), engine::Color());
}

}  // namespace game
