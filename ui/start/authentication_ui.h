#pragma once

#include "app/accounts/login_http.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Asks for the player's name and identity number, if the user centre requires them. Neither is ever logged.
class AuthenticationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Open();
    void Close();

    Widget<engine::InputField> txt_name, txt_identity_card;
    Widget<Button> btn_submit;
    Widget<Button> btn_other_account;  // the start screen leads to it

  private:
    void Submit();
    void Verified(const RespLoginByAccount* reply);

    bool can_click_ = true;  // no answer is awaited
};

}  // namespace game
