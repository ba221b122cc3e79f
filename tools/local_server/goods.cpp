#include "tools/local_server/goods.h"

namespace game {

Goods GoodsOf(const tolvi::Rows<ResourceCountVO>& resources, const tolvi::Rows<ItemRewardConfigVO>& items,
              int32_t times) {
    Goods goods;
    for (const ResourceCountVO& one : resources)
        goods.resources.push_back({.type = one.type, .count = int64_t{one.count} * times});
    for (const ItemRewardConfigVO& one : items)
        goods.items.push_back({.id = one.id, .count = one.count * times});
    return goods;
}

void Append(Goods& goods, const Goods& more) {
    goods.resources.insert(goods.resources.end(), more.resources.begin(), more.resources.end());
    goods.items.insert(goods.items.end(), more.items.begin(), more.items.end());
}

}  // namespace game
