#include "ui/battle/hud/battle_controls_ui.h"

#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(BattleControlsUI, btn_exit_battle, btn_skip_battle, btn_start_battle);

void BattleControlsUI::InitData() {
    Object().SetActive(true);
    // Where there are settings, the way out is among them.
    const BattleHud* hud = BattleHud::Current();
    btn_exit_battle.SetActive(!hud || !hud->setting_button.Active());
}

}  // namespace game
