#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/reward_item.h"

namespace game {

// The price of a pass: money, or something that the player has.
class PassPrice : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows the price of a product, by its key in the shop's table. Hides when it can't be bought.
    void SetProduct(const std::string& product);

    Widget<Picture> res_icon;
    Widget<Text> price_text;
};

// Sells both passes.
class BattlePassShopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    engine::Template<RewardItem> reward_template;  // rewards that come at once with each pass
    Widget<Text> senior_note, luxury_note;
    Widget<Button> btn_buy_senior, btn_buy_supersenior;
    Widget<PassPrice> senior_price, luxury_price;

  private:
    void SetData();
    void BuySenior();
    void BuySure() { SetRecharge(senior); }
    void BuySuperSenior() { SetRecharge(luxury); }
    void SetRecharge(int32_t pay_type);

    static constexpr int32_t senior = 1, luxury = 2;
    RowPool<RewardItem> item_list_;
};

// Tells where crowns come from, and how many more the player can get today.
class BattlePassGoldCrownTipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t today);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Text> tip1des, tip1value, tip2des, tip2value;
    Widget<Text> curgetNum;
};

}  // namespace game
