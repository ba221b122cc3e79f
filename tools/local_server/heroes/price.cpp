#include "tools/local_server/heroes/price.h"

#include <algorithm>

#include "tools/local_server/goods.h"

namespace game {

Price Price::Of(const tolvi::Rows<ResourceCountVO>& resources, const tolvi::Rows<ItemRewardConfigVO>& items) {
    Goods goods = GoodsOf(resources, items);
    return {std::move(goods.resources), std::move(goods.items)};
}

bool Price::IsPayableBy(const Player& player) const {
    const std::vector<int64_t>& money = player.character.resources;
    const auto has_resource = [&](const S2C_UserResourcesVO& cost) {
        const auto type = static_cast<size_t>(cost.type);  // huge for one below 0
        return type < money.size() && money[type] >= cost.count;
    };
    const auto has_item = [&](const S2C_ItemReward& cost) {
        return std::ranges::any_of(player.items.item_package, [&](const S2C_Item& item) {
            return item.pid == cost.id && item.num >= cost.count;
        });
    };
    return std::ranges::all_of(resources, has_resource) && std::ranges::all_of(items, has_item);
}

bool Price::TakeFrom(Player& player) const {
    if (!IsPayableBy(player)) return false;
    for (const S2C_UserResourcesVO& cost : resources)
        player.character.resources[static_cast<size_t>(cost.type)] -= cost.count;
    std::vector<S2C_Item>& all = player.items.item_package;
    for (const S2C_ItemReward& cost : items)
        std::ranges::find(all, cost.id, &S2C_Item::pid)->num -= cost.count;
    std::erase_if(all, [](const S2C_Item& item) { return item.num == 0; });
    return true;
}

}  // namespace game
