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

}  // namespace game
