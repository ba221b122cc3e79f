#pragma once

#include <array>

#include "ui/battle/raid/raid_hp_items.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// Each room defends its crystal against waves: shows the health of all crystals.
class RaidPhaseOneUI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void InitData() override;
    bool ShowsWaves() const override { return true; }

    std::array<Widget<RaidHpBarItem>, 3> hpItems;  // by room
    Widget<SceneObject> wait_win_gob;              // the others still fight
    Widget<Text> wait_tip_text;

  private:
    void SetHpData(int32_t room, int32_t hp);
    void SetWait(bool is_shown);
};

}  // namespace game
