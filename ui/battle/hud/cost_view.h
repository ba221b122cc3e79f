#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/battle/hud/own_player.h"

namespace game {

// What something costs, red as long as the player can't pay it.
//
//     buy_button->SetInteractable(cost->Set({BattleCurrencyType::soul, 40}));
class CostView : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Answers whether he can.
    bool Set(const Price& price);

    Widget<Picture> cost_icon;
    Widget<Text> cost_text;
    // Of the layout: it stands on a gold button, where the price is dark.
    bool is_on_gold = false;
};

}  // namespace game
