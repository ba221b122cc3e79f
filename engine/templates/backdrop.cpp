/*
 * Draws what lies behind a screen or window, and moves the screen in front of its siblings when it
 * is shown. Paint picks a dim layer, the painting, or a plain sky as long as there is no picture.
 * A click that hits a dim backdrop itself is passed on to the button that closes the window, which
 * is found by its name.
 */
#include "engine/templates/backdrop.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/captions.h"
#include "engine/templates/default_look.h"
#include "engine/templates/form_layout.h"
#include "engine/ui/control.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"

namespace engine {

namespace {

constexpr float smallest = 0.96f;  // a window that opens

// Null without one.
Button* WayOut(const SceneObject& window) {
    // Depth first, so the first fitting button in child order wins. An inactive child is skipped
    // with all below it.
    for (SceneObject* child : window.Children()) {
        if (!child->Active()) continue;
        auto* button = child->Get<Button>();
        if (button && button->Interactable() && button->CurrentStyle() != Button::Style::Main &&
            Closes(WordsOfName(child->Name())))
            return button;
        if (Button* found = WayOut(*child)) return found;
    }
    return nullptr;
}

}  // namespace

void PutInFront(SceneObject& object) {
    object.MoveToFront();
    // Listed before they move, since MoveToFront changes the order of the siblings. The highest
    // order moves last and so ends up foremost; equal ones keep their order.
    std::vector<StaysInFront*> others;
    for (const SceneObject* sibling : object.Parent()->Children()) {
        if (auto* other = sibling->Get<StaysInFront>()) others.push_back(other);
    }
    std::stable_sort(others.begin(), others.end(),
                     [](const auto* a, const auto* b) { return a->order < b->order; });
    for (StaysInFront* other : others) other->Object().MoveToFront();
}

void Backdrop::OnShow() {
    if (style_ == Style::Dim) ComeIn();
    // The picture can arrive when the backdrop is gone, hence the check of self.
    painting_.Want([self = Ref(this)] {
        if (self) self->Repaint();
    });
    // With all that exists to hold it, up to the canvas, another screen or what is scrolled. What has its
    // place in a row stays there.
    for (SceneObject* object = &Object(); object->Parent(); object = object->Parent()) {
        if (object->Get<FormItem>() || object->Parent()->Get<ScrollView>()) return;
        // Moved before the test below, so a screen inside another backdrop comes to the front
        // there, while the outer one stays where it is.
        PutInFront(*object);
        if (object->Parent()->Get<Backdrop>()) return;
    }
}

void Backdrop::ComeIn() {
    constexpr float seconds = 0.15f;
    Area& area = *Area::Of(Object());
    area.SetOpacity(0);
    PlayTween(FadeTo(area, 1, seconds));
    Object().SetLocalScale({smallest, smallest, 1});
    PlayTween(ScaleTo(Object(), {1, 1, 1}, seconds).Ease(easing::OutCubic));
}

void Backdrop::OnPointer(const PointerEvent& event) {
    if (event.hit != &Object()) return;  // but the window
    // Without such a button nothing happens and the window stays.
    if (const Button* way_out = WayOut(Object())) Pointer::Send(way_out->Object(), event);
}

void Backdrop::Paint(const Sheet& sheet) {
    // At scale 0.96 a width of 1000 covers 960. With 20.8 more on both sides it is 1041.7, and
    // 0.96 of that is 1000.
    if (style_ == Style::Dim) {
        // A dim backdrop reaches the edges also while it still grows.
        const Rect area = sheet.area.Grown(sheet.area.width * (1 / smallest - 1) / 2);
        sheet.list.Box(area, {Hex(0x0a101a, 0.78f), Hex(0x0c1418, 0.7f)});
        return;
    }
    if (painting_.Picture()) return PaintLandscape(sheet, painting_);
    const auto [width, height] = sheet.area.Size();
    const float middle = std::round(height * 0.45f);
    const float low = std::round(height * 0.18f);
    // Neighbouring bands share the colour where they meet, so no edge shows. At a height of 1000
    // they meet at 450 and 180, counted from below.
    sheet.list.Box({0, middle, width, height - middle}, {Hex(0x132238), Hex(0x274a68)});
    sheet.list.Box({0, low, width, middle - low}, {Hex(0x274a68), Hex(0x3b6a63)});
    sheet.list.Box({0, 0, width, low}, {Hex(0x3b6a63), Hex(0x24444a)});
}

void PaintLandscape(const Sheet& sheet, const Painting& painting) {
    const auto [width, height] = sheet.area.Size();
    sheet.list.Picture(painting.Picture(), sheet.area, {.part = painting.PartFor(sheet.area.Size())});
    const float top = std::round(height * 0.7f);
    const float low = std::round(height * 0.4f);
    // Drawn after the picture to lie over it. Between 0.4 and 0.7 of the height the picture stays
    // as it is.
    sheet.list.Box({0, top, width, height - top}, {Hex(0x0d1420, 0.65f), Hex(0x0d1420, 0)});
    sheet.list.Box({0, 0, width, low}, {Hex(0x0d1420, 0), Hex(0x0d1420, 0.85f)});
}

void WindowFrame::Paint(const Sheet& sheet) {
    const Rect& area = sheet.area;
    const float line = sheet.Line(1);
    sheet.list.Shadow(area, sheet.Size(12), {.offset = {0, -sheet.Size(8)}, .blur = sheet.Size(24)});
    sheet.list.Box(area, {Hex(0x1e2f49), Hex(0x152236), sheet.Size(12), Hex(0x3a5880), line});
    sheet.list.Box({line, area.height - std::round(sheet.Size(64)), area.width - 2 * line, line}, look::line);
}

}  // namespace engine
