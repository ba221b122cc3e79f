#pragma once

#include <cstdint>

namespace game {

inline constexpr int32_t first_refusal = 1'000'000;

// The reply that refuses a request, with an S2C_Lobby_Error. The schema doesn't have one for each.
constexpr int32_t RefusalOf(int32_t request) {
    return request + first_refusal;
}
// What a reply answers or refuses, as most have the number of their request.
constexpr int32_t RequestBehind(int32_t reply) {
    return reply >= first_refusal ? reply - first_refusal : reply;
}

}  // namespace game
