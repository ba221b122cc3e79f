#pragma once

#include <array>
#include <cstdint>

#include "base/event.h"
#include "base/ordered_map.h"
#include "config/records/items.h"
#include "config/records/shared.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/reward_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(GIFT_CUSTOM_CHOOSE_ITEM, int32_t)  // the place of what was taken
}

class GiftCustomUI;

// A thing that the player can choose for a slot.
class GiftCustomItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ItemRewardConfigVO* reward, int32_t index);

    Widget<GiftCustomUI> giftCustomUI;
    Widget<RewardItem> reward_item;
    Widget<Picture> choose_gob;
    Widget<Button> btn_choose;

  private:
    int32_t index_ = -1;
};

// A pack with several slots: some are filled, for each of the others the player chooses a thing.
class GiftCustomUI : public BasicUIScreen {
  public:
    static constexpr int32_t slots = 3;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const DailyPackVO& data);
    void Close() { Object().SetActive(false); }
    // Chooses the thing at this place of the list.
    void UpdateInfo(int32_t index);
    bool IsChosen(int32_t index) const;

    Widget<Button> btn_close;
    Widget<Picture> gift_icon;
    std::array<Widget<RewardItem>, slots> reward_items;
    std::array<Widget<Button>, slots> add_item;
    engine::Template<GiftCustomItem> item_template;
    Widget<Button> btn_custom;

  private:
    const tolvi::Rows<ItemRewardConfigVO>& PoolOf(int32_t slot) const;
    // `slot` counts from 1.
    bool IsOpen(int32_t slot) const;
    void AddItem(int32_t slot);
    void UpdateItemList();
    void CustomBtnClick();

    DailyPackVO gift_data_;
    int32_t choose_grid_index_ = 0;                         // whose things are listed; 0 for none
    tolvi::OrderedMap<int32_t, int32_t> choose_item_dict_;  // by slot, the place in its list
    RowPool<GiftCustomItem> items_;
};

}  // namespace game
