#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "tools/local_server/players.h"

namespace game {

// Sample players, so that lists, rankings and the chat aren't empty. Players::Find returns them like other
// players, but nobody can sign in as one, and changes to them aren't saved.
struct Person {
    Player player;
    int32_t minutes_away = 0;  // since he has left the game; 0: he is in it
    std::string guild;         // empty: he has none
};

// The 24 sample players, whose ids begin with 90001. The best come first.
std::span<const Person> People();
// Also finds members of sample guilds, who appear nowhere else. Null for all other ids.
const Person* FindPerson(int32_t id);
// Whom others can find: all players who have a name by now, and the sample players.
std::vector<int32_t> Everybody(const Players& players);

}  // namespace game
