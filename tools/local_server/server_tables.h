#pragma once

#include "config/records/shop.h"
#include "config/records/system.h"

namespace game {

// What the server charges and gives stands in the client's own tables.
struct ServerTables {
    SystemConfigVO system;
    ShopConfigVO shop;

    // Null where the table has none.
    const SystemVO* Setting(int32_t index) const {
        for (const SystemVO& row : system.system) {
            if (row.index == index) return &row;
        }
        return nullptr;
    }
};

}  // namespace game
