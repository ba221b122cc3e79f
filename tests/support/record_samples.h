#pragma once

#include <limits>
#include <optional>
#include <random>
#include <string>

#include "base/ordered_set.h"
#include "base/serialization/byte_buf.h"
#include "base/serialization/record.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

// Records of any type with values drawn at random, the same ones for the same seed.
class RecordSamples {
  public:
    explicit RecordSamples(uint32_t seed) : random_(seed) {}

    tolvi::AnyRow Make(const tolvi::RecordType& type) {
        tolvi::AnyRow record;
        FillRecord(type, record.Create(*type.row));
        return record;
    }

    int Below(int end) { return std::uniform_int_distribution<int>(0, end - 1)(random_); }

  private:
    void FillRecord(const tolvi::RecordType& type, void* record) {
        ++depth_;
        for (const tolvi::Field& field : type.fields) Fill(*field.type, field.In(record));
        --depth_;
    }

    void Fill(const tolvi::ValueType& type, void* value) {
        switch (type.kind) {
            case tolvi::Kind::Bool:
                return Set(value, Below(2) == 1);
            case tolvi::Kind::Int32:
                return Set(value, static_cast<int32_t>(Number()));
            case tolvi::Kind::Int64:
                return Set(value, Number());
            case tolvi::Kind::Float:
                return Set(value, static_cast<float>(Below(2001) - 1000) / 8);
            case tolvi::Kind::Fixed:
                return Set(value, engine::Fixed::FromRaw(Number()));
            case tolvi::Kind::FixedVec3:
                return Set(value, engine::FixedVec3{Number(), Number(), Number()});
            case tolvi::Kind::String:
                return Set(value, Text());
            case tolvi::Kind::OptionalString:
                return Set(value, Below(2) ? std::optional(Text()) : std::nullopt);
            case tolvi::Kind::Bytes:
                return Set(value,
                           engine::Bytes(static_cast<size_t>(Below(4)), static_cast<uint8_t>(Below(256))));
            case tolvi::Kind::BigInt:
                return Set(value, engine::BigInt(Number()) * engine::BigInt(Number()));
            case tolvi::Kind::Record:
                return FillRecord(*type.record, value);
            case tolvi::Kind::Row:
                if (Below(8) > 0) FillRecord(*type.record, type.resize(value, 1));
                return;
            case tolvi::Kind::List:
                return FillList(type, value, Count());
            case tolvi::Kind::Set:
                return FillKeys(*type.item, value, Count());
            case tolvi::Kind::Map: {
                const tolvi::ValueType::Entries entries = type.entries(value);
                const size_t count = Count();
                FillKeys(*type.key, entries.keys, count);
                return FillList(*type.item, entries.values, count);
            }
        }
    }

    template <class T>
    void Set(void* value, T drawn) {
        *static_cast<T*>(value) = std::move(drawn);
    }

    void FillList(const tolvi::ValueType& type, void* list, size_t count) {
        auto* item = static_cast<char*>(type.resize(list, count));
        for (; count > 0; --count, item += type.item->size) Fill(*type.item, item);
    }

    void FillKeys(const tolvi::ValueType& key, void* keys, size_t count) {
        for (size_t i = 0; i < count; ++i) {
            if (key.kind == tolvi::Kind::Int32) {
                static_cast<tolvi::OrderedSet<int32_t>*>(keys)->Add(static_cast<int32_t>(7 - i));
            } else {
                static_cast<tolvi::OrderedSet<std::string>*>(keys)->Add("k" + std::to_string(7 - i));
            }
        }
    }

    // Some records contain lists of their own kind.
    size_t Count() { return depth_ > 6 ? 0 : static_cast<size_t>(Below(3)); }

    int64_t Number() {
        constexpr int64_t edges[] = {0, -1, std::numeric_limits<int32_t>::min(),
                                     std::numeric_limits<int64_t>::max()};
        const int draw = Below(8);
        return draw < 4 ? edges[draw] : static_cast<int64_t>(random_());
    }

    std::string Text() {
        constexpr const char* texts[] = {"", "a", "\xC3\xA9", "\xE9\xBE\x99\xE9\xAA\x91",
                                         "Knights of the Tower"};
        return texts[Below(5)];
    }

    std::mt19937 random_;
    int depth_ = 0;
};
