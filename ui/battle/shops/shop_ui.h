#pragma once

#include <array>
#include <map>
#include <vector>

#include "battle/players/player_items.h"
#include "engine/templates/painting.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// A hero on offer. Touching him buys him.
class ShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HeroShopVO& offer, bool is_shared);

    Widget<BattleHeroFace> face;
    Widget<CostView> cost;
    Widget<class MergeMark> level_up;
    Widget<Text> bonus_text;      // who comes along for the same price
    Widget<Button> share_button;  // lets the team mates buy him; gold once they may

  private:
    void BuyGoods();
    void OpenOperation();
    void ShareOffer();

    HeroShopVO offer_;
    Price price_;
    bool is_shared_ = false;
};

// Stands for the further offers that some cards of the shop for money bring, as long as the player has none.
class ShopVipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    static bool IsOnOffer(const PlayerInGameVO& me);

    Widget<Button> buy_vip_button, btn_help;

  private:
    void BtnClickHelp() const;
};

// The heroes on offer, of whom the player takes one. It's seen as long as there are any, and makes room for a
// hero who is dragged over it and for the panels on the left.
class ShopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // The player wants to see what lies behind the cards. New ones come into sight by themselves.
    void HideShopUI() { is_away_ = !is_empty_; }
    void BackBigShop() { is_away_ = false; }
    bool IsAway() const { return is_away_ && !is_empty_; }

    Widget<SceneObject> cards_gob;
    Widget<class NeedHeroesUI> obj_need;  // above them, when the player wishes for anybody
    std::array<Widget<ShopItem>, 5> shopItems;
    Widget<ShopVipItem> vip_gob;
    Widget<SceneObject> shop_no_goods;  // how to begin, as long as the player has nobody
    Widget<Text> no_goods_text;
    Widget<SceneObject> place_gob;  // and how to go on, as long as nobody stands on the field
    Widget<Text> place_text;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    bool is_empty_ = true;
    bool has_wishes_ = false;
    bool is_away_ = false;
    bool has_heroes_ = false;
    bool has_to_place_ = false;
};

// How likely each colour of heroes is: a stripe in these colours.
class OddsStripe final : public engine::Graphic {
  public:
    void Show(const std::vector<int32_t>& percents);  // by colour
    const std::vector<int32_t>& Percents() const { return percents_; }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::vector<int32_t> percents_;
};

// Draws new heroes for the shop. It's gold when the player can pay that and one of them, and has no use for
// those on offer. He may have it go on by itself until somebody comes whom he waits for: of his line-up, or
// wished for.
class ShopRefreshButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Answers whether it does now.
    bool AutoRefresh(bool on);
    bool IsAuto() const { return is_auto_; }
    // The cards change all the time.
    bool IsRefreshHero() const { return next_refresh_time_ > 0; }

    Widget<Button> refresh_button;
    Widget<Picture> refresh_icon;
    Widget<Text> refresh_text;
    Widget<CostView> cost;
    Widget<OddsStripe> odds;            // held, the button tells them in numbers
    Widget<Button> btn_hero_shop_back;  // in front of it, while the cards are away

    // Whom the next draw brings, where a guide has decided that. Only in the first battles.
    std::vector<int32_t> controlRefreshHero;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void RefreshOnClick();
    // Answers whether there will be new ones.
    bool Draw();
    bool IsLastGold() const;
    void GuideSetHerpShop(const std::string& id);
    void AskForOdds();
    void ShowOdds(const std::vector<std::vector<int32_t>>& cards);
    void TellOdds() const;
    void KeepPortraits(const PlayerInGameVO& me);
    void RefreshRecommend(float refresh_time) { next_refresh_time_ = is_auto_ ? refresh_time : 0; }

    Price price_;
    bool rests_ = false;     // the shop is closed until the next round
    bool is_aside_ = false;  // while a panel on the left has a gold button of its own
    bool is_auto_ = false;
    int32_t odds_level_ = -1;      // of the population, for which they are shown
    float next_refresh_time_ = 0;  // seconds until the next draw; 0 and less: none
    // Of all his heroes: a card that is drawn has its face at once.
    std::map<int32_t, engine::Painting> portraits_;
};

}  // namespace game
