#pragma once

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Tries the buffs of battles without a battle: how they add up, and when they end. Only for developers.
class BuffManagerTest : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    Widget<engine::InputField> buffType, buffValue, duration, override_id;
    Widget<Button> add_button, remove_source_button, remove_target_button;
    Widget<Text> frame_text, totals_text;

  private:
    void AddBuff();

    double due_ = 0;  // frames of a battle
};

}  // namespace game
