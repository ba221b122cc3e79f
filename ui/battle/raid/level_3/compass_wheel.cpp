#include "ui/battle/raid/level_3/compass_wheel.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/render/text_block.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"

namespace game {

using engine::Vec2;
namespace look = engine::look;

namespace {

// The direction of an angle, which runs clockwise from the top.
Vec2 Towards(float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {std::sin(angle), std::cos(angle)};
}

}  // namespace

void CompassWheel::SetMultiples(const std::vector<int32_t>& multiples) {
    multiples_ = multiples;
    Repaint();
}

void CompassWheel::Show(const CompassArc& arc, int32_t pointer) {
    const bool has_changed =
        arc.start != arc_.start || arc.length != arc_.length || (pointer == none) != (pointer_ == none);
    if (pointer_ == none) shown_ = static_cast<float>(pointer);
    arc_ = arc;
    pointer_ = pointer;
    if (has_changed) Repaint();
}

void CompassWheel::OnStep() {
    constexpr float quickness = 6, still = 0.3f;
    if (pointer_ == none) return;
    const float way = std::remainder(static_cast<float>(pointer_) - shown_, 360.0f);
    if (std::abs(way) < still) return;
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    shown_ += way * std::min(seconds * quickness, 1.0f);
    Repaint();
}

void CompassWheel::Paint(const engine::Sheet& sheet) {
    const Vec2 middle = sheet.area.Center();
    const float radius = std::min(sheet.area.width, sheet.area.height) / 2;
    sheet.list.Ellipse(
        {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius},
        {engine::Hex(0x1a2a44, 0.92f), look::field.WithAlpha(0.92f), 0, look::line, sheet.Line(2)});

    const float ring = radius - sheet.Size(9), numbers = radius - sheet.Size(28);
    for (int32_t sector = 0; sector < CompassArc::sectors; ++sector) {
        const auto begin = static_cast<float>(sector * CompassArc::sector);
        // A sector wins when its middle lies in the arc.
        const bool wins = arc_.length > 0 && arc_.Holds(sector * CompassArc::sector + CompassArc::sector / 2);
        constexpr int pieces = 4;
        constexpr float gap = 5, piece = (CompassArc::sector - 2 * gap) / pieces;
        for (int i = 0; i < pieces; ++i) {
            const float from = begin + gap + piece * static_cast<float>(i);
            sheet.list.Line(middle + Towards(from) * ring, middle + Towards(from + piece) * ring,
                            sheet.Size(8), wins ? look::gold : look::line);
        }
        const Vec2 place = middle + Towards(begin + CompassArc::sector / 2.0f) * numbers;
        const float size = sheet.Size(14);
        sheet.list.Text(engine::Concat("x", ItemAt(multiples_, sector)),
                        {place.x - 2 * size, place.y - size, 4 * size, 2 * size},
                        {.size = size, .color = wins ? look::gold : look::note}, engine::AlignX::Center);
    }

    const float hub = sheet.Size(7);
    if (pointer_ != none) {
        const Vec2 tip = middle + Towards(shown_) * (ring - sheet.Size(8));
        sheet.list.Line(middle - Towards(shown_) * sheet.Size(14), tip, sheet.Size(5), look::field);
        sheet.list.Line(middle - Towards(shown_) * sheet.Size(14), tip, sheet.Size(3), look::text);
    }
    sheet.list.Box({middle.x - hub, middle.y - hub, 2 * hub, 2 * hub}, look::gold, hub);
}

}  // namespace game
