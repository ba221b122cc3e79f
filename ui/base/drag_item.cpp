#include "ui/base/drag_item.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/core/guard.h"
#include "engine/templates/view.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list_view.h"
#include "ui/base/long_press.h"

namespace game {

using engine::Pointer;
using engine::PointerStep;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

Ref<DragItem> latest;

// The outermost screen that the widget is on: hiding that ends the drag, hiding a panel of it doesn't.
SceneObject& ScreenOf(SceneObject& object) {
    SceneObject* screen = nullptr;
    SceneObject* above = &object;
    while (above->Parent() && !above->Get<engine::Canvas>()) {
        above = above->Parent();
        if (above->Get<engine::View>() && !above->Get<engine::Canvas>()) screen = above;
    }
    return screen ? *screen : *above;
}

// Where the widget was. Put back there, it isn't dropped on what lies behind, as long as that place is seen.
class Place final : public engine::Graphic {
    void Paint(const engine::Sheet&) override {}
};

void ListCovers(const SceneObject& object, std::vector<Ref<engine::Graphic>>& covers) {
    for (const auto& component : object.Components()) {
        auto* graphic = dynamic_cast<engine::Graphic*>(component.get());
        if (graphic && graphic->BlocksTouches()) covers.push_back(graphic);
    }
    for (const SceneObject* child : object.Children()) ListCovers(*child, covers);
}

// The list around the widget that such a pull moves; null without one. Off: degrees.
engine::ListView* ListAlong(const SceneObject& object, Vec2 way, float most_off) {
    auto* list = object.GetAbove<engine::ListView>();
    if (!list || !list->Movable()) return nullptr;
    // A row has the field beside it, where the pull may lead once the row can't follow.
    if (list->Vertical() ? list->Fits() : !list->CanFollow(way)) return nullptr;
    if (list->Vertical()) std::swap(way.x, way.y);
    constexpr float right_angle = 90;
    const float off =
        std::atan2(std::abs(way.y), std::abs(way.x)) * right_angle / std::numbers::pi_v<float> * 2;
    return off < most_off ? list : nullptr;
}

}  // namespace

bool DragItem::IsDragging() {
    return latest && latest->dragging_;
}

bool DragItem::Wants(PointerStep step) const {
    switch (step) {
        case PointerStep::Click:
            return static_cast<bool>(OnTap);
        case PointerStep::BeginDrag:
        case PointerStep::Drag:
        case PointerStep::EndDrag:
            return true;
        default:
            return false;
    }
}

void DragItem::OnPointer(const engine::PointerEvent& event) {
    switch (event.step) {
        case PointerStep::Click:
            OnTap();
            break;
        case PointerStep::BeginDrag:
            if (auto* list = ListAlong(Object(), event.position - event.pressed_at, list_angle)) {
                Pointer::Current().PassDragTo(list->Object());
                break;
            }
            // The pointer doesn't tap it, whatever becomes of the pull.
            Pointer::Current().Forget(Object());
            stays_ = MayLift && !MayLift();
            if (stays_) break;
            Lift(event.pressed_at);
            Follow(event);
            break;
        case PointerStep::Drag:
            Follow(event);
            break;
        case PointerStep::EndDrag:
            if (std::exchange(stays_, false)) return BeTapped(event);
            Follow(event);
            if (dragging_ && !may_drop_) return BeTapped(event);
            TellOver();
            if (dragging_ && OnDrop) engine::Guard("drop", [&] { OnDrop(point_); });
            End();
            break;
        default:
            break;
    }
}

void DragItem::BeTapped(engine::PointerEvent event) {
    const Ref<DragItem> alive = this;
    End();
    SceneObject* meant = alive ? Pointer::HitOf(Object(), event.pressed_at) : nullptr;
    const auto* press = meant ? meant->GetAbove<LongPress>() : nullptr;
    const bool was_long = press && press->held && !press->clicks_too && event.held >= press->after;
    if (was_long && !press->HasTakenPress()) press->held();  // it had strayed
    event.step = PointerStep::Click;
    if (meant && !was_long) Pointer::Send(*meant, event);
}

void DragItem::OnStep() {
    if (!dragging_) return;
    if (!Pointer::Current().Drags(Object())) return End();
    // What lies under a pointer that rests may change.
    TellOver();
}

void DragItem::Cancel() {
    stays_ = false;
    End();
}

void DragItem::OnHide() {
    Cancel();
}

void DragItem::Lift(Vec2 pressed_at) {
    SceneObject& object = Object();
    SceneObject* home = object.Parent();
    auto& area = object.GetOrAdd<engine::Area>();
    dragging_ = true;
    may_drop_ = false;
    latest = this;
    grip_ = object.Position().XY() - pressed_at;
    if (!home) return;

    SceneObject& place = SceneObject::Make("place", *home);
    place.Add<engine::Area>(area.Layout());
    place.Add<Place>();
    place.SetLocalScale(object.LocalScale());
    place.SetLocalRotation(object.LocalRotation());
    place.SetSiblingIndex(object.SiblingIndex());
    place_ = place;

    const engine::AreaLayout loose = {.pivot = area.Pivot(), .size = area.Size()};
    SceneObject& layer = SceneObject::Make("dragged", ScreenOf(object));
    layer.Add<engine::Area>(engine::AreaLayout::Fill());
    layer_ = layer;
    object.SetParent(&layer, engine::Keep::WorldPlacement);
    area.SetLayout(loose);
    ListCovers(object, covers_);
    for (const auto& cover : covers_) cover->SetBlocksTouches(false);
}

void DragItem::Follow(const engine::PointerEvent& event) {
    if (!dragging_) return;
    point_ = event.position;
    const auto* canvas = Object().GetAbove<engine::Canvas>();
    const float way = Distance(event.pressed_at, point_) / (canvas ? canvas->Scale() : 1);
    may_drop_ |= way >= drop_distance;
    Object().SetPosition({point_ + grip_, Object().Position().z});
}

void DragItem::TellOver() {
    if (layer_ && !place_) return End();  // the card that it belongs to is gone
    if (dragging_ && OnOver) engine::Guard("drag", [&] { OnOver(point_); });
}

void DragItem::End() {
    if (!std::exchange(dragging_, false)) return;
    engine::Guard("end of a drag", [&] { GoHome(); });
    if (const engine::Callback<void()> then = OnEnd) then();
}

void DragItem::GoHome() {
    SceneObject& object = Object();
    for (const auto& cover : std::exchange(covers_, {})) {
        if (cover) cover->SetBlocksTouches(true);
    }
    const Ref<SceneObject> place = std::exchange(place_, nullptr);
    const Ref<SceneObject> layer = std::exchange(layer_, nullptr);
    if (place && !place->Parent()->Dying() && !object.Dying()) {
        object.SetParent(place->Parent());
        object.SetSiblingIndex(place->SiblingIndex());
        object.SetLocalScale(place->LocalScale());
        object.SetLocalRotation(place->LocalRotation());
        engine::Area::Of(object)->SetLayout(engine::Area::Of(*place)->Layout());
    } else if (layer) {
        object.Destroy();  // with its home
    }
    if (place) place->DestroyNow();
    if (layer) layer->Destroy();
}

}  // namespace game
