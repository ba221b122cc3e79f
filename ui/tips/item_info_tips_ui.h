#pragma once

#include <vector>

#include "ui/tips/item_page.h"

namespace game {

// Opens the description of an item in front of everything else, in any scene. Does nothing for items without
// a description.
void OpenItemTip(const ItemAnyInfo& info);

// The window that OpenItemTip opens for everything but heroes.
class ItemInfoTipsUI : public ItemPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Describes an item. If another one is shown already, closing leads back to it.
    void Open(const ItemAnyInfo& info);
    void Close();

    Widget<Button> outside_button;  // all around it
    Widget<Button> btn_close;

  private:
    std::vector<ItemAnyInfo> opened_;  // the last one is shown
};

}  // namespace game
