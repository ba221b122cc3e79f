#pragma once

#include "app/stores/store.h"

namespace game {

// The steps of the levels that teach a new player. There are none yet.
class TutorialBattleManager {
  public:
    static TutorialBattleManager& Instance() { return Store<TutorialBattleManager>(); }

    bool IsHasTutorial() const { return false; }
    bool isRuning() const { return false; }
};

}  // namespace game
