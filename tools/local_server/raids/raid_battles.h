#pragma once

#include <chrono>
#include <cstdint>
#include <memory>

#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/rooms/rooms.h"

namespace game {

struct S2C_RaidReadyFinish;

// The battles of a raid that friends fight together, for the RoomKind of their room. It has the seats of all
// rooms of the phase, and its level is the battle level of the first one. The requests to enter the battle
// and to end it are answered in raid_battles_feature.cpp.
//
//     constexpr RoomKind raids{.seats = RaidBattles::Seats,
//                              .info = ...,
//                              .start = RaidBattles::Start,
//                              .players = RaidBattles::PlayersOf,
//                              .tell_players = RaidBattles::TellPlayers,
//                              .settle = RaidBattles::Settle,
//                              .referee = RaidBattles::FightAlong,
//                              .battle_seats = RaidBattles::seats_of_room,
//                              .longest_absence = RaidBattles::longest_absence};
namespace RaidBattles {

// A player on a seat fights in the raid's room number seat / seats_of_room.
inline constexpr int32_t seats_of_room = 4;
// All rooms wait for who is away.
inline constexpr std::chrono::seconds longest_absence(30);

// 4, 8 or 12; 0 if no phase begins with this battle level.
int32_t Seats(const GameService& service, GameMode mode, int32_t level);
Said Start(const GameService& service, const Room& room, int32_t reader);
// Robots fight on free seats and in place of sample players.
Payload PlayersOf(GameService& service, const Room& room);
Said TellPlayers(const Payload& players, int32_t reader, S2C_FrameSupplement played);
std::unique_ptr<Referee> FightAlong(GameService& service, const Room& room);
// By the referee's result. Brings nothing while there is none.
Settled Settle(const Asked& asked, const Room& room, const RoomMember& self);

// The room of the raid in which a player fights, as it began; null if his battle isn't a raid.
const S2C_RaidReadyFinish* FindRoom(const Payload& players, int32_t player);

}  // namespace RaidBattles

}  // namespace game
