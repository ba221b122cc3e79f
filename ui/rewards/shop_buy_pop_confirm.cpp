#include "ui/rewards/shop_buy_pop_confirm.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/guild_records.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

FIELDS(ShopBuyPopConfirmCounter, btn_sub, slider_use_num, btn_add, text_num, btn_max);
FIELDS(ShopBuyPopConfirm, btn_close, has_resource, icon_gift, txt_gift_name, txt_gift_desc,
       shopConfirmCounter, convert_resource, btn_buy);

// ---- how many

void ShopBuyPopConfirmCounter::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_add, [this] { SetCount(count_ + 1); });
    Listen(btn_sub, [this] { SetCount(count_ - 1); });
    Listen(btn_max, Bind<&ShopBuyPopConfirmCounter::OnGotoMax>(this));
    slider_use_num->changed.Add(Bind<&ShopBuyPopConfirmCounter::OnValueChanged>(this));
    WhenItEnds(
        [this] { slider_use_num->changed.Remove(Bind<&ShopBuyPopConfirmCounter::OnValueChanged>(this)); });
}

void ShopBuyPopConfirmCounter::Open(int32_t max, const Changed& on_changed) {
    Object().SetActive(true);
    on_changed_ = on_changed;
    max_count_ = std::max(0, max);
    slider_use_num->SetRange(0, static_cast<float>(max_count_));
    SetCount(1);
}

void ShopBuyPopConfirmCounter::SetCount(int32_t count) {
    count_ = max_count_ < 1 ? 0 : std::clamp(count, 1, max_count_);
    slider_use_num->SetValueSilently(static_cast<float>(count_));
    text_num->SetValue(engine::Concat(count_, '/', max_count_));
    btn_add->SetInteractable(count_ < max_count_);
    btn_sub->SetInteractable(count_ > 1);
    if (on_changed_) on_changed_();
}

// ---- the pack

void ShopBuyPopConfirm::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&ShopBuyPopConfirm::Close>(this));
    Listen(btn_buy, Bind<&ShopBuyPopConfirm::OnBuy>(this));
    currnetBuyNum = 0;
}

void ShopBuyPopConfirm::OpenGuildShop(const S2C_GuildShopUserInfo& info, int32_t maxnum,
                                      const Action& action) {
    const GuildShop* row = GuildConfigManager::Instance().GetGuildShopById(info.id, info.level);
    if (row) OpenPack(*row, maxnum, action);
}
void ShopBuyPopConfirm::OpenYVKGuildShop(const GuildShop& info, int32_t maxnum, const Action& action) {
    OpenPack(info, maxnum, action);
}
void ShopBuyPopConfirm::OpenYVKGuildGloryShop(const GloryShopVO& info, int32_t maxnum, const Action& action) {
    OpenPack(info, maxnum, action);
}

template <class Row>
void ShopBuyPopConfirm::OpenPack(const Row& row, int32_t most, const Action& action) {
    const ItemRewardConfigVO* price = RowAt(row.cost_rewards, 0);
    if (!price) return;
    Object().SetActive(true);
    ok_callback_ = action;
    cost_id_ = price->id;
    cost_price_ = price->count;
    ShowAsset(icon_gift, row.icon);
    const int32_t each = FieldOr(RowAt(row.item_rewards, 0), &ItemRewardConfigVO::count, 1);
    txt_gift_name->SetValue(TextOf(row.pack_name) + (each > 1 ? engine::Concat(" x", each) : ""));
    txt_gift_desc->SetValue(TextOf(row.pack_desc));
    has_resource->SetHasItemData(cost_id_);
    shopConfirmCounter->Open(most, Bind<&ShopBuyPopConfirm::OnCountAnyChanged>(this));
}

void ShopBuyPopConfirm::OnCountAnyChanged() {
    currnetBuyNum = shopConfirmCounter->GetCount();
    const bool can_pay = convert_resource->SetCostItemData(cost_id_, currnetBuyNum * cost_price_, false);
    btn_buy->SetInteractable(currnetBuyNum > 0 && can_pay);
}

void ShopBuyPopConfirm::OnBuy() {
    // Checks again, as the player's resources may have changed since the dialog was opened.
    OnCountAnyChanged();
    if (btn_buy->Interactable()) {
        const Action buy = ok_callback_;
        Close();
        if (buy) buy();
    } else if (const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) {
        canvas->error_ui->OpenError(TextOf("WARNING_01"), TextOf("SYSTEM_TIPS_1"));
    }
}

}  // namespace game
