// For --screen: the best that the player has ever done to the world boss.
#include "app/feature.h"
#include "ui/world_boss/pve_new_max_damage_ui.h"

namespace game {

namespace {

void ShowNewBest(PveNewMaxDamageUI& notice) {
    notice.Open(128'450'000);
}

constexpr TrialRow trials[] = {
    Trial<PveNewMaxDamageUI, ShowNewBest>("test/new_max_damage"),
};

}  // namespace

namespace features {
extern const Feature world_boss_trials{.trials = trials};
}

}  // namespace game
