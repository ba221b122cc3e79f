#include "ui/heroes/souls/hero_soul_prices.h"

#include <algorithm>
#include <utility>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/items.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

FIELDS(HeroSoulItemBuyUI, res_item, cost_1_item, cost_2_item, confirm_button, cancel_button);
FIELDS(HeroSoulBuffUnlockUI, cost_1_item, cost_2_item, close_button, unlock_button);

namespace {

const ExchangeConfigVo* OfferOf(int32_t item) {
    constexpr std::pair<int32_t, int32_t> offers[] = {{100419, 15}, {100420, 16}};
    for (const auto& [sold, exchange] : offers) {
        if (sold == item) return ShopConfigManager::Instance().GetExchangeConfig(exchange);
    }
    return nullptr;
}

}  // namespace

// ---- what is missing

void HeroSoulItemBuyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(cancel_button, Bind<&HeroSoulItemBuyUI::Close>(this));
    Listen(confirm_button, Bind<&HeroSoulItemBuyUI::ConfirmClick>(this));
    Listen(EVENT_DEFINE::BUY_RESOURCE_SUCCESS, Bind<&HeroSoulItemBuyUI::BuyResource>(this));
    // It may have been bought, and only the answer was lost.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&HeroSoulItemBuyUI::Close>(this));
}

void HeroSoulItemBuyUI::Open(const std::vector<ItemSimpleInfo>& list, const Callback<void()>& cb) {
    exchange_ = list.empty() ? nullptr : OfferOf(list[0].id);
    const ItemRewardConfigVO* reward = exchange_ ? RowAt(exchange_->reward_item, 0) : nullptr;
    // The item isn't sold, so the player reads where else he gets it.
    if (!reward || reward->count < 1 || exchange_->cost_resource.Empty()) {
        Close();
        if (!list.empty())
            EVENT_DEFINE::SHOW_GET_ITEM_TIPS.Raise(ItemAnyInfo::OfItem(list[0].id, list[0].count));
        return;
    }
    confirm_callback_ = cb;
    waits_for_resource_ = false;
    buy_count_ = (list[0].count + reward->count - 1) / reward->count;
    item_ = list[0].id;
    item_count_ = buy_count_ * reward->count;
    Object().SetActive(true);
    cost_1_item->SetReward(ItemAnyInfo::OfItem(item_, item_count_));
    UpdatePackage();
}

void HeroSoulItemBuyUI::UpdatePackage() {
    const ResourceCountVO* price = exchange_ ? RowAt(exchange_->cost_resource, 0) : nullptr;
    if (!price) return;
    res_item->SetHasData(price->type, false);
    cost_2_item->SetCostDataWithOut(price->type, int64_t{price->count} * buy_count_, false);
}

void HeroSoulItemBuyUI::ConfirmClick() {
    ResourceCountVO price = *RowAt(exchange_->cost_resource, 0);
    price.count *= buy_count_;
    if (Store<Backpack>().CurrentResIsEnough(price)) return BuyItem();
    if (!Serves("UpdateBuyInfo")) {
        EVENT_DEFINE::SHOW_GET_ITEM_TIPS.Raise(ItemAnyInfo::OfResource(price.type, price.count));
        return;
    }
    waits_for_resource_ = true;
    YVKBridgeManager::Instance().OpenItemBuyUI(price, {{item_, item_count_}});
}

void HeroSoulItemBuyUI::BuyItem() {
    LockUntilAnswer(confirm_button, {S2C_MESSAGE_TYPE::BUY_ITEM, S2C_MESSAGE_TYPE::BUY_ITEM_ERROR});
    purchase_.Ask(*this, C2S_MESSAGE_TYPE::BUY_ITEM, {.conf_id = exchange_->id, .buy_count = buy_count_},
                  S2C_MESSAGE_TYPE::BUY_ITEM, Bind<&HeroSoulItemBuyUI::BuyItemResult>(this),
                  {S2C_MESSAGE_TYPE::BUY_ITEM_ERROR, &UIUtils::ShowRefusal});
}

// The message also comes for resources that other screens have bought.
void HeroSoulItemBuyUI::BuyResource() {
    if (std::exchange(waits_for_resource_, false)) BuyItem();
}

void HeroSoulItemBuyUI::BuyItemResult() {
    Close();
    if (const Callback<void()> then = std::exchange(confirm_callback_, {})) then();
}

// ---- a price

void HeroSoulBuffUnlockUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroSoulBuffUnlockUI::Close>(this));
    Listen(unlock_button, Bind<&HeroSoulBuffUnlockUI::UnlockClick>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&HeroSoulBuffUnlockUI::UpdateItems>(this));
}

void HeroSoulBuffUnlockUI::Open(const tolvi::Rows<ItemRewardConfigVO>& costItems,
                                const Callback<void()>& cb) {
    constexpr size_t most = 2;
    cost_vo_.clear();
    for (const ItemRewardConfigVO& cost : costItems) {
        if (cost_vo_.size() < most) cost_vo_.push_back(ItemAnyInfo::OfItem(cost.id, cost.count));
    }
    callback_ = cb;
    Object().SetActive(true);
    UpdateItems();
}

void HeroSoulBuffUnlockUI::UpdateItems() {
    buy_item_list_.clear();
    const Widget<CurrencyItem> shown[] = {cost_1_item, cost_2_item};
    for (size_t i = 0; i < std::size(shown); ++i) {
        shown[i].SetActive(i < cost_vo_.size());
        if (i >= cost_vo_.size()) continue;
        const ItemAnyInfo& cost = cost_vo_[i];
        shown[i]->SetReward(cost);  // what is missing can be bought here, so it isn't red
        const int64_t missing = cost.item_count - Store<Backpack>().GetItemNumByConfigyID(cost.item_id);
        if (missing > 0) buy_item_list_.push_back({cost.item_id, static_cast<int32_t>(missing)});
    }
}

void HeroSoulBuffUnlockUI::UnlockClick() {
    UpdateItems();
    if (buy_item_list_.empty()) return UnlockIfPaid();
    HallScreens::Open<HeroSoulItemBuyUI>([this, missing = buy_item_list_](HeroSoulItemBuyUI& shop) {
        shop.Open(missing, Bind<&HeroSoulBuffUnlockUI::UnlockIfPaid>(this));
        PageWindow::On(&shop)->BelongTo(*this);
    });
}

// Another item of the price may still be missing.
void HeroSoulBuffUnlockUI::UnlockIfPaid() {
    UpdateItems();
    if (!buy_item_list_.empty() || !Object().Active()) return;
    Close();
    if (const Callback<void()> then = std::exchange(callback_, {})) then();
}

}  // namespace game
