#pragma once

#include <cstdint>

namespace game {

// For a state that shows what it's asked for also when the player is there already: a window that lies over
// its screen may lead to another part of it.
class TurningPage {
  public:
    virtual void TurnTo(int32_t parameter) = 0;

  protected:
    ~TurningPage() = default;
};

}  // namespace game
