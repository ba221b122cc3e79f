#pragma once

#include "config/records/shared.h"
#include "ui/rewards/currency_item.h"

namespace game {

// Asks whether the player wants to pay for another like. PlayerActions opens it.
class LikeCostConfirmUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const ResourceCountVO& cost, const Action& ok);
    void Close() { Object().SetActive(false); }

    Widget<CurrencyItem> own_item, cost_item;
    Widget<Button> ok_button, cancle_button;

  private:
    void OnOk();

    ResourceCountVO cost_data_;
    Action ok_cb_;
};

}  // namespace game
