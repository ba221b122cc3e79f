#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Some perks change what lies in the backpack every now and then: the last seconds before they do so again.
class EquipmentTimer : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    Widget<SceneObject> hykes_countdown_obj;
    Widget<Text> hykes_countdown_tip;
};

}  // namespace game
