#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "battle/players/player_items.h"
#include "engine/templates/fields.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/players/player_icon_item.h"

// Heroes whom the player gets in another way than from his own shop.
namespace game {

class PlayerInGameVO;

// A hero who is offered at the left edge. A touch takes him.
class HeroOfferRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<QualityFrame> color_icon;
    Widget<Picture> hero_icon, attribute_icon;
    Widget<PlayerIconItem> player_icon;  // of the mate who shares him
    Widget<Text> hero_name, from_text;
    Widget<CostView> cost;
    Widget<Button> buy, btn_close;

  protected:
    void Draw(int32_t skin_id);
    virtual void Take() = 0;
};

// A hero whom a team mate shares from his shop.
class HeroShopBuyShareItem : public HeroOfferRow {
  public:
    void OnShow() override;

    void SetData(const PlayerInGameVO* mate);

  protected:
    void Take() override;

  private:
    int32_t session_id_ = -1;
    int32_t place_ = -1;  // in his shop
    int32_t skin_id_ = -1;
    Price price_;
};

// A hero whom the player has been given: by a card, or for a task.
struct GivenHero {
    int32_t skin_id = -1;
    int32_t index = -1;  // among those of a kind
    bool is_reward = false;
};
class HeroByVipItem : public HeroOfferRow {
  public:
    void SetData(const GivenHero& hero);

  protected:
    void Take() override { ReceiveBtnClick(); }

  private:
    void ReceiveBtnClick();

    GivenHero hero_;
};
using GuideAddHeroItem = HeroByVipItem;

class HeroOffersUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;
    void OnHide() override;

    // Hides the offer of this mate until he offers somebody else.
    void Refuse(int32_t session_id, int32_t skin_id);
    bool HasOffers() const { return gifts_.Count() + shared_.Count() > 0; }

    Widget<SceneObject> offers;
    engine::Template<HeroByVipItem> gift_template;
    engine::Template<HeroShopBuyShareItem> share_template;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void HearMate() { has_news_ = true; }
    void KeepAboveButtons();

    RowPool<HeroByVipItem> gifts_;
    RowPool<HeroShopBuyShareItem> shared_;
    std::set<int32_t> heard_;             // mates whose changes are heard
    bool has_news_ = false;               // of one of them
    bool is_aside_ = false;               // makes room for a panel
    float raised_ = 0;                    // by rows that have no place
    std::map<int32_t, int32_t> refused_;  // heroes, by the mate
};
using HeroShopBuyShare = HeroOffersUI;
using HeroByVipUI = HeroOffersUI;
using GuideAddHeroUI = HeroOffersUI;

}  // namespace game
