#pragma once

#include <string>

#include "ui/base/basic_ui_screen.h"
#include "ui/battle/hud/own_player.h"

namespace game {

// A price, red as long as the player can't pay it.
//
//     buy_button->SetInteractable(cost->Set({BattleCurrencyType::soul, 40}));
class CostView : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows a price, and returns whether the player can pay it.
    bool Set(const Price& price);
    // Shows a sign where there is nothing more to buy.
    void SetNone(std::string sign) const;

    Widget<Picture> cost_icon;
    Widget<Text> cost_text;
    // Set by the layout, when the price stands on a gold button and has to be dark.
    bool is_on_gold = false;
};

}  // namespace game
