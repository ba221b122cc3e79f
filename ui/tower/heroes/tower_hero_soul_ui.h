#pragma once

#include <cstdint>

#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/souls/shown_souls_ui.h"

namespace game {

using TowerHeroSoulItem = SoulRow;
using TowerHeroSoulBuffItem = SoulBuffRow;
using TowerHeroSoulInfoUI = ShownSoulUI;

// A list of all bonuses of a hero's souls. Nothing opens it yet.
using TowerHeroSoulBuffInfoVO = BonusLine;
using TowerHeroSoulBuffDetailItem = HeroSoulBuffDetailItem;
using TowerHeroSoulBuffDetailUI = HeroSoulBuffDetailUI;

// A hero's souls with the state that they have in this climb.
class TowerHeroSoulUI : public ShownSoulsUI {
  protected:
    SoulRow::Shown SoulAt(int32_t soul, int32_t slot) const override;
    void ShowSoul(const SoulRow::Shown& soul) override;
};

}  // namespace game
