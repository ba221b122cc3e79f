#pragma once

#include <vector>

#include "ui/tips/item_page.h"

namespace game {

// Tells what a thing is, in front of whatever is seen, in every scene. Does nothing for those that have
// nothing to tell.
void OpenItemTip(const ItemAnyInfo& info);

// What that shows of everything but heroes.
class ItemInfoTipsUI : public ItemPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Of something that is in the thing that is shown: closed, it leads back to that.
    void Open(const ItemAnyInfo& info);
    void Close();

    Widget<Button> outside_button;  // all around it
    Widget<Button> btn_close;

  private:
    std::vector<ItemAnyInfo> opened_;  // the last one is shown
};

}  // namespace game
