#include "ui/payment/gift_custom_ui.h"

#include <vector>

#include "app/services/lobby_reports.h"
#include "config/managers/lookup.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/gve.h"

namespace game {

FIELDS(GiftCustomItem, giftCustomUI, reward_item, choose_gob, btn_choose);
FIELDS(GiftCustomUI, btn_close, gift_icon, reward_items, add_item, item_template, btn_custom);

namespace {

ItemAnyInfo InfoOf(const ItemRewardConfigVO& reward) {
    return ItemAnyInfo::OfItem(reward.id, reward.count);
}

}  // namespace

void GiftCustomItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, [this] { giftCustomUI->UpdateInfo(index_); });
}

void GiftCustomItem::SetData(const ItemRewardConfigVO* reward, int32_t index) {
    index_ = index;
    reward_item->SetData(InfoOf(*reward));
    choose_gob.SetActive(giftCustomUI->IsChosen(index));
}

void GiftCustomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GiftCustomUI::Close>(this));
    Listen(btn_custom, Bind<&GiftCustomUI::CustomBtnClick>(this));
    for (int32_t slot = 1; slot <= slots; ++slot)
        Listen(add_item[static_cast<size_t>(slot - 1)], [this, slot] { AddItem(slot); });
}

void GiftCustomUI::Open(const DailyPackVO& data) {
    gift_data_ = data;
    choose_item_dict_.Clear();
    choose_grid_index_ = 0;
    Object().SetActive(true);
    ShowAsset(gift_icon, gift_data_.icon);
    for (int32_t slot = 1; slot <= slots; ++slot) {
        const auto place = static_cast<size_t>(slot - 1);
        reward_items[place].SetActive(!IsOpen(slot));
        add_item[place].SetActive(IsOpen(slot));
        if (!IsOpen(slot)) reward_items[place]->SetData(InfoOf(*RowAt(gift_data_.item_rewards, slot - 1)));
    }
    UpdateItemList();
}

const tolvi::Rows<ItemRewardConfigVO>& GiftCustomUI::PoolOf(int32_t slot) const {
    static const tolvi::Rows<ItemRewardConfigVO> none;
    static constexpr tolvi::Rows<ItemRewardConfigVO> DailyPackVO::*pools[] = {
        &DailyPackVO::item_pool1, &DailyPackVO::item_pool2, &DailyPackVO::item_pool3};
    return IsOpen(slot) ? gift_data_.*pools[slot - 1] : none;
}

bool GiftCustomUI::IsOpen(int32_t slot) const {
    return slot >= 1 && slot <= slots && !RowAt(gift_data_.item_rewards, slot - 1);
}

void GiftCustomUI::AddItem(int32_t slot) {
    if (!IsOpen(slot)) return;
    choose_grid_index_ = slot;
    UpdateItemList();
}

void GiftCustomUI::UpdateItemList() {
    std::vector<const ItemRewardConfigVO*> pool;
    for (const ItemRewardConfigVO& reward : PoolOf(choose_grid_index_)) pool.push_back(&reward);
    items_.Show(item_template, pool, &GiftCustomItem::SetData);
    for (int32_t slot = 1; slot <= slots; ++slot) {
        add_item[static_cast<size_t>(slot - 1)]->SetStyle(slot == choose_grid_index_ ? Button::Style::Chosen
                                                                                     : Button::Style::Plain);
    }
}

bool GiftCustomUI::IsChosen(int32_t index) const {
    const int32_t* chosen = choose_item_dict_.Find(choose_grid_index_);
    return chosen && *chosen == index;
}

void GiftCustomUI::UpdateInfo(int32_t index) {
    const ItemRewardConfigVO* reward = RowAt(PoolOf(choose_grid_index_), index);
    if (!reward) return;
    choose_item_dict_[choose_grid_index_] = index;
    const Widget<RewardItem>& shown = reward_items[static_cast<size_t>(choose_grid_index_ - 1)];
    shown.SetActive(true);
    shown->SetData(InfoOf(*reward));
    UpdateItemList();
    EVENT_DEFINE::GIFT_CUSTOM_CHOOSE_ITEM.Raise(index);
}

void GiftCustomUI::CustomBtnClick() {
    C2S_GveShopDailyChoose choice{.activity_id = gift_data_.activity_id, .shop_id = gift_data_.id};
    for (const auto& [slot, index] : choose_item_dict_)
        choice.choose_map.Add(slot, RowAt(PoolOf(slot), index)->id);
    LobbyReports::Instance().Send(
        C2S_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE, choice,
        {S2C_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE, S2C_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE_ERROR});
    Close();
}

}  // namespace game
