#include "tools/local_server/goods.h"

#include <algorithm>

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

namespace {

template <class Thing, class Kind, class Count>
void Put(std::vector<Thing>& all, const std::vector<Thing>& more, Kind Thing::*kind, Count Thing::*count) {
    for (const Thing& one : more) {
        const auto known = std::ranges::find(all, one.*kind, kind);
        if (known == all.end()) {
            all.push_back(one);
        } else {
            (*known).*count += one.*count;
        }
    }
}

}  // namespace

void AddUp(Goods& goods, const Goods& more) {
    Put(goods.resources, more.resources, &S2C_UserResourcesVO::type, &S2C_UserResourcesVO::count);
    Put(goods.items, more.items, &S2C_ItemReward::id, &S2C_ItemReward::count);
}

}  // namespace game
