#pragma once

#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// Raises the income of souls, for souls. Holding the button tells how much comes in.
class SoulLevelButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> soul_level_gob;  // hidden in levels without it
    Widget<Button> soul_shop_level_up_button;
    Widget<Text> txt_soul_shop_extra_soul;
    Widget<CostView> cost;
    Widget<SceneObject> soul_shop_level_up_mask;  // in the first moments of a battle
    Widget<Text> txt_soul_shop_can_level_up;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void SoulShopLevelUP() const;
    void Explain() const;
};

}  // namespace game
