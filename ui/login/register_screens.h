#pragma once

#include <string>
#include <string_view>

#include "ui/login/account_screen.h"

namespace game {

struct LoginUtils {
    // Whether the text has only A to Z, a to z and 0 to 9, and isn't empty.
    static bool isNumOrAlp(std::string_view text);
};

// Makes an account, with a name and password that the player chooses or the user centre makes up.
class LoginRegisterUI : public AccountScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void ShowPassword(bool show);

    Widget<Button> btn_close, btn_register, btn_auto_register;
    Widget<InputField> input_account, input_pwd, input_pwd_again;
    Widget<Button> btn_eye_open1, btn_eye_close1, btn_eye_open2, btn_eye_close2;
    Widget<Toggle> toggle_agreement;
    Widget<Button> btn_user_agreement, btn_privicy;

  private:
    // What is wrong with the name or the password; empty if nothing is.
    static std::string ProblemWith(const std::string& account, const std::string& pwd,
                                   const std::string& again);
    void Register();
    void AutoRegister();
};

// Sets a new password for the account of a telephone. The number is the account's name.
class LoginForgetPasswordUI : public PhoneCodeScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();

    Widget<Button> btn_close, btn_login;
    Widget<InputField> input_account, input_code, input_pwd;
    Widget<Button> btn_code, btn_eye_open, btn_eye_close;

  private:
    CodeFields Codes() const override { return {input_account, input_code, btn_code}; }
    PasswordField Password() const { return {input_pwd, btn_eye_open, btn_eye_close}; }
    void Reset();
    void SetPassword(const RespLoginByAccount* reply);
};

// Shows the account that the user centre has made up, and enters the game with it.
class LoginOneKeyRegisterUI : public AccountScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::string& account, const std::string& pwd);

    Widget<Button> btn_close;
    Widget<Text> text_account, text_key;
    Widget<Button> btn_enter_game;

  private:
    void EnterGame();

    std::string account_;
    std::string pwd_;
};

}  // namespace game
