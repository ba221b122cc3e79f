#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

// All components of this type that are seen below an object, in the order of the tree.
template <class Row>
std::vector<Row*> RowsIn(const engine::SceneObject& object) {
    std::vector<Row*> rows;
    for (const engine::SceneObject* child : object.Children()) {
        Row* row = child->Get<Row>();
        if (row && row->Visible()) rows.push_back(row);
        for (Row* below : RowsIn<Row>(*child)) rows.push_back(below);
    }
    return rows;
}

// The first of them that matches.
template <class Row>
Row* RowIn(
    const engine::SceneObject& object,
    const std::function<bool(const Row&)>& matches = [](const Row&) { return true; }) {
    for (Row* row : RowsIn<Row>(object)) {
        if (matches(*row)) return row;
    }
    return nullptr;
}

}  // namespace game
