#include "app/feature.h"
#include "ui/canvases/hall_screens.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"
#include "ui/team_preparation/editors.h"
#include "ui/team_preparation/pools/hero_ban_pool_ui.h"
#include "ui/team_preparation/pools/my_team_pop_ui.h"

namespace game {

namespace {

void EditBans(bool is_gve, int32_t pvp_mode, int32_t pool) {
    HallScreens::Open<HeroBanPoolUI>([=](HeroBanPoolUI& editor) { editor.Open(is_gve, pvp_mode, pool); });
}

void EditLineUp(int32_t team, int32_t ban_pool, int32_t mode) {
    HallScreens::Open<BattleArrayEditUI>(
        [=](BattleArrayEditUI& editor) { editor.Open(team, ban_pool, mode); });
}

void EditDuelTeam(int32_t team, int32_t pvp_mode, int32_t ban_pool) {
    HallScreens::Open<MyTeamPopUI>([=](MyTeamPopUI& editor) { editor.Open(team, pvp_mode, ban_pool); });
}

constexpr EventRow line_up_events[] = {When<EVENT_DEFINE::EDIT_MY_TEAM, EditDuelTeam>(),
                                       When<EVENT_DEFINE::EDIT_BAN_POOL, EditBans>(),
                                       When<EVENT_DEFINE::EDIT_BATTLE_ARRAY, EditLineUp>()};
constexpr HallScreenRow line_up_screens[] = {
    HallScreen<HeroBanPoolUI>("mainui/hero_ban_pool", "heroBanPoolUIRoot"),
    HallScreen<MyTeamPopUI>("mainui/my_team_pop", "myTeamPopUIRoot"),
    HallScreen<BattleArrayEditUI>("mainui/battle_array_edit", "battleArrayEditUIRoot"),
};

}  // namespace

namespace features {
extern const Feature line_ups{.screens = line_up_screens, .events = line_up_events};
}

}  // namespace game
