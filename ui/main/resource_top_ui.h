#pragma once

#include <cstdint>
#include <vector>

#include "ui/rewards/currency_item.h"

namespace game {

// The player's resources, along the top of the hall's screens.
class ResourceTopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetResourceData();
    void SetItemData();
    // Shows `change_item_id` in the place of `item_id`.
    void RefreshItem(int32_t item_id, int32_t change_item_id);

    std::vector<int32_t> resource_types = {0, 1};  // of each cell
    std::vector<int32_t> item_ids;
    std::vector<Widget<CurrencyItem>> resource_items{2};
    std::vector<Widget<CurrencyItem>> items;
    Widget<Button> gouyu_button;  // to where there's more
};

}  // namespace game
