#pragma once

#include "ui/battle/shops/card_offer_item.h"

namespace game {

// Cards that bring more in this battle: places in the hero shop, and gold. They count as soon as the battle
// server knows of them.
class BattleBuyVipUI : public CardShopUI {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open();

    Widget<CardOfferItem> card, gold_card;
};

}  // namespace game
