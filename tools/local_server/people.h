#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "tools/local_server/players.h"

namespace game {

// Sample players, so that lists, ranks and chats have faces. Players::Find answers them like everybody else,
// but they have no account to sign in with, and stay as they are.
struct Person {
    Player player;
    int32_t minutes_away = 0;  // since he has left the game; 0: he is in it
    std::string guild;         // empty: he has none
};

// 24 of them, whose ids begin with 90001: the best players first.
std::span<const Person> People();
// Also one of the many members of sample guilds, whom nobody meets elsewhere. Null for everybody else.
const Person* FindPerson(int32_t id);

}  // namespace game
