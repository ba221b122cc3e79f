#pragma once

#include "engine/templates/view.h"
#include "engine/ui/widget.h"

namespace game {

// What else a graphic can paint with: a section of the shared pieces.
class ShapesSection final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    engine::Widget<engine::SceneObject> sheet_gob;
};

}  // namespace game
