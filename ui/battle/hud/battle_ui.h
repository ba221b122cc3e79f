#pragma once

#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/energy_bar_ui.h"
#include "ui/battle/shops/battle_buy_first_charge_ui.h"
#include "ui/battle/shops/resource_preview_ui.h"

namespace game {

// The hud of all battles in which heroes are bought.
class BattleUI : public BattleHud {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    const HudRules& Rules() const override;

    Widget<Button> btn_enemy;  // who comes in this level
    Widget<FirstChargeButton> firstChargeButton;
    Widget<ResourcePreviewButton> resourcePreviewButton;
};
using SinglePrologueBattleUI = BattleUI;
using AngleAndDemonBattleUI = BattleUI;

class BattleSceneCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<EnergyBarUI> energyBarUI;
    Widget<BattleUI> hud;
};
using SinglePrologueBattleSceneCanvasUI = BattleSceneCanvasUI;
using AngleAndDemonBattleSceneCanvasUI = BattleSceneCanvasUI;

}  // namespace game
