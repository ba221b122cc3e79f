#pragma once

#include "app/startup/start_up_state.h"

namespace game {

// After an update: remembers which version the device has.
class GameStateCleanFiles : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
};

}  // namespace game
