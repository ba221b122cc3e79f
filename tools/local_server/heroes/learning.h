#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "net/messages/battle_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/star_map/star_map.h"

namespace game {

// What the heroes learn who have fought in a battle: they get up to half of the experience that it brings for
// all heroes. Must be made before Players::Change, as LitStars.
class Lesson {
  public:
    // The request tells how the battle has ended, and who has fought. Each of them learns `most` or less.
    Lesson(const Asked& asked, int64_t most);

    // Returns who has learned something. That is taken from `pool`, the experience for all.
    std::vector<S2C_HeroLevelUpInfo> Teach(Player& player, int64_t pool) const;

  private:
    const Asked& asked_;
    int64_t most_;
    LitStars stars_;
    std::set<int32_t> fighters_;  // as the client tells it: some may not be his
};

}  // namespace game
