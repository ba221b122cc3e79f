#pragma once

#include <string>

#include "app/states/base_game_state.h"
#include "app/states/login_road.h"

namespace game {

// The start screen: the player signs in, and enters the hall when it has been loaded.
class GameStateLogo : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    void CloseUI() override;

  protected:
    void Enter() override;
    void Exit() override;

  private:
    void LoadScreen();
    void OnScreenReady();
    void ReturnFromHall();
    // The pet of the player stands in the hall, so it comes first.
    void PetPreload();
    void DownloadPetFinishCallBack(const std::string& path, bool has_come);
    void LoadPetPrefab(const std::string& path);

    LoginRoad road_{LoginRoad::Place::Start};
    std::string pet_path_;  // that is being downloaded
    int pet_tries_ = 0;
};

// A new player chooses a name and a face.
class GameStateLogin : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    void CloseUI() override;

  protected:
    void Enter() override;

  private:
    void LoadScreen();
    void Close() { self.SetState("GAME_STATE_MAIN"); }
};

// Between two scenes.
class GameStateTransition : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
};

}  // namespace game
