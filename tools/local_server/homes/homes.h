#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/profile_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Something on a shelf in a player's home.
struct Exhibit {
    int32_t kind = 0;   // numbered as in C2S_HomeSetShow
    int32_t slot = 0;   // from 0
    int32_t id = 0;     // of a hero, a trophy, an ornament or a wing
    int32_t level = 0;  // the tier of a trophy

    static const tolvi::RecordType Type;
};

// All exhibits of a player. Until he arranges them himself, they are his best heroes, trophies and ornaments.
std::vector<Exhibit> ExhibitsOf(const Asked& asked, int32_t player);

// What a player's ornaments bring him in battles: the badges on his shelves, and all that only have to be
// his.
std::vector<int32_t> OrnamentTriggersOf(const Asked& owner);

// What visitors see of one of his heroes.
S2C_OthersHomeHeroInfo ShownHero(const Asked& owner, int32_t hero);

}  // namespace game
