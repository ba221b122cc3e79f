#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/fake_random.h"

namespace game {

// One of a list by chance. An empty list answers null, but counts as a draw like any other: what every client
// draws must not depend on how each of them deals with a gap in a table.
template <class T>
const T* DrawOne(const std::vector<T>& items) {
    const int32_t drawn = tolvi::FakeRandom::Range(0, static_cast<int32_t>(items.size()));
    return items.empty() ? nullptr : &items[static_cast<size_t>(drawn)];
}

// A place in a list of chances, in percent. What they leave of 100 falls to the first place.
inline int32_t DrawPlace(std::span<const int32_t> chances) {
    int32_t drawn = tolvi::FakeRandom::Range(0, 100);
    for (size_t place = 0; place < chances.size(); ++place) {
        if (drawn < chances[place]) return static_cast<int32_t>(place);
        drawn -= chances[place];
    }
    return 0;
}

}  // namespace game
