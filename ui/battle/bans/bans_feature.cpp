#include "app/feature.h"
#include "ui/battle/bans/battle_ban_pool_ui.h"

namespace game {

namespace {

void ShowSome(BattleBanPoolUI& screen) {
    screen.Open({600300, 601900, 602800, 603600, 604100});
}
constexpr TrialRow trials[] = {Trial<BattleBanPoolUI, ShowSome>("test/battle_bans")};
constexpr HallScreenRow screens[] = {HallScreen<BattleBanPoolUI>("battle/ban_pool", "battleBanPoolUIRoot")};

}  // namespace

namespace features {
extern const Feature bans{.screens = screens, .trials = trials};
}

}  // namespace game
