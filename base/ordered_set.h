#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tolvi {

// Finds the position of an entry by the hash of its key. Small collections do without: they are searched.
class PositionIndex {
  public:
    static constexpr size_t none = SIZE_MAX;
    static constexpr size_t searched_count = 8;

    PositionIndex() = default;
    PositionIndex(const PositionIndex& other);
    PositionIndex(PositionIndex&&) noexcept = default;
    PositionIndex& operator=(const PositionIndex& other);
    PositionIndex& operator=(PositionIndex&&) noexcept = default;

  private:
    std::vector<uint64_t> slots_;
};

// A set that keeps the order in which its elements were added, also on the wire.
template <class T>
class OrderedSet {
  public:
    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> items);

    size_t Count() const { return items_.size(); }
    bool Empty() const { return items_.empty(); }
    bool Has(const T& item) const;
    // Answers whether it is new.
    bool Add(T item);
    // Answers whether it was there. The others keep their order.
    bool Remove(const T& item);
    void Clear();

    const std::vector<T>& Items() const { return items_; }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

    // The order counts.
    bool operator==(const OrderedSet& other) const { return items_ == other.items_; }

  private:
    std::vector<T> items_;
    PositionIndex index_;
};

}  // namespace tolvi
