#pragma once

#include <deque>

#include "base/ordered_set.h"
#include "engine/core/error.h"

namespace tolvi {

// A map that keeps the order in which its keys were added, also on the wire: what walks it never depends on a
// hash. Adding and removing may move the values, so keep no reference to one meanwhile. V may be incomplete
// where a map is only declared.
//
//     for (const auto& [id, hero] : heroes) ...
//     if (Hero* hero = heroes.Find(id)) ...
template <class K, class V>
class OrderedMap {
  public:
    using Wanted = typename OrderedSet<K>::Wanted;
    // A vector of bool holds no bools that could be referred to.
    using ValueList = std::conditional_t<std::is_same_v<V, bool>, std::deque<bool>, std::vector<V>>;

    template <class Value>
    struct Entry {
        const K& key;
        Value& value;
    };

    template <class Value, class Map>
    class Iterator {
      public:
        Iterator(Map* map, size_t at) : map_(map), at_(at) {}
        Entry<Value> operator*() const { return {map_->keys_.Items()[at_], map_->values_[at_]}; }
        Iterator& operator++() {
            ++at_;
            return *this;
        }
        bool operator==(const Iterator& other) const { return at_ == other.at_; }

      private:
        Map* map_;
        size_t at_;
    };

    OrderedMap() = default;
    // The later of two equal keys is left out.
    OrderedMap(std::initializer_list<std::pair<K, V>> entries) {
        for (const auto& [key, value] : entries) Add(key, value);
    }

    size_t Count() const { return keys_.Count(); }
    bool Empty() const { return keys_.Empty(); }
    bool Has(Wanted key) const { return keys_.Has(key); }

    // Null when there is no such key.
    V* Find(Wanted key) {
        const size_t at = keys_.PositionOf(key);
        return at == PositionIndex::none ? nullptr : &values_[at];
    }
    const V* Find(Wanted key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    // Throws when there is no such key.
    V& At(Wanted key) {
        V* value = Find(key);
        if (!value) engine::Throw(engine::ErrorKind::KeyNotFound, "the map has no such key");
        return *value;
    }
    const V& At(Wanted key) const { return const_cast<OrderedMap*>(this)->At(key); }
    // Adds a default value when there is no such key.
    V& operator[](Wanted key) {
        if (V* value = Find(key)) return *value;
        // The key may be one of the values, which move.
        keys_.Add(K(key));
        values_.emplace_back();
        return values_.back();
    }

    // Answers whether the key is new; otherwise nothing changes.
    bool Add(K key, V value) {
        if (!keys_.Add(std::move(key))) return false;
        values_.push_back(std::move(value));
        return true;
    }
    // Takes these in place of its own entries: as many values as keys.
    void Assign(OrderedSet<K>&& keys, ValueList&& values) {
        if (keys.Count() != values.size()) {
            engine::Throw(engine::ErrorKind::Argument, "a map needs as many values as keys");
        }
        keys_ = std::move(keys);
        values_.swap(values);
    }
    // Answers whether it was there. The others keep their order.
    bool Remove(Wanted key) {
        const size_t at = keys_.PositionOf(key);
        if (at == PositionIndex::none) return false;
        keys_.Remove(key);
        values_.erase(values_.begin() + static_cast<std::ptrdiff_t>(at));
        return true;
    }
    void Clear() {
        keys_.Clear();
        values_.clear();
    }

    const std::vector<K>& Keys() const { return keys_.Items(); }
    const ValueList& Values() const { return values_; }

    // For code that fills maps without knowing V. It must leave as many values as keys.
    struct Parts {
        OrderedSet<K>* keys;
        ValueList* values;
    };
    Parts Open() { return {&keys_, &values_}; }

    auto begin() { return Iterator<V, OrderedMap>(this, 0); }
    auto end() { return Iterator<V, OrderedMap>(this, Count()); }
    auto begin() const { return Iterator<const V, const OrderedMap>(this, 0); }
    auto end() const { return Iterator<const V, const OrderedMap>(this, Count()); }

    // The order counts.
    bool operator==(const OrderedMap& other) const {
        return keys_ == other.keys_ && values_ == other.values_;
    }

  private:
    OrderedSet<K> keys_;
    ValueList values_;  // each at the position of its key
};

}  // namespace tolvi
