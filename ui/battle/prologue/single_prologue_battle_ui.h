#pragma once

#include "ui/battle/hud/battle_hud.h"

namespace game {

// The battle in which new players learn.
class SinglePrologueBattleUI : public BattleHud {
  public:
    const HudRules& Rules() const override;
};

class SinglePrologueBattleSceneCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<SinglePrologueBattleUI> hud;
};

}  // namespace game
