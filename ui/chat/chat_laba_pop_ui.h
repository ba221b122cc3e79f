#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

// Sends a line to everybody on the server, which costs a trumpet.
class ChatLabaPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();

    Widget<Text> res_text;  // how many trumpets he has
    Widget<engine::InputField> msg_text;
    Widget<Text> text_num;  // how long it is
    Widget<Button> btn_cancel, btn_ok;

  private:
    void Close() { Object().SetActive(false); }
    void CountAgain();
    void InputEndValue(const std::string& typed);
    void OkClick();
    void GetHornData(const S2C_Lobby_Error& answer);

    std::string curValue_;
    int32_t owned_ = 0;  // trumpets
};

}  // namespace game
