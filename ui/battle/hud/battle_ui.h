#pragma once

#include "ui/battle/hud/battle_hud.h"

namespace game {

// The hud of all battles in which heroes are bought.
class BattleUI : public BattleHud {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    const HudRules& Rules() const override;

    Widget<Text> gve_level_text;  // what the level is called
    Widget<class FirstChargeButton> firstChargeButton;
    Widget<class ResourcePreviewButton> resourcePreviewButton;
};
using EndlessBattleUI = BattleUI;
using SinglePrologueBattleUI = BattleUI;
using AngleAndDemonBattleUI = BattleUI;
using PvpBattleUI = BattleUI;
using MGveBattleUI = BattleUI;
using BSYZBattleUI = BattleUI;

class BattleSceneCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<class EnergyBarUI> energyBarUI;
    Widget<BattleUI> hud;
};
using EndlessBattleSceneCanvasUI = BattleSceneCanvasUI;
using SinglePrologueBattleSceneCanvasUI = BattleSceneCanvasUI;
using AngleAndDemonBattleSceneCanvasUI = BattleSceneCanvasUI;
using PvpSceneCanvasUI = BattleSceneCanvasUI;
using MGveSceneCanvasUI = BattleSceneCanvasUI;
using BSYZBattleSceneCanvasUI = BattleSceneCanvasUI;

}  // namespace game
