#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "app/accounts/login_http.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

class LoginUI;

using engine::InputField;

// Base of the screens on which players sign in at the user centre. LoginUI holds them.
class AccountScreen : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    // Hides it.
    void Init(LoginUI& login_ui);
    void Close();

    // Who is signed in goes on to the game, or shows an identity card first if the user centre asks for it.
    static void Enter(const RespLoginByAccount& reply);

    Widget<LoginUI> loginUI;

  protected:
    // What the player has to do first.
    static void ShowError(const std::string& text);
    static void ShowErrorOf(std::string_view key);

    // Switches the button of a request off for a moment, so that nobody sends it twice.
    void Pause(const Widget<Button>& button, float seconds = 1);
    // Until the answer of the user centre, players see that something goes on, and touch nothing.
    template <class Reply>
    LoginHttp::CallBack<Reply> Awaiting(LoginHttp::CallBack<Reply> answered) {
        ShowWaiting(true);
        return [self = engine::Ref<AccountScreen>(this), answered = std::move(answered)](const Reply* reply) {
            if (!self) return;
            self->ShowWaiting(false);
            answered(reply);
        };
    }

    // A password that the player can look at: one of the two buttons is there, to hide or to show it.
    struct PasswordField {
        const Widget<InputField>& input;
        const Widget<Button>& btn_hide;
        const Widget<Button>& btn_show;

        void Show(bool readable) const;
    };
    static std::string Trimmed(const Widget<InputField>& input) { return input->Trimmed(); }

  private:
    void ShowWaiting(bool waiting) const;
};

// Base of those on which players show that a telephone is theirs. A code can be sent once a minute.
class PhoneCodeScreen : public AccountScreen {
  public:
    void OnStep() override;

  protected:
    struct CodeFields {
        const Widget<InputField>& phone;
        const Widget<InputField>& code;
        const Widget<Button>& btn_send;
    };
    virtual CodeFields Codes() const = 0;

    // Of a new player, who can have one at once.
    void ForgetCode();
    void SendCode();
    // Whether they are filled in well. Else the player is told.
    bool HasPhone() const;
    bool HasPhoneAndCode() const;

  private:
    void CodeSent(const RespNone* reply);
    void ShowCodeTimer();

    float code_timer_ = 0;  // seconds until another code can be sent
};

}  // namespace game
