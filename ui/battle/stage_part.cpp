#include "ui/battle/stage_part.h"

#include <algorithm>
#include <cmath>

#include "engine/render/paint_list.h"
#include "engine/render/world/eye.h"
#include "engine/ui/canvas.h"
#include "ui/battle/stage_texts.h"

namespace game {

using engine::Vec2;
using engine::Vec3;

StageFrame::StageFrame(engine::DrawQueue& world, engine::PaintList& above, StageTexts& texts,
                       const engine::Eye& sight, float seconds)
    : world(world),
      above(above),
      seconds(seconds),
      eye(sight.place),
      forward(sight.Forward()),
      texts_(texts),
      to_picture_(sight.WorldToPicture()),
      planes_(engine::FrustumOf(to_picture_)),
      size_(sight.picture) {
    point = std::min(size_.x / engine::Canvas::reference.x, size_.y / engine::Canvas::reference.y);
}

bool StageFrame::Sees(Vec3 place, float radius) const {
    return std::all_of(planes_.begin(), planes_.end(),
                       [&](const engine::Plane& plane) { return plane.Height(place) > -radius; });
}

std::optional<Vec2> StageFrame::ToScreen(Vec3 place) const {
    if (Dot(place - eye, forward) <= 0) return std::nullopt;
    const Vec2 at = to_picture_.Point(place).XY();  // -1 to 1
    if (std::abs(at.x) > 1.5f || std::abs(at.y) > 1.5f) return std::nullopt;
    return Vec2{(at.x + 1) / 2 * size_.x, (at.y + 1) / 2 * size_.y};
}

void StageFrame::Write(std::string_view text, const engine::Rect& area, const engine::TextStyle& style,
                       engine::AlignX align) const {
    above.Text(texts_.Find(text, style, area.width), area, align);
}

}  // namespace game
