#include "app/states/base_game_state.h"

#include "app/game.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "engine/core/text.h"

namespace game {

namespace {

constexpr int32_t priority = 100;  // the same for all: any may follow any

}  // namespace

BaseGameState::BaseGameState(std::string name, tolvi::StateMachine& machine)
    : BasicState(std::move(name), machine, priority), game(static_cast<Game&>(machine)) {}

void BaseGameState::Exit() {
    EndListening();
    EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT(StateName()).Raise();
}

void BaseGameState::LoadUIResource(engine::Callback<void()> ready) {
    if (ready) ready();
    if (auto* last = dynamic_cast<BaseGameState*>(self.LastState()); last && last != this) last->CloseUI();
    CurrentState::Set(StateName());
    EVENT_DEFINE::GAME_STATE_CHANAGED_ENTER(StateName()).Raise();
}

}  // namespace game
