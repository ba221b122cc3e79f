#pragma once

#include <string_view>

#include "app/stores/store.h"

namespace game {

// What shows a player the way through the hall. It is switched off: nothing runs, and all of it is seen.
class GuideManager {
  public:
    static GuideManager& Instance() { return Store<GuideManager>(); }

    bool isRuning() const { return false; }
    bool IsHasStep() const { return false; }
    bool IsNeedUICheck(std::string_view) const { return false; }
    bool GetIsOpenGuide() const { return false; }
    bool IsMainFinish() const { return true; }
    void SendNetSave() {}
};

}  // namespace game
