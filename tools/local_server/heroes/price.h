#pragma once

#include <vector>

#include "base/serialization/row.h"
#include "config/records/shared.h"
#include "tools/local_server/players.h"

namespace game {

// What something costs, of any kind.
struct Price {
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    // As a row of a table names it.
    static Price Of(const tolvi::Rows<ResourceCountVO>& resources,
                    const tolvi::Rows<ItemRewardConfigVO>& items);

    bool IsPayableBy(const Player& player) const;
    // All of it or, if the player can't, nothing. Tell him of his character and his items afterwards.
    bool TakeFrom(Player& player) const;
};

}  // namespace game
