#include "ui/tutorial/pointing_hand.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/math/quaternion.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"

namespace game {

using engine::Rect;
using engine::Vec2;

void PointingHand::PointAt(ScreenTarget target) {
    target_ = std::move(target);
    seconds_ = 0;
    Object().SetActive(true);
    if (Attached()) OnLateStep();
}

void PointingHand::OnLateStep() {
    constexpr float tap = 0.8f, lifts = 12;  // seconds; points
    constexpr float along = 0.3f;            // the upper edge of what is wide
    constexpr float on_it = 14;              // points from the edge to the tip of the finger
    const auto* canvas = Object().GetAbove<engine::Canvas>();
    const std::optional<Rect> seen = target_.Find();
    if (!canvas || !seen) return Object().SetPosition({-1e5f, -1e5f, 0});
    seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);

    const float scale = canvas->Scale();
    const Rect screen = engine::Area::Of(canvas->Object())->ScreenRect();
    const float size = engine::Area::Of(Object())->Size().x * scale;
    const bool from_above = seen->Max().y + size < screen.Max().y;
    const bool from_left = seen->x + seen->width * along > size;
    const Vec2 way = {from_left ? -1.0f : 1.0f, from_above ? 1.0f : -1.0f};  // from the tip to the hand
    const float x = from_left ? along : 1 - along;
    const float depth = std::min(on_it * scale, seen->height / 2);
    const Vec2 tip = {seen->x + seen->width * x, from_above ? seen->Max().y - depth : seen->y + depth};

    // The finger of the picture points to the lower right.
    const float degrees = from_above ? (from_left ? 0.0f : -90.0f) : (from_left ? 90.0f : 180.0f);
    Object().SetLocalRotation(engine::Quaternion::AngleAxis(degrees, {0, 0, 1}));
    const float lifted = (1 - std::cos(seconds_ / tap * 2 * std::numbers::pi_v<float>)) / 2 * lifts * scale;
    const Vec2 place = tip + way * (size / 2 + lifted);
    Object().SetPosition({place, 0});
}

}  // namespace game
