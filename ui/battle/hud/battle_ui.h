#pragma once

#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/energy_bar_ui.h"

namespace game {

// The hud of all battles in which heroes are bought.
class BattleUI : public BattleHud {
  public:
    const HudRules& Rules() const override;
};
using SinglePrologueBattleUI = BattleUI;

class BattleSceneCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<EnergyBarUI> energyBarUI;
    Widget<BattleUI> hud;
};
using SinglePrologueBattleSceneCanvasUI = BattleSceneCanvasUI;

}  // namespace game
