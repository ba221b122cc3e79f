#include "app/stores/belongings/own_emojis.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "config/managers/items/emoji_rules.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/core/text.h"

namespace game {

namespace {

const ExpressionInfo* EmojiOf(int32_t id) {
    return ItemConfigManager::Instance().GetEmojiConfig(id);
}
int32_t CountOf(int32_t emoji_id) {
    return Store<Backpack>().GetItemNumByConfigyID(ItemOfEmoji(emoji_id));
}

}  // namespace

int32_t ItemOfEmoji(int32_t emoji_id) {
    const ItemInfo* item = EmojiRules::SpentWith(ItemConfigManager::Instance().GetItemConfigVO(), emoji_id);
    return item ? item->id : -1;
}

bool OwnsEmoji(int32_t emoji_id, bool is_gve) {
    const ExpressionInfo* emoji = EmojiOf(emoji_id);
    if (!emoji) return false;
    if (EmojiRules::IsUsedUp(*emoji)) return CountOf(emoji_id) > 0;
    const Offers& offers = Store<Offers>();
    return (is_gve ? offers.gve_shop_emoji_set : offers.pvp_shop_emoji_set).Has(emoji_id);
}

std::string EmojiCount(int32_t emoji_id) {
    const ExpressionInfo* emoji = EmojiOf(emoji_id);
    return emoji && EmojiRules::IsUsedUp(*emoji) ? engine::Concat("x", CountOf(emoji_id)) : "";
}

}  // namespace game
