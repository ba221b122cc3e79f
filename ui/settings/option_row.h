#pragma once

#include <optional>
#include <string_view>

#include "app/services/setting_manager.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A setting that is on or off; of a sound, also how loud.
class OptionRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(Option option, std::string_view name, std::optional<Volume> volume = {});

    Widget<Text> name_text;
    Widget<engine::Slider> volume_slider;
    Widget<Toggle> option_toggle;

  private:
    void Change(bool on);
    void ChangeVolume(float value) { SettingManager::Instance().Change(*volume_, value); }

    Option option_ = Option::Count;
    std::optional<Volume> volume_;
};

}  // namespace game
