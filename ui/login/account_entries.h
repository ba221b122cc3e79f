#pragma once

#include "ui/login/account_dropdown.h"
#include "ui/login/account_screen.h"

namespace game {

// Welcomes a player back, and enters the game after five seconds.
class LoginReturnGameUI : public AccountScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void SetAccountInfo(const LoginDBUserData& account);

    Widget<Button> btn_close, btn_switch_account, btn_enter_game;
    Widget<Picture> img_account;
    Widget<Text> text_account, text_timer;

  private:
    void ShowTimer();
    void EnterGame();

    LoginDBUserData lastUserData_;
    float timer_ = 0;
};

// The player chooses one of the accounts that this device knows.
class LoginSelectAccountUI : public AccountScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void ChangeAccount();

    Widget<Button> btn_close, btn_dropdown, btn_login, btn_other_login;
    Widget<Picture> img_account;
    Widget<Text> input_account;  // chosen from the list
    Widget<LoginAccountDropdown> accountDropdown;

  private:
    void Login();
};

}  // namespace game
