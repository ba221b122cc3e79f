#pragma once

#include <cstdint>

namespace game {

// What has become of a letter, and what a player asks for it to become.
namespace MailState {
inline constexpr int32_t unread = 1;
inline constexpr int32_t read = 2;
inline constexpr int32_t taken = 3;  // what was attached
}  // namespace MailState

}  // namespace game
