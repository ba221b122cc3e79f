#pragma once

#include <cstdint>

#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/wearing/hero_accessories_ui.h"
#include "ui/heroes/wearing/wearing_bag.h"

namespace game {

// The accessories of the player's own hero. If he has none for an empty place, a touch there tells where to
// get some.
class OwnAccessoriesUI : public HeroAccessoriesUI {
  public:
    Callback<void()> chosen;

  protected:
    bool CanChoose() const override;
    void Press(int32_t site) override;
};

// The page about a hero's accessories: what he wears, what else could be put on, and the sum of the effects.
class HeroStrengthenUI : public HeroPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateInfo(int32_t skin) override;

    Widget<OwnAccessoriesUI> accessoriesUI;
    Widget<WearingBag> bag;
    Widget<HeroSoulBuffDetailUI> soulBuffDetailUI;

  private:
    void Update() { UpdateInfo(hero_); }
    void ShowBag();
    void Wear(int32_t uid);
    void Raise(int32_t uid);

    int32_t hero_ = 0;  // whichever of his forms is shown
};

}  // namespace game
