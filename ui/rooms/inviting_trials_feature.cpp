// For --screen: two invitations, and the door to other rooms.
#include "app/feature.h"
#include "ui/rooms/invitation_ui.h"
#include "ui/rooms/room_doors.h"

namespace game {

namespace {

void ShowTwo(InvitationAllUI& inbox) {
    Invitations& invitations = Store<Invitations>();
    const char* const names[] = {"云归处", "北辰有酒"};
    for (int32_t player = 1; player <= 2; ++player) {
        S2C_InviteFriendJoinRoom invitation{.invite_session_id = player};
        invitation.room_info = {.room_id = player, .level = 4};
        invitation.room_info.player_state_list = {{.session_id = player, .name = names[player - 1]}};
        invitations.UpdateInviteGveList(invitation);
    }
    inbox.Open();
}
void ShowDoor(JoinRoomUI& door) {
    door.Open(GameMode::bsyz, 1);
}

constexpr TrialRow trials[] = {
    Trial<InvitationAllUI, ShowTwo>("test/invitations"),
    Trial<JoinRoomUI, ShowDoor>("test/join_room"),
};

}  // namespace

namespace features {
extern const Feature inviting_trials{.trials = trials};
}

}  // namespace game
