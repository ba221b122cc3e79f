#include "ui/battle/prologue/single_prologue_battle_ui.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(SinglePrologueBattleSceneCanvasUI, hud);

const HudRules& SinglePrologueBattleUI::Rules() const {
    static constexpr HudRules rules{.population_command = 0};
    return rules;
}

}  // namespace game
