// For --screen: heroes who are banned from a battle.
#include "app/feature.h"
#include "ui/battle/bans/battle_ban_pool_ui.h"

namespace game {

namespace {

void ShowSome(BattleBanPoolUI& screen) {
    screen.Open({600300, 601900, 602800, 603600, 604100});
}

constexpr TrialRow trials[] = {
    Trial<BattleBanPoolUI, ShowSome>("test/battle_bans"),
};

}  // namespace

namespace features {
extern const Feature bans_trials{.trials = trials};
}

}  // namespace game
