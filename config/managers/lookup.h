#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "base/ordered_map.h"
#include "base/serialization/row.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

// What the managers of config tables build their indexes with, and look rows up with. Absent rows of a table
// are left out of every index.
namespace game {

// Rows by one of their fields, in the order of the table.
template <class K, class T>
using RowIndex = tolvi::OrderedMap<K, const T*>;
// The same where several rows share a key.
template <class K, class T>
using RowGroups = tolvi::OrderedMap<K, std::vector<const T*>>;

// All rows that fit, in the order of the table.
template <class T, class Fits>
std::vector<const T*> AllWhere(const tolvi::AnyRows& rows, const Fits& fits) {
    std::vector<const T*> all;
    for (const tolvi::AnyRow& row : rows) {
        const T* found = static_cast<const T*>(row.Find());
        if (found && fits(*found)) all.push_back(found);
    }
    return all;
}
template <class T, class Fits>
std::vector<const T*> AllWhere(const tolvi::Rows<T>& rows, const Fits& fits) {
    return AllWhere<T>(rows.Any(), fits);
}
template <class K, class T, class Fits>
std::vector<const T*> AllWhere(const tolvi::RowMap<K, T>& rows, const Fits& fits) {
    return AllWhere<T>(rows.Any(), fits);
}
// All rows, as a list.
template <class Table>
auto AllRows(const Table& rows) {
    return AllWhere(rows, [](const auto&) { return true; });
}

// A second value with the same key makes the table a broken one.
template <class K, class V>
void AddOnce(tolvi::OrderedMap<K, V>& index, const K& key, V value) {
    if (!index.Add(key, std::move(value))) {
        engine::Throw(engine::ErrorKind::Format, engine::Concat("the key ", key, " is there twice"));
    }
}

// Of several rows with one key the first counts:
//
//     by_level = FirstBy(table.levels, &LevelVO::level);
template <class Table, class T, class K>
RowIndex<K, T> FirstBy(const Table& rows, K T::*key) {
    RowIndex<K, T> index;
    for (const T* row : AllRows(rows)) index.Add(row->*key, row);
    return index;
}
// The last one counts, in the place of the first.
template <class Table, class T, class K>
RowIndex<K, T> LastBy(const Table& rows, K T::*key) {
    RowIndex<K, T> index;
    for (const T* row : AllRows(rows)) index[row->*key] = row;
    return index;
}
// None may be there twice.
template <class Table, class T, class K>
RowIndex<K, T> UniqueBy(const Table& rows, K T::*key) {
    RowIndex<K, T> index;
    for (const T* row : AllRows(rows)) AddOnce(index, row->*key, row);
    return index;
}
template <class Table, class T, class K>
RowGroups<K, T> GroupBy(const Table& rows, K T::*key) {
    RowGroups<K, T> groups;
    for (const T* row : AllRows(rows)) groups[row->*key].push_back(row);
    return groups;
}

// Null when there is no such row.
template <class K, class T>
const T* Find(const RowIndex<K, T>& index, typename RowIndex<K, T>::Wanted key) {
    const T* const* row = index.Find(key);
    return row ? *row : nullptr;
}
// Empty when there is no such group.
template <class K, class V>
const std::vector<V>& FindAll(const tolvi::OrderedMap<K, std::vector<V>>& groups,
                              typename tolvi::OrderedMap<K, std::vector<V>>::Wanted key) {
    static const std::vector<V> none;
    const std::vector<V>* group = groups.Find(key);
    return group ? *group : none;
}
// The first row that fits, or null.
template <class T, class Fits>
const T* FirstWhere(const tolvi::AnyRows& rows, const Fits& fits) {
    for (const tolvi::AnyRow& row : rows) {
        const T* found = static_cast<const T*>(row.Find());
        if (found && fits(*found)) return found;
    }
    return nullptr;
}
template <class T, class Fits>
const T* FirstWhere(const tolvi::Rows<T>& rows, const Fits& fits) {
    return FirstWhere<T>(rows.Any(), fits);
}
template <class K, class T, class Fits>
const T* FirstWhere(const tolvi::RowMap<K, T>& rows, const Fits& fits) {
    return FirstWhere<T>(rows.Any(), fits);
}

// The last row that fits, or null.
template <class T, class Fits>
const T* LastWhere(const tolvi::Rows<T>& rows, const Fits& fits) {
    const T* last = nullptr;
    for (const T& row : rows) {
        if (fits(row)) last = &row;
    }
    return last;
}

// Whether these fields of the row hold these values.
template <class T>
bool Holds(const T&) {
    return true;
}
template <class T, class V, class Value, class... More>
bool Holds(const T& row, V T::*field, const Value& value, const More&... more) {
    return row.*field == value && Holds(row, more...);
}
// FirstWhere and AllWhere for fields and the values that they should hold:
//
//     FirstWhere(Data().boxes, &BoxVO::quality, quality, &BoxVO::level, level)
template <class Table, class T, class V, class Value, class... More>
const T* FirstWhere(const Table& rows, V T::*field, const Value& value, const More&... more) {
    return FirstWhere(rows, [&](const T& row) { return Holds(row, field, value, more...); });
}
template <class Table, class T, class V, class Value, class... More>
std::vector<const T*> AllWhere(const Table& rows, V T::*field, const Value& value, const More&... more) {
    return AllWhere(rows, [&](const T& row) { return Holds(row, field, value, more...); });
}

// Null outside of the table.
template <class T>
const T* RowAt(const tolvi::Rows<T>& rows, int32_t position) {
    return position < 0 ? nullptr : rows.Find(static_cast<size_t>(position));
}
// Null in an empty table.
template <class T>
const T* LastRow(const tolvi::Rows<T>& rows) {
    return rows.Empty() ? nullptr : rows.Find(rows.Count() - 1);
}
// 0, or empty, outside of the list.
template <class T>
const T& ItemAt(const std::vector<T>& items, int32_t position) {
    static const T none{};
    return position >= 0 && static_cast<size_t>(position) < items.size()
               ? items[static_cast<size_t>(position)]
               : none;
}

template <class T, class Allocator>
bool Has(const std::vector<T, Allocator>& items, const T& wanted) {
    return std::find(items.begin(), items.end(), wanted) != items.end();
}

// Tells that a table lacks something that it should hold; the same thing only once, since a battle may ask in
// every frame.
void ReportMissing(std::string_view message);
// The row as it is, after a report when it is null:
//
//     return OrMissing(Data().hero.Find(id), "no hero ", id);
template <class T, class... Pieces>
const T* OrMissing(const T* row, const Pieces&... message) {
    if (!row) ReportMissing(engine::Concat(message...));
    return row;
}

// What a table must hold, by its key or position: null after a report when it is not there.
void ReportMissingRow(const std::type_info& type, const engine::TextPiece& key);
template <class K, class T>
const T* Required(const tolvi::RowMap<K, T>& rows, typename tolvi::RowMap<K, T>::Wanted key) {
    const T* row = rows.Find(key);
    if (!row) ReportMissingRow(typeid(T), key);
    return row;
}
template <class T>
const T* Required(const tolvi::Rows<T>& rows, int32_t position) {
    const T* row = RowAt(rows, position);
    if (!row) ReportMissingRow(typeid(T), position);
    return row;
}
template <class K, class T>
const T* Required(const RowIndex<K, T>& index, typename RowIndex<K, T>::Wanted key) {
    const T* row = Find(index, key);
    if (!row) ReportMissingRow(typeid(T), key);
    return row;
}

// A field of a row, or of what it's derived from; 0, or empty, when there is no row.
template <class Row, class T, class V>
const V& FieldOf(const Row* row, V T::*field) {
    static const V none{};
    return row ? row->*field : none;
}
template <class Row, class T, class V>
V FieldOr(const Row* row, V T::*field, std::type_identity_t<V> otherwise) {
    return row ? row->*field : otherwise;
}

// The ends of a list serve what lies beyond them.
template <class T>
const T* NearestRow(const tolvi::Rows<T>& rows, int32_t position) {
    return RowAt(rows, std::max(0, std::min(position, static_cast<int32_t>(rows.Count()) - 1)));
}
template <class T>
const T& NearestItem(const std::vector<T>& items, int32_t position) {
    return ItemAt(items, std::max(0, std::min(position, static_cast<int32_t>(items.size()) - 1)));
}

}  // namespace game
