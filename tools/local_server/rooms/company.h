#pragma once

#include <chrono>
#include <cstdint>
#include <map>

namespace game {

struct Room;

// Sample players (people.h) who sit down beside those who wait in an open room: one after another, always
// ready. After a while they leave again, and robots fight for them.
namespace Company {

// After somebody has begun to wait.
inline constexpr std::chrono::seconds first_comes(10);

// Does what is due by now, unless the room has a battle. True when somebody has come or gone.
bool Pass(Room& room, const std::map<int32_t, Room>& all, std::chrono::steady_clock::time_point now);
// They have fought, too, and come back with the others.
void Rest(Room& room, std::chrono::steady_clock::time_point now);
// The player comes next, and soon, whatever the password is. False when he can't.
bool Invite(Room& room, int32_t player, std::chrono::steady_clock::time_point now);
// The latest one gives his seat away. False when there is none.
bool MakePlace(Room& room);

}  // namespace Company

}  // namespace game
