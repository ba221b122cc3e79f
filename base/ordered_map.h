#pragma once

#include "base/ordered_set.h"

namespace tolvi {

// A map that keeps the order in which its keys were added, also on the wire: what walks it never depends on
// a hash. V may be incomplete where a map is only declared.
//
//     for (const auto& [id, hero] : heroes) ...
//     if (Hero* hero = heroes.Find(id)) ...
template <class K, class V>
class OrderedMap {
  public:
    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<K, V>> entries);

    size_t Count() const;
    bool Empty() const;
    bool Has(const K& key) const;
    // Null when there is no such key.
    V* Find(const K& key);
    const V* Find(const K& key) const;
    // Throws when there is no such key.
    V& At(const K& key);
    const V& At(const K& key) const;
    // Adds a default value when there is no such key.
    V& operator[](const K& key);
    // Answers whether the key is new; otherwise nothing changes.
    bool Add(K key, V value);
    // Answers whether it was there. The others keep their order.
    bool Remove(const K& key);
    void Clear();

    const std::vector<K>& Keys() const;
    const std::vector<V>& Values() const;

    // The order counts.
    bool operator==(const OrderedMap& other) const;
};

}  // namespace tolvi
