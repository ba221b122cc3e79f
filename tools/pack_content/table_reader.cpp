/*
 * Fills records in memory from Source trees, led by type descriptions instead of code for each
 * table. Read matches a source with the fields of a record, ReadField hands each on to ReadValue,
 * and that picks a method by kind; nested records lead back to Read. On the way where_ holds the
 * path for messages and references_ what the current field refers to, and both are put back on the
 * way out. A misfit is added to the problems and reading goes on, so one run can show many.
 */
#include "tools/pack_content/table_reader.h"

#include <algorithm>
#include <utility>

#include "base/ordered_set.h"
#include "engine/core/text.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

using engine::Fixed;
using tolvi::Kind;
using tolvi::ValueType;

namespace {

// The points of a way from corner to corner, a hundred for each unit of length.
std::vector<engine::FixedVec3> Walk(const std::vector<engine::FixedVec3>& corners) {
    std::vector<engine::FixedVec3> points;
    Fixed begin = 0;  // of this stretch, from the start of the way
    for (size_t i = 1; i < corners.size(); ++i) {
        const engine::FixedVec3 from = corners[i - 1];
        const engine::FixedVec3 way = corners[i] - from;
        const Fixed length = engine::Hypot(way.x, way.y, way.z);
        while (true) {
            // The number of points so far gives the distance from the start of the way, so the
            // spacing carries on across corners. After a first stretch of 0.025 there are points
            // at 0, 0.01 and 0.02, and the next lies 0.03 - 0.025 = 0.005 into the second.
            const Fixed distance = Fixed(points.size()) / 100 - begin;
            // A stretch leaves out its end: a way of length 1 has points from 0 to 0.99. Equal
            // corners give length 0 and stop here, before the division by it.
            if (distance >= length) break;
            points.push_back(from + way * (distance / length));
        }
        begin += length;
    }
    return points;
}

// The rows of a table repeat their key in their first field, and so does what has a name. Sources need not.
void FillKey(const ValueType& key, const std::string& text, int32_t number, const tolvi::RecordType& type,
             void* record) {
    const tolvi::Field& first = type.fields.front();
    // A first field of another kind cannot hold the key and is left alone.
    if (first.type->kind != key.kind) return;
    if (key.kind == Kind::String) {
        *static_cast<std::string*>(first.In(record)) = text;
    } else {
        *static_cast<int32_t*>(first.In(record)) = number;
    }
}

}  // namespace

// Where the reader is, until the end of a block.
struct TableReader::Step {
    // The length is taken before the step is added, and the destructor cuts back to it, so steps
    // must end in reverse order, as blocks do. "skin_list", "[1]" and "skill_id" make
    // "skin_list[1].skill_id".
    Step(TableReader& reader, std::string_view step) : reader(reader), length(reader.where_.size()) {
        reader.where_ += length > 0 && !step.starts_with('[') ? "." : "";
        reader.where_ += step;
    }
    ~Step() { reader.where_.resize(length); }
    Step(const Step&) = delete;
    Step& operator=(const Step&) = delete;

    TableReader& reader;
    size_t length;
};

void TableReader::Unfit(const Source& source, std::string_view wanted) {
    const std::string there = source.text.empty() ? "" : engine::Concat(", not ", source.text);
    problems_.Add(source.place, where_, engine::Concat("must be ", wanted, there));
}

bool TableReader::Expect(const Source& source, Source::Kind kind, std::string_view wanted) {
    if (source.kind != kind) Unfit(source, wanted);
    return source.kind == kind;
}

void TableReader::AddMentions(const Source& source, std::string_view value) {
    // These values count as naming nothing. Any other adds one mention for each reference of the
    // current field that has a table, so it may be noted for several.
    if (value.empty() || value == "0" || value == "-1" || value == "empty") return;
    for (const Reference* const reference : references_) {
        if (reference->to.empty()) continue;
        mentions_.push_back({reference->to, std::string(value), table_, source.place, where_});
    }
}

void TableReader::Read(const Source& source, const tolvi::RecordType& type, void* record) {
    // The short form gives values in the order of the fields. With fewer values than fields the
    // last ones stay as they were; with more, nothing is read.
    if (source.kind == Source::Kind::List) {
        if (source.items.size() > type.fields.size()) {
            return Unfit(source,
                         engine::Concat("a ", type.name, ", which has ", type.fields.size(), " fields"));
        }
        for (size_t i = 0; i < source.items.size(); ++i) {
            ReadField(source.items[i], type, type.fields[i], record);
        }
        return;
    }
    if (!Expect(source, Source::Kind::Object, engine::Concat("a ", type.name))) return;
    for (size_t i = 0; i < source.items.size(); ++i) {
        const auto field =
            std::find_if(type.fields.begin(), type.fields.end(),
                         [&](const tolvi::Field& field) { return field.name == source.keys[i]; });
        if (field != type.fields.end()) {
            ReadField(source.items[i], type, *field, record);
        } else {
            const Step step(*this, source.keys[i]);
            problems_.Add(source.items[i].place, where_,
                          engine::Concat("a ", type.name, " has no such field"));
        }
    }
    for (const tolvi::Field& field : type.fields) {
        const auto references = ReferencesOf(type.name, field.name);
        const bool is_needed = !references.empty() && references[0]->presence == Reference::Field::Needed;
        // Looks in the source, since the record cannot tell a field left out from one given the
        // value it already had. A null counts as given.
        if (!is_needed || source.Find(field.name)) continue;
        const Step step(*this, field.name);
        problems_.Add(source.place, where_, "must be there");
    }
}

void TableReader::ReadField(const Source& source, const tolvi::RecordType& type, const tolvi::Field& field,
                            void* record) {
    const Step step(*this, field.name);
    // Values within this field, such as the items of a list, are read with its references. A
    // record inside sets others for its own fields and must put these back, or later items would
    // be noted under an inner field.
    auto outer = std::exchange(references_, ReferencesOf(type.name, field.name));
    ReadValue(source, *field.type, field.In(record));
    references_ = std::move(outer);
}

void TableReader::ReadValue(const Source& source, const ValueType& type, void* value) {
    switch (type.kind) {
        case Kind::Record:
            return Read(source, *type.record, value);
        case Kind::Row:
            // Nothing is made for null; otherwise resize makes room for one row and gives the
            // place to read into.
            if (source.kind == Source::Kind::Null) return;  // absent
            return Read(source, *type.record, type.resize(value, 1));
        case Kind::List:
            // Points are not stored as they stand: ReadPath takes them as corners and fills in the
            // way between.
            if (type.item->kind == Kind::FixedVec3) return ReadPath(source, value);
            if (Expect(source, Source::Kind::List, "a list")) ReadItems(source.items, type, value);
            return;
        case Kind::Set:
            return ReadSet(source, type, value);
        case Kind::Map:
            return ReadMap(source, type, value);
        default:
            return ReadSingle(source, type, value);
    }
}

void TableReader::ReadSingle(const Source& source, const ValueType& type, void* value) {
    const bool is_number = source.kind == Source::Kind::Number;
    switch (type.kind) {
        case Kind::Bool:
            if (Expect(source, Source::Kind::Flag, "true or false")) {
                *static_cast<bool*>(value) = source.text == "true";
            }
            return;
        case Kind::Int32:
            // The kind is asked first, so a text "12" is refused for all its digits. A misfit
            // returns before AddMentions and mentions nothing.
            if (!is_number || !engine::ParseNumber(source.text, *static_cast<int32_t*>(value))) {
                return Unfit(source, "a whole number of 32 bits");
            }
            return AddMentions(source, source.text);
        case Kind::Int64:
            if (!is_number || !engine::ParseNumber(source.text, *static_cast<int64_t*>(value)))
                Unfit(source, "a whole number");
            return;
        case Kind::Float:
            if (!is_number || !engine::ParseNumber(source.text, *static_cast<float*>(value)))
                Unfit(source, "a number");
            return;
        case Kind::Fixed:
            if (!is_number || !Fixed::Parse(source.text, *static_cast<Fixed*>(value))) {
                Unfit(source, "a plain decimal number");
            }
            return;
        case Kind::BigInt:
            // As a text when JSON has no room for it.
            if ((!is_number && source.kind != Source::Kind::Text) ||
                !engine::BigInt::Parse(source.text, *static_cast<engine::BigInt*>(value))) {
                Unfit(source, "a whole number");
            }
            return;
        case Kind::String:
            if (!Expect(source, Source::Kind::Text, "a text")) return;
            *static_cast<std::string*>(value) = source.text;
            return AddMentions(source, source.text);
        default:
            return Unfit(source, "left out: sources have no way to write it");
    }
}

void TableReader::ReadItems(const std::vector<Source>& sources, const ValueType& list, void* value) {
    // Makes room for all items at once, before any is read. Their type is known only at run time,
    // hence the steps in bytes: with a size of 24, item 2 starts at byte 48.
    auto* item = static_cast<char*>(list.resize(value, sources.size()));
    for (size_t i = 0; i < sources.size(); ++i) {
        const Step step(*this, engine::Concat("[", i, "]"));
        ReadValue(sources[i], *list.item, item + i * list.item->size);
    }
}

void TableReader::ReadMap(const Source& source, const ValueType& type, void* map) {
    if (!Expect(source, Source::Kind::Object, "a map")) return;
    const ValueType::Entries entries = type.entries(map);
    auto* item = static_cast<char*>(type.item->resize(entries.values, source.items.size()));
    // The step to the next value stands in the loop head, so that each continue below takes it
    // too.
    for (size_t i = 0; i < source.items.size(); ++i, item += type.item->item->size) {
        const std::string& key = source.keys[i];
        const Step step(*this, key);
        int32_t number = 0;
        bool is_new = true;
        if (type.key->kind == Kind::String) {
            is_new = static_cast<tolvi::OrderedSet<std::string>*>(entries.keys)->Add(key);
        } else if (engine::ParseNumber(key, number)) {
            is_new = static_cast<tolvi::OrderedSet<int32_t>*>(entries.keys)->Add(number);
        } else {
            Unfit(source.items[i], "under a whole number");
            continue;
        }
        // Also catches different texts that parse to the same number, which the search for
        // repeated keys in SourceBuilder, comparing texts, lets pass.
        if (!is_new) Unfit(source.items[i], "there only once");
        AddMentions(source.items[i], key);
        const ValueType& row = *type.item->item;
        // A null row goes to ReadValue, so that it stays absent and gets no key; plain values have
        // no field for one.
        if (!row.record || source.items[i].kind == Source::Kind::Null) {
            ReadValue(source.items[i], row, item);
            continue;
        }
        void* const record = row.kind == Kind::Row ? row.resize(item, 1) : item;
        // Done before Read, so that a first field stated in the source replaces the key. Under
        // "7", a row whose key and first field are Int32 starts with 7 there. A record that is no
        // row gets its key only when that is a text.
        if (row.kind == Kind::Row || type.key->kind == Kind::String)
            FillKey(*type.key, key, number, *row.record, record);
        Read(source.items[i], *row.record, record);
    }
}

void TableReader::ReadSet(const Source& source, const ValueType& type, void* set) {
    if (!Expect(source, Source::Kind::List, "a list")) return;
    for (const Source& item : source.items) {
        if (type.item->kind == Kind::Int32) {
            int32_t number = 0;
            ReadSingle(item, *type.item, &number);
            // The answer of Add is not used, so a value given twice adds no problem, unlike a key
            // in ReadMap.
            static_cast<tolvi::OrderedSet<int32_t>*>(set)->Add(number);
        } else {
            std::string text;
            ReadSingle(item, *type.item, &text);
            static_cast<tolvi::OrderedSet<std::string>*>(set)->Add(std::move(text));
        }
    }
}

void TableReader::ReadPath(const Source& source, void* points) {
    if (!Expect(source, Source::Kind::List, "a list of corners")) return;
    std::vector<engine::FixedVec3> corners;
    for (const Source& corner : source.items) {
        // The size is taken before the corner is added, so the first is [0]. One that does not fit
        // keeps its place, and those after it keep their numbers.
        const Step step(*this, engine::Concat("[", corners.size(), "]"));
        engine::FixedVec3& place = corners.emplace_back();
        const bool has_three = corner.kind == Source::Kind::List && corner.items.size() == 3;
        if (!has_three || !Fixed::Parse(corner.items[0].text, place.x) ||
            !Fixed::Parse(corner.items[1].text, place.y) || !Fixed::Parse(corner.items[2].text, place.z)) {
            Unfit(corner, "a corner: [x, y, z]");
        }
    }
    *static_cast<std::vector<engine::FixedVec3>*>(points) = Walk(corners);
}

}  // namespace game
