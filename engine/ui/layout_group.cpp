#include "engine/ui/layout_group.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"

namespace engine {

std::vector<Area*> LayoutGroup::VisibleChildren() const {
    std::vector<Area*> areas;
    for (const SceneObject* child : Object().Children()) {
        Area* area = child->Active() ? Area::Of(*child) : nullptr;
        if (area) areas.push_back(area);
    }
    return areas;
}

void LayoutGroup::Place(Area& child, Vec2 corner, Vec2 size) {
    const Vec2 pivot = child.Pivot();
    child.SetLayout({.anchor_min = {0, 1},
                     .anchor_max = {0, 1},
                     .pivot = pivot,
                     .position = {corner.x + size.x * pivot.x, -corner.y - size.y * (1 - pivot.y)},
                     .size = size});
}

std::vector<Area*> Stack::Seen() const {
    std::vector<Area*> areas = VisibleChildren();
    std::erase_if(areas, [](const Area* area) {
        const SceneObject& child = area->Object();
        const auto* own = child.Get<Graphic>();
        return child.ChildCount() > 0 && !(own && own->Enabled()) &&
               std::none_of(child.Children().begin(), child.Children().end(),
                            [](const SceneObject* part) { return part->Active(); });
    });
    return areas;
}

void Stack::Arrange() {
    const Vec2 own = Area::Of(Object())->Size();
    Vec2 corner = {padding.left, padding.top};
    for (Area* child : Seen()) {
        const bool down = direction_ == Direction::Down;
        Vec2 size = child->Size();
        if (stretch && down) size.x = own.x - padding.left - padding.right;
        if (stretch && !down) size.y = own.y - padding.top - padding.bottom;
        Place(*child, corner, size);
        if (child->Fits()) {
            child->FitNow();
            size = child->Size();
            Place(*child, corner, size);
        }
        (down ? corner.y : corner.x) += (down ? size.y : size.x) + spacing;
    }
}

Vec2 Stack::NaturalSize(float) {
    Arrange();
    Vec2 along;  // the sum of the sizes, and the largest one
    Vec2 largest;
    const std::vector<Area*> children = Seen();
    for (const Area* child : children) {
        const Vec2 size = child->Size();
        along += size;
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    }
    const float gaps = spacing * static_cast<float>(std::max<size_t>(children.size(), 1) - 1);
    const Vec2 content =
        direction_ == Direction::Down ? Vec2{largest.x, along.y + gaps} : Vec2{along.x + gaps, largest.y};
    return content + Vec2{padding.left + padding.right, padding.top + padding.bottom};
}

int Grid::ColumnsIn(float width) const {
    if (columns > 0) return columns;
    if (!std::isfinite(width)) return std::max(1, static_cast<int>(VisibleChildren().size()));
    const float room = width - padding.left - padding.right + spacing;
    return std::max(1, static_cast<int>(room / (cell_.x + spacing)));
}

void Grid::Arrange() {
    const int in_row = ColumnsIn(Area::Of(Object())->Size().x);
    int index = 0;
    for (Area* child : VisibleChildren()) {
        const Vec2 place = {static_cast<float>(index % in_row), static_cast<float>(index / in_row)};
        Place(*child, Vec2{padding.left, padding.top} + place * (cell_ + Vec2{spacing, spacing}), cell_);
        ++index;
    }
}

Vec2 Grid::NaturalSize(float width) {
    const int count = static_cast<int>(VisibleChildren().size());
    const int in_row = ColumnsIn(width);
    const Vec2 cells = {static_cast<float>(std::min(count, in_row)),
                        static_cast<float>((count + in_row - 1) / in_row)};
    const Vec2 gaps = {std::max(0.0f, cells.x - 1), std::max(0.0f, cells.y - 1)};
    return cells * cell_ + gaps * spacing + Vec2{padding.left + padding.right, padding.top + padding.bottom};
}

}  // namespace engine
