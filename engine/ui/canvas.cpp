#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/graphic.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/touch_shape.h"

namespace engine {

namespace {

std::vector<Canvas*>& Shown() {
    static auto& shown = *new std::vector<Canvas*>;
    return shown;
}

}  // namespace

const std::vector<Canvas*>& Canvas::All() {
    return Shown();
}

void Canvas::OnCreate() {
    Object().GetOrAdd<Area>();
    Pointer::Current();
    KeyboardFocus::Current();
    FitScreen();
}

void Canvas::OnShow() {
    std::vector<Canvas*>& shown = Shown();
    shown.insert(std::find_if(shown.begin(), shown.end(),
                              [&](const Canvas* canvas) { return canvas->order_ > order_; }),
                 this);
    Runtime::Current().Plug(Phase::Layout, Bind<&Canvas::LayOut>(this));
    if (Display::Exists()) Display::Current().AddOverlay(order_, Bind<&Canvas::Draw>(this));
}

void Canvas::OnHide() {
    std::erase(Shown(), this);
    Runtime::Current().Unplug(Phase::Layout, Bind<&Canvas::LayOut>(this));
    if (Display::Exists()) Display::Current().RemoveOverlay(Bind<&Canvas::Draw>(this));
}

void Canvas::FitScreen() {
    Vec2 screen = reference;
    if (Display::Exists()) {
        const Host& host = Display::Current().Screen();
        screen = {static_cast<float>(host.Width()), static_cast<float>(host.Height())};
    }
    const float scale = std::min(screen.x / reference.x, screen.y / reference.y);
    const AreaLayout layout = {.position = screen / 2, .size = screen / scale};
    Area& area = *Area::Of(Object());
    if (scale == scale_ && area.Layout() == layout) return;
    scale_ = scale;
    Object().SetLocalScale({scale, scale, 1});
    area.SetLayout(layout);
}

void Canvas::LayOut() {
    FitScreen();
    if (listed_ == Object().Changes()) return;
    items_.clear();
    List(Object(), {});
    listed_ = Object().Changes();
}

void Canvas::List(SceneObject& object, Above above) {
    Area* area = Area::Of(object);
    if (area) {
        area->FitNow();
        area->Settle();
        above.shift += area->Shift() * scale_;
        above.opacity *= area->Opacity();
        const Vec2 size = area->Size();
        const Matrix& world = object.LocalToWorld();
        const Vec2 right = world.Direction({1, 0, 0}).XY();
        const float scale = Length(right);
        const Vec2 corner = world.Point(area->LocalRect().Min()).XY();
        const Rect upright = {corner.x, corner.y, size.x * scale, size.y * scale};
        const Placement placement = {
            .offset = corner + above.shift,
            .degrees = right.y == 0 && right.x >= 0
                           ? 0
                           : std::atan2(right.y, right.x) * 180 / std::numbers::pi_v<float>,
            .opacity = above.opacity,
            .clip = above.clip,
        };
        for (const auto& component : object.Components()) {
            if (!component->Enabled()) continue;
            if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
                items_.push_back({graphic, area, size, scale, upright, placement});
            } else if (auto* group = dynamic_cast<LayoutGroup*>(component.get())) {
                group->Arrange();
            }
        }
        if (area->Clips()) {
            // Around a list there is room for the ring of what is chosen.
            const float ring = object.Get<ScrollView>() ? 5 * scale : 0;
            above.clip = Intersection(above.clip, upright.Moved(above.shift).Grown(ring));
        }
    }
    for (SceneObject* child : object.Children()) {
        if (child->Visible()) List(*child, above);
    }
}

void Canvas::Draw(Painter& painter) {
    LayOut();
    for (Item& item : items_) {
        const PaintList& list = item.graphic->Painted(item.size, item.scale, scale_, item.placement.scale);
        painter.Draw(list, item.placement);
    }
}

void Canvas::ListAt(Vec2 point, std::vector<SceneObject*>& found) {
    LayOut();
    for (size_t i = items_.size(); i > 0; --i) {
        const Item& item = items_[i - 1];
        if (!item.graphic->BlocksTouches() || !item.placement.clip.Contains(point)) continue;
        SceneObject& object = item.area->Object();
        if (!found.empty() && found.back() == &object) continue;
        const bool turned = item.placement.degrees != 0;
        if (!(turned ? item.area->ContainsScreenPoint(point) : item.upright.Contains(point))) continue;
        const auto* shape = dynamic_cast<const TouchShape*>(item.graphic);
        if (!shape || shape->CatchesAt(point)) found.push_back(&object);
    }
}

}  // namespace engine
