#include "engine/ui/control.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

// White laid over a colour, which may let through what is behind it.
Color Lighter(const Color& color, float by) {
    return {Lerp(color.r, 1, by), Lerp(color.g, 1, by), Lerp(color.b, 1, by), std::max(color.a, by)};
}

}  // namespace

void Control::SetInteractable(bool interactable) {
    if (std::exchange(interactable_, interactable) != interactable) OnState();
}

void Control::SetWaiting(bool waiting) {
    if (std::exchange(waiting_, waiting) != waiting) OnState();
}

bool Control::Wants(PointerStep step) const {
    return step <= PointerStep::Click && step != PointerStep::Hold;
}

void Control::OnPointer(const PointerEvent& event) {
    switch (event.step) {
        case PointerStep::Enter:
        case PointerStep::Leave:
            hovered_ = event.step == PointerStep::Enter;
            break;
        case PointerStep::Press:
        case PointerStep::Release:
            pressed_ = event.step == PointerStep::Press;
            break;
        case PointerStep::Click:
            if (Interactable()) OnClick();
            return;
        default:
            return;
    }
    OnState();
}

void Control::OnCreate() {
    Graphic::OnCreate();
    // What it was copied from may have been pressed just then, or wait for something.
    hovered_ = pressed_ = waiting_ = false;
    OnState();
}

void Control::OnHide() {
    hovered_ = pressed_ = false;
    OnState();
}

// ---- button

Button::Button(std::string label, Style style) : label_(std::move(label)), style_(style) {}

void Button::SetStyle(Style style) {
    if (std::exchange(style_, style) != style) Repaint();
}

void Button::SetLabel(std::string label) {
    if (label == label_) return;
    label_ = std::move(label);
    Repaint();
}

void Button::SetIcon(std::string name) {
    if (name == icon_) return;
    icon_ = std::move(name);
    Repaint();
}

void Button::OnState() {
    Repaint();
    // A pressed button sinks together with what stands on it.
    if (Attached()) Object().GetOrAdd<Area>().SetShift({0, Pressed() ? -3.0f : 0.0f});
}

void Button::Paint(const Sheet& sheet) {
    if (style_ == Style::Unseen) return;
    static constexpr struct Colors {
        Color top, bottom, border, edge, text;
    } rows[] = {
        {Hex(0x35608f), Hex(0x244569), Hex(0x3d6ea8), Hex(0x1a3350), look::text},
        {look::gold, look::dark_gold, Hex(0xffdf9a), Hex(0xa5651a), look::text_on_gold},
        {Hex(0x24385a), Hex(0x1a2a44), Hex(0x3a5880), Hex(0x121e33), look::text},
        {Hex(0xffffff, 0), Hex(0xffffff, 0), Hex(0xffffff, 0), Hex(0, 0), look::text},
        {Hex(0x2c4a70), Hex(0x25405f), look::gold, Hex(0, 0), look::text},
    };
    static constexpr Colors disabled = {Hex(0x273449), Hex(0x212c3f), Hex(0x35455c), Hex(0, 0), look::note};
    const Colors& colors = Interactable() ? rows[static_cast<size_t>(style_)] : disabled;
    const float radius = sheet.Size(9);
    if (colors.edge.a > 0 && !Pressed()) {
        sheet.list.Shadow(sheet.area, radius,
                          {.offset = {0, -sheet.Size(5)}, .blur = sheet.Size(8), .color = {0, 0, 0, 0.4f}});
        sheet.list.Box(sheet.area.Moved({0, -sheet.Line(3)}), colors.edge, radius);
    }
    const float light = Hovered() ? 0.12f : 0;
    sheet.list.Box(sheet.area, {Lighter(colors.top, light), Lighter(colors.bottom, light), radius,
                                Lighter(colors.border, light), sheet.Line(1)});

    if (icon_.empty() || !PaintTall(sheet, colors.text)) PaintLine(sheet, colors.text);
}

// The icon above the label, where there is room for it. What most people came to do is told in large letters.
bool Button::PaintTall(const Sheet& sheet, const Color& color) const {
    const bool is_wide = sheet.area.width > (style_ == Style::Main ? 2 : 3) * sheet.area.height;
    if (label_.empty() || is_wide || sheet.area.height < sheet.Size(64)) return false;
    const float line = std::round(sheet.Size(22));
    const float edge = std::round(sheet.Size(6));
    const float side = std::round(std::min(sheet.area.width, sheet.area.height - line - 2 * edge));
    const Rect icon = {std::round((sheet.area.width - side) / 2), edge + line, side, side};
    sheet.list.Icon(icon_, icon.Grown(-std::round(side * 0.06f)), color);
    sheet.list.Text(label_, {0, edge, sheet.area.width, line},
                    {.size = sheet.Size(look::note_size), .color = color}, AlignX::Center);
    return true;
}

void Button::PaintLine(const Sheet& sheet, const Color& color) const {
    const bool is_large = sheet.area.height >= sheet.Size(80);
    const TextStyle style = {.size = sheet.Size(is_large ? look::title_size : look::button_size),
                             .color = color};
    Rect room = sheet.area.Grown(-sheet.Line(4));
    const float side = std::round(std::min(sheet.Size(is_large ? 36 : 24), room.height));
    const float gap = label_.empty() ? 0 : std::round(sheet.Size(8));
    const float width = side + gap + std::ceil(TextWidth(label_, style));
    // The words matter more.
    if (!icon_.empty() && (width <= room.width || label_.empty())) {
        room = {std::round(room.x + (room.width - width) / 2), room.y, width, room.height};
        sheet.list.Icon(icon_, {room.x, std::round((sheet.area.height - side) / 2), side, side}, color);
        room.x += side + gap;
        room.width -= side + gap;
    }
    if (!label_.empty()) sheet.list.Text(label_, room, style, AlignX::Center);
}

// ---- toggle

void Toggle::SetOn(bool on) {
    if (on == on_) return;
    SetOnSilently(on);
    changed.Raise(on);
}

void Toggle::SetOnSilently(bool on) {
    if (std::exchange(on_, on) != on) Repaint();
}

void Toggle::Paint(const Sheet& sheet) {
    const float side = std::min({sheet.area.width, sheet.area.height, std::round(sheet.Size(24))});
    const Rect box = {0, std::round((sheet.area.height - side) / 2), side, side};
    const Color fill = !on_ ? look::field : Interactable() ? look::good : look::note;
    const Color border = Hovered() ? look::gold : on_ ? fill : look::line;
    sheet.list.Box(box, {fill, fill, sheet.Size(6), border, sheet.Line(1)});
    if (on_) sheet.list.Icon("check-mark", box.Grown(-sheet.Size(4)), look::field);
}

// ---- slider

constexpr float knob = 28;  // points

float Slider::Allowed(float value) const {
    return std::clamp(whole_ ? std::round(value) : value, min_, max_);
}

void Slider::SetValue(float value) {
    const float before = value_;
    SetValueSilently(value);
    if (value_ != before) changed.Raise(value_);
}

void Slider::SetValueSilently(float value) {
    const float allowed = Allowed(value);
    if (std::exchange(value_, allowed) != allowed) Repaint();
}

void Slider::Nudge(float way) {
    const float step = (max_ - min_) / 20;
    SetValue(value_ + way * (whole_ ? std::max(1.0f, std::round(step)) : step));
}

void Slider::SetRange(float min, float max) {
    min_ = min;
    max_ = std::max(min, max);
    Repaint();
    SetValue(value_);
}

void Slider::SetWholeNumbers(bool whole) {
    whole_ = whole;
    SetValue(value_);
}

void Slider::SetPale(bool is_pale) {
    if (std::exchange(is_pale_, is_pale) != is_pale) Repaint();
}

bool Slider::Wants(PointerStep step) const {
    // The drag is its own, so that no list around it moves along.
    return step == PointerStep::Hold || step == PointerStep::BeginDrag || step == PointerStep::Drag ||
           Control::Wants(step);
}

void Slider::OnPointer(const PointerEvent& event) {
    Control::OnPointer(event);
    if (event.step == PointerStep::Press) before_ = value_;
    if (event.step == PointerStep::BeginDrag) {
        // Whoever pulls the list around it has only begun there.
        const Vec2 way = event.position - event.pressed_at;
        if (std::abs(way.y) > std::abs(way.x) && Object().Parent() &&
            Pointer::Current().PassDragTo(*Object().Parent()))
            SetValue(before_);
    }
    if (!Interactable() || (event.step != PointerStep::Press && event.step != PointerStep::Hold)) return;
    const Rect area = Area::Of(Object())->LocalRect();
    const float way = std::max(1.0f, area.width - knob);
    const float share = (Object().ToLocal(event.position).x - area.x - knob / 2) / way;
    SetValue(Lerp(min_, max_, std::clamp(share, 0.0f, 1.0f)));
}

void Slider::Paint(const Sheet& sheet) {
    const float share = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
    const float side = std::round(sheet.Size(knob));
    const float height = std::round(sheet.Size(8));
    const float middle = std::round(sheet.area.height / 2);
    const float place = std::round((sheet.area.width - side) * share);
    const Rect groove = {0, middle - std::round(height / 2), sheet.area.width, height};
    const bool is_pale = is_pale_ || !Interactable();
    const Color top = is_pale ? look::note : Hex(0x6fb1ee);
    const Color bottom = is_pale ? look::note : Hex(0x3f82c9);
    sheet.list.Box(groove, {look::field, look::field, height / 2, look::line, sheet.Line(1)});
    sheet.list.Box({groove.x, groove.y, place + side / 2, height}, {top, bottom, height / 2});
    const Rect grip = {place, middle - std::round(side / 2), side, side};
    sheet.list.Shadow(grip, side / 2, {.offset = {0, -sheet.Size(2)}, .blur = sheet.Size(5)});
    sheet.list.Box(grip,
                   {look::text, look::note, side / 2, Hovered() ? look::gold : look::line, sheet.Line(1)});
}

// ---- progress bar

// What runs all the time mostly stays within a pixel.
void ProgressBar::SetValue(float value) {
    const float before = std::exchange(value_, value);
    if (before == value) return;
    const Area* area = Attached() ? Area::Of(Object()) : nullptr;
    const float pixels = area ? area->Size().x * CanvasScale() : 0;
    const auto width = [&](float amount) { return std::round(std::clamp(amount, 0.0f, 1.0f) * pixels); };
    const bool looks_alike = pixels > 0 && width(before) == width(value) && (before > 0) == (value > 0);
    if (!looks_alike) Repaint();
}

void ProgressBar::SetColors(const Color& top, const Color& bottom) {
    top_ = top;
    bottom_ = bottom;
    Repaint();
}

void ProgressBar::Paint(const Sheet& sheet) {
    sheet.list.Box(sheet.area, {look::field, look::field, sheet.area.height / 2, look::line, sheet.Line(1)});
    const Rect inside = sheet.area.Grown(-sheet.Line(1));
    const float amount = std::clamp(value_, 0.0f, 1.0f);
    if (amount == 0) return;
    const float width = std::round(std::max(inside.height, inside.width * amount));
    sheet.list.Box({inside.x, inside.y, width, inside.height}, {top_, bottom_, inside.height / 2});
}

template const ComponentType& ComponentType::Of<Button>();
template const ComponentType& ComponentType::Of<Toggle>();
template const ComponentType& ComponentType::Of<Slider>();
template const ComponentType& ComponentType::Of<ProgressBar>();

}  // namespace engine
