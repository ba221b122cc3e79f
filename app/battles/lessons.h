#pragma once

#include <cstdint>

#include "app/handlers/listener.h"
#include "battle/loop/battle_start.h"
#include "engine/core/ref.h"

namespace game {

class BattleLesson;

// Plays the tutorial that a battle has for its player, and does there what the steps ask for
// (app/tutorials/tutorial_events.h). Lives as long as the battle is watched.
class Lessons : public engine::Referable, Listener {
  public:
    Lessons();
    ~Lessons();

    // Before the battle's screens are there: their buttons are to tell.
    void Prepare(const BattleStart& start);
    // The player sees the field.
    void Begin();
    // In each frame.
    void Update();

    // A level of the prologue is over, on any thread. Answers whether there is a result to look at: the one
    // that teaches may lead straight into the hall.
    static bool FinishLevel(int32_t level);

  private:
    BattleLesson* lesson_ = nullptr;
};

}  // namespace game
