#pragma once

#include <memory>

#include "app/states/base_game_state.h"
#include "battle/loop/battle_start.h"

namespace game {

class GameStateRenderInstance;
class GameStateLogicInstance;

// A battle, whose players are ready and whose scene stands. Asked for with its BattleStart, to which it adds
// the map.
class GameStatePlaying : public BaseGameState {
  public:
    GameStatePlaying(std::string name, tolvi::StateMachine& machine);
    ~GameStatePlaying() override;

    // The battle runs, and is seen.
    bool IsFought() const { return is_fought_; }

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Enter() override;
    void Update() override;
    void Exit() override;

  private:
    BattleStart start_;
    bool is_fought_ = false;
    std::unique_ptr<GameStateRenderInstance> view_;
    // Its thread goes on until somebody clears the battle, so this one stays until the next.
    std::unique_ptr<GameStateLogicInstance> logic_;
};

}  // namespace game
