#pragma once

#include <vector>

#include "engine/ui/scroll_view.h"
#include "ui/rewards/reward_icons.h"
#include "ui/tips/jump_info_ui.h"

namespace game {

// Tells what a thing is, in front of whatever is seen, in every scene. Does nothing for those that have
// nothing to tell.
void OpenItemTip(const ItemAnyInfo& info);

// What that shows of everything but heroes: one form, and a row for each kind in item_tip_rows.cpp.
class ItemInfoTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Of something that is in the thing that is shown: closed, it leads back to that.
    void Open(const ItemAnyInfo& info);
    void Close();

    Widget<Button> outside_button;  // all around it
    Widget<RewardItem> item;
    Widget<Text> name_text, num_text;
    Widget<Button> btn_close;
    Widget<engine::ScrollView> scroll;
    Widget<Text> desc_text;
    Widget<RewardIcons> prop_items;
    Widget<JumpInfoUI> iumpInfoUI;

  private:
    void Show(const ItemAnyInfo& info);

    std::vector<ItemAnyInfo> opened_;  // the last one is shown
};

}  // namespace game
