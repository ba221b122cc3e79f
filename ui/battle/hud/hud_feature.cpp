#include "app/feature.h"
#include "ui/battle/shops/battle_buy_first_charge_ui.h"
#include "ui/battle/shops/battle_buy_vip_ui.h"
#include "ui/battle/shops/resource_preview_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<BattleBuyVipUI>("battle/buy_vip", "battleBuyVipUIRoot"),
    HallScreen<BattleBuyFirstChargeUI>("battle/first_charge", "battleBuyFirstChargeUIRoot"),
    HallScreen<VipResourcePreviewUI>("battle/vip_resource", "vipResourcePreviewUIRoot"),
    HallScreen<NewbieResourcePreviewUI>("battle/newbie_resource", "newbieResourcePreviewUIRoot"),
};

}  // namespace

namespace features {
extern const Feature hud{.screens = screens};
}

}  // namespace game
