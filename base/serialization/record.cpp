/*
 * Compares two records of the same type field by field, with the description in RecordType instead
 * of their C++ type. AreEqual goes through the fields, and AreEqualValues picks a comparison by
 * kind. Records, rows, lists and the values of maps lead back into these functions, so nesting is
 * followed to its end. The description has to fit the memory behind both pointers, as nothing here
 * can check it.
 */
#include "base/serialization/record.h"

#include <optional>
#include <string>

#include "base/ordered_set.h"
#include "engine/core/bytes.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace tolvi {

namespace {

template <class T>
bool AreEqualAs(const void* a, const void* b) {
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}

// The item has to be an Int32 or a String: any kind but Int32 is read as a set of strings.
bool AreEqualSets(const ValueType& item, const void* a, const void* b) {
    return item.kind == Kind::Int32 ? AreEqualAs<OrderedSet<int32_t>>(a, b)
                                    : AreEqualAs<OrderedSet<std::string>>(a, b);
}

// Declared ahead because lists and values call each other.
bool AreEqualValues(const ValueType& type, const void* a, const void* b);

bool AreEqualLists(const ValueType& type, const void* a, const void* b) {
    const ValueType::Items as = type.items(a);
    const ValueType::Items bs = type.items(b);
    // Checked first, so that one loop can walk both lists without passing the end of the shorter.
    if (as.count != bs.count) return false;
    const size_t size = as.count * type.item->size;
    // Steps in bytes, as the item's type is unknown here: 3 items of 4 bytes give offsets 0, 4 and
    // 8.
    for (size_t at = 0; at < size; at += type.item->size) {
        if (!AreEqualValues(*type.item, static_cast<const char*>(as.first) + at,
                            static_cast<const char*>(bs.first) + at)) {
            return false;
        }
    }
    return true;
}

bool AreEqualValues(const ValueType& type, const void* a, const void* b) {
    switch (type.kind) {
        case Kind::Bool:
            return AreEqualAs<bool>(a, b);
        case Kind::Int32:
            return AreEqualAs<int32_t>(a, b);
        case Kind::Int64:
            return AreEqualAs<int64_t>(a, b);
        case Kind::Float:
            // Compared with ==, so 0.0 equals -0.0, and a NaN differs even from itself.
            return AreEqualAs<float>(a, b);
        case Kind::Fixed:
            return AreEqualAs<engine::Fixed>(a, b);
        case Kind::FixedVec3:
            return AreEqualAs<engine::FixedVec3>(a, b);
        case Kind::String:
            return AreEqualAs<std::string>(a, b);
        case Kind::OptionalString:
            return AreEqualAs<std::optional<std::string>>(a, b);
        case Kind::Bytes:
            return AreEqualAs<engine::Bytes>(a, b);
        case Kind::BigInt:
            return AreEqualAs<engine::BigInt>(a, b);
        case Kind::Record:
            return AreEqual(*type.record, a, b);
        case Kind::Row: {
            const void* const x = type.items(a).first;
            const void* const y = type.items(b).first;
            // Copies of a row share one record, so equal pointers settle it without a walk, and so
            // do two absent rows. If just one is absent, they differ.
            return x == y || (x && y && AreEqual(*type.record, x, y));
        }
        case Kind::List:
            return AreEqualLists(type, a, b);
        case Kind::Set:
            return AreEqualSets(*type.item, a, b);
        case Kind::Map: {
            // `entries` takes a mutable map because it also serves to fill one; here it is only
            // read.
            const ValueType::Entries as = type.entries(const_cast<void*>(a));
            const ValueType::Entries bs = type.entries(const_cast<void*>(b));
            // The value of a key stands at the same position as the key, so the values are
            // compared as lists, once the keys agree.
            return AreEqualSets(*type.key, as.keys, bs.keys) &&
                   AreEqualLists(*type.item, as.values, bs.values);
        }
    }
    return false;
}

}  // namespace

bool AreEqual(const RecordType& type, const void* a, const void* b) {
    for (const Field& field : type.fields) {
        if (!AreEqualValues(*field.type, field.In(a), field.In(b))) return false;
    }
    return true;
}

}  // namespace tolvi
