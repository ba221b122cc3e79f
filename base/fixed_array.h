#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/pool.h"

namespace tolvi {

// An immutable copy of a sequence. Copies share the items, so it travels between threads by value, and a loop
// over one that a function returned is safe.
template <class T>
class FixedArray {
  public:
    using value_type = T;
    using const_iterator = const T*;

    FixedArray() = default;
    explicit FixedArray(std::span<const T> items, int verion = -1)
        : count_(static_cast<int>(items.size())), verion_(verion) {
        auto copies = std::allocate_shared_for_overwrite<T[]>(engine::PoolAllocator<T>(), items.size());
        std::copy(items.begin(), items.end(), copies.get());
        items_ = std::move(copies);
    }

    int Count() const { return count_; }
    size_t size() const { return static_cast<size_t>(count_); }
    const T* begin() const { return items_.get(); }
    const T* end() const { return begin() + count_; }
    const T& operator[](int index) const {
        if (index < 0 || index >= count_) {
            engine::Throw(engine::ErrorKind::OutOfRange, "index of a fixed array");
        }
        return begin()[index];
    }

    // Which change of a ConcurrentList it shows, -1 for others.
    int verion() const { return verion_; }
    // Whether they are copies of one another.
    bool IsSame(const FixedArray& other) const { return items_ == other.items_; }

    bool Contains(const T& o) const { return std::find(begin(), end(), o) != end(); }
    // The first place, or -1.
    int IndexOf(const T& o) const { return PlaceOf(std::find(begin(), end(), o)); }

    // The first that matches, or a T() when none does.
    template <class Match>
    T Find(Match match) const {
        const T* found = std::find_if(begin(), end(), match);
        return found == end() ? T() : *found;
    }
    template <class Match>
    int FindIndex(Match match) const {
        return PlaceOf(std::find_if(begin(), end(), match));
    }
    template <class Match>
    std::vector<T> FindAll(Match match) const {
        std::vector<T> found;
        std::copy_if(begin(), end(), std::back_inserter(found), match);
        return found;
    }
    template <class Match>
    FixedArray FindFixedAll(Match match) const {
        return FixedArray(FindAll(match));
    }

  private:
    int PlaceOf(const T* item) const { return item == end() ? -1 : static_cast<int>(item - begin()); }

    std::shared_ptr<const T[]> items_;
    int count_ = 0;
    int verion_ = -1;
};

}  // namespace tolvi
