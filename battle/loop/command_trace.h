#pragma once

#include <cstdint>
#include <span>

namespace game {

// The lines of --trace commands: "player 1 buy_hero_shop(2, 0) = 1". Answers the answer.
int32_t TraceCommand(int32_t session_id, std::span<const int32_t> command, int32_t answer);

}  // namespace game
