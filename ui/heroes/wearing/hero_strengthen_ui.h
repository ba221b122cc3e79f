#pragma once

#include <cstdint>

#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/wearing/hero_accessories_ui.h"
#include "ui/heroes/wearing/wearing_bag.h"

namespace game {

// Of the player's own heroes: an empty place leads to where accessories are to be had, if he has none.
class OwnAccessoriesUI : public HeroAccessoriesUI {
  public:
    Callback<void()> chosen;

  protected:
    void Press(int32_t site) override;
};

// What a hero wears, what else could be put on, and what it comes to.
class HeroStrengthenUI : public HeroPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateInfo(int32_t skin) override;

    Widget<OwnAccessoriesUI> accessoriesUI;
    Widget<WearingBag> bag;
    Widget<HeroSoulBuffDetailUI> soulBuffDetailUI;

  private:
    void Update() { UpdateInfo(skin_); }
    void ShowBag();
    void Wear(int32_t uid);
    void Raise(int32_t uid);

    int32_t skin_ = 0;
};

}  // namespace game
