#include <algorithm>
#include <cstddef>

#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"
#include "net/messages/raid_room.h"
#include "tools/local_server/raids/raid_battles.h"
#include "tools/local_server/rooms/invitations.h"

// Rooms in which friends meet for a raid, with the seats of all its parts. Players can join before the phase
// is open for them, but then get no rewards.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

S2C_RaidRoomInfo RaidRoomOf(GameService& service, const Room& room, int32_t reader) {
    auto info = RoomInfoOf<S2C_RaidRoomInfo>(service, room, reader);
    const RaidPhases* phase = PhaseWith(service.tables.Get<RaidConfigVO>(), room.level);
    info.phase = FieldOf(phase, &RaidPhases::phase);
    info.level = FieldOf(phase, &RaidPhases::level);
    info.difficulty = FieldOf(phase, &RaidPhases::difficulty);
    info.battle_id = room.level;
    return info;
}

constexpr RoomKind raid_room{
    .seats = RaidBattles::Seats,
    .info = [](GameService& service, const Room& room,
               int32_t reader) { return Say(answer::RAID_ROOM_INFO, RaidRoomOf(service, room, reader)); },
    .start = RaidBattles::Start,
    .players = RaidBattles::PlayersOf,
    .tell_players = RaidBattles::TellPlayers,
    .settle = RaidBattles::Settle,
    .has_cards = true,
    .referee = RaidBattles::FightAlong,
    .battle_seats = RaidBattles::seats_of_room,
    .longest_absence = RaidBattles::longest_absence,
    .has_company = true,
    .is_private = true,
};

// Moves the player to a free seat of any part. Taken seats stay as they are.
Messages TakeSeat(const Asked& asked, const C2S_IntHolder& seat) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room || room->kind != &raid_room || room->HasBattle()) return {};
    const auto wanted = static_cast<size_t>(seat.int_value);
    if (wanted < room->sites.size() && room->sites[wanted] == 0) {
        std::ranges::replace(room->sites, asked.player, 0);
        room->sites[wanted] = asked.player;
    }
    asked.service.rooms.TellAll(*room);
    return {};
}

Messages InviteToRaid(const Asked& asked, const C2S_InviteFriendJoinRoom& wanted) {
    const Room* room = RoomToShare(asked, wanted.room_id, wanted.friend_session_id);
    if (!room || room->kind != &raid_room) return {};
    asked.service.Tell(wanted.friend_session_id,
                       Say(answer::RAID_INVITE, {.room_info = RaidRoomOf(asked.service, *room, asked.player),
                                                 .invite_session_id = asked.player,
                                                 .password = room->password}));
    return {};
}

constexpr ServerAnswer room_answers[] = {
    On<ask::RAID_CREATE_ROOM,
       OpenRoom<raid_room, GameMode::raid, answer::RAID_CREATE_ROOM, answer::RAID_CREATE_ROOM_ERROR>>(),
    On<ask::RAID_JOIN_ROOM, JoinRoom<raid_room, answer::RAID_JOIN_ROOM, answer::RAID_JOIN_ROOM_ERROR>>(),
    On<ask::RAID_ROOM_LIST, ListRooms<raid_room, answer::RAID_ROOM_LIST>>(),
    On<ask::RAID_QUIT_ROOM, LeaveRoom<raid_room, answer::RAID_QUIT_ROOM>>(),
    On<ask::RAID_KICK_PLAYER, KickFromRoom<answer::RAID_PLAYER_BE_KICKED>>(),
    On<ask::RAID_TAKE_SEAT, TakeSeat>(),
    On<ask::RAID_MODIFY_ROOM_INFO,
       RenameRoom<answer::RAID_MODIFY_ROOM_INFO, answer::RAID_MODIFY_ROOM_INFO_ERROR>>(),
    On<ask::RAID_INVITE, InviteToRaid>(),
    On<ask::RAID_START, StartRoom>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature raid_rooms{.answers = room_answers};
}

}  // namespace game
