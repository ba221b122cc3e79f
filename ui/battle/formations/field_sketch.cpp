#include "ui/battle/formations/field_sketch.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace game {

using engine::Vec2;
using engine::Vec3;

void FieldSketch::Show(std::vector<BattleField::Pad> pads, std::vector<BattleField::Way> ways) {
    constexpr float edge = 28;  // points that whoever stands on the outermost pads takes
    pads_ = std::move(pads);
    ways_ = std::move(ways);
    constexpr float far = std::numeric_limits<float>::max();
    Vec2 least = {far, far}, most = {-far, -far};
    for (const BattleField::Pad& pad : pads_) {
        least = {std::min(least.x, pad.place.x), std::min(least.y, pad.place.z)};
        most = {std::max(most.x, pad.place.x), std::max(most.y, pad.place.z)};
    }
    if (pads_.empty()) least = most = {};
    const Vec2 room = engine::Area::Of(Object())->Size() - Vec2{2 * edge, 2 * edge};
    const auto fits = [](float length, float metres) { return length / std::max(metres, 1.0f); };
    middle_ = (least + most) / 2;
    scale_ = std::min(fits(room.x, most.x - least.x), fits(room.y, most.y - least.y));
    Repaint();
}

Vec2 FieldSketch::PlaceOf(Vec3 place) const {
    const Vec2 size = engine::Area::Of(Object())->Size();
    return {size.x / 2 + (place.x - middle_.x) * scale_, size.y / 2 - (place.z - middle_.y) * scale_};
}

void FieldSketch::Paint(const engine::Sheet& sheet) {
    const engine::Color meadow = engine::Hex(0x3f6b3a), sand = engine::Hex(0xb79a6a);
    sheet.list.Box(sheet.area, {.top = meadow,
                                .bottom = meadow,
                                .radius = sheet.Size(10),
                                .border = engine::look::line,
                                .border_width = sheet.Line(1)});
    const float radius = sheet.Size(BattleField::way_width * scale_ / 2);
    const engine::Rect inside = {radius, radius, sheet.area.width - 2 * radius,
                                 sheet.area.height - 2 * radius};
    const auto dot = [&](Vec3 place) {
        const Vec2 at = PlaceOf(place);
        const Vec2 pixel = {sheet.Size(at.x), sheet.area.height - sheet.Size(at.y)};
        if (inside.Contains(pixel))
            sheet.list.Box({pixel.x - radius, pixel.y - radius, 2 * radius, 2 * radius}, sand, radius);
    };
    for (const BattleField::Way& way : ways_) {
        for (size_t i = 1; i < way.corners.size() + (way.is_ring ? 1 : 0); ++i) {
            const Vec3 from = way.corners[i - 1], to = way.corners[i % way.corners.size()];
            const int steps = static_cast<int>(Distance(from, to) / (BattleField::way_width / 4)) + 1;
            for (int step = 0; step <= steps; ++step)
                dot(from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps)));
        }
    }
}

}  // namespace game
