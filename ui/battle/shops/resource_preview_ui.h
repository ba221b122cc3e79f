#pragma once

#include <vector>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/battle/shops/card_offer_item.h"

namespace game {

// Cards that bring gold and souls all the time. They show what they would have brought by now, which the
// player gets, too, when he buys one.
class VipResourcePreviewUI : public CardShopUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Does nothing in battles without such cards.
    void Open();

    Widget<Text> txt_title;
    Widget<SceneObject> gold_gob, soul_gob;
    Widget<Text> txt_gold_preview, txt_soul_preview;
    Widget<EquipmentFace> equipment;
    Widget<Text> nothing_text;  // in place of the amounts, while those are 0
    Widget<CardOfferItem> forever, temporary;

  private:
    void Refresh();
};

// A card for players who have all others: it brings gold at once.
class NewbieResourcePreviewUI : public CardShopUI {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open();

    Widget<CardOfferItem> card;
};

// Opens the offer of the card that the player lacks. Hidden when he has all.
class ResourcePreviewButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> btn_open_vip_resource_preview;
    Widget<ChosenRing> get_resource_success;  // around the money, when a card has brought some

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static void OpenVipResourcePreview();
    void BuyResourceSuccess(const std::vector<int32_t>& cards);
};

}  // namespace game
