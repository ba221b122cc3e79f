#pragma once

#include <cstdint>

namespace game {

// What the server says for players, beside the phrases that they choose.
namespace SERVER_PHRASE {

inline constexpr int32_t connection_lost = 17, back_again = 18;

}  // namespace SERVER_PHRASE

}  // namespace game
