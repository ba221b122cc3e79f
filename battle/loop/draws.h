#pragma once

#include <cstdint>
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

}  // namespace game
