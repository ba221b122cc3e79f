#include "app/feature.h"
#include "app/rooms/room_events.h"
#include "app/rooms/room_invites.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

constexpr MessageHandler invite_handlers[] = {
    On<answer::REFUSE_INVITE_JOINROOM, &RoomInvites::Refuse<S2C_RefuseInviteJoinRoom>>(),
    On<answer::MGVE_REFUSE_INVITE_JOIN_ROOM, &RoomInvites::Refuse<S2C_RefuseInviteJoinRoom>>(),
    On<answer::ENDLESS_GVE_REFUSE_ROOM_INVITATION, &RoomInvites::Refuse<S2C_RefuseInviteJoinRoom>>(),
    On<answer::PVP_REFUSE_INVITE_JOINROOM, &RoomInvites::Refuse<S2C_PVPRefuseInviteJoinRoom>>(),
};
void ForgetInvitation(int32_t player) {
    RoomInvites::Instance().friends_invite_time.erase(player);
}
constexpr EventRow invite_events[] = {When<EVENT_DEFINE::RAID_INVITE_FRIEND_FAIL, ForgetInvitation>()};
constexpr StoreRow invite_stores[] = {StoreOf<RoomInvites, RoomInvitesData>()};

}  // namespace

namespace features {
extern const Feature room_invites{
    .handlers = invite_handlers, .stores = invite_stores, .events = invite_events};
}

}  // namespace game
