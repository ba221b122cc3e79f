/*
 * Checks that names written in one table lead to something in another. CheckMentions splits the
 * target of a mention at " or ", and IsThere tries the choices in turn, first among the other
 * keys, then as a table or as a path into one. Holds walks such a path over the type descriptions
 * of the record. A name that leads nowhere becomes a problem, while a path that doesn't fit the
 * types throws.
 */
#include "tools/pack_content/references.h"

#include <algorithm>

#include "base/ordered_set.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

using tolvi::Kind;
using tolvi::ValueType;

// What is in a table, behind a path of field names.
struct Found {
    // Both pointers are borrowed, and the type has to be that of the value, as Holds casts by its
    // kind.
    const ValueType* type = nullptr;
    const void* value = nullptr;
};

Found FieldOf(const tolvi::RecordType& type, const void* record, std::string_view name) {
    for (const tolvi::Field& field : type.fields) {
        if (field.name == name) return {field.type, field.In(record)};
    }
    // A wrong path is a mistake in a reference and not in the content, so it throws instead of
    // adding a problem.
    engine::Throw(engine::ErrorKind::Argument, engine::Concat("a ", type.name, " has no field ", name));
}

// With a count of 3, "2" is a place, "3" and "x" are not.
bool IsPlaceIn(size_t count, std::string_view value) {
    size_t place = 0;
    return engine::ParseNumber(value, place) && place < count;
}

// The value is one of those that the path leads to.
bool Holds(Found place, std::string_view path, std::string_view value) {
    const ValueType& type = *place.type;
    // Going through items uses up no name of the path, and one item that holds the value is
    // enough. The step is in bytes, by the size of the item's type.
    const auto in_items = [&](const ValueType& list, const void* items) {
        const ValueType::Items all = list.items(items);
        for (size_t i = 0; i < all.count; ++i) {
            const Found item{list.item, static_cast<const char*>(all.first) + i * list.item->size};
            if (Holds(item, path, value)) return true;
        }
        return false;
    };
    switch (type.kind) {
        case Kind::Record:
        case Kind::Row: {
            // A row without a record gives null here and holds nothing.
            const void* record = type.kind == Kind::Row ? type.items(place.value).first : place.value;
            if (!record) return false;
            // "a.b" gives "a" and leaves "b"; at the last name both mins stop at the end, and the
            // rest is empty.
            const size_t end = std::min(path.find('.'), path.size());
            const std::string_view rest = path.substr(std::min(end + 1, path.size()));
            return Holds(FieldOf(*type.record, record, path.substr(0, end)), rest, value);
        }
        case Kind::List:
            if (!path.empty()) return in_items(type, place.value);
            return IsPlaceIn(type.items(place.value).count, value);
        case Kind::Map: {
            const ValueType::Entries entries = type.entries(const_cast<void*>(place.value));
            // With some path left the values are searched; at its end the keys are what can be
            // named.
            if (!path.empty()) return in_items(*type.item, entries.values);
            if (type.key->kind == Kind::String) {
                return static_cast<const tolvi::OrderedSet<std::string>*>(entries.keys)->Has(value);
            }
            const auto& keys = *static_cast<const tolvi::OrderedSet<int32_t>*>(entries.keys);
            // Compared as text, so "07" isn't the key 7.
            return std::any_of(keys.begin(), keys.end(),
                               [&](int32_t key) { return engine::Concat(key) == value; });
        }
        case Kind::Int32:
            return engine::Concat(*static_cast<const int32_t*>(place.value)) == value;
        case Kind::String:
            return *static_cast<const std::string*>(place.value) == value;
        default:
            engine::Throw(engine::ErrorKind::Argument, "nothing can be named by such a field");
    }
}

bool IsThere(const Mention& mention, std::string_view to, const PackedTables& tables,
             const OtherKeys& others) {
    if (const auto other = others.find(to); other != others.end())
        return other->second.contains(mention.value);
    const size_t end = std::min(to.find('.'), to.size());
    std::string table(to.substr(0, end));
    const size_t star = table.find('*');
    if (end == to.size()) return tables.contains(table.replace(star, 1, mention.value));
    // With a star before the dot, the path is followed in the table that the mention stands in.
    const auto found = tables.find(star == std::string::npos ? table : mention.table);
    if (found == tables.end()) return false;
    // Wraps the record's type, so that Holds can begin as with a nested record.
    const ValueType whole{.kind = Kind::Record, .size = 0, .record = found->second.type};
    return Holds({&whole, found->second.record.Find()}, to.substr(end + 1), mention.value);
}

}  // namespace

std::span<const Reference> References() {
    // Gathered at the first call and not changed afterwards, so the pointers from ReferencesOf
    // stay valid.
    static const std::vector<Reference> all = [] {
        std::vector<Reference> all;
        for (const ContentFeature* const family : ContentFeatures()) {
            all.insert(all.end(), family->references.begin(), family->references.end());
        }
        return all;
    }();
    return all;
}

std::vector<const Reference*> ReferencesOf(std::string_view record, std::string_view field) {
    std::vector<const Reference*> found;
    const auto find = [&](std::string_view wanted) {
        for (const Reference& reference : References()) {
            const size_t dot = reference.field.find('.');
            if (reference.field.substr(dot + 1) != field || reference.field.substr(0, dot) != wanted)
                continue;
            found.push_back(&reference);
        }
    };
    find(record);
    // References for any record count just when this record has none of its own for the field.
    if (found.empty()) find("*");
    return found;
}

void CheckMentions(const std::vector<Mention>& mentions, const PackedTables& tables, const OtherKeys& others,
                   Problems& problems) {
    for (const Mention& mention : mentions) {
        bool is_there = false;
        for (std::string_view rest = mention.to; !is_there && !rest.empty();) {
            const size_t end = std::min(rest.find(" or "), rest.size());
            is_there = IsThere(mention, rest.substr(0, end), tables, others);
            // 4 is the length of " or ". In "a.b or c.d" end is 3, so 7 characters go; after the
            // last choice nothing is left and the loop ends.
            rest.remove_prefix(std::min(end + 4, rest.size()));
        }
        if (is_there) continue;
        problems.Add(mention.place, mention.where,
                     engine::Concat("there is no ", mention.value, " in ", mention.to));
    }
}

}  // namespace game
