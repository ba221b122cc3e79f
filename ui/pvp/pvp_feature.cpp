#include "app/feature.h"
#include "app/stores/server.h"
#include "ui/pvp/pvp_match_success_ui.h"

namespace game {

namespace {

void ShowMatch(PvpMatchSuccessUI& screen) {
    screen.Open({.players = {{.session_id = 1, .is_blue_team = true},
                             {.session_id = 2, .is_blue_team = true},
                             {.session_id = 3},
                             {.session_id = 4}},
                 .match_end_time = Server::Now() + 15'000},
                false, false);
    screen.playerItems[0]->SetReadyState(true);
}

constexpr HallScreenRow screens[] = {
    HallScreen<PvpMatchSuccessUI>("mainui/new_ui_pipei_successful", "pvpMatchSuccessUIRoot")};
constexpr TrialRow trials[] = {Trial<PvpMatchSuccessUI, ShowMatch>("test/match_found")};

}  // namespace

namespace features {
extern const Feature pvp{.screens = screens, .trials = trials};
}

}  // namespace game
