#include "app/feature.h"
#include "ui/battle/bans/battle_ban_pool_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {HallScreen<BattleBanPoolUI>("battle/ban_pool", "battleBanPoolUIRoot")};

}  // namespace

namespace features {
extern const Feature bans{.screens = screens};
}

}  // namespace game
