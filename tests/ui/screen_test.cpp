#include "tests/ui/screen_test.h"

#include <vector>

#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"

namespace game {
namespace {

using engine::Control;
using engine::Rect;
using engine::SceneObject;
using engine::Vec2;

Rect PlaceOnScreen(const SceneObject& object) {
    return engine::Area::Of(object)->ScreenRect();
}
bool Holds(const Rect& area, const Rect& other) {
    return area.Contains(other.Min()) && area.Contains(other.Max());
}

// What keeps a touch of this pixel from a button that is seen there, and does nothing with it: a picture or a
// bar that stands on the button, or the empty part of a list in front of it. Null without one.
const SceneObject* TouchThief(const SceneObject& button, Vec2 pixel) {
    const std::vector<SceneObject*> hits = engine::Pointer::HitsAt(pixel);
    for (const SceneObject* hit : hits) {
        if (hit->IsBelow(button)) return hit == hits.front() ? nullptr : hits.front();
        const bool hides_it =
            !hit->Get<engine::ScrollView>() && !Holds(PlaceOnScreen(button).Grown(1), PlaceOnScreen(*hit));
        if (hides_it || hit->GetAbove<Control>()) return nullptr;
    }
    return nullptr;
}

const SceneObject* TouchThief(const SceneObject& button) {
    const Rect area = PlaceOnScreen(button);
    for (const float x : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
        for (const float y : {0.2f, 0.5f, 0.8f}) {
            const Vec2 pixel = area.Min() + Vec2{area.width * x, area.height * y};
            if (const SceneObject* thief = TouchThief(button, pixel)) return thief;
        }
    }
    return nullptr;
}

// All buttons that are seen, from this object down.
void ExpectTouchable(const SceneObject& object) {
    // One that fills the screen closes the window that lies on it.
    constexpr Rect most = {100, 100, 1080, 520};
    const auto* control = object.Get<Control>();
    if (control && control->Visible() && control->Interactable() && !Holds(PlaceOnScreen(object), most)) {
        const SceneObject* thief = TouchThief(object);
        EXPECT_FALSE(thief) << thief->Path() << "\nkeeps touches from\n" << object.Path();
    }
    for (const SceneObject* child : object.Children()) {
        if (child->Visible()) ExpectTouchable(*child);
    }
}

}  // namespace

void ScreenTest::Press(const engine::Ref<engine::Button>& button) {
    runtime.Frame();
    ASSERT_TRUE(button && button->Visible());
    const SceneObject& object = button->Object();
    const std::vector<SceneObject*> hits = engine::Pointer::HitsAt(PixelOf(object));
    ASSERT_TRUE(!hits.empty() && hits.front()->IsBelow(object))
        << "a touch of\n"
        << object.Path() << "\nreaches\n"
        << (hits.empty() ? "nothing" : hits.front()->Path());
    TapCalmly(PixelOf(object));
}

void ScreenTest::TearDown() {
    for (const engine::Canvas* canvas : engine::Canvas::All()) ExpectTouchable(canvas->Object());
}

}  // namespace game
