#pragma once

#include <cstdint>
#include <string>

namespace game {

// The thing of which each use of this emoji takes one; -1 for one that stays.
int32_t ItemOfEmoji(int32_t emoji_id);
// Whether the player can send this emoji, side by side with others (`is_gve`) or in duels.
bool OwnsEmoji(int32_t emoji_id, bool is_gve);
// How many he has of one that is used up, as "x3"; empty for others.
std::string EmojiCount(int32_t emoji_id);

}  // namespace game
