#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

class PlayerInGameVO;

// A card for battles that is paid for with money: what it brings, and what it costs this player. The first
// one of some kinds costs less.
class CardOfferItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows the card with this number in the shop's table; hides if there is none.
    void SetData(int32_t card, const PlayerInGameVO& me);

    Widget<Picture> card_icon;
    Widget<Text> name_text, brings_text;
    Widget<Button> btn_buy;
    Widget<Text> price_text;
    Widget<SceneObject> first_pay_gob;  // of a first one
    Widget<Text> old_price_text;

  private:
    void Buy() const;

    int32_t card_ = 0;
    std::string pay_id_;
};

// Base of the pop-ups that sell such cards. It closes when the player has bought one.
class CardShopUI : public BasicUIScreen {
  public:
    void OnShow() override;
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;

  private:
    void BuySuccess(const std::vector<int32_t>& cards);
};

}  // namespace game
