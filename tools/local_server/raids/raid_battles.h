#pragma once

#include <cstdint>
#include <memory>

#include "tools/local_server/rooms/rooms.h"

namespace game {

struct S2C_RaidReadyFinish;

// The battles of a raid that friends fight together: what the RoomKind of their room names. It has the seats
// of all rooms of the phase, and its level is the battle level of the first of them. Who enters the battle,
// and how it ends, is answered in raid_battles_feature.cpp.
//
//     constexpr RoomKind raids{.seats = RaidBattles::Seats,
//                              .info = ...,
//                              .start = RaidBattles::Start,
//                              .players = RaidBattles::PlayersOf,
//                              .tell_players = RaidBattles::TellPlayers,
//                              .referee = RaidBattles::FightAlong,
//                              .battle_seats = RaidBattles::seats_of_room};
namespace RaidBattles {

// Who sits on a seat fights in the raid's room seat / seats_of_room.
inline constexpr int32_t seats_of_room = 4;

// 4, 8 or 12; 0 when no phase begins with this battle level.
int32_t Seats(const GameService& service, GameMode mode, int32_t level);
Said Start(const GameService& service, const Room& room, int32_t reader);
// Robots fight on free seats and for sample players.
Payload PlayersOf(GameService& service, const Room& room);
Said TellPlayers(const Payload& players, int32_t reader, S2C_FrameSupplement played);
std::unique_ptr<Referee> FightAlong(GameService& service, const Room& room);

// The room of the raid that a player fights in, as it has begun. Null: his battle is no raid.
const S2C_RaidReadyFinish* FindRoom(const Payload& players, int32_t player);

}  // namespace RaidBattles

}  // namespace game
