#pragma once

#include <chrono>
#include <cstdint>
#include <map>

namespace game {

struct Room;

// Sample players (people.h) who join open rooms in which somebody waits, one after the other. They are always
// ready, and leave after a while. In the battle robots fight for them, where there are robots.
namespace Company {

// For how long free seats stay so when he has invited another player: it takes him a moment to come.
inline constexpr std::chrono::seconds player_comes(30);

// For how long they leave free seats alone. Where there is only one for a friend, he has time to come.
std::chrono::seconds ComesAfter(const Room& room);
// Lets sample players come and go, unless the room has a battle. Returns whether somebody did.
bool Pass(Room& room, const std::map<int32_t, Room>& all, std::chrono::steady_clock::time_point now);
// Called after a battle: they come back into the room together with the players.
void Rest(Room& room, std::chrono::steady_clock::time_point now);
// Lets this sample player come at once, even if the room has a password. Returns false if he can't.
bool Invite(Room& room, int32_t player, std::chrono::steady_clock::time_point now);
// Removes the sample player who came last, to make room for a player. Returns false if there is none.
bool MakePlace(Room& room);

}  // namespace Company

}  // namespace game
