#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

#include "base/serialization/row.h"

// What records are made of, as data, for code that handles records of any type: JSON, message payloads,
// tests. The generator describes every record of the schema files; record_fields.h describes others.
namespace tolvi {

class ByteBuf;
struct RecordType;

enum class Kind : uint8_t {
    Bool,
    Int32,
    Int64,
    Float,
    Fixed,
    FixedVec3,
    String,
    OptionalString,  // for JSON alone
    Bytes,
    BigInt,
    Record,  // never absent
    Row,     // a record that may be absent
    List,
    Set,
    Map,
};

// The type of a value. The functions get at what it holds without knowing it; they are null where a kind has
// no use for them.
struct ValueType {
    struct Items {
        const void* first;
        size_t count;
    };
    struct Entries {
        void* keys;    // an OrderedSet
        void* values;  // a list, whose type is `item`
    };

    Kind kind;
    uint32_t size;                       // of the value in memory
    const RecordType* record = nullptr;  // Record, Row
    const ValueType* key = nullptr;      // Map: Int32 or String
    const ValueType* item = nullptr;     // List, Set: of each item; Map: of the list of all values

    Items (*items)(const void* value) = nullptr;           // List, and Row as a list of one at most
    void* (*resize)(void* value, size_t count) = nullptr;  // the same; answers the first item
    Entries (*entries)(void* map) = nullptr;               // Map; leave as many values as keys
};

struct Field {
    constexpr Field(std::string_view name, size_t offset, const ValueType& type)
        : name(name), type(&type), offset(offset) {}

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }

    std::string_view name;  // as in its schema and in JSON: the field `signed_` is "signed"
    const ValueType* type;
    size_t offset;
};

struct RecordType {
    std::string_view name;
    std::span<const Field> fields;  // in the order in which they travel
    const AnyRow::Type* row;        // to make one

    // Null for records that are never sent or stored as bytes.
    void (*write)(const void* record, ByteBuf& buffer);
    int32_t (*bit_length)(const void* record);
    void (*read)(void* record, ByteBuf& buffer);
};

// Both are records of this type.
bool AreEqual(const RecordType& type, const void* a, const void* b);

}  // namespace tolvi
