// For --screen: all levels of raids, of which some are won, and the buttons for voices.
#include <utility>

#include "app/feature.h"
#include "app/stores/store.h"
#include "net/messages/raid_alone.h"
#include "ui/raid/raid_levels.h"
#include "ui/raid/raid_voice_ui.h"

namespace game {

namespace {

void ShowPhases(HostedScreenUI& screen) {
    Store<S2C_RaidProgress>() = {.won = {1010, 1110, 1210, 2010, 2110, 2210, 3010}, .emptied = {3010}};
    HostedPage page = RaidPhasesOf(1);
    page.chosen = 6;
    screen.Open(std::move(page));
}
void ShowVoice(RaidVoiceUI& buttons) {
    buttons.SetVoiceData(7, 3, false);
}

constexpr TrialRow trials[] = {
    Trial<HostedScreenUI, ShowPhases>("test/raid_levels"),
    Trial<RaidVoiceUI, ShowVoice>("test/raid_voice"),
};

}  // namespace

namespace features {
extern const Feature raid_levels_trials{.trials = trials};
}

}  // namespace game
