#pragma once

#include <memory>

#include "app/startup/start_up_state.h"

namespace game {

// Makes sure that the device has every file of the manifest, whole: fetches what is missing or damaged,
// twenty at a time.
class GameStateCheckDownloadFiles : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void BeginAgain() override { AskHostAgain(); }
    void Update() override;
    void Exit() override;

  private:
    class Fetching;

    std::shared_ptr<Fetching> files_;  // null while the player reads what is wrong
};

}  // namespace game
