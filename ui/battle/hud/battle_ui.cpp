#include "ui/battle/hud/battle_ui.h"

#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BattleSceneCanvasUI, hud);

const HudRules& BattleUI::Rules() const {
    static constexpr HudRules usual, prologue{.population_command = 0}, versus{.population_command = 401};
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    return IsMode(mode, ModeFamily::prologue) ? prologue : IsMode(mode, ModeFamily::versus) ? versus : usual;
}

}  // namespace game
