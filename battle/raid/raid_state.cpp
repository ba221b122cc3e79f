#include "battle/raid/raid_state.h"

#include "engine/core/log.h"

namespace game {

void RaidState::Enter() {
    engine::LogInfo("Enter==========", StateName());
    OnEnter();
    Show();
}

void RaidState::Exit() {
    OnExit();
    for (const std::function<void()>& stop_hearing : heard_) stop_hearing();
    heard_.clear();
}

void RaidMachine::Show() const {
    if (const RaidState* state = CurrentState()) state->Show();
}

void RaidMachine::AddStateTo(StateDigest& digest) const {
    digest.Add(std::string_view(CurrentStateName()));
    if (const RaidState* state = CurrentState()) state->AddTo(digest);
}

}  // namespace game
