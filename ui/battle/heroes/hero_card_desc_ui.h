#pragma once

#include <cstdint>

#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/heroes/hero_bonds.h"

namespace game {

// Tells of a hero whom a team mate offers: who he is, and which bonds he would be a part of.
class HeroCardDescUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    // Shows a hero; hides when no table knows him.
    void SetData(int32_t skin_id, const PlayerInGameVO& me);
    void Close();

    Widget<BattleHeroFace> face;
    Widget<HeroBonds> bonds;
};

}  // namespace game
