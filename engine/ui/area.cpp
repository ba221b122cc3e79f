#include "engine/ui/area.h"

#include <limits>

#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// What tells the size of an object; null when it has none of its own.
Measured* MeasuredPart(const SceneObject& object) {
    auto* first = object.Get<Measured>();
    if (!first || dynamic_cast<Component&>(*first).Enabled()) return first;
    for (const auto& component : object.Components()) {
        auto* other = dynamic_cast<Measured*>(component.get());
        if (other && component->Enabled()) return other;
    }
    return nullptr;
}

}  // namespace

AreaLayout AreaLayout::Fill(float left, float top, float right, float bottom) {
    return {.anchor_min = {0, 0},
            .anchor_max = {1, 1},
            .position = {(left - right) / 2, (bottom - top) / 2},
            .size = {-left - right, -top - bottom}};
}

AreaLayout AreaLayout::At(float x, float y, float width, float height) {
    return {.anchor_min = {0, 1},
            .anchor_max = {0, 1},
            .position = {x + width / 2, -y - height / 2},
            .size = {width, height}};
}

AreaLayout AreaLayout::Shortened(float by) const {
    AreaLayout layout = *this;
    layout.size.y -= by;
    layout.position.y += by * (1 - pivot.y);
    return layout;
}

Area* Area::Of(const SceneObject& object) {
    static const ComponentType& type = ComponentType::Of<Area>();
    for (const auto& component : object.Components()) {
        if (&component->Type() == &type) return static_cast<Area*>(component.get());
    }
    return nullptr;
}

Vec2 Area::ParentSize() const {
    const SceneObject* parent = Attached() ? Object().Parent() : nullptr;
    const Area* area = parent ? Of(*parent) : nullptr;
    return area ? area->Size() : Vec2();
}

// Relative to the parent's pivot.
Vec2 Area::AnchorPoint() const {
    const SceneObject* parent = Object().Parent();
    const Area* area = parent ? Of(*parent) : nullptr;
    if (!area) return {};
    const Vec2 share = layout_.anchor_min + (layout_.anchor_max - layout_.anchor_min) * layout_.pivot;
    return area->Size() * (share - area->Pivot());
}

AreaLayout Area::Layout() const {
    AreaLayout layout = layout_;
    if (Attached()) {
        const Vec2 now = Object().LocalPosition().XY();
        if (now != settled_) layout.position = now - AnchorPoint();
    }
    return layout;
}

void Area::SetLayout(const AreaLayout& layout) {
    if (layout == Layout()) return;
    layout_ = layout;
    if (!Attached()) return;
    settled_ = Object().LocalPosition().XY();
    Settle();
    Changed();
}

void Area::Settle() {
    layout_ = Layout();
    settled_ = AnchorPoint() + layout_.position;
    const Vec3 now = Object().LocalPosition();
    if (settled_ != now.XY()) Object().SetLocalPosition({settled_, now.z});
}

void Area::SetPosition(Vec2 position) {
    AreaLayout layout = Layout();
    layout.position = position;
    SetLayout(layout);
}

Vec2 Area::Size() const {
    const Vec2 span = layout_.anchor_max - layout_.anchor_min;
    return span == Vec2() ? layout_.size : ParentSize() * span + layout_.size;
}

void Area::SetSize(Vec2 size) {
    AreaLayout layout = Layout();
    layout.size += size - Size();
    SetLayout(layout);
}

Rect Area::LocalRect() const {
    const Vec2 size = Size();
    const Vec2 corner = -(size * layout_.pivot);
    return {corner.x, corner.y, size.x, size.y};
}

Rect Area::ScreenRect() const {
    const Rect local = LocalRect();
    const float scale = Length(Object().LocalToWorld().Direction({1, 0, 0}));
    const Vec2 pivot = Object().Position().XY();
    return RectBetween(pivot + local.Min() * scale, pivot + local.Max() * scale);
}

bool Area::ContainsScreenPoint(Vec2 point) const {
    // One scaled to nothing has no inside.
    return ScreenRect().width > 0 && LocalRect().Contains(Object().ToLocal(point).XY());
}

void Area::SetFit(Fit fit) {
    fit_ = fit;
    Changed();
}

void Area::FitNow() {
    if (fit_ == Fit::Neither) return;
    Measured* const content = MeasuredPart(Object());
    if (!content) return;
    Vec2 size = Size();
    const bool free_width = fit_ != Fit::Height;
    const Vec2 natural = content->NaturalSize(free_width ? std::numeric_limits<float>::infinity() : size.x);
    if (free_width) size.x = natural.x;
    if (fit_ != Fit::Width) size.y = natural.y;
    SetSize(size);
}

void Area::SetClips(bool clips) {
    clips_ = clips;
    Changed();
}

void Area::SetOpacity(float opacity) {
    if (std::exchange(opacity_, opacity) != opacity) Changed();
}

void Area::SetShift(Vec2 shift) {
    if (std::exchange(shift_, shift) != shift) Changed();
}

void Area::Changed() {
    if (Attached()) Object().NoteChange();
}

template const ComponentType& ComponentType::Of<Area>();

}  // namespace engine
