#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The player edits the text about himself on his page.
class MessageBoardUpdateUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::string& introduction);
    void Close() { Object().SetActive(false); }

    int32_t MaxNum = 20;  // in UTF-16 units

    Widget<engine::InputField> input_message;
    Widget<Text> numText;
    Widget<Button> btn_close, btn_ok;

  private:
    void inputEndValue(const std::string& value);
    void ModifOk();
    void Modifyed(const std::string& text);
};

}  // namespace game
