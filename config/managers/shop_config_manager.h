#pragma once

#include "config/managers/shop_purchases.h"

namespace game {

// The shop table: equipment and the shops of a battle; purchases are below, in ShopPurchases.
class ShopConfigManager : public ShopPurchases {
  public:
};

}  // namespace game
