#pragma once

#include "ui/heroes/wearing/hero_accessories_ui.h"

namespace game {

using TowerHeroAccessoriesSlotItem = HeroAccessoriesSlotItem;
using TowerHeroAccessoriesBuffItem = HeroAccessoriesBuffItem;

// A hero's accessories with the values that they have in this climb.
class TowerHeroAccessoriesUI : public HeroAccessoriesUI {
  protected:
    std::optional<ShownAccessory> Worn(int32_t hero, int32_t site) const override;
    void Press(int32_t site) override;
};

}  // namespace game
