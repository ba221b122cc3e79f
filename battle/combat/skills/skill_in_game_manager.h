#pragma once

#include "base/singleton.h"

namespace game {

// The skills that are being cast.
class SkillInGameManager : public tolvi::WorldSingleton<SkillInGameManager> {
  public:
    void Init();
    void Update();
    void Clear();
};

}  // namespace game
