#pragma once

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/screen_state.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game {

// A state whose screens are made of scripts, which tell when the player closes them. As long as there are no
// scripts, a HostedScreenUI shows what the player needs of them.
class HostedState : public ScreenState<HostedScreenUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    virtual HostedPage Page() const = 0;
    // Into the hall, unless it says otherwise.
    virtual void Back() { self.SetState("GAME_STATE_MAIN"); }

    void Enter() override {
        Listen(EVENT_DEFINE::YVK_STATE_BACK, Bind<&HostedState::Back>(this));
        if (YVKBridgeManager::Instance().is_init()) {
            BaseGameState::Enter();
        } else {
            ScreenState::Enter();
        }
    }
    void OnScreen(HostedScreenUI& screen) override {
        screen.Open(Page());
        Listen(screen.hosted_back_button, [] { EVENT_DEFINE::YVK_STATE_BACK.Raise(); });
        TellGuides();
    }
    // What it shows has changed.
    void ShowAgain() const {
        const Widget<HostedScreenUI> screen = HallScreens::Held<HostedScreenUI>();
        if (screen && screen->Visible()) screen->Open(Page());
    }
};

}  // namespace game
