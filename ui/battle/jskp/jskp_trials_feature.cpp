// For --screen: what only battles of the player's own monsters have on their screen.
#include "app/feature.h"
#include "ui/battle/jskp/monster_manual.h"
#include "ui/battle/jskp/perk_draw.h"

namespace game {

namespace {

void DrawPerk(JSKPHykesGachaUI& screen) {
    screen.Open(81, {82, 83});
}
void OpenManual(JSKPMonsterManualUI& manual) {
    manual.Open();
}

constexpr TrialRow trials[] = {
    Trial<JSKPHykesGachaUI, DrawPerk>("jskp/perk_draw"),
    Trial<JSKPMonsterManualUI, OpenManual>("jskp/manual"),
};

}  // namespace

namespace features {
extern const Feature jskp_trials{.trials = trials};
}

}  // namespace game
