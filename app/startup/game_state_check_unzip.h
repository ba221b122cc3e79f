#pragma once

#include "app/startup/start_up_state.h"

namespace game {

// Unpacks what came with the program, once for each version of it.
class GameStateCheckUnZip : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
};

}  // namespace game
