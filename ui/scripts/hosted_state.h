#pragma once

#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/screen_state.h"
#include "app/stores/progress/progress_events.h"
#include "ui/scripts/hosted_screen_ui.h"
#include "ui/scripts/script_view.h"

namespace game {

// A state whose screen may come from scripts; these tell when the player closes it. Without such a script,
// `Screen` opens.
template <class Screen>
class ScriptedState : public ScreenState<Screen> {
  public:
    using ScreenState<Screen>::ScreenState;
    void CloseUI() override {
        ScriptView::Close(this->StateName());
        ScreenState<Screen>::CloseUI();
    }

  protected:
    // Called when the player leaves.
    virtual void Back() { this->BackToChoice(); }

    void Enter() override {
        this->Listen(EVENT_DEFINE::YVK_STATE_BACK, Bind<&ScriptedState::Back>(this));
        if (ScriptView::Open(this->StateName())) {
            BaseGameState::Enter();
            this->TellGuides();
        } else {
            ScreenState<Screen>::Enter();
        }
    }
    void GoBackWith(const Widget<Button>& button) {
        this->Listen(button, [] { EVENT_DEFINE::YVK_STATE_BACK.Raise(); });
    }
};

// A state with a list of things that the player can begin.
class HostedState : public ScriptedState<HostedScreenUI> {
  public:
    using ScriptedState::ScriptedState;

  protected:
    virtual HostedPage Page() const = 0;

    void DelayEnter(HostedScreenUI& screen) override {
        ComesBack() ? screen.Refresh(Page()) : screen.Open(Page());
        GoBackWith(screen.hosted_back_button);
        // Also told at midnight, when what counts by the day begins anew.
        Listen(EVENT_DEFINE::STORY_REFRESH_DATA, Bind<&HostedState::ShowAgain>(this));
        TellGuides();
    }
    // Draws the page anew, as its data has changed.
    void ShowAgain() const {
        const Widget<HostedScreenUI> screen = HallScreens::Held<HostedScreenUI>();
        if (screen && screen->Visible()) screen->Refresh(Page());
    }
};

}  // namespace game
