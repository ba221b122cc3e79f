#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_BindPhoneInfo;

// Connects a telephone to the account, by which the player can sign in, too. He gets a reward for it.
class BindPhoneUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_btn;
    Widget<SceneObject> bind_obj;  // while there is none
    Widget<engine::InputField> phone_input, code_input;
    Widget<Button> get_code_btn;
    Widget<Text> send_time_text;  // in its place, for a minute
    Widget<Button> bind_phone_btn;
    Widget<SceneObject> reward_obj;
    Widget<Text> reward_des_text;
    Widget<Button> receive_btn;

  private:
    void TakeInfo(const S2C_BindPhoneInfo& info);
    void GetCodeBtnOnClick();
    void BindPhoneBtnOnClick();
    void ReceiveRewardBtnOnClick();
    void ShowCodeTime();
    void ResetButton();
    // The typed number; empty if it can't be one, and then the player is told.
    std::string Phone() const;
};

}  // namespace game
