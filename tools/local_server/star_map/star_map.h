#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "config/constants/game_mode.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The stars on the page of the star map that the player's preset uses. Must be made before Players::Change,
// which allows no other calls.
class LitStars {
  public:
    static LitStars Of(const Asked& asked, GameMode mode = GameMode::endless);

    // The level of each lit star, as battles begin with them.
    const tolvi::OrderedMap<int32_t, int32_t>& Levels() const { return levels_; }

    // Effects of stars outside of battles, numbered as in config/managers/levels/talent_effects.h.
    bool Have(int32_t effect) const { return effects_.Has(effect); }
    int64_t Less(int64_t price, int32_t effect) const;
    Price Less(Price price, int32_t effect) const;
    Goods More(Goods goods, int32_t effect) const;
    // The message with the lit stars. It's sent after each change, as clients use the effects, too.
    Said Tell() const;

  private:
    explicit LitStars(const Asked& asked) : asked_(asked) {}

    const Asked& asked_;
    tolvi::OrderedMap<int32_t, int32_t> levels_;
    tolvi::OrderedMap<int32_t, int32_t> effects_;  // how many stars have it
};

}  // namespace game
