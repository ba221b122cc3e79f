#pragma once

#include <cstdint>
#include <set>

namespace game {

// Players who fight on their own machines, as their clients tell.
struct OwnBattles {
    std::set<int32_t> fighters;
};

}  // namespace game
