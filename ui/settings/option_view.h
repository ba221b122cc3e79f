#pragma once

#include <array>
#include <utility>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/settings/option_rows.h"

namespace game {

class OptionWindow;

// Shows whether an option is on. The row around it takes the touch.
class OptionSwitch final : public engine::Graphic {
  public:
    void SetOn(bool is_on) {
        if (std::exchange(is_on_, is_on) != is_on) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    bool is_on_ = false;
};

// An option in the windows of settings, with the controls for its kind.
class OptionView : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const OptionRow* row);

    Widget<Button> row_button;  // all of it, behind the others
    Widget<Text> name_text, note_text;
    Widget<SceneObject> choices_gob;
    std::array<Widget<Button>, 3> choice_buttons;
    Widget<engine::Slider> volume_slider;
    Widget<Text> volume_text;
    Widget<OptionSwitch> on_switch;
    Widget<Text> state_text;  // of what it leads to, or what can't be changed here
    Widget<Picture> more_icon;
    Widget<OptionWindow> window;  // around it

  private:
    bool IsFixed() const;
    void Press();
    void Choose(int32_t value);
    void ChooseNth(size_t choice);
    void ChangeVolume(float value);
    void ShowChoices(int32_t value);
    void ShowVolume();

    const OptionRow* row_ = nullptr;
};
struct OptionListAdapter : ListOf<const OptionRow*, OptionView> {};

}  // namespace game
