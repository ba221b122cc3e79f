#pragma once

#include <cstdint>
#include <vector>

#include "base/serialization/row.h"
#include "config/records/shared.h"
#include "net/messages/shared_records.h"

namespace game {

// Resources and items that a player gets.
struct Goods {
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;
};
// Reads goods from the columns of a table.
Goods GoodsOf(const tolvi::Rows<ResourceCountVO>& resources, const tolvi::Rows<ItemRewardConfigVO>& items,
              int32_t times = 1);
// Leaves one entry for all of a kind.
void AddUp(Goods& goods, const Goods& more);

}  // namespace game
