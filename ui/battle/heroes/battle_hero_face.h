#pragma once

#include "ui/battle/heroes/card_marks.h"
#include "ui/heroes/hero_face.h"

namespace game {

class BasicHero;

// A hero as a card of a battle: on the bench, in a shop, offered by a team mate. The card tells how much
// population he takes, and his level.
//
//     face->tapped = Bind<&ShopItem::BuyGoods>(this);
//     face->ShowCard(offer.hero_skin_id);
class BattleHeroFace : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;

    void OnShow() override;

    void ShowCard(int32_t skin);
    // One who stands on the field, whosever he is.
    void ShowHero(const BasicHero& hero);
    void OnClickAction() override;

    Callback<void()> pressed;  // comes before the others
    Callback<void()> tapped;
    Callback<void()> held;  // for a while, in place of a tap

    Widget<Picture> population_icon;
    Widget<Text> population_text;
    Widget<Text> level_text;
    Widget<CardMarks> marks;  // for whoever wants to show them

  private:
    void Press();
    void Hold();
};

}  // namespace game
