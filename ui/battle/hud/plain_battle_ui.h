#pragma once

#include "ui/battle/hud/battle_hud.h"

namespace game {

// The hud of modes that have none of their own.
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
