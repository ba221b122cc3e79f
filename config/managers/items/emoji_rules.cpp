/*
 * Finds the item that sending an emoji uses up, by way of the general search for items by their
 * use.
 */
#include "config/managers/items/emoji_rules.h"

#include "config/managers/items/item_config_manager.h"

namespace game {

const ItemInfo* EmojiRules::SpentWith(const ItemConfigVO& table, int32_t emoji_id) {
    constexpr int32_t sends_emoji = 23;  // a use of items
    const ExpressionInfo* emoji = table.expression.Find(emoji_id);
    // The test for null has to come before IsUsedUp, which takes a reference. An unknown emoji
    // therefore gives null, just like one that stays.
    return emoji && IsUsedUp(*emoji) ? ItemIndex::ForUse(table, sends_emoji, emoji_id) : nullptr;
}

}  // namespace game
