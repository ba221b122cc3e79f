#pragma once

#include <string>
#include <string_view>

#include "app/states/base_game_state.h"

namespace game {

// One step from the first picture to the login. It shows how far it is, and a failure as a dialog whose
// button starts it again.
class StartUpState : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;

  protected:
    void Enter() override;

    // For what the disk and the network answer: the game may have ended before.
    template <class Signature>
    engine::Callback<Signature> WhileItLives(engine::Callback<Signature> answer) const {
        answer.Track(self.Life());
        return answer;
    }

    virtual void Begin() = 0;
    // After a failure.
    virtual void BeginAgain() { Begin(); }
    // The other way to go on, where the host may have replaced what is missing: all steps from the first one.
    void AskHostAgain();

    // What is being done, and how much of it: from 0 to 1, perhaps with something behind the percentage.
    static void ShowStep(std::string_view text);
    static void ShowProgress(float progress, std::string_view extra = {});
    void Fail(std::string_view title, std::string_view text);

  private:
    void Retry();

    bool has_failed_ = false;  // else the player answers to somebody else
};

}  // namespace game
