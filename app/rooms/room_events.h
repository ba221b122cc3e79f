#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

// The player was put out of a room because he has done nothing there.
EVENT(ROOMPLAYER_QUIT_MAIN)
// The player is in no room any more.
EVENT(ROOM_LEFT)
// The player has come into a room: the chat that may have led there closes.
EVENT(CHAT_UI_CLOSE)

// A room is seen: what was waiting for that may come now.
EVENT(SYN_PACKAGE_MSG)
EVENT(CHECK_OPEN_GIFT_POP_UI)
// The leader of a room for new players wants to hand it to this one, who isn't new.
EVENT(NEWPLAYERROOM_TRANSFER_LEADER_TIPS, int32_t)

// What the server knows of rooms into which others call.
EVENT(REFRESH_ROOM_STATE)

// Invitations that the player gets: the inbox is to open; another one was chosen there, by its place or its
// key.
EVENT(INVITATION_OPEN_TIPS)
EVENT(INVITATION_CHOOSE_JOINROOM_INDEX, int32_t)
EVENT(INVITATION_CHOOSE_JOINROOM_ID, int64_t)
// He follows one to a raid, of this level and phase: first he chooses heroes there, and then comes or
// doesn't.
EVENT(RAID_SEND_POLLUTE_HEROES, int32_t, int32_t)
EVENT(RAID_AGREE_JOIN_ROOM)
EVENT(RAID_REFUSE_JOIN_ROOM)

// Invitations that he sends: the panel with others was closed; one to a raid, to this player, has failed.
EVENT(INVITATION_UI_CLOSE)
EVENT(RAID_INVITE_FRIEND_FAIL, int32_t)

}  // namespace game::EVENT_DEFINE
