#pragma once

#include <string>

#include "app/handlers/listener.h"
#include "base/state_machine.h"
#include "engine/core/callback.h"

namespace game {

class Game;

// Base of all states of the game. The screens of the state before stay until this one's are there: a state
// that loads its screen calls LoadUIResource when it's ready, others have nothing to do. What it listens to
// ends with it.
class BaseGameState : public tolvi::BasicState, protected Listener {
  public:
    BaseGameState(std::string name, tolvi::StateMachine& machine);

    // Closes the screens of this state.
    virtual void CloseUI() {}

  protected:
    void Enter() override { LoadUIResource(); }
    // Raises "GAME_STATE_CHANAGED_EXIT" and the name of the state, as one word.
    void Exit() override;
    // Closes the screens of the state before, and raises "GAME_STATE_CHANAGED_ENTER" and the name.
    virtual void LoadUIResource(engine::Callback<void()> ready = {});

    Game& game;
};

}  // namespace game
