#include "ui/scripts/yvk_price_item.h"

#include "app/assets/download_sync_keeper.h"
#include "app/text/game_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/shared.h"
#include "config/records/shop.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(YVKPriceItem, raw_icon, price);

void YVKPriceItem::InitData(const std::string& product_id) {
    constexpr int32_t by_resource = 2;  // else it's money
    const VipShopVO* const product = ShopConfigManager::Instance().GetVipShopVO(product_id);
    if (!product) return;
    const ResourceCountVO* const cost = product->need_resource.Find(0);
    if (product->type == by_resource) {
        if (!cost) return;
        raw_icon.SetActive(true);
        SetAddressableRawImage(raw_icon, GameUtils::GetResourceIconName(cost->type));
        price->SetValue(engine::Concat(cost->count));
        count = cost->count;
    } else {
        constexpr int32_t hundredths = 100;
        raw_icon.SetActive(false);
        price->SetValue("￥" + GameUtils::PriceText(product->need_money));
        count = product->need_money / hundredths;
    }
}

}  // namespace game
