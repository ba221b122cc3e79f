#pragma once

#include <cstdint>

#include "ui/battle/hud/cost_view.h"

namespace game {

class PlayerInGameVO;

// Moves a hero to another pad: the player pulls this button there.
class ChangePosHeroItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Hides the button where heroes can't be moved.
    void SetData(int32_t hero_smid, int32_t skin_id);

    Widget<SceneObject> face_gob;
    Widget<Button> btn_change_pos;
    Widget<CostView> cost;
    Widget<Text> txt_change_pos_cd;  // seen while the player has to wait

  private:
    void UpdateBtnChangePosState(const PlayerInGameVO& me);
    void Over(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void EndDrag();

    int32_t hero_smid_ = -1;
    int32_t skin_id_ = -1;
};

}  // namespace game
