#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_BindPhoneInfo;

// The account gets a telephone by which its player can sign in, and he a reward for it.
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
    // The number that is typed, or nothing when it can't be one: the player is told.
    std::string Phone() const;
};

}  // namespace game
