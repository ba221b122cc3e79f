#include "app/feature.h"
#include "app/rooms/room_events.h"
#include "app/rooms/room_invites.h"
#include "app/scenes/scene_dialogs.h"
#include "app/stores/server.h"
#include "net/messages/endless.h"
#include "net/messages/friends.h"
#include "net/messages/mgve.h"
#include "net/messages/presence.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

// He has begun something else since the player has last looked, or gone.
void TellWhyNobodyComes(const S2C_FriendVO& invited) {
    constexpr int32_t offline = 0;
    EVENT_DEFINE::RAID_INVITE_FRIEND_FAIL.Raise(invited.pannel.session_id);
    SceneDialogs::ShowTip(invited.state == offline ? "INVITED_IS_AWAY" : "INVITED_FIGHTS");
    // Whichever list he stands in.
    Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
    Server::Send(C2S_MESSAGE_TYPE::GET_RECENTLY_FRIEND_LIST);
}

constexpr MessageHandler invite_handlers[] = {
    On<answer::INVITED_IS_BUSY, TellWhyNobodyComes>(),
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
