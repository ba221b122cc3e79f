/*
 * Keeps a list of marks, frames or arrows, and paints them around or beside their targets. Frame
 * and Point only add to the list; OnLateStep then looks up each target's pixels, moves the arrows'
 * swing on, and asks for a repaint when something has changed. Paint works from those stored
 * pixels, shifts them to the origin of its own area, and skips marks whose target isn't seen. Here
 * y grows upwards, and the sheet turns points into pixels.
 */
#include "ui/tutorial/target_marks.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <utility>

#include "app/text/text_of.h"
#include "config/managers/lookup.h"
#include "config/records/tutorial.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace game {

using engine::Rect;
using engine::Vec2;

namespace {

struct Arrow {
    std::string_view word;
    Vec2 way;     // in which it points
    float along;  // the side of the label: to the right, or up
};
// An arrow lies on the side opposite to its way: with {0, -1} it points down from above the
// target.
constexpr Arrow arrows[] = {
    {"arrow_down", {0, -1}, 0},        {"uilabel_right_down", {-1, 0}, -1}, {"uilabel_right_mid", {-1, 0}, 0},
    {"uilabel_right_up", {-1, 0}, 1},  {"uilabel_down_right", {0, 1}, 1},   {"uilabel_down_mid", {0, 1}, 0},
    {"uilabel_down_left", {0, 1}, -1}, {"uilabel_left_down", {1, 0}, -1},   {"uilabel_left_mid", {1, 0}, 0},
    {"uilabel_left_up", {1, 0}, 1},    {"uilabel_up_right", {0, -1}, 1},    {"uilabel_up_mid", {0, -1}, 0},
    {"uilabel_up_left", {0, -1}, -1},
};
const Arrow* FindArrow(std::string_view word) {
    const auto* arrow = std::ranges::find(arrows, word, &Arrow::word);
    return arrow == std::end(arrows) ? nullptr : arrow;
}

}  // namespace

// The new mark has no place yet, so it isn't painted until OnLateStep has found its target.
void TargetMarks::Frame(ScreenTarget target, const FrameLook& look) {
    marks_.push_back({.target = std::move(target), .offset = look.offset, .frame = look});
}

void TargetMarks::Point(ScreenTarget target, std::string_view word, std::string text, Vec2 offset) {
    const Arrow* arrow = FindArrow(word);
    if (!arrow) return;
    marks_.push_back({.target = std::move(target),
                      .offset = offset,
                      .way = arrow->way,
                      .along = arrow->along,
                      .text = std::move(text)});
}

void TargetMarks::Point(ScreenTarget target, const ShowArrowVO& arrow) {
    const auto offset = [&](int32_t place) { return static_cast<float>(ItemAt(arrow.offset, place)); };
    // PaintArrow stops after the arrow if the text is empty, so arrow_down gets no label even if
    // the table has a text for it.
    Point(std::move(target), arrow.type, arrow.type == "arrow_down" ? "" : TextOf(arrow.des),
          {offset(0), offset(1)});
}

bool TargetMarks::Knows(std::string_view word) {
    return FindArrow(word) != nullptr;
}

void TargetMarks::Clear() {
    if (marks_.empty()) return;
    marks_.clear();
    // OnLateStep returns early without marks, so the old ones must be wiped from here.
    Repaint();
}

void TargetMarks::OnLateStep() {
    if (marks_.empty()) return;
    constexpr float turn = 1.2f, steps = 6;  // seconds, points
    seconds_ = std::fmod(seconds_ + static_cast<float>(engine::Runtime::Current().Clock().delta), turn);
    const float part = (1 - std::cos(seconds_ / turn * 2 * std::numbers::pi_v<float>)) / 2;
    // The part goes from 0 to 1 and back in 1.2 seconds, and whole points keep repaints few: at
    // 0.4 seconds it is 0.75, and 4.5 becomes 4.
    const int swing = static_cast<int>(steps * part);
    bool has_changed = std::exchange(swing_, swing) != swing;
    for (Mark& mark : marks_) {
        const std::optional<Rect> seen = mark.target.Find();
        // The |= doesn't stop at the first change, so each mark gets its new place.
        has_changed |= std::exchange(mark.seen, seen) != seen;
    }
    if (has_changed) Repaint();
}

void TargetMarks::Paint(const engine::Sheet& sheet) {
    const Vec2 origin = engine::Area::Of(Object())->ScreenRect().Min();
    for (const Mark& mark : marks_) {
        if (!mark.seen) continue;
        const Vec2 offset = {sheet.Size(mark.offset.x), sheet.Size(mark.offset.y)};
        const Rect target = mark.seen->Moved(offset - origin);
        if (!mark.frame) {
            PaintArrow(sheet, mark, target);
            continue;
        }
        constexpr float margin = 6, corner = 12, width = 3;
        const Vec2 wanted = {sheet.Size(mark.frame->size.x), sheet.Size(mark.frame->size.y)};
        // Without a size of its own, the frame is the target plus the margin; a given size gets no
        // margin.
        const Vec2 size = wanted == Vec2() ? target.Grown(sheet.Size(margin)).Size() : wanted;
        const Vec2 least = target.Center() - size / 2;
        const Rect area = engine::RectBetween(least, least + size);
        constexpr engine::Color nothing = engine::Hex(0xffffff, 0);
        const engine::BoxStyle ring = {.top = nothing,
                                       .bottom = nothing,
                                       .radius = sheet.Size(corner),
                                       .border = engine::look::gold,
                                       .border_width = sheet.Line(width)};
        mark.frame->is_round ? sheet.list.Ellipse(area, ring) : sheet.list.Box(area, ring);
    }
}

void TargetMarks::PaintArrow(const engine::Sheet& sheet, const Mark& mark, const Rect& target) const {
    constexpr float wing = 13, thick = 5, gap = 6;
    const Vec2 side = {mark.way.y, mark.way.x};  // across
    const Vec2 half = {target.width / 2, target.height / 2};
    const Vec2 edge = target.Center() - Vec2{mark.way.x * half.x, mark.way.y * half.y};
    const Vec2 tip = edge - mark.way * sheet.Size(gap + static_cast<float>(swing_));
    const Vec2 back = tip - mark.way * sheet.Size(wing);
    // Both dark strokes come first, or the second one would cut across the gold at the tip.
    for (const float way : {-1.0f, 1.0f}) {
        const Vec2 end = back + side * (way * sheet.Size(wing));
        sheet.list.Line(tip, end, sheet.Size(thick + 3), engine::look::text_on_gold);
    }
    for (const float way : {-1.0f, 1.0f})
        sheet.list.Line(tip, back + side * (way * sheet.Size(wing)), sheet.Size(thick), engine::look::gold);
    if (mark.text.empty()) return;

    // The label stands still while the arrow moves, and stays within the screen.
    const engine::TextStyle style = {.size = sheet.Size(engine::look::button_size),
                                     .color = engine::look::text};
    // At full swing the wings end 6 + 6 + 13 = 25 points from the target, short of the label,
    // which begins at 30.
    constexpr float padding = 16, height = 44, behind = 30;
    const Vec2 size = {std::ceil(engine::TextWidth(mark.text, style)) + 2 * sheet.Size(padding),
                       sheet.Size(height)};
    const Vec2 from_edge = mark.way * -sheet.Size(behind);
    // Shifts the label against mark.along, so that the arrow meets it one padding from its end: at
    // one pixel a point, a width of 200 and an along of 1 move it 84 to the left, and its right
    // end is 16 beyond the tip.
    const Vec2 along = {side.x != 0 ? -mark.along * (size.x / 2 - sheet.Size(padding)) : 0,
                        side.y != 0 ? -mark.along * (size.y / 2 - sheet.Size(padding)) : 0};
    const Vec2 middle = edge + from_edge + along - Vec2{mark.way.x * size.x / 2, mark.way.y * size.y / 2};
    Rect box = engine::RectBetween(middle - size / 2, middle + size / 2);
    const float margin = sheet.Size(8);
    // std::clamp needs an upper bound that isn't below the lower one. A label of 320 on a sheet of
    // 300 would give 300 - 320 - 8 = -28, so std::max raises it to the margin.
    box.x = std::clamp(std::round(box.x), margin, std::max(sheet.area.width - box.width - margin, margin));
    box.y = std::clamp(std::round(box.y), margin, std::max(sheet.area.height - box.height - margin, margin));
    sheet.list.Shadow(box, sheet.Size(10));
    sheet.list.Box(box, {.top = engine::Hex(0x1e2f49),
                         .bottom = engine::Hex(0x152236),
                         .radius = sheet.Size(10),
                         .border = engine::look::gold,
                         .border_width = sheet.Line(2)});
    sheet.list.Text(mark.text, box, style, engine::AlignX::Center);
}

}  // namespace game
