// For --screen: all modes, of which some are closed.
#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "ui/main/all_modes.h"

namespace game {

namespace {

void ShowModes(HostedScreenUI& screen) {
    Store<UserCurrentDBVO>().level = 8;
    screen.Open(AllModes());
}

constexpr TrialRow mode_trials[] = {
    Trial<HostedScreenUI, ShowModes>("test/modes"),
};

}  // namespace

namespace features {
extern const Feature all_modes_trials{.trials = mode_trials};
}

}  // namespace game
