#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/ui_loading.h"
#include "ui/login/account_entries.h"
#include "ui/login/login_center_ui.h"
#include "ui/login/register_screens.h"

namespace game {

// The screens of an account, over the start screen. Decides which of them a player sees first.
class LoginUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // The first time a player whose last sign-in still counts is welcomed back, anybody else signs in. Later
    // it opens none of the screens: that's up to the caller.
    void Open();
    void OpenLoginCenter();
    void Close();

    // Of the kind of an account; unknown kinds leave the picture as it is.
    static void SetAccountIcon(const Widget<Picture>& image, int32_t type);

    // While the user centre has not answered.
    void ShowWaiting(bool waiting);
    // With an account that was made just now.
    void SignIn(const std::string& account, const std::string& pwd);
    // Back into the game without a password. Tells the player when that's not possible any more.
    void EnterWith(const LoginDBUserData& account);

    Widget<LoginCenterUI> loginCenter;
    Widget<LoginRegisterUI> loginRegister;
    Widget<LoginOneKeyRegisterUI> loginOneKeyRegister;
    Widget<LoginForgetPasswordUI> loginForget;
    Widget<LoginReturnGameUI> loginReturn;
    Widget<LoginSelectAccountUI> loginSelectAccount;
    Widget<UILoading> uiLoading;

  private:
    void WelcomeBack(const RespLoginByAccount* reply);
    void SignedIn(const RespLoginByAccount* reply);

    bool first_enter_ = true;
    bool checks_token_ = false;  // of the last account, to welcome its player back
};

}  // namespace game
