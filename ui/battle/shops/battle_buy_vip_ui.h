#pragma once

#include "ui/battle/shops/card_offer_item.h"

namespace game {

// Cards that bring more in this battle: more places in the hero shop, and gold. They count as soon as the
// server has them played.
class BattleBuyVipUI : public CardShopUI {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open();

    Widget<CardOfferItem> card, gold_card;
};

}  // namespace game
