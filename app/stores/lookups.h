#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

#include "base/number_set.h"
#include "base/ordered_map.h"
#include "config/managers/lookup.h"

// How the stores answer questions about what may not be there.
namespace game {

// The value with this key; 0, or an empty one, when there is none.
template <class K, class V>
V ValueOf(const tolvi::OrderedMap<K, V>& map, typename tolvi::OrderedMap<K, V>::Wanted key) {
    const V* value = map.Find(key);
    return value ? *value : V();
}
template <class K, class V>
V ValueOr(const tolvi::OrderedMap<K, V>& map, typename tolvi::OrderedMap<K, V>::Wanted key,
          std::type_identity_t<V> otherwise) {
    const V* value = map.Find(key);
    return value ? *value : otherwise;
}
// The first item whose field holds this value, or null.
template <class T, class Of, class V>
const T* FindWith(const std::vector<T>& items, V Of::*field, const std::type_identity_t<V>& value) {
    const auto found =
        std::find_if(items.begin(), items.end(), [&](const T& item) { return item.*field == value; });
    return found == items.end() ? nullptr : &*found;
}
template <class T, class Of, class V>
T* FindWith(std::vector<T>& items, V Of::*field, const std::type_identity_t<V>& value) {
    return const_cast<T*>(FindWith(std::as_const(items), field, value));
}

// Levels are sent as sets of numbers from 0; level 1 is number 0.
inline bool IsOpenLevel(const std::vector<int32_t>& levels, int32_t level) {
    return tolvi::HasNumber(levels, level - 1);
}

// Takes what a message brought, each value made into a To.
template <class To, class K, class From>
tolvi::OrderedMap<K, To> MapOf(const tolvi::OrderedMap<K, From>& values) {
    tolvi::OrderedMap<K, To> map;
    for (const auto& [key, value] : values) {
        if constexpr (std::is_constructible_v<To, const K&, const From&>) {
            map.Add(key, To(key, value));
        } else {
            map.Add(key, To(value));
        }
    }
    return map;
}
template <class To, class From>
std::vector<To> VectorOf(const std::vector<From>& values) {
    return std::vector<To>(values.begin(), values.end());
}

}  // namespace game
