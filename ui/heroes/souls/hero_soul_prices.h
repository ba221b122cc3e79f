#pragma once

#include <cstdint>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "base/serialization/row.h"
#include "ui/rewards/currency_item.h"

namespace game {

struct ExchangeConfigVo;

// Sells what is missing, for what the player has more of.
class HeroSoulItemBuyUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Only the first one, as many as are missing; afterwards the callback goes on with what it was for.
    void Open(const std::vector<ItemSimpleInfo>& list, const Callback<void()>& cb = {});
    void Close() { Object().SetActive(false); }
    void BuyItem();

    Widget<CurrencyItem> res_item;                  // what he has
    Widget<CurrencyItem> cost_1_item, cost_2_item;  // what he gets, and for how much
    Widget<Button> confirm_button, cancel_button;

  private:
    void ConfirmClick();
    void UpdatePackage();
    void BuyResource();
    void BuyItemResult();

    const ExchangeConfigVo* exchange_ = nullptr;
    int32_t buy_count_ = 0;
    int32_t item_ = 0, item_count_ = 0;
    bool waits_for_resource_ = false;  // which it has asked for
    Callback<void()> confirm_callback_;
};

// Puts a price of up to two things before something that opens.
class HeroSoulBuffUnlockUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const tolvi::Rows<ItemRewardConfigVO>& costItems, const Callback<void()>& cb);
    void Close() { Object().SetActive(false); }
    void UpdateItems();

    Widget<CurrencyItem> cost_1_item, cost_2_item;
    Widget<Button> close_button, unlock_button;

  private:
    void UnlockClick();
    void UnlockIfPaid();

    std::vector<ItemAnyInfo> cost_vo_;
    std::vector<ItemSimpleInfo> buy_item_list_;  // what is missing
    Callback<void()> callback_;
};

}  // namespace game
