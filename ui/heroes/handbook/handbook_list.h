#pragma once

#include <cstdint>
#include <vector>

namespace game {

// Which heroes the handbook shows, and in which order. -1 means all, and the usual order.
struct HandbookFilter {
    int32_t attribute = -1;  // strength, agility, intelligence, all of them
    int32_t type = -1;       // a bit of HeroDataVO::hero_style
    int32_t colour = -1;
    bool only_owned = false;
    enum Order : int32_t { usual = -1, low_levels, high_levels, low_qualities, high_qualities };
    int32_t order = usual;

    // All heroes of the season of whom players may already know.
    static std::vector<int32_t> Known();
    // Whether this hero only comes by an activity.
    static bool IsOfActivity(int32_t hero);
    // In the usual order, heroes who can be raised come first, then the player's own, the rarest and the
    // best.
    std::vector<int32_t> Apply(const std::vector<int32_t>& heroes) const;
};

}  // namespace game
