#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

class SoulShopUI;

// A buff that the player has, and how strong it is. He can give it up for another one.
class SoulBuffItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows a buff; null is a free place.
    void SetData(const SoulBuffVO* buff);

    Widget<SceneObject> can_buy;  // there when the place has a buff
    Widget<Picture> buff_icon;
    Widget<Text> level_text, desc;
    Widget<Button> uninstall_soul_buff_button;
    Widget<Text> buy_finish;  // else

  private:
    void UninstallSoul() const;

    int32_t buff_ = -1;
};

// A buff on offer, with what another level of it would be worth.
class SoulShopBuffItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t buff, int index);

    Widget<SoulShopUI> soulShopUI;  // around it
    Widget<Button> button;
    Widget<SceneObject> can_buy;
    Widget<Picture> buff_icon, can_levelup;  // the player has it already
    Widget<Text> desc;
    Widget<CostView> cost;
    Widget<Text> buy_finish;

  private:
    void Choose();

    int index_ = -1;
};

// Buffs for all heroes, for the whole battle. The player can have three kinds, and make each stronger.
class SoulShopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ChooseShopBuffItem(int index);
    int Chosen() const { return chosen_; }

    std::array<Widget<SoulBuffItem>, 3> soulBuffItems;
    std::array<Widget<SoulShopBuffItem>, 6> soulShopBuffItems;
    Widget<Text> refresh_shop_text;  // time until the offers change
    Widget<Button> buy_shop_button, refresh_shop_button;
    Widget<CostView> chosed_cost, refrsh_cost;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void BuyTower();
    void RefreshShop();

    int chosen_ = -1;           // place of the offer
    int32_t chosen_buff_ = -1;  // the buff at that place when it was chosen
    Price price_, refresh_price_;
};

}  // namespace game
