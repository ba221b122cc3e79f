/*
 * Builds the descriptions that record.h declares, at compile time, from C++ types. The field's
 * type selects a value_type, which gives its kind, its size and pointers to the functions in
 * `detail`; these cast the untyped address back to the real container. Containers point to the
 * value_type of their items, and records to their T::Type, so descriptions link up into a graph.
 * MakeRecordType adds the functions for bytes where the record has them.
 */
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "base/serialization/record.h"
#include "engine/core/bytes.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

// Describes types for record.h: value_type<T> any that a field may have, MakeRecordType a record. One that is
// not generated says its fields once, and a forgotten one doesn't compile (own_records.h):
//
//     struct Login {
//         std::string name;  // as in JSON
//         static const tolvi::RecordType Type;
//     };
//     RECORD(Login, name);
// Files, messages and scripts then know it, as they know those that the build makes of schemas.
namespace tolvi {

namespace detail {

// The pointer is good until the list is resized. std::vector<bool> has no usable data(), so a list
// of bools doesn't compile.
template <class T>
ValueType::Items ItemsOfList(const void* value) {
    const auto& list = *static_cast<const std::vector<T>*>(value);
    return {list.data(), list.size()};
}

// Keeps what is there; new items are default ones.
template <class T>
void* ResizeList(void* value, size_t count) {
    auto& list = *static_cast<std::vector<T>*>(value);
    if (list.empty()) {
        // Costs far less to compile than resize().
        std::vector<T>(count).swap(list);
    } else {
        // A filled list may keep its size or shrink: from 3 items, a count of 2 drops the last,
        // and 4 throws.
        if (count > list.size()) engine::Throw(engine::ErrorKind::Argument, "only an empty list grows");
        while (list.size() > count) list.pop_back();
    }
    // Asked for after the change, since an empty list has swapped its storage for a new one. With
    // a count of 0 there is no item to touch behind it.
    return list.data();
}

ValueType::Items ItemsOfRow(const void* row);
void* ResizeRow(void* row, size_t count, const AnyRow::Type& type);

// Both pointers lead into the map itself, so whoever fills one of them has to fill the other to
// the same count.
template <class K, class V>
ValueType::Entries EntriesOfMap(void* value) {
    const auto parts = static_cast<OrderedMap<K, V>*>(value)->Open();
    return {parts.keys, parts.values};
}
// The values are AnyRows here, though value_type describes them as Rows<T>, which holds nothing
// but such a vector.
template <class K, class T>
ValueType::Entries EntriesOfRowMap(void* value) {
    const auto parts = static_cast<RowMap<K, T>*>(value)->Open();
    return {parts.keys, parts.values};
}

}  // namespace detail

// Whatever has no specialization below counts as a record and needs a static `Type`. Just its
// address is taken, so it may be defined elsewhere. A new specialization has to stand before the
// first use of its type.
template <class T>
inline constexpr ValueType value_type{Kind::Record, sizeof(T), &T::Type};
template <>
inline constexpr ValueType value_type<bool>{Kind::Bool, sizeof(bool)};
template <>
inline constexpr ValueType value_type<int32_t>{Kind::Int32, sizeof(int32_t)};
template <>
inline constexpr ValueType value_type<int64_t>{Kind::Int64, sizeof(int64_t)};
template <>
inline constexpr ValueType value_type<float>{Kind::Float, sizeof(float)};
template <>
inline constexpr ValueType value_type<engine::Fixed>{Kind::Fixed, sizeof(engine::Fixed)};
template <>
inline constexpr ValueType value_type<engine::FixedVec3>{Kind::FixedVec3, sizeof(engine::FixedVec3)};
template <>
inline constexpr ValueType value_type<std::string>{Kind::String, sizeof(std::string)};
template <>
inline constexpr ValueType value_type<std::optional<std::string>>{Kind::OptionalString,
                                                                  sizeof(std::optional<std::string>)};
template <>
inline constexpr ValueType value_type<engine::Bytes>{Kind::Bytes, sizeof(engine::Bytes)};
template <>
inline constexpr ValueType value_type<engine::BigInt>{Kind::BigInt, sizeof(engine::BigInt)};

template <class T>
inline constexpr ValueType value_type<std::vector<T>>{
    .kind = Kind::List,
    .size = sizeof(std::vector<T>),
    .item = &value_type<T>,
    .items = detail::ItemsOfList<T>,
    .resize = detail::ResizeList<T>,
};
// Has no `items` or `entries`: code that meets a set casts it by the kind of its item, as
// AreEqualSets does.
template <class T>
inline constexpr ValueType value_type<OrderedSet<T>>{
    .kind = Kind::Set,
    .size = sizeof(OrderedSet<T>),
    .item = &value_type<T>,
};
// `item` describes the whole list of values, not one value: for OrderedMap<int32_t, float> it is a
// List, whose own item is Float.
template <class K, class V>
inline constexpr ValueType value_type<OrderedMap<K, V>>{
    .kind = Kind::Map,
    .size = sizeof(OrderedMap<K, V>),
    .key = &value_type<K>,
    .item = &value_type<std::vector<V>>,
    .entries = detail::EntriesOfMap<K, V>,
};

// A Row<T> holds a single AnyRow and nothing else, so its address serves as that of the AnyRow.
// The lambda brings in the row type, for which the signature of `resize` has no room.
template <class T>
inline constexpr ValueType value_type<Row<T>>{
    .kind = Kind::Row,
    .size = sizeof(Row<T>),
    .record = &T::Type,
    .items = detail::ItemsOfRow,
    .resize = [](void* row, size_t count) { return detail::ResizeRow(row, count, RowOf<T>::type); },
};
// The items are rows, not records, so absent ones count and keep their positions. Walking them
// relies on Row<T> being as large as AnyRow.
template <class T>
inline constexpr ValueType value_type<Rows<T>>{
    .kind = Kind::List,
    .size = sizeof(Rows<T>),
    .item = &value_type<Row<T>>,
    .items = detail::ItemsOfList<AnyRow>,
    .resize = detail::ResizeList<AnyRow>,
};
template <class K, class T>
inline constexpr ValueType value_type<RowMap<K, T>>{
    .kind = Kind::Map,
    .size = sizeof(RowMap<K, T>),
    .key = &value_type<K>,
    .item = &value_type<Rows<T>>,
    .entries = detail::EntriesOfRowMap<K, T>,
};

// The fields are a span, which owns nothing: the array behind it has to live as long as the record
// type.
template <class T>
constexpr RecordType MakeRecordType(std::string_view name, std::span<const Field> fields) {
    RecordType type{name, fields, &RowOf<T>::type, nullptr, nullptr, nullptr};
    // Only read() is asked for, but a type that has it must have write() and bit_length() too, or
    // this doesn't compile. Without read() all three pointers stay null.
    if constexpr (requires(T & record, ByteBuf & buffer) { record.read(buffer); }) {
        type.write = [](const void* record, ByteBuf& buffer) {
            static_cast<const T*>(record)->write(buffer);
        };
        type.bit_length = [](const void* record) { return static_cast<const T*>(record)->bit_length(); };
        type.read = [](void* record, ByteBuf& buffer) { static_cast<T*>(record)->read(buffer); };
    }
    return type;
}

}  // namespace tolvi
