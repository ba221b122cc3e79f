#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/serialization/record_fields.h"
#include "engine/core/guard.h"

namespace tolvi {

// Records, and lists, maps and single values, as compact JSON text. A record is an object of its fields by
// name, in their order; a map is an object with its keys as texts. Fixed-point numbers are written as the
// text of their raw value, big integers as that of their digits, bytes as Base64, what is absent as null.
//
// All records of the schema files can do it. How to describe another one: base/serialization/record_fields.h.
class JsonManager {
  public:
    template <class T>
    static std::string JsonVoToString(const T& value) {
        return JsonVoToString(value_type<T>, &value);
    }
    // Nothing for an empty text or null. What the text does not have stays as a new T has it, what T does not
    // have is passed over. Throws when the text is no JSON, or has a value that does not fit.
    template <class T>
    static std::optional<T> StringToVO(std::string_view text) {
        std::optional<T> value(std::in_place);
        if (!StringToVO(text, value_type<T>, &*value)) value.reset();
        return value;
    }
    // The same for what may be broken, such as files and preferences: that is nothing, and an error of `what`
    // in the log.
    template <class T>
    static std::optional<T> ReadVO(std::string_view what, std::string_view text) {
        std::optional<T> value;
        engine::Guard(what, [&] { value = StringToVO<T>(text); });
        return value;
    }

    // The same of a record for the log: texts whose field's name tells of a password, a token or the like are
    // "***".
    static std::string ForLog(const RecordType& type, const void* record);

    // For code that does not know T. The value to fill is a new one.
    static std::string JsonVoToString(const ValueType& type, const void* value);
    static bool StringToVO(std::string_view text, const ValueType& type, void* value);
};

}  // namespace tolvi
