#include "ui/battle/hud/plain_battle_ui.h"

#include "engine/templates/fields.h"
#include "ui/battle/hud/hud_rules.h"

namespace game {

FIELDS(PlainBattleCanvasUI, hud);

const HudRules& PlainBattleUI::Rules() const {
    static constexpr HudRules rules;
    return rules;
}

}  // namespace game
