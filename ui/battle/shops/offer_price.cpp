#include "ui/battle/shops/offer_price.h"

#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

std::string PriceOf(const std::string& pay_id) {
    const VipShopVO* product = ShopConfigManager::Instance().GetVipShopVO(pay_id);
    return TextOf("PRICE_YUAN", {GameUtils::PriceText(FieldOf(product, &VipShopVO::need_money))});
}

}  // namespace game
