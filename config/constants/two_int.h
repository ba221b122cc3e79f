#pragma once

#include <cstdint>

namespace game {

struct TwoInt {
    int32_t value1 = 0;
    int32_t value2 = 0;

    bool operator==(const TwoInt&) const = default;
};

}  // namespace game
