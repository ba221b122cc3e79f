#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "app/assets/download_sync_keeper.h"
#include "app/handlers/listener.h"
#include "engine/templates/view.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "ui/base/script_button.h"

// What every screen names in its fields, so that screens needn't qualify it.
namespace game {

using engine::Bind;
using engine::Button;
using engine::Callback;
using engine::Picture;
using engine::ProgressBar;
using engine::SceneObject;
using engine::Text;
using engine::Toggle;
using engine::Widget;

// Base of every screen, dialog, panel and list entry. One opens by being shown and closes by being hidden.
// What it listens to while it's shown is released when it's hidden:
//
//     void MailUI::OnShow() {
//         BasicUIScreen::OnShow();
//         Listen(close_button, Bind<&MailUI::Close>(this));
//         Listen(EVENT_DEFINE::REFRESH_REDMARK_MAIL, Bind<&MailUI::Refresh>(this));
//         Listen(S2C_MESSAGE_TYPE::MAIL_GET_ALL, Bind<&MailUI::Fill>(this));
//     }
class BasicUIScreen : public engine::View,
                      protected Listener,
                      protected DownloadSyncKeeper {  // for its pictures
  public:
    using Click = Callback<void()>;

    BasicUIScreen();
    BasicUIScreen(const BasicUIScreen& other);
    ~BasicUIScreen() override;

    // Tutorials and guides hear of showing and hiding, by the path of the object below its topmost one.
    void OnShow() override;
    void OnHide() override;

    // Binds a click. The battle may have locked the button, which then only tells why; and a tutorial that
    // waits for it hears of the click after the handler. Both are looked up now, not at the click.
    static void ButtonOnClickAddListener(const engine::Ref<Button>& button, const Click& handler);
    static void ButtonOnClickRemoveListener(const engine::Ref<Button>& button, const Click& handler);
    // What is bound to a button that a tutorial waits for, or that is locked, so that a copy of it can do the
    // same.
    static std::vector<Click> GetWrappedAction(const Button& button);

    static void UseTutorial(const SceneObject& object);
    static void UseTutorialDisable(const SceneObject& object);
    static void UseTutorialSendState(std::string_view state);

    // Plays the animation with which the screen comes in, and then calls MyCallback.
    void PlayAnimation();
    virtual void MyCallback() {}

    // A player's name, with the name of the game's account in brackets. "empty" is none.
    static void SetAllName(const Widget<Text>& nametext, const Widget<Text>& gamenametext,
                           const std::string& name, const std::string& gamename);
    // Shows what the server has refused. For the replies from 1,000,000 on.
    void CommonErrorUI(const S2C_MessageVO& message);

  protected:
    using Listener::Listen;
    void Listen(const ScriptButton& button, const Click& handler) {
        button.LookAgain();
        Listener::Listen(button, handler);
    }
    // Listens to a toggle, slider or field, whose value changes.
    template <class T, class... Args>
    requires(!std::same_as<T, Button>) void Listen(const Widget<T>& control,
                                                   const Callback<void(Args...)>& handler) {
        control->changed.Add(handler);
        WhenItEnds([control, handler] { control->changed.Remove(handler); });
    }
    // Listens to an event or a message also while the screen is hidden. Call it in OnCreate.
    template <class Source, class Handler>
    void ListenForLife(const Source& source, const Handler& handler) {
        for_life_.Listen(source, handler);
    }
    // After a request: the button does nothing until one of the replies is there, or an error, or the
    // connection is lost, or the server has had the time to answer.
    //     Server::Send(C2S_MESSAGE_TYPE::MAIL_ONE_KEY_DELETE);
    //     LockUntilAnswer(delete_button, {S2C_MESSAGE_TYPE::MAIL_ONE_KEY_DELETE});
    static void LockUntilAnswer(const Widget<Button>& button, std::initializer_list<int32_t> replies);

  private:
    struct LifeLong : Listener {
        using Listener::Listen;
    };
    LifeLong for_life_;
};

}  // namespace game
