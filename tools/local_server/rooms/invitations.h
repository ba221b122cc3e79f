#pragma once

#include <map>
#include <utility>

#include "tools/local_server/rooms/room_answers.h"

// Invitations into rooms. Each mode names its messages and records:
//
//     On<ask::INVITE_FRIEND_JOINROOM,
//        InviteToRoom<answer::INVITE_FRIEND_JOINROOM, S2C_InviteFriendJoinRoom>>()
namespace game {

// Invitations that weren't answered yet: by inviting and invited player, the latest room.
struct OpenInvitations {
    std::map<std::pair<int32_t, int32_t>, int32_t> rooms;
};

// The room into which a player can invite this one; null if he is in none, or the other one can't come now.
const Room* RoomToShare(const Asked& asked, int32_t room, int32_t invited);

// Sends an invitation. It contains the room's password, so that the invited player needn't know it.
template <auto reply, class Invitation>
Messages InviteToRoom(const Asked& asked, const C2S_InviteFriendJoinRoom& wanted) {
    const Room* room = RoomToShare(asked, wanted.room_id, wanted.friend_session_id);
    if (!room) return {};
    Invitation invitation{.invite_session_id = asked.player, .password = room->password};
    invitation.room_info = RoomInfoOf<decltype(invitation.room_info)>(asked.service, *room, asked.player);
    asked.service.Tell(wanted.friend_session_id, Say(reply, invitation));
    return {};
}

// Tells the inviting player of the refusal, unless he has sent an invitation into another room since.
template <auto reply, class Wanted = C2S_RefuseInviteJoinRoom>
Messages RefuseInvitation(const Asked& asked, const Wanted& wanted) {
    const int32_t inviter = wanted.invate_session_id;
    auto& open = asked.service.Remember<OpenInvitations>().rooms;
    const auto asked_into = open.find({inviter, asked.player});
    if (asked_into == open.end() || asked_into->second != wanted.room_id) return {};
    open.erase(asked_into);
    asked.service.Tell(inviter, Say(reply, {.refuse_session_id = asked.player}));
    return {};
}

}  // namespace game
