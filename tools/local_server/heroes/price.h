#pragma once

#include <vector>

#include "base/serialization/row.h"
#include "config/records/shared.h"
#include "tools/local_server/players.h"

namespace game {

// A price in resources and items.
struct Price {
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    // Reads a price from the columns of a table.
    static Price Of(const tolvi::Rows<ResourceCountVO>& resources,
                    const tolvi::Rows<ItemRewardConfigVO>& items);

    bool IsPayableBy(const Player& player) const;
    // Takes the price from the player, or nothing if he can't pay all of it. The caller sends him his new
    // character and items.
    bool TakeFrom(Player& player) const;
};

}  // namespace game
