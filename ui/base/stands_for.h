#pragma once

#include <cstdint>

#include "ui/base/add_on.h"

namespace game {

// Who or what a row shows. Lists move while somebody presses: a press that has begun was meant for the one
// before, and is forgotten.
//
//     StandsFor::On(this)->Set(card.session_id);
class StandsFor final : public AddOn<StandsFor> {
  public:
    void Set(int64_t id);

  private:
    int64_t id_ = 0;
};

}  // namespace game
