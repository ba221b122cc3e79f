#include "app/feature.h"
#include "app/rooms/room_events.h"
#include "app/stores/people/people_events.h"
#include "ui/rooms/invitation_ui.h"
#include "ui/rooms/room_doors.h"
#include "ui/rooms/room_password_ui.h"

// Invitations that the player gets, and other ways into rooms.
namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<InvitationAllUI>("mainui/invitation_ui", "invitationUIRoot"),
    HallScreen<RoomPasswordUI>("mainui/room_password_ui", "passwordUIRoot"),
    HallScreen<JoinRoomUI>("mainui/join_room", "joinRoomUIRoot"),
    HallScreen<NewRoomJoinTipUI>("mainui/new_room_join_tip_ui", "newRoomJoinTipUIRoot"),
    HallScreen<NewRoomTransferTipUI>("mainui/new_room_transfer_tip_ui", "newRoomTransferTipUIRoot"),
    HallScreen<NewRoomTipUI>("mainui/new_room_tip_ui", "newRoomTipUIRoot"),
};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::INVITATION_REFRESH_JOINROOM_DATA, InvitationUI::RefreshJoinRoom>(),
    When<EVENT_DEFINE::INVITATION_OPEN_TIPS, InvitationUI::OpenTips>(),
};

}  // namespace

namespace features {
extern const Feature inviting{.screens = screens, .events = events};
}

}  // namespace game
