// For --screen: the cities that the player's monsters attack.
#include "app/feature.h"
#include "ui/jskp/jskp_level_ui.h"
#include "ui/jskp/jskp_levels.h"

namespace game {

namespace {

void ShowLevels(JSKPLevelUI& screen) {
    screen.Open(JskpLevels());
}

constexpr TrialRow trials[] = {
    Trial<JSKPLevelUI, ShowLevels>("test/jskp_levels"),
};

}  // namespace

namespace features {
extern const Feature jskp_levels_trials{.trials = trials};
}

}  // namespace game
