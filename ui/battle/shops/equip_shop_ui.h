#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

class EquipShopUI;

// Something that the shop sells: a box with an item of about its level, or a single item.
struct EquipOffer {
    EquipmentLook look;  // nothing: it's sold
    Price price;
    D2D_CommondVO command;  // the command that buys it
    Equipment item;         // null for a box

    bool IsThere() const { return look.IsKnown(); }
};

class EquipShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EquipOffer& offer, bool is_chosen);

    Widget<EquipShopUI> shop_ui;  // around it
    Widget<EquipmentFace> face;
    Widget<CostView> cost;
    Widget<Text> buy_finish;  // instead of the price

  private:
    void Choose();

    D2D_CommondVO command_;
};
using EquipShopBoxItem = EquipShopItem;

// Sells boxes of all levels, and the items of the black market, which all players share: each item is there
// once. A touch describes an offer, the button then buys it.
class EquipShopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Choose(const D2D_CommondVO& command);

    std::array<Widget<EquipShopBoxItem>, 5> equipShopBoxItems;
    Widget<Text> market_text, next_fresh;  // when it has other things
    std::array<Widget<EquipShopItem>, 8> equipShopItems;
    Widget<EquipmentDescUI> equipment_desc;
    Widget<Button> buy_button;
    Widget<CostView> chosed_cost;
    Widget<SceneObject> spend_refresh_gob;  // other things at once
    Widget<Button> spend_refresh_button;
    Widget<CostView> refresh_cost;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Buy();
    void SpendRefreshEquipShop();

    D2D_CommondVO chosen_;  // the command that buys it
    EquipOffer offer_;
    Price refresh_price_;
};

}  // namespace game
