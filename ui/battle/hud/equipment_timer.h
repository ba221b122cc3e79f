#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Some perks change the items in the backpack every now and then: counts the last seconds before they do.
class EquipmentTimer : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    Widget<SceneObject> hykes_countdown_obj;
    Widget<Text> hykes_countdown_tip;
};

}  // namespace game
