#pragma once

#include <cstdint>

#include "config/records/items.h"

namespace game {

// Players keep most emojis for good. Others are things: whoever sends one has one less. It's the same for the
// client and the local server.
struct EmojiRules {
    static bool IsUsedUp(const ExpressionInfo& emoji) { return emoji.expression_quality != 1; }
    // The thing that is spent with each of them; null for an emoji that stays.
    static const ItemInfo* SpentWith(const ItemConfigVO& table, int32_t emoji_id);
};

}  // namespace game
