#pragma once

#include <cstdint>
#include <string>

#include "app/stores/belongings/item_any_info.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct ItemRewardConfigVO;
struct ResourceCountVO;

// An amount of a resource or an item. A touch explains it. Prices and what the player has stay right by
// themselves.
//
//     buy_button->SetInteractable(cost_item->SetCostData(price.type, price.count));
class CurrencyItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows a price, red as long as the player can't pay it, and returns whether he can. With
    // `is_show_possess` what he has stands before it: "120/500".
    bool SetCostData(int32_t type, int64_t cost);  // so, and in short: "1.2万/5万"
    bool SetCostDataWithOut(int32_t type, int64_t cost, bool is_show_possess);
    bool SetCostItemData(int32_t item_id, int64_t cost, bool is_show_possess);
    bool SetCostData(const ResourceCountVO& cost);
    bool SetCostDataWithOut(const ResourceCountVO& cost, bool is_show_possess);
    bool SetCostItemData(const ItemRewardConfigVO& cost, bool is_show_possess);

    // Shows how much the player has.
    void SetHasData(int32_t type, bool is_simple = true);  // true: 15000 as "1万"
    void SetHasItemData(int32_t item_id);
    // Shows how much the player gets: never red.
    void SetReward(int32_t type, int64_t count, bool is_simple);
    void SetReward(const ItemAnyInfo& info, bool is_simple = false);

    Widget<Picture> raw_icon;
    Widget<Text> count_text;
    Widget<Button> btn_click;

  private:
    enum class Meaning : uint8_t { Reward, Price, PriceOfOwned, Owned };

    bool Show(const ItemAnyInfo& info, Meaning meaning, bool is_simple);
    bool ShowCount();
    void TakeNews();
    void OnClick();

    ItemAnyInfo item_info_;
    Meaning meaning_ = Meaning::Reward;
    bool is_simple_ = false;
};

}  // namespace game
