#pragma once

#include <cstdint>
#include <string>

#include "ui/login/account_dropdown.h"
#include "ui/login/account_screen.h"

namespace game {

enum class E_LOGIN_MODE { ACCOUNT = 0, PHONE = 1 };

// Signs players in: with a code sent to their telephone, with name and password, or through another service.
class LoginCenterUI : public PhoneCodeScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Opens with empty fields for a telephone, or with the last account.
    void Open();
    void SetLoginMode(E_LOGIN_MODE mode);
    // Shows the account that was used last.
    void ChangeAccount();

    // Answers of the other services. The platform calls these functions by their names.
    void QQLoginCallBack(const std::string& text);  // "OPEN_ID~{JSON}"
    void WXLoginCallBack(const std::string& code);
    void TapTapLoginCallBack(const std::string& code);
    void TapTapPCLoginCallBack(const std::string& code);
    // Asks the user centre for half a minute whether the player has confirmed the sign-in in the browser.
    void WXLogin_Windows(const std::string& state);

    Widget<Button> btn_back, btn_login, btn_phone, btn_account, btn_register, btn_forget_pwd;
    Widget<Button> btn_wechat, btn_qq, btn_taptap;
    Widget<Toggle> toggle_agreement;
    Widget<Button> btn_user_agreement, btn_privicy;

    Widget<SceneObject> phone_go;
    Widget<InputField> input_phone, input_code;
    Widget<Button> btn_phone_code;

    Widget<SceneObject> account_go;
    Widget<InputField> input_account, input_pwd;
    Widget<Button> btn_eye_open, btn_eye_close;
    Widget<Button> btn_account_select;
    Widget<LoginAccountDropdown> accountDropdown;

  private:
    CodeFields Codes() const override { return {input_phone, input_code, btn_phone_code}; }
    PasswordField Password() const { return {input_pwd, btn_eye_open, btn_eye_close}; }
    void ListenToPlatform();
    void KeepAgreement(bool agreed);
    // Whether the player has accepted the agreement; if not, he is told.
    bool HasAgreed() const;

    void Login();
    void LoginWithPhone();
    void LoginWithAccount();
    void AskPlatform(const Widget<Button>& button, void (*ask)(std::string_view, std::string_view),
                     std::string_view method);
    void AskWX();
    LoginHttp::LoginCallBack SigningIn();
    void SignedIn(const RespLoginByAccount* reply);

    engine::Routine PollBrowser(std::string state);
    void BrowserAnswered(const RespLoginByAccount* reply);

    E_LOGIN_MODE login_mode_ = E_LOGIN_MODE::PHONE;
    bool awaits_browser_ = false;
    int64_t browser_poll_ = 0;  // the routine
};

}  // namespace game
