#pragma once

#include "engine/templates/view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// How full the device's battery is. Not seen where there is none.
class BatteryUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override { CancelCalls(); }

    void ShowBattery();

    Widget<SceneObject> battery_gob;
    Widget<Text> level_text;
    Widget<engine::ProgressBar> progress_bar;
    Widget<Picture> charging_gob;
};

}  // namespace game
