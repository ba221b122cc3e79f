#pragma once

#include <concepts>
#include <initializer_list>

#include "engine/ui/widget.h"

namespace game {

struct StackRow {
    StackRow(const engine::Widget<engine::SceneObject>& row) : object(row) {}
    template <std::derived_from<engine::Component> T>
    StackRow(const engine::Widget<T>& row) {
        if (row) object = engine::Ref(row->Object());
    }

    engine::Ref<engine::SceneObject> object;
};

// Puts what is visible of these rows below each other, from so far below the upper edge of the card that they
// lie in, and makes the card as high as they need.
void StackInCard(const engine::Widget<engine::SceneObject>& card, float from,
                 std::initializer_list<StackRow> rows);

}  // namespace game
