#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace tolvi {

// Finds the positions of items by their hashes. It knows no items: the caller compares them.
class PositionIndex {
  public:
    static constexpr size_t none = SIZE_MAX;

    bool Empty() const { return slots_.empty(); }

    // The position with this hash for which is_it(position) holds, or none. Not for an empty index.
    template <class IsIt>
    size_t Find(size_t hash, const IsIt& is_it) const {
        const uint32_t mark = MarkOf(hash);
        for (size_t at = Home(mark); slots_[at].place; at = Next(at)) {
            if (slots_[at].mark == mark && is_it(slots_[at].place - 1)) return slots_[at].place - 1;
        }
        return none;
    }

    // Positions are added one after the other, from 0.
    void Add(size_t hash, size_t position);
    // Those behind it move up by one.
    void Remove(size_t hash, size_t position);
    void Clear() { slots_.clear(); }

  private:
    struct Slot {
        uint32_t mark = 0;
        uint32_t place = 0;  // the position + 1; 0 in a free slot
    };

    // std::hash leaves whole numbers as they are, so this spreads them: in each run of the program
    // differently, so that nobody can send keys that all meet in one place.
    static uint32_t MarkOf(size_t hash) {
        __extension__ using Wide = unsigned __int128;
        const Wide product = static_cast<Wide>(hash) * factor_.value;
        return static_cast<uint32_t>(static_cast<uint64_t>(product >> 64) ^ static_cast<uint64_t>(product));
    }
    size_t Home(uint32_t mark) const { return mark & (slots_.size() - 1); }
    size_t Next(size_t at) const { return (at + 1) & (slots_.size() - 1); }
    void Put(Slot slot);

    struct Factor {
        Factor();
        uint64_t value;
    };
    static const Factor factor_;
    std::vector<Slot> slots_;  // a power of two, at most half of them taken
};

// A set that keeps the order in which its items were added, also on the wire.
template <class T>
class OrderedSet {
  public:
    // Texts are looked up without making a std::string.
    using Wanted = std::conditional_t<std::is_same_v<T, std::string>, std::string_view, const T&>;

    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> items) {
        for (const T& item : items) Add(item);
    }

    size_t Count() const { return items_.size(); }
    bool Empty() const { return items_.empty(); }
    bool Has(Wanted item) const { return PositionOf(item) != PositionIndex::none; }
    // Counted from 0 in the order of adding; PositionIndex::none when it is not there.
    size_t PositionOf(Wanted item) const {
        if (!index_.Empty()) {
            return index_.Find(HashOf(item), [&](size_t at) { return items_[at] == item; });
        }
        for (size_t at = 0; at < items_.size(); ++at) {
            if (items_[at] == item) return at;
        }
        return PositionIndex::none;
    }

    // Answers whether it is new.
    bool Add(T item) {
        if (Has(item)) return false;
        items_.push_back(std::move(item));
        if (!index_.Empty()) {
            index_.Add(HashOf(items_.back()), items_.size() - 1);
        } else if (items_.size() > searched_count) {
            for (size_t at = 0; at < items_.size(); ++at) index_.Add(HashOf(items_[at]), at);
        }
        return true;
    }
    // Takes these in place of its own items. Answers false, and changes nothing, when one of them repeats.
    bool Assign(std::vector<T> items) {
        OrderedSet assigned;
        assigned.items_.reserve(items.size());
        for (T& item : items) {
            if (!assigned.Add(std::move(item))) return false;
        }
        *this = std::move(assigned);
        return true;
    }
    // Answers whether it was there. The others keep their order.
    bool Remove(Wanted item) {
        const size_t at = PositionOf(item);
        if (at == PositionIndex::none) return false;
        if (!index_.Empty()) index_.Remove(HashOf(item), at);
        items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(at));
        return true;
    }
    void Clear() {
        items_.clear();
        index_.Clear();
    }

    const std::vector<T>& Items() const { return items_; }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

    // The order counts.
    bool operator==(const OrderedSet& other) const { return items_ == other.items_; }

  private:
    // A search through this many items is as fast as an index.
    static constexpr size_t searched_count = 8;

    static size_t HashOf(Wanted item) { return std::hash<std::remove_cvref_t<Wanted>>()(item); }

    std::vector<T> items_;
    PositionIndex index_;
};

extern template class OrderedSet<int32_t>;
extern template class OrderedSet<int64_t>;
extern template class OrderedSet<std::string>;

}  // namespace tolvi
