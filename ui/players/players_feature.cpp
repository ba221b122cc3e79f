#include "app/feature.h"
#include "app/states/current_state.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/hall_events.h"
#include "ui/players/like_cost_confirm_ui.h"
#include "ui/players/user_info_ui.h"

namespace game {

namespace {

// Opens the page of a player from any face. Also works without the hall: after a battle the player may be in
// a room before he has seen it. In the ranks a face leads to his home.
void ShowPlayer(int32_t session_id) {
    if (CurrentState::Is("GAME_STATE_RANK")) return;
    HallScreens::Open<UserInfoUI>([session_id](UserInfoUI& screen) { screen.Open(session_id); });
}
constexpr EventRow events[] = {When<EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO, ShowPlayer>()};

constexpr HallScreenRow screens[] = {
    HallScreen<UserInfoUI>("mainui/member_edit", "userInfoUIRoot"),
    HallScreen<LikeCostConfirmUI>("mainui/like_cost", "likeCostConfirmUIRoot"),
};

}  // namespace

namespace features {
extern const Feature players{.screens = screens, .events = events};
}

}  // namespace game
