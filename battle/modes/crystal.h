#pragma once

#include <cstdint>

#include "base/cell.h"

namespace game {

// What players defend together.
struct Crystal {
    tolvi::Cell<int32_t> total = 0, left = 0;

    void Set(int32_t hp) {
        total = hp;
        left = hp;
    }
    // Tells the own player's screens.
    void TakeDamage(int32_t damage);
    bool HasFallen() const { return left < 1; }
};

}  // namespace game
