#include "app/states/base_game_state.h"

#include "app/game.h"
#include "app/states/current_state.h"
#include "base/game_event_manager.h"
#include "config/constants/event_define.h"
#include "engine/core/text.h"

namespace game {

namespace {

constexpr int32_t priority = 100;  // the same for all: any may follow any

void Raise(std::string_view event, const std::string& state) {
    tolvi::GameEventManager::Instance().DispatchEvent(engine::Concat(event, state));
}

}  // namespace

BaseGameState::BaseGameState(std::string name, tolvi::StateMachine& machine)
    : BasicState(std::move(name), machine, priority), game(static_cast<Game&>(machine)) {}

void BaseGameState::Exit() {
    EndListening();
    Raise(EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT, StateName());
}

void BaseGameState::LoadUIResource(engine::Callback<void()> ready) {
    if (ready) ready();
    if (auto* last = dynamic_cast<BaseGameState*>(self.LastState()); last && last != this) last->CloseUI();
    CurrentState::Set(StateName());
    Raise(EVENT_DEFINE::GAME_STATE_CHANAGED_ENTER, StateName());
}

}  // namespace game
