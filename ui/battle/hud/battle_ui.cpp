#include "ui/battle/hud/battle_ui.h"

#include <algorithm>
#include <iterator>

#include "battle/commands/challenges_commands.h"
#include "battle/commands/heroes/pool_shop_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/energy_bar_ui.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/shops/battle_buy_first_charge_ui.h"
#include "ui/battle/shops/resource_preview_ui.h"
#include "ui/settings/battle_setting_ui.h"

namespace game {

// The panels of the hud lie in front.
FIELDS(BattleSceneCanvasUI, energyBarUI, hud);

// Added before the hud's own fields, so they lie behind all panels.
void BattleUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(gve_level_text, firstChargeButton, resourcePreviewButton));
    BattleHud::ListFields(list);
}

void BattleUI::OnShow() {
    BattleHud::OnShow();
    const bool is_raid = BattleUserDBManager::Instance().userDB.is_raid();  // where phases have names
    gve_level_text->SetValue(is_raid ? "" : BattleSettingUI::LevelName());
}

const HudRules& BattleUI::Rules() const {
    static constexpr struct {
        uint32_t modes;
        HudRules rules;
    } rows[] = {
        {ModeFamily::prologue, {.population_command = {}, .has_population_of_waves = true}},
        {ModeFamily::bsyz, {.has_population_of_waves = true}},
        {ModeFamily::pvp,
         {.population_command = command::pvp_population_level_up,
          .challenge_of_wave = command::pvp_normal_challenge}},
        {ModeFamily::angels,
         {.population_command = command::pvp_population_level_up,
          .challenge_of_wave = command::angle_and_demon_normal_challenge}},
        {ModeFamily::mgve, {.boss_types = {2, 4}}},
    };
    static constexpr HudRules usual;
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const auto row = std::ranges::find_if(rows, [&](const auto& known) { return IsMode(mode, known.modes); });
    return row == std::end(rows) ? usual : row->rules;
}

}  // namespace game
