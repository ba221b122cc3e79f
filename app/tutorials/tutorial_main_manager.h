#pragma once

#include <cstdint>
#include <string_view>

#include "app/stores/store.h"

namespace game {

// The tutorial of the hall. It is switched off: none runs, and all of it is seen.
class TutorialMainManager {
  public:
    static TutorialMainManager& Instance() { return Store<TutorialMainManager>(); }

    bool IsFinish() const { return true; }
    // Whether it wants to know when this screen comes and goes.
    bool IsNeedUICheck(std::string_view) const { return false; }

    int32_t current_step_id = -1;
    bool is_has_step_run = false;
};

}  // namespace game
