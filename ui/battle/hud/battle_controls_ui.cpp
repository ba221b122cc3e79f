#include "ui/battle/hud/battle_controls_ui.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/battle_data.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(BattleControlsUI, wave_text, hp_text, btn_exit_battle, btn_skip_battle, btn_start_battle);

void BattleControlsUI::InitData() {
    Object().SetActive(true);
    // The hud of the mode tells of its waves.
    if (wave_text) wave_text->Object().Parent()->SetActive(!BattleHud::Current());
}

void BattleControlsUI::OnStep() {
    BasicUIScreen::OnStep();
    const BattleData* battle = BattleData::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    if (!battle) return;
    wave_text->SetValue(battle->IsFirstWaveKnown() ? engine::Concat("第 ", battle->current_wave(), " 波")
                                                   : "准备");
    const auto* defence = dynamic_cast<const BaseDefenceData*>(battle);
    hp_text.SetActive(defence != nullptr);
    if (defence)
        hp_text->SetValue(engine::Concat(defence->current_blue_hp(), " / ", defence->blue_hp_total()));
}

}  // namespace game
