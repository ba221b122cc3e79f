#pragma once

#include "ui/tips/item_page.h"

namespace game {

// Opens the description of an item in front of everything else, in any scene. Does nothing for items without
// a description.
void OpenItemTip(const ItemAnyInfo& info);

// A smaller one over the window: a prop from the bag that is described there.
class SubPropTipsUI : public ItemPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const ItemAnyInfo& prop);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
};

// The window that OpenItemTip opens for everything but heroes.
class ItemInfoTipsUI : public ItemPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const ItemAnyInfo& info);
    void Close() { Object().SetActive(false); }

    Widget<Button> outside_button;  // all around it
    Widget<Button> btn_close;
    Widget<SubPropTipsUI> subPropTipsUI;

  private:
    bool shows_prop_ = false;
};

}  // namespace game
