#pragma once

#include "ui/battle/hud/battle_hud.h"

namespace game {

// What is to be seen of a battle whose mode has no hud of its own.
class PlainBattleUI : public BattleHud {
  public:
    const HudRules& Rules() const override;
};

class PlainBattleCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<PlainBattleUI> hud;
};

}  // namespace game
