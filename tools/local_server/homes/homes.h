#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/profile.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Something that stands on a shelf of a player's home.
struct Exhibit {
    int32_t kind = 0;   // as requests number them: C2S_HomeSetShow
    int32_t slot = 0;   // from 0
    int32_t id = 0;     // of a hero, a trophy, an ornament or a wing
    int32_t level = 0;  // the tier of a trophy

    static const tolvi::RecordType Type;
};

// All that a player shows. Until he has changed something himself, his best heroes stand there, and what else
// he is proud of.
std::vector<Exhibit> ExhibitsOf(const Asked& asked, int32_t player);

// What visitors can read about one of his heroes.
S2C_OthersHomeHeroInfo ShownHero(const Asked& owner, int32_t hero);

}  // namespace game
