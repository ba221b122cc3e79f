/*
 * Paints darkness with holes in it, and decides which touches pass. Each hole keeps its target's
 * pixels in seen, which Follow updates and which both painting and touch checks read. Follow
 * applies the size and offset of the look, while the margin is only added in PlaceOf, for
 * painting. While the player drags something and a hole has is_pulled set, that hole closes, the
 * darkness thins, and touches pass everywhere.
 */
#include "ui/tutorial/teach_mask.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"

namespace game {

using engine::Rect;
using engine::RectBetween;
using engine::Vec2;

namespace {

constexpr engine::Color black = engine::Hex(0x05080e);
constexpr float corner = 16, border = 3;  // points

// Draws the glow around a hole.
void PaintGlow(const engine::Sheet& sheet, const Rect& hole, bool is_ellipse) {
    constexpr int rings = 7;
    constexpr float step = 2.5f;  // points
    // From the outermost ring inwards, strength grows from 1/8 to 7/8. Squared, it makes the alpha
    // rise from about 0.007 to 0.32, so the glow fades softly outwards.
    for (int ring = rings; ring > 0; --ring) {
        const float strength = 1 - static_cast<float>(ring) / (rings + 1);
        const Rect around = hole.Grown(sheet.Size(step * static_cast<float>(ring)));
        const engine::BoxStyle style = {
            .top = engine::Hex(0, 0),
            .bottom = engine::Hex(0, 0),
            .radius = sheet.Size(corner + step * static_cast<float>(ring)),
            .border = engine::look::gold.WithAlpha(0.42f * strength * strength),
            .border_width = sheet.Size(step),
        };
        is_ellipse ? sheet.list.Ellipse(around, style) : sheet.list.Box(around, style);
    }
}

}  // namespace

void TeachMask::Hole(ScreenTarget target, const HoleLook& look) {
    holes_.push_back({std::move(target), look});
    // Places the hole at once, so that touch checks before the next OnLateStep already know it.
    Follow(holes_.back());
    Repaint();
}

void TeachMask::SetDarkness(float darkness) {
    if (std::exchange(darkness_, std::clamp(darkness, 0.0f, 1.0f)) != darkness) Repaint();
}

void TeachMask::Clear() {
    // Comes before the early return, as the darkness may have been changed without any hole.
    SetDarkness(usual_darkness);
    catches_all_ = false;
    if (holes_.empty()) return;
    holes_.clear();
    Repaint();
}

bool TeachMask::Follow(Cut& cut) const {
    const bool is_away = cut.look.is_pulled && DragItem::IsDragging();
    std::optional<Rect> now = is_away ? std::nullopt : cut.target.Find();
    if (now) {
        const float scale = CanvasScale();
        const Vec2 size = cut.look.size == Vec2() ? now->Size() : cut.look.size * scale;
        const Vec2 corner = now->Center() + cut.look.offset * scale - size / 2;
        now = RectBetween(corner, corner + size);
    }
    return std::exchange(cut.seen, now) != now;
}

void TeachMask::OnLateStep() {
    bool has_changed = false;
    // Follow stands to the right of |=, so it runs for each hole even after one has changed.
    for (Cut& cut : holes_) has_changed |= Follow(cut);
    if (has_changed) Repaint();
}

// Updates the holes first, as a hidden mask doesn't follow its targets.
bool TeachMask::ShowsTarget() {
    OnLateStep();
    return std::ranges::any_of(holes_, [](const Cut& cut) { return cut.seen && cut.look.lets_touches; });
}

bool TeachMask::IsPulled() const {
    // Any drag counts while one of the holes has is_pulled set.
    return DragItem::IsDragging() &&
           std::ranges::any_of(holes_, [](const Cut& cut) { return cut.look.is_pulled; });
}

// Only the target itself can be touched, not the margin of its hole, where something else may lie.
bool TeachMask::IsTarget(Vec2 point) const {
    return !catches_all_ && std::ranges::any_of(holes_, [&](const Cut& cut) {
        return cut.seen && cut.look.lets_touches && cut.seen->Contains(point);
    });
}

bool TeachMask::LetsThrough(Vec2 point) const {
    // The pull is asked first, so it lets touches through even while CatchAll is on.
    return IsPulled() || IsTarget(point);
}

// Callers check cut.seen first, as it is read here without a test.
Rect TeachMask::PlaceOf(const Cut& cut) const {
    const Vec2 origin = engine::Area::Of(Object())->ScreenRect().Min();
    const Vec2 margin = cut.look.margin * CanvasScale();
    const Vec2 min = cut.seen->Min() - origin - margin, max = cut.seen->Max() - origin + margin;
    return RectBetween({std::round(min.x), std::round(min.y)}, {std::round(max.x), std::round(max.y)});
}

void TeachMask::Paint(const engine::Sheet& sheet) {
    std::vector<engine::MaskHole> holes;
    for (const Cut& cut : holes_) {
        if (!cut.seen) continue;
        holes.push_back({.area = PlaceOf(cut),
                         .radius = sheet.Size(corner),
                         .is_ellipse = cut.look.is_ellipse,
                         .light = cut.look.light});
    }
    constexpr float while_pulled = 0.4f;
    // With the usual darkness, a pull leaves 0.78 * 0.4 = 0.312.
    const float darkness = darkness_ * (IsPulled() ? while_pulled : 1);
    sheet.list.Mask(sheet.area, black.WithAlpha(darkness), holes);
    // The borders need a second pass after the mask, which would otherwise darken them.
    for (const Cut& cut : holes_) {
        if (!cut.seen || !cut.look.has_border) continue;
        const Rect hole = PlaceOf(cut);
        PaintGlow(sheet, hole, cut.look.is_ellipse);
        const engine::BoxStyle ring = {.top = engine::Hex(0, 0),
                                       .bottom = engine::Hex(0, 0),
                                       .radius = sheet.Size(corner),
                                       .border = engine::Hex(0xffe3ad),
                                       .border_width = sheet.Line(border)};
        cut.look.is_ellipse ? sheet.list.Ellipse(hole, ring) : sheet.list.Box(hole, ring);
    }
}

}  // namespace game
