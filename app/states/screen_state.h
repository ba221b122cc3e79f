#pragma once

#include "app/states/base_game_state.h"
#include "config/constants/chat_from_ui.h"
#include "ui/canvases/hall_screens.h"

namespace game {

// A state with a screen of the hall, which it opens. What was seen before stays until the screen is there;
// one that comes when the state has been left is not shown. Without the screen it's back to the hall.
//
//     class GameStateMail : public ScreenState<MailUI> {
//         void DelayEnter(MailUI& mail) override {
//             mail.Open();
//             Listen(mail.close_button, Bind<&GameStateMail::Close>(this));
//             TellGuides();
//         }
//         void Close() { BackToChoice(); }
//     };
template <class Screen>
class ScreenState : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    void CloseUI() override { HallScreens::Close<Screen>(); }
    bool IsPage() const override { return true; }

  protected:
    virtual void DelayEnter(Screen& screen) = 0;
    void Enter() override {
        const auto show = [this](Screen& screen) {
            LoadUIResource();
            TakeTempChats(ChatFromUI::MAIN);
            DelayEnter(screen);
        };
        HallScreens::OpenPage<Screen>(show, {}, [this] { self.SetState("GAME_STATE_MAIN"); });
    }
};

}  // namespace game
