#pragma once

#include <concepts>
#include <functional>
#include <vector>

#include "engine/core/guard.h"
#include "engine/ui/widget.h"

namespace game {

// The part of a RowPool that doesn't depend on the class of its rows.
class AnyRowPool {
  public:
    AnyRowPool() = default;
    // A copied screen makes rows of its own.
    AnyRowPool(const AnyRowPool&) {}
    AnyRowPool& operator=(const AnyRowPool&) = delete;

    int Count() const { return count_; }  // of the items that are shown

  protected:
    // Makes `count` rows of the template visible: new ones are made, those that are too many are hidden.
    void Prepare(const engine::Ref<engine::SceneObject>& original, size_t count);
    engine::SceneObject* At(size_t index) const;

  private:
    engine::Ref<engine::SceneObject> original_;
    std::vector<engine::Ref<engine::SceneObject>> rows_;
    int count_ = 0;
};

// A few rows for a few items: copies of a template, where that stands. They are used again, and hidden when
// there are fewer items. For many, or what is pulled, take a list (ui/lists/list_adapter.h).
//
//     engine::Template<SkillRow> skill_template;       // a field of the screen
//     RowPool<SkillRow> skills_;
//
//     skills_.Show(skill_template, hero.skills, &SkillRow::SetData);
//
// A row has held another item before, so draw all of it: ExpectNothingLeft tests that.
template <class Row>
class RowPool : public AnyRowPool {
  public:
    // Calls draw(row, item) or draw(row, item, index) for each item.
    template <class Items, class Draw>
    void Show(const engine::Widget<Row>& original, const Items& items, Draw draw) {
        Prepare(ObjectOf(original), std::size(items));
        size_t index = 0;
        for (const auto& item : items) {
            const engine::Widget<Row> row = (*this)[static_cast<int>(index)];
            if (row) {
                engine::Guard("row", [&] {
                    if constexpr (std::invocable<Draw&, Row&, decltype(item), int>) {
                        std::invoke(draw, *row, item, static_cast<int>(index));
                    } else {
                        std::invoke(draw, *row, item);
                    }
                });
            }
            ++index;
        }
    }
    void Clear() { Prepare({}, 0); }

    // The row of an item; absent when there is no such item.
    engine::Widget<Row> operator[](int index) const {
        engine::SceneObject* object =
            index >= 0 && index < Count() ? At(static_cast<size_t>(index)) : nullptr;
        if constexpr (std::same_as<Row, engine::SceneObject>) {
            return object;
        } else {
            return object ? object->Get<Row>() : nullptr;
        }
    }

  private:
    static engine::Ref<engine::SceneObject> ObjectOf(const engine::Widget<Row>& widget) {
        if constexpr (std::same_as<Row, engine::SceneObject>) {
            return widget;
        } else {
            return widget ? &widget->Object() : nullptr;
        }
    }
};

}  // namespace game
