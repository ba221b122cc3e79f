#pragma once

#include <cstdint>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/question.h"
#include "base/serialization/row.h"
#include "ui/rewards/currency_item.h"

namespace game {

struct ExchangeConfigVo;

// Sells an item that is missing for the price of something.
class HeroSoulItemBuyUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Sells the first item of the list, as many as are missing. `cb` is called afterwards, to go on with what
    // they were for.
    void Open(const std::vector<ItemSimpleInfo>& list, const Callback<void()>& cb = {});
    void Close() { Object().SetActive(false); }
    void BuyItem();

    Widget<CurrencyItem> res_item;                  // what the player has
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
    Question purchase_{Question::IfLost::Forget};
    bool waits_for_resource_ = false;  // the player is buying a resource for it
    Callback<void()> confirm_callback_;
};

// Asks for a price of up to two items before something opens.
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
    std::vector<ItemSimpleInfo> buy_item_list_;  // items that are missing
    Callback<void()> callback_;
};

}  // namespace game
