#pragma once

#include "base/event.h"
#include "ui/base/add_on.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(HOME_CHANGE_ANIMATION)  // what covers a screen while it changes has done its work
}

// Fades a cover that hides a change of screens: it's there at once, fades, and tells when nothing is left of
// it.
//
//     LoadingAnimationState::On(load_animator)->Play();
class LoadingAnimationState final : public AddOn<LoadingAnimationState> {
  public:
    void Play();
};

}  // namespace game
