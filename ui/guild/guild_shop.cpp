#include "ui/guild/guild_shop.h"

#include <algorithm>
#include <string>

#include "app/states/state_events.h"
#include "app/stores/belongings/item_any_info.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/guild_info.h"
#include "ui/rewards/shop_buy_pop_confirm.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(GuildShopItem, btn_choose, icon, title, item_num, buynum, In(btn_buy, cost_gob), buyed_gob, btn_info,
       In(lockroot, locktext));
FIELDS(GuildShop_V3, currentRes, guildshopAdapter, close_button);

void GuildShopItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&GuildShopItem::OnClick>(this));
    Listen(btn_buy, Bind<&GuildShopItem::OnClick>(this));
    Listen(btn_info, Bind<&GuildShopItem::OnInfo>(this));
}

void GuildShopItem::SetData(const GuildShopItemModel& model) {
    shopinfo_ = model.shop_info;
    row_ = GuildConfigManager::Instance().GetGuildShopById(shopinfo_.id, shopinfo_.level);
    for (const Widget<Text>& text : {title, item_num, buynum}) text->SetValue("");
    const ItemRewardConfigVO* item = row_ ? RowAt(row_->item_rewards, 0) : nullptr;
    const ItemRewardConfigVO* cost = row_ ? RowAt(row_->cost_rewards, 0) : nullptr;
    const bool is_sold_out = row_ && shopinfo_.user_purchase_times >= row_->num;
    icon.SetActive(row_ != nullptr);
    btn_info.SetActive(item && shopinfo_.opened);
    buyed_gob.SetActive(is_sold_out);
    btn_buy.SetActive(cost && !is_sold_out);
    btn_buy->SetInteractable(shopinfo_.opened);
    lockroot.SetActive(row_ && !shopinfo_.opened);
    if (!row_) return;
    SetAddressableRawImage(icon, row_->icon);
    title->SetValue(TextOf(row_->pack_name));
    if (item) item_num->SetValue(engine::Concat("x", item->count));
    buynum->SetValue(engine::Concat(shopinfo_.user_purchase_times, "/", row_->num));
    const bool can_pay = cost && cost_gob->SetCostItemData(*cost, false);
    btn_buy->SetStyle(can_pay ? Button::Style::Plain : Button::Style::Quiet);
    cost_gob->btn_click.SetActive(false);  // a touch on the price buys, too
    std::string limits;
    for (const ConditionLimit& limit : row_->limited) {
        std::string text;
        UIUtils::GetGveLevelLimitStr(limit, text);
        if (!text.empty()) limits += (limits.empty() ? "" : ",") + text;
    }
    locktext->SetValue(limits);
}

void GuildShopItem::OnClick() {
    if (row_ && shopinfo_.opened && shopinfo_.user_purchase_times < row_->num)
        EVENT_DEFINE::GUILD_SHOP_ITEM_SELECT.Raise(shopinfo_.id, shopinfo_.level);
}
void GuildShopItem::OnInfo() {
    if (row_ && shopinfo_.opened)
        OpenItemTip(ItemAnyInfo::OfItem(FieldOf(RowAt(row_->item_rewards, 0), &ItemRewardConfigVO::id), 1));
}

void GuildShop_V3::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_TOGUILDMAIN.Raise(); });
    Listen(EVENT_DEFINE::GUILD_SHOP_ITEM_SELECT, Bind<&GuildShop_V3::On_Select_Shop_Info>(this));
    // Only the list tells how often the player has bought something, so it's asked for again.
    Listen(S2C_MESSAGE_TYPE::GUILD_SHOP_BUY, Bind<&GuildShop_V3::AskForGoods>(this));
    // On Mondays everything is there again, and a new level of the guild brings more.
    Listen(EVENT_DEFINE::UPDATE_GUILD_INFO, Bind<&GuildShop_V3::AskForGoods>(this));
    // He may have bought something without having heard of it.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>([this] {
               if (!goods_.IsOpen()) AskForGoods();
           }));
    for (const auto& refused :
         {S2C_MESSAGE_TYPE::GUILD_SHOP_INFO_ERROR, S2C_MESSAGE_TYPE::GUILD_SHOP_BUY_ERROR})
        Listen(refused, &UIUtils::ShowRefusal);
    current_shop_id_ = -1;
}

void GuildShop_V3::Open() {
    Object().SetActive(true);
    guildshopAdapter->SetNormalizedPosition(1);
    SetData();
    AskForGoods();
}

void GuildShop_V3::AskForGoods() {
    goods_.Ask(*this, C2S_MESSAGE_TYPE::GUILD_SHOP_INFO, {}, S2C_MESSAGE_TYPE::GUILD_SHOP_INFO,
               Bind<&GuildShop_V3::UpdateShopList>(this));
}

void GuildShop_V3::SetData() {
    currentRes->SetHasItemData(GuildInfo_V3::guild_coin);
}

void GuildShop_V3::UpdateShopList(const S2C_GuildShopInfo& goods) {
    shoplist_ = goods.guild_shop_user_infos;
    SetData();
    FillLater(guildshopAdapter, [this] { guildshopAdapter->SetData(shoplist_); });
}

void GuildShop_V3::On_Select_Shop_Info(int32_t id, int32_t level) {
    const auto is_chosen = [&](const S2C_GuildShopUserInfo& one) {
        return one.id == id && one.level == level;
    };
    const auto info = std::ranges::find_if(shoplist_, is_chosen);
    const GuildShop* row = GuildConfigManager::Instance().GetGuildShopById(id, level);
    if (info == shoplist_.end() || !row || row->num <= info->user_purchase_times) return;
    HallScreens::Open<ShopBuyPopConfirm>(
        [this, chosen = *info, left = row->num - info->user_purchase_times](ShopBuyPopConfirm& confirm) {
            current_shop_id_ = chosen.id;
            confirm.OpenGuildShop(chosen, left, Bind<&GuildShop_V3::CallBackBuy>(this));
        });
}

void GuildShop_V3::CallBackBuy() {
    const Widget<ShopBuyPopConfirm> confirm = HallScreens::Held<ShopBuyPopConfirm>();
    if (!confirm) return;
    Server::Send(C2S_MESSAGE_TYPE::GUILD_SHOP_BUY,
                 {.id = current_shop_id_, .purchase_num = confirm->currnetBuyNum});
}

}  // namespace game
