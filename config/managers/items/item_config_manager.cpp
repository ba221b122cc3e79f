/*
 * Sorts the expressions into lists by type, notes the default map skin and searches items by their
 * use.
 */
#include "config/managers/items/item_config_manager.h"

#include <algorithm>

namespace game {

void ItemIndex::InitData(const ItemConfigVO& table) {
    for (const auto& [id, expression] : table.expression) {
        std::vector<int32_t>& ids = hero_emoji_dict[expression.type];
        // Inserting behind the ids that are not greater keeps the list sorted: 7 goes into 3, 5, 9
        // just before the 9.
        ids.insert(std::upper_bound(ids.begin(), ids.end(), expression.id), expression.id);
    }
    for (const auto& [id, skin] : table.map_skin) {
        // The loop runs on after a match, so with several default skins the last one in the map
        // counts.
        if (skin.is_default != 0) defult_map_skin_id = skin.id;
    }
}

const ItemInfo* ItemIndex::ForUse(const ItemConfigVO& table, int32_t use, int32_t use_id) {
    return FirstWhere(table.item, [&](const ItemInfo& item) {
        // The size is tested before the second value is read. An item with knapsack_use 4, 12 fits
        // use_id 12, provided that its use_type fits too.
        return item.use_type == use && item.knapsack_use.size() >= 2 && item.knapsack_use[1] == use_id;
    });
}

}  // namespace game

INSTANCE(game::ItemConfigManager)
