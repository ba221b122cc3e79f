#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/ui_loading.h"
#include "ui/login/account_entries.h"
#include "ui/login/login_center_ui.h"
#include "ui/login/register_screens.h"

namespace game {

// Holds all screens of an account, over the start screen, and decides which of them a player sees first.
class LoginUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // At the first call, welcomes the player back if his last sign-in is still valid, else opens the sign-in.
    // Later calls open no screen: the caller does.
    void Open();
    void OpenLoginCenter();
    void Close();

    // Sets the icon for a kind of account; an unknown kind changes nothing.
    static void SetAccountIcon(const Widget<Picture>& image, int32_t type);

    // Shows that an answer of the user centre is awaited.
    void ShowWaiting(bool waiting);
    // Signs in with an account that has just been made.
    void SignIn(const std::string& account, const std::string& pwd);
    // Enters the game without a password. Tells the player when that isn't possible any more.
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
