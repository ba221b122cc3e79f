#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

#include "base/serialization/record_fields.h"

namespace tolvi::detail {

// An enum is kept as its number.
template <class T>
struct Kept : std::type_identity<T> {};
template <class T>
requires std::is_enum_v<T>
struct Kept<T> : std::underlying_type<T> {
};

template <class T>
inline constexpr const ValueType& kept_type = value_type<typename Kept<T>::type>;

}  // namespace tolvi::detail

// Describes records that are not generated, for record.h:
//
//     struct Login {
//         std::string name;
//         int64_t time = 0;
//         static const tolvi::RecordType Type;
//     };
//     RECORD(Login, name, time);
//
// A field that is forgotten there doesn't compile.
#define RECORD(Class, ...)                                                           \
    const ::tolvi::RecordType Class::Type = [] {                                     \
        ALL_FIELDS(Class, __VA_ARGS__);                                              \
        static constexpr ::tolvi::Field fields[] = {EACH_FIELD(Class, __VA_ARGS__)}; \
        return ::tolvi::MakeRecordType<Class>(#Class, fields);                       \
    }()
// One that leaves fields out on purpose, which stand first: PARTIAL_RECORD(Login, (is_new), name, time).
#define PARTIAL_RECORD(Class, left_out, ...)                                         \
    const ::tolvi::RecordType Class::Type = [] {                                     \
        ALL_FIELDS(Class, RECORD_READ left_out, __VA_ARGS__);                        \
        static constexpr ::tolvi::Field fields[] = {EACH_FIELD(Class, __VA_ARGS__)}; \
        return ::tolvi::MakeRecordType<Class>(#Class, fields);                       \
    }()

// For those that have other names in files: a field and its name there, and what refuses to compile when the
// record has others than these.
#define FIELD_AS(name, Class, field)                                                                     \
    ::tolvi::Field {                                                                                     \
        name, offsetof(Class, field), ::tolvi::detail::kept_type<decltype(std::declval<Class&>().field)> \
    }
#define ALL_FIELDS(Class, ...) \
    [[maybe_unused]] const auto all = [](Class& whole) { [[maybe_unused]] auto& [__VA_ARGS__] = whole; }

// FIELD_AS for each of up to 40 fields. Macros can't call themselves, so what they leave is read again.
#define EACH_FIELD(Class, ...) RECORD_READ_40(RECORD_FIELDS(Class, __VA_ARGS__))
#define RECORD_READ_40(...) RECORD_READ_13(RECORD_READ_13(RECORD_READ_13(__VA_ARGS__)))
#define RECORD_READ_13(...) RECORD_READ_4(RECORD_READ_4(RECORD_READ_4(__VA_ARGS__)))
#define RECORD_READ_4(...) RECORD_READ(RECORD_READ(RECORD_READ(__VA_ARGS__)))
#define RECORD_READ(...) __VA_ARGS__
#define RECORD_FIELDS(Class, field, ...) \
    FIELD_AS(#field, Class, field), __VA_OPT__(RECORD_NEXT RECORD_NOTHING()()(Class, __VA_ARGS__))
#define RECORD_NEXT() RECORD_FIELDS
#define RECORD_NOTHING()
