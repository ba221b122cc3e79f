#include "app/feature.h"
#include "app/scripts/script_events.h"
#include "app/stores/belongings/new_things_event.h"
#include "app/stores/progress/progress_events.h"
#include "config/records/shared.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_tips.h"
#include "ui/rewards/shop_buy_pop_confirm.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<ResourcesTipUI>("mainui/resources_tip", "resourcesTipUI"),
    HallScreen<BuyEnergyUI>("mainui/buy_energy", "buyEnergyUIRoot"),
    HallScreen<ShopBuyPopConfirm>("mainui/skin_buy_confirm1", "shopBuyPopConfirmUIRoot"),
};

void TakeRewardTips(const S2C_RewardTips& tips) {
    RewardTips::Instance().Take(tips);
}
// They don't wait for the hall.
void ShowNewThings(const std::vector<ItemAnyInfo>& things) {
    if (MainSceneCanvasUI::Instance()) RewardTips::Instance().Add(things);
}
void ShowEarned(const tolvi::Rows<ResourceCountVO>& resources, const tolvi::Rows<ItemRewardConfigVO>& items) {
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(resources, items));
}
void TellOfPurchase() {
    UIUtils::ShowTip("GVE_WARNING_02");
}
constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::RESOURCES_CHANGE, TakeRewardTips>(),
    On<S2C_MESSAGE_TYPE::BUY_ENERGY_HOT, TellOfPurchase>(),
};

constexpr StoreRow stores[] = {{.other_player = [] { RewardTips::Instance().Clear(); }}};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::NEW_THINGS, ShowNewThings>(),
    When<EVENT_DEFINE::ACTIVITY_SHOW_REWARD_TIP, ShowEarned>(),
    When<EVENT_DEFINE::STORY_STAMINA_BOUGHT, TellOfPurchase>(),
};

}  // namespace

namespace features {
extern const Feature rewards{.screens = screens, .handlers = handlers, .stores = stores, .events = events};
}

}  // namespace game
