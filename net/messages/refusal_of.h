#pragma once

#include <cstdint>

namespace game {

// The reply that refuses a request, with an S2C_Lobby_Error. The schema doesn't have one for each.
constexpr int32_t RefusalOf(int32_t request) {
    return request + 1'000'000;
}

}  // namespace game
