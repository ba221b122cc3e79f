#pragma once

#include <array>
#include <map>
#include <string_view>
#include <vector>

#include "battle/players/player_items.h"
#include "engine/templates/painting.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// A hero on offer. A touch buys him.
class ShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void SetData(const HeroShopVO& offer, bool is_shared);

    Widget<BattleHeroFace> face;
    Widget<CostView> cost;
    Widget<class MergeMark> level_up;
    Widget<Text> bonus_text;          // another hero who comes along for the same price
    Widget<Button> share_button;      // lets the team mates buy him; gold once they may
    Widget<Button> operation_button;  // below the card: who he is

  private:
    void BuyGoods();
    void OpenOperation();
    void ShareOffer();

    HeroShopVO offer_;
    Price price_;
    bool is_shared_ = false;
};

// The hero in the further place that some cards for money bring. Who has none of these cards only sees him.
class ShopVipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const PlayerInGameVO& me);

    Widget<BattleHeroFace> face;
    Widget<Button> buy_vip_button, btn_help;

  private:
    void BtnClickHelp() const;
};

// The heroes on offer, of whom the player takes one. The cards hide while there are none, while a hero is
// dragged over them, while the field is pressed, and behind panels on the left.
//
// The shop can draw by itself until somebody of the player's line-up comes, or for whom he wishes. Meanwhile
// the cards stand still, and can't be bought.
class ShopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Hides the cards, as the player wants to see what lies behind them. New cards show themselves again.
    void HideShopUI() { is_away_ = !is_empty_; }
    void BackBigShop() { is_away_ = is_pressed_ = false; }
    // Whether there are cards that the player doesn't see: he has put them away, or a panel covers them.
    bool IsAway() const;
    // Whether the player wants to see the cards, even if something covers them now.
    bool IsOpening() const { return !is_away_ && !is_empty_; }
    bool IsAuto() const { return auto_toggle && auto_toggle->On(); }
    void AutoRefresh(bool on);
    // Whether the next automatic draw is on its way, so that the cards are about to change.
    bool IsRefreshHero() const { return is_refreshing_; }

    Widget<SceneObject> cards_gob;
    Widget<class NeedHeroesUI> obj_need;  // beside them
    std::array<Widget<ShopItem>, 5> shopItems;
    Widget<ShopVipItem> vip_gob;
    Widget<SceneObject> shop_no_goods;  // how to begin, as long as the player has nobody
    Widget<Text> no_goods_text;
    Widget<SceneObject> place_gob;  // and how to go on, as long as nobody stands on the field
    Widget<Text> place_text;
    // Beside the button that draws, as the cards may be hidden.
    Widget<Toggle> auto_toggle;
    Widget<Toggle> filter_full_star;  // passes over heroes who have all their stars

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void PressField() { is_pressed_ = true; }
    void ReleaseField(bool is_pulled, bool is_purchase);
    void RefreshRecommend(float refresh_time);
    static void FilterFullStar(bool on);

    bool is_empty_ = true;
    bool is_away_ = false;
    bool is_pressed_ = false;  // the field
    bool is_refreshing_ = false;
    bool has_heroes_ = false;
    bool has_to_place_ = false;
};

// A stripe in the colours of heroes, each as wide as it is likely.
class OddsStripe final : public engine::Graphic {
  public:
    OddsStripe() { SetBlocksTouches(false); }
    void Show(const std::vector<int32_t>& percents);  // by colour
    const std::vector<int32_t>& Percents() const { return percents_; }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::vector<int32_t> percents_;
};

// Draws new heroes for the shop. The button is highlighted when none on offer is of use, and the player can
// pay both a draw and a hero.
class ShopRefreshButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> refresh_button;
    Widget<Picture> refresh_icon;
    Widget<Text> refresh_text;
    Widget<CostView> cost;
    Widget<OddsStripe> odds;            // held, the button names their colours
    Widget<Text> odds_text;             // the same in numbers
    Widget<Button> btn_hero_shop_back;  // in front of it, while there are cards that he doesn't see

    // The heroes whom the next draw brings, if a guide has decided that. Only in the first battles.
    std::vector<int32_t> controlRefreshHero;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void RefreshOnClick();
    // Returns whether new heroes will come.
    bool Draw();
    static bool IsDrawing();  // the cards are paid, and not there yet
    void GuideSetHerpShop(const std::string& id);
    void AskForOdds();
    void ShowOdds(const std::vector<std::vector<int32_t>>& cards);  // that may come, by colour
    void TellOdds() const;
    void KeepPortraits(const PlayerInGameVO& me);
    void RefreshRecommend(float refresh_time) { next_refresh_time_ = refresh_time; }

    Price price_;
    bool rests_ = false;           // the shop is closed until the next round
    bool is_aside_ = false;        // while a panel on the left has a gold button of its own
    int32_t odds_level_ = -1;      // of the population, for which they are shown
    float next_refresh_time_ = 0;  // seconds until the next draw; 0 and less: none
    // Until when the heroes of a guide stay, in seconds: a new player presses his first button twice.
    double taught_until_ = 0;
    // Pictures of all heroes of the player, kept so that a drawn card has its face at once.
    std::map<int32_t, engine::Painting> portraits_;
};

}  // namespace game
