#pragma once

#include <cstdint>
#include <utility>

#include "engine/core/pool.h"

namespace game {

// What is to be done in later frames, in the order of adding.
template <class Item>
class FrameLists {
  public:
    void Add(int64_t frame, Item item) { lists_[frame].push_back(std::move(item)); }
    // Calls it with each item of the frame, and forgets them.
    template <class Use>
    void Take(int64_t frame, Use&& use) {
        const auto due = lists_.extract(frame);
        if (!due) return;
        for (const Item& item : due.mapped()) use(item);
    }
    void Clear() { lists_.clear(); }

    // Pairs of a frame and its list, the next one first.
    auto begin() const { return lists_.begin(); }
    auto end() const { return lists_.end(); }

  private:
    engine::PoolMap<int64_t, engine::PoolVector<Item>> lists_;
};

}  // namespace game
