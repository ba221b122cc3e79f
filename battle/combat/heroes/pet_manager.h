#pragma once

#include "base/singleton.h"

namespace game {

// The pets of the players.
class PetManager : public tolvi::WorldSingleton<PetManager> {
  public:
    void Init();
    void Update();
    void Clear();
};

}  // namespace game
