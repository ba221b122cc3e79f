/*
 * Finds the range of box qualities, looks up the price of a card and cuts comma lists into pieces.
 */
#include "config/managers/items/gacha_config_managers.h"

#include <algorithm>

namespace game {

void GachaShopIndex::InitData(const GachaConfigVO& table) {
    for (const GveBoxVO& box : table.gve_box) {
        // The first box replaces the starting values 999 and 0; qualities 2, 5 and 3 leave 2 and
        // 5.
        min_box_quality = std::min(min_box_quality, box.quality);
        max_box_quality = std::max(max_box_quality, box.quality);
    }
}

const ResourceCountVO* UpGachaConfigManager::GetExchangePriceByType(int32_t type, int32_t color) const {
    const ConvertShopVO* price =
        FirstWhere(Data().convert_shop, &ConvertShopVO::type, type, &ConvertShopVO::color, color);
    // The price is the first entry of call_convert; further entries play no part here.
    return price ? Required(price->call_convert, 0) : nullptr;
}

std::vector<std::string> UpGachaConfigManager::GetUpGachaConfig(std::string_view config) {
    std::vector<std::string> pieces;
    // For a,,b the loop adds a and an empty piece, and the line after it adds b. An empty text
    // gives one empty piece. Only the local view is shortened.
    for (size_t comma; (comma = config.find(',')) != config.npos; config.remove_prefix(comma + 1)) {
        pieces.emplace_back(config.substr(0, comma));
    }
    pieces.emplace_back(config);
    return pieces;
}

}  // namespace game

INSTANCE(game::GachaShopConfigManager)
INSTANCE(game::UpGachaConfigManager)
