#pragma once

#include <cstdint>
#include <set>

namespace game {

// Players who are in a battle on their own machine, as their clients report.
struct OwnBattles {
    std::set<int32_t> fighters;
};

}  // namespace game
