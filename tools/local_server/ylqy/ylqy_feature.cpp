/*
 * Answers the requests that concern YING_LING rooms. The table at the end ties each type of
 * request to a handler, and the handlers work on service.rooms, the list of rooms that they share.
 * Rooms opened here carry the address of the ylqy descriptor as their kind, and later requests are
 * checked against it. What a reader sees of a room is built afresh by InfoOf from the room's
 * state.
 */
#include "config/records/mode_campaigns.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tools/local_server/rooms/invitations.h"
#include "tools/local_server/ylqy/refusals.h"

// Rooms for small teams. The battles of this mode don't exist yet.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Searches the levels from first to last, so the first entry with this id decides. The mode has no
// influence.
int32_t Seats(const GameService& service, GameMode, int32_t id) {
    for (const YLQYLevelInfo& level : service.tables.Get<YLQYLevelCampaignConfigVO>().level_info) {
        if (level.level == id) return level.room_player_num;
    }
    // A level that isn't in the table has no seats.
    return 0;
}

// Whether the players fight each for himself.
bool IsSeparate(const Room& room) {
    // Is has to come before Get: own may hold nothing of this type, and then the answer is false.
    return room.own.Is<C2S_BoolHolder>() && room.own.Get<C2S_BoolHolder>().bool_value;
}

S2C_YingLingRoomInfo InfoOf(GameService& service, const Room& room, int32_t reader) {
    auto info = RoomInfoOf<S2C_YingLingRoomInfo>(service, room, reader);
    info.difficulty = room.level;
    info.geziweizhan = IsSeparate(room);
    return info;
}

// Its address serves as the mark of these rooms: Invite and OwnRoom compare room->kind with it, so
// there must be one such object and no copies.
constexpr RoomKind ylqy{
    .seats = Seats,
    .info = [](GameService& service, const Room& room,
               int32_t reader) { return Say(answer::YING_LING_ROOM_INFO, InfoOf(service, room, reader)); },
    .start = nullptr,
    .players = nullptr,
    .tell_players = nullptr,
};

// Joins a room. Without a room number it opens one on the chosen level.
Messages JoinOrOpen(const Asked& asked, const C2S_WinOrDieJoinRoom& wanted) {
    // Any number above 0 means a room that exists. With 0 or less, activity_id goes to Open as the
    // level.
    if (wanted.room_id > 0)
        return JoinRoom<ylqy, answer::JOIN_ROOM_FINISH, answer::JOIN_ROOM_FAILED>(asked, wanted);
    if (!asked.service.rooms.Open(ylqy, GameMode::ylqy, wanted.activity_id, asked.player, wanted.password))
        return {Refuse(answer::JOIN_ROOM_FAILED, WhyNotOpen(wanted.password))};
    return {};
}

// The friend gets the message through Tell, together with the password. The one who invites gets
// no answer, not even when there is no room to share or it's of another kind.
Messages Invite(const Asked& asked, const C2S_InviteFriendJoinRoom& wanted) {
    const Room* room = RoomToShare(asked, wanted.room_id, wanted.friend_session_id);
    if (!room || room->kind != &ylqy) return {};
    asked.service.Tell(wanted.friend_session_id,
                       Say(answer::YING_LING_INVITE, {.room_info = InfoOf(asked.service, *room, asked.player),
                                                      .invite_session_id = asked.player,
                                                      .password = room->password}));
    return {};
}

// The room that he leads; null without one.
Room* OwnRoom(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    return room && room->kind == &ylqy && room->leader == asked.player ? room : nullptr;
}

// For the leader alone, since OwnRoom gives null to everyone else in the room.
Messages Rename(const Asked& asked, const C2S_ModifyYingLingRoomInfo& wanted) {
    if (!OwnRoom(asked)) return {Refuse(answer::YING_LING_MODIFY_ROOM_INFO_ERROR, refused::NoSuchRoom)};
    // Without password_modifyed a nullopt goes along, which keeps "leave the password" apart from
    // "set it to an empty one".
    const Refused why_not = asked.service.rooms.Rename(
        asked.player, wanted.name, wanted.password_modifyed ? std::optional(wanted.password) : std::nullopt);
    if (why_not != Refused::No) return {Refuse(answer::YING_LING_MODIFY_ROOM_INFO_ERROR, why_not)};
    return {Say(answer::YING_LING_MODIFY_ROOM_INFO)};
}

Messages ChooseKind(const Asked& asked, const C2S_BoolHolder& is_separate) {
    Room* room = OwnRoom(asked);
    if (!room) return {Refuse(answer::YING_LING_CHANGE_GEZIWEIZHAN_ERROR, refused::NoSuchRoom)};
    // The request itself is kept as the room's state, where IsSeparate finds it. This has to
    // happen before TellAll, or the players would be told the old choice.
    room->own = is_separate;
    asked.service.rooms.TellAll(*room);
    return {};
}

// Takes no room into account: whoever asks gets the same refusal.
Messages RefuseStart(const Asked&) {
    return {Refuse(answer::YING_LING_START_BATTLE_ERROR, refused::NoBattles)};
}

constexpr ServerAnswer answers[] = {
    On<ask::YING_LING_JOIN_ROOM, JoinOrOpen>(),
    On<ask::YING_LING_INVITE, Invite>(),
    On<ask::YING_LING_MODIFY_ROOM_INFO, Rename>(),
    On<ask::YING_LING_CHANGE_GEZIWEIZHAN, ChooseKind>(),
    On<ask::YING_LING_KICK_PLAYER, KickFromRoom<answer::YING_LING_PLAYER_BE_KICKED>>(),
    On<ask::YING_LING_QUIT_ROOM, LeaveRoom<ylqy, answer::YING_LING_QUIT_ROOM>>(),
    On<ask::YING_LING_START_BATTLE, RefuseStart>(),
};

}  // namespace

namespace server_features {
// A const at namespace level is private to its file unless it's declared extern.
extern const ServerFeature ylqy{.answers = answers};
}

}  // namespace game
