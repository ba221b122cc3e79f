#pragma once

#include "engine/ui/scroll_view.h"
#include "ui/rewards/reward_icons.h"
#include "ui/tips/item_showcase.h"
#include "ui/tips/item_tip_rows.h"
#include "ui/tips/jump_info_ui.h"

namespace game {

// Base of the screens that describe an item. All kinds share these fields; what they show comes from the rows
// in item_tip_rows.cpp. Derived screens list the fields with their own.
class ItemPage : public BasicUIScreen {
  public:
    Widget<RewardItem> item;
    Widget<Text> name_text, num_text;
    Widget<Picture> label_icon;  // of a style of heroes
    Widget<engine::ScrollView> scroll;
    Widget<Text> desc_text;
    Widget<ItemShowcase> showcase;
    Widget<RewardIcons> prop_items;
    Widget<JumpInfoUI> iumpInfoUI;

  protected:
    ItemTip Show(const ItemAnyInfo& info);
};

}  // namespace game
