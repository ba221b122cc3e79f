#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

namespace game {

// What is to be done in later frames, in the order of adding. Frames that are over leave their memory to
// later ones.
template <class Item>
class FrameLists {
  public:
    void Add(int64_t frame, Item item) { ListOf(frame).push_back(std::move(item)); }
    // Calls it with each item of the frame, and forgets them.
    template <class Use>
    void Take(int64_t frame, Use&& use) {
        auto due = lists_.extract(frame);
        if (!due) return;
        for (const Item& item : due.mapped()) use(item);
        due.mapped().clear();
        spare_.push_back(std::move(due));
    }
    void Clear() {
        lists_.clear();
        spare_.clear();
    }

    // Pairs of a frame and its list, the next one first.
    auto begin() const { return lists_.begin(); }
    auto end() const { return lists_.end(); }

  private:
    using Lists = std::map<int64_t, std::vector<Item>>;

    std::vector<Item>& ListOf(int64_t frame) {
        if (spare_.empty() || lists_.contains(frame)) return lists_[frame];
        typename Lists::node_type node = std::move(spare_.back());
        spare_.pop_back();
        node.key() = frame;
        return lists_.insert(std::move(node)).position->second;
    }

    Lists lists_;
    std::vector<typename Lists::node_type> spare_;  // their lists are empty
};

}  // namespace game
