#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Short messages that rise and are gone. Some of them are warnings, which can be heard.
class MainTipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Shows a tip for so many seconds.
    void ShowTipLabel(const std::string& value, float show_time = 1);

    engine::Template<SceneObject> general_tip;

  private:
    SceneObject& TakeLabel();

    std::vector<engine::Ref<SceneObject>> idle_;
    engine::Ref<SceneObject> latest_;
    int64_t rising_ = 0;  // the movement of the last one
};

}  // namespace game
