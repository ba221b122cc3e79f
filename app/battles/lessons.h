#pragma once

#include <cstdint>

#include "app/handlers/listener.h"
#include "engine/core/ref.h"

namespace game {

// Does in a battle what the steps of its tutorial ask for (app/tutorials/tutorial_events.h). Lives as long as
// the battle is watched.
class Lessons : public engine::Referable, Listener {
  public:
    Lessons();
    ~Lessons();

    // A level of the prologue is over, on any thread. Answers whether there is a result to look at: the one
    // that teaches may lead straight into the hall.
    static bool FinishLevel(int32_t level);
};

}  // namespace game
