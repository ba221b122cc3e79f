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
    static std::string Trimmed(const Widget<InputField>& input);

  private:
    void ShowWaiting(bool waiting) const;
};

}  // namespace game
