#pragma once

#include <cstdint>
#include <string>

#include "ui/rewards/currency_item.h"

namespace engine {
class Slider;
}

namespace game {

struct GloryShopVO;
struct GuildShop;
struct S2C_GuildShopUserInfo;

// Chooses a number from 1 to the most there is; 0 when there is nothing left.
class ShopBuyPopConfirmCounter : public BasicUIScreen {
  public:
    using Changed = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t max, const Changed& on_changed);
    int32_t GetCount() const { return count_; }
    void OnGotoMax() { SetCount(max_count_); }

    Widget<engine::Slider> slider_use_num;
    Widget<Text> text_num;
    Widget<Button> btn_sub, btn_add, btn_max;

  private:
    void OnValueChanged(float value) { SetCount(static_cast<int32_t>(value)); }
    void SetCount(int32_t count);

    int32_t count_ = 0, max_count_ = 1;
    Changed on_changed_;
};

// Asks how many packs the player wants, and shows the price. The caller sends the purchase of currnetBuyNum
// packs.
//
//     confirm.OpenGuildShop(info, row->num - info.user_purchase_times, Bind<&GuildShopUI::Buy>(this));
class ShopBuyPopConfirm : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Doesn't open for a pack that isn't in the tables or has no price.
    void OpenGuildShop(const S2C_GuildShopUserInfo& info, int32_t maxnum, const Action& action);
    void OpenYVKGuildShop(const GuildShop& info, int32_t maxnum, const Action& action);
    void OpenYVKGuildGloryShop(const GloryShopVO& info, int32_t maxnum, const Action& action);
    void Close() { Object().SetActive(false); }

    int32_t currnetBuyNum = 0;  // also after it has been closed

    Widget<Button> btn_close;
    Widget<CurrencyItem> has_resource;
    Widget<Picture> icon_gift;
    Widget<Text> txt_gift_num, txt_gift_name, txt_gift_desc;  // the number in one pack
    Widget<ShopBuyPopConfirmCounter> shopConfirmCounter;
    Widget<CurrencyItem> convert_resource;
    Widget<Button> btn_buy;

  private:
    template <class Row>
    void OpenPack(const Row& row, int32_t most, const Action& action);
    void OnCountAnyChanged();
    void OnBuy();

    Action ok_callback_;
    int32_t cost_id_ = 0;
    int64_t cost_price_ = 0;  // of one
};

}  // namespace game
