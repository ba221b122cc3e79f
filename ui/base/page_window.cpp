#include "ui/base/page_window.h"

#include "app/states/current_state.h"
#include "app/states/state_events.h"

namespace game {

void PageWindow::OnShow() {
    page_.reset();
    Listen(EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT(CurrentState::Name()),
           engine::Callback<void()>([this] { Object().SetActive(false); }));
}

void PageWindow::OnStep() {
    if (page_ && !(*page_ && (*page_)->Visible())) Object().SetActive(false);
}

// Hidden together with the screen around it, it would come back with that.
void PageWindow::OnHide() {
    EndListening();
    Object().SetActive(false);
}

}  // namespace game
