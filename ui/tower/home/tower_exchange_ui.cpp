#include "ui/tower/home/tower_exchange_ui.h"

#include <algorithm>

#include "app/states/state_events.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"
#include "ui/rewards/resource_icon.h"
#include "ui/tips/item_info_tips_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerHomeShopItem, Hidden(choose_gob), icon, name_text, num_text, buy_limit_text,
       In(price_gob, price_text), sell_out_gob, choose_button, tips_button);
FIELDS(TowerHomeShopBuyUI, icon, name_text, has_text, need_text, slider_use_num, num_text, sub_button,
       add_button, max_button, buy_button, close_button);
FIELDS(TowerHomeShopUI, time_text, coin_text, shopListAdapter, buy_button, close_button, buyUI);

using engine::Concat;
using S2C_MESSAGE_TYPE::TOWER_BUY_GOODS;

namespace {

constexpr int32_t no_limit = -1;

const TowerExchangeShopVO* FindGoods(int32_t id) {
    return TowerConfigManager::Instance().GetExchangeShopVO(id);
}

// The item that is sold. If there are several, the first one is shown.
ItemAnyInfo ItemOf(const TowerExchangeShopVO* goods) {
    if (!goods) return {};
    const auto all = RewardLists::GetAnyInfoList(goods->resource_rewards, goods->item_rewards);
    return all.empty() ? ItemAnyInfo() : all.front();
}

void ShowIcon(const Widget<Picture>& icon, const ItemAnyInfo& item) {
    if (item.item_type == ITEM_TYPE::resource) return ShowResourceIcon(icon, item.item_id);
    DownloadSyncKeeper::SetAddressableRawImage(icon, UIUtils::GetIconPath(item));
}

}  // namespace

void TowerHomeShopItem::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerHomeShopItem::Choose>(this));
    Listen(EVENT_DEFINE::TOWER_EXCHANGE_SHOP_CHOOSE_ITEM, Bind<&TowerHomeShopItem::Mark>(this));
    Listen(tips_button, Bind<&TowerHomeShopItem::Tip>(this));
}

void TowerHomeShopItem::SetData(const Goods& goods) {
    goods_ = goods;
    Mark();
    const TowerExchangeShopVO* row = FindGoods(goods.id);
    item_ = ItemOf(row);
    const int32_t limit = row ? row->num : 0;
    const int32_t bought = TowerHomeShopUI::GetBuyTimes(goods.id);
    const bool is_sold = limit != no_limit && bought >= limit;
    name_text->SetValue(row ? TextOf(row->name) : "");
    num_text->SetValue(Concat('x', item_.item_count));
    ShowIcon(icon, item_);
    price_gob.SetActive(!is_sold);
    price_text->SetValue(std::to_string(row ? row->cost : 0));
    buy_limit_text.SetActive(limit != no_limit);
    buy_limit_text->SetValue(Concat(bought, '/', limit));
    sell_out_gob.SetActive(is_sold);
}

void TowerHomeShopItem::Choose() {
    if (sell_out_gob.Active()) return UIUtils::ShowTip("SYSTEM_TIPS_435");
    if (goods_.choose) goods_.choose(goods_.id);
}

void TowerHomeShopItem::Mark() {
    const auto* shop = Object().GetAbove<TowerHomeShopUI>();
    choose_gob.SetActive(shop && shop->choose_id == goods_.id);
}

void TowerHomeShopItem::Tip() {
    OpenItemTip(item_);
}

// ---- how many

void TowerHomeShopBuyUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerHomeShopBuyUI::Close>(this));
    Listen(add_button, engine::Callback<void()>([this] { SetCount(count_ + 1); }));
    Listen(sub_button, engine::Callback<void()>([this] { SetCount(count_ - 1); }));
    Listen(max_button, engine::Callback<void()>([this] { SetCount(max_count_); }));
    Listen(slider_use_num, Bind<&TowerHomeShopBuyUI::Slide>(this));
    Listen(buy_button, Bind<&TowerHomeShopBuyUI::Buy>(this));
    // They may have been bought, and only the answer was lost.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&TowerHomeShopBuyUI::Close>(this));
}

void TowerHomeShopBuyUI::Open(int32_t goods_id) {
    const TowerExchangeShopVO* row = FindGoods(goods_id);
    if (!row) return;
    purchase_.Forget();  // this is the next one
    goods_id_ = goods_id;
    cost_num_ = row->cost;
    name_text->SetValue(TextOf(row->name));
    ShowIcon(icon, ItemOf(row));
    Object().SetActive(true);
    slider_use_num->SetWholeNumbers(true);
    count_ = 1;
    Refresh();
}

void TowerHomeShopBuyUI::Refresh() {
    constexpr int32_t most_at_once = 99;
    const TowerExchangeShopVO* row = FindGoods(goods_id_);
    if (!row) return;
    max_count_ = row->num == no_limit ? most_at_once : row->num - TowerHomeShopUI::GetBuyTimes(goods_id_);
    const int32_t count = count_;  // with its range the slider may move, and tells so
    slider_use_num->SetRange(0, static_cast<float>(max_count_));
    SetCount(count);
}

void TowerHomeShopBuyUI::SetCount(int32_t count) {
    count_ = max_count_ < 1 ? 0 : std::clamp(count, 1, max_count_);
    slider_use_num->SetValueSilently(static_cast<float>(count_));
    num_text->SetValue(Concat(count_, '/', max_count_));
    add_button->SetInteractable(count_ < max_count_);
    sub_button->SetInteractable(count_ > 1);
    const int64_t total = int64_t{cost_num_} * count_;
    const bool can_pay = Store().coin >= total;
    has_text->SetValue(std::to_string(Store().coin));
    need_text->SetValue(std::to_string(total));
    need_text->SetColor(can_pay ? engine::look::text : engine::look::bad);
    buy_button->SetInteractable(can_pay && count_ > 0);
}

void TowerHomeShopBuyUI::Buy() {
    purchase_.Ask(*this, C2S_MESSAGE_TYPE::TOWER_BUY_GOODS, {.goods_id = goods_id_, .num = count_},
                  TOWER_BUY_GOODS, Bind<&TowerHomeShopBuyUI::Close>(this));
    LockUntilAnswer(buy_button, {TOWER_BUY_GOODS});
}

// ---- the shop

void TowerHomeShopUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerHomeShopUI::Close>(this));
    Listen(buy_button, [this] { buyUI->Open(choose_id); });
    Listen(TOWER_BUY_GOODS, Bind<&TowerHomeShopUI::UpdateList>(this));
    // After a lost connection this tells what he has bought.
    Listen(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, Bind<&TowerHomeShopUI::UpdateList>(this));
}

int32_t TowerHomeShopUI::GetBuyTimes(int32_t id) {
    const int32_t* times = Store().bought_goods_id_to_times.Find(id);
    return times ? *times : 0;
}

void TowerHomeShopUI::Open() {
    choose_id = 0;
    buy_button->SetInteractable(false);
    shopListAdapter->SetNormalizedPosition(1);
    Object().SetActive(true);
    buyUI.SetActive(false);
    time_text->SetValue(SeasonDates());
    UpdateList();
}

void TowerHomeShopUI::Choose(int32_t id) {
    choose_id = id;
    buy_button->SetInteractable(true);
    buyUI->Open(id);
    EVENT_DEFINE::TOWER_EXCHANGE_SHOP_CHOOSE_ITEM.Raise();
}

void TowerHomeShopUI::UpdateList() {
    coin_text->SetValue(std::to_string(Store().coin));
    if (buyUI.Active()) buyUI->Refresh();
    FillLater(shopListAdapter, Bind<&TowerHomeShopUI::Fill>(this));
}

void TowerHomeShopUI::Fill() {
    std::vector<TowerHomeShopItem::Goods> rows;
    for (const int32_t id : TowerConfigManager::Instance().GetExchangeShops())
        rows.push_back({id, Bind<&TowerHomeShopUI::Choose>(this)});
    shopListAdapter->SetData(rows);
}

}  // namespace game
