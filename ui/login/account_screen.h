#pragma once

#include <cstdint>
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

    // Called once with the screen that holds this one; hides it.
    void Init(LoginUI& login_ui);
    void Close();

    // Enters the game after a successful sign-in, or shows an identity card first if the user centre asks for
    // it.
    static void Enter(const RespLoginByAccount& reply);

    Widget<LoginUI> loginUI;

  protected:
    // Tells the player what he has to do before he can sign in.
    static void ShowError(const std::string& text);
    static void ShowErrorOf(std::string_view key);

    // Switches the button of a request off for a moment, so that nobody sends it twice.
    void Pause(const Widget<Button>& button, float seconds = 1);
    // Shows that an answer is awaited, and ignores touches until it's there.
    template <class Reply>
    LoginHttp::CallBack<Reply> Awaiting(LoginHttp::CallBack<Reply> answered) {
        ShowWaiting(true);
        return [self = engine::Ref<AccountScreen>(this), answered = std::move(answered)](const Reply* reply) {
            if (!self) return;
            self->ShowWaiting(false);
            answered(reply);
        };
    }

    // A field for a password, with two buttons to show and to hide it, of which one is seen.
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

// Base of the screens on which a player enters a code that was sent to his telephone. A code can be sent once
// a minute.
class PhoneCodeScreen : public AccountScreen {
  public:
    void OnShow() override;
    void OnStep() override;

  protected:
    struct CodeFields {
        const Widget<InputField>& phone;
        const Widget<InputField>& code;
        const Widget<Button>& btn_send;
    };
    virtual CodeFields Codes() const = 0;

    // Forgets when the last code was sent, as another player can have one at once.
    void ForgetCode();
    void SendCode();
    // Whether the fields are filled in correctly; if not, the player is told.
    bool HasPhone() const;
    bool HasPhoneAndCode() const;

  private:
    void CodeSent(const RespNone* reply);
    void ShowCodeTimer();

    int64_t code_request_ = 0;  // the latest; answers to others don't count
    float code_timer_ = 0;      // seconds until another code can be sent
};

}  // namespace game
