#pragma once

#include <string>

#include "app/accounts/login_http.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_GetGenCode;
struct S2C_Lobby_Error;

// Shows a code that proves for some seconds who owns this account. A new one follows by itself.
class SecurityTokenUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Text> code_text;
    Widget<ProgressBar> progress_bar_image;
    Widget<Button> copyButton;
    float count_down_limit = 30;  // seconds that are a full bar

  private:
    void Ask();
    void GetGenCode(const S2C_GetGenCode& code);
    void GetGenCodeError(const S2C_Lobby_Error& error);
    void CopyCode();

    std::string gen_code_;  // empty: none that is still good
    float left_time_ = 0;   // seconds until the next one is asked for; 0: none is
};

// Deletes the account and ends the game. The button only works after some seconds.
class LogoutUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Text> contentText;
    Widget<Button> cancelBtn, confirmBtn;

  private:
    void ShowTimer();
    void ConfirmOnClick();
    static void SendMsg();

    float timer_ = 0;  // seconds until it can be confirmed
};

}  // namespace game
