/*
 * Converts between JSON text and values whose layout is known only from ValueType and RecordType
 * descriptions. Reading goes in two steps: JsonReader turns the text into a tree of Json values,
 * then FromJson walks the tree and the description together and fills memory through untyped
 * addresses. Writing needs no tree: ToJson follows the description and appends to one string. In
 * both directions the functions that take a ValueType choose by its kind, call themselves for what
 * is nested, and leave single values to the overloads for each type. The descriptions must match
 * the real types behind the addresses, since the casts rely on that.
 */
#include "base/storage/json_manager.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <nlohmann/json.hpp>
#include <type_traits>
#include <vector>

#include "base/serialization/base64_utils.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace tolvi {

namespace {

// Never says what the text has there: it may be a password.
[[noreturn]] void ThrowUnfit(std::string_view wanted) {
    engine::Throw(engine::ErrorKind::Format, engine::Concat("the JSON has no ", wanted));
}

// A parsed text.
struct Json {
    // List and Object stay last: FromJson tells single values from the others by kind >= List.
    enum class Kind { Null, Plain, Text, List, Object };

    Kind kind = Kind::Null;
    std::string text{};               // of a number as it was written: a big integer fits into no other type
    std::vector<Json> items{};        // List, Object
    std::vector<std::string> keys{};  // Object: one for each item

    void Expect(Kind expected, std::string_view wanted) const {
        if (kind != expected) ThrowUnfit(wanted);
    }
};

// Builds the tree from the parser's events rather than taking nlohmann's own values, so that
// numbers keep all their digits. 18446744073709551616 is one more than uint64_t holds; the parser
// reports it through number_float, whose text still has each digit for BigInt::Parse.
class JsonReader final : public nlohmann::json_sax<nlohmann::json> {
  public:
    static Json Read(std::string_view text) {
        JsonReader reader;
        nlohmann::json::sax_parse(text, &reader);
        return std::move(reader.root_);
    }

    bool null() override { return Add(Json::Kind::Null); }
    bool boolean(bool value) override { return Add(Json::Kind::Plain, value ? "true" : "false"); }
    bool number_integer(int64_t value) override { return Add(Json::Kind::Plain, std::to_string(value)); }
    bool number_unsigned(uint64_t value) override { return Add(Json::Kind::Plain, std::to_string(value)); }
    bool number_float(double, const std::string& text) override { return Add(Json::Kind::Plain, text); }
    bool string(std::string& text) override { return Add(Json::Kind::Text, std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(Json::Kind::Object); }
    bool end_object() override { return Close(); }
    bool start_array(size_t) override { return Open(Json::Kind::List); }
    bool end_array() override { return Close(); }
    bool key(std::string& key) override {
        // The value that follows this name adds the next item, so keys[i] belongs to items[i]. A
        // name that comes twice is kept twice.
        open_.back()->keys.push_back(std::move(key));
        return true;
    }
    // Throwing here ends the parse, so Read needs no look at the result of sax_parse. Only the
    // position gets into the message, since the parser's own words may quote the text.
    bool parse_error(size_t at, const std::string&, const nlohmann::detail::exception&) override {
        engine::Throw(engine::ErrorKind::Format, engine::Concat("the text is no JSON from byte ", at, " on"));
    }

  private:
    Json& NextPlace() { return open_.empty() ? root_ : open_.back()->items.emplace_back(); }
    bool Add(Json::Kind kind, std::string text = {}) {
        NextPlace() = {kind, std::move(text)};
        return true;
    }
    bool Open(Json::Kind kind) {
        // 100 open lists and objects are allowed, and the next one throws. This also bounds how
        // deep FromJson calls itself later, and the destructor of Json.
        if (open_.size() == 100) engine::Throw(engine::ErrorKind::Format, "JSON is nested too deep");
        Json& place = NextPlace();
        place.kind = kind;
        open_.push_back(&place);
        return true;
    }
    bool Close() {
        open_.pop_back();
        return true;
    }

    Json root_;
    std::vector<Json*> open_;  // each is the latest item of the one before, which does not grow meanwhile
};

// ---- values that are not made of others

template <class Number>
requires std::is_arithmetic_v<Number>
void FromJson(const Json& json, Number& number) {
    // Goes by the text and not by the kind, so a quoted "12" is read as the number 12 too. Lists
    // and objects have been turned away before.
    if (!engine::ParseNumber(json.text, number)) ThrowUnfit("number");
}
void FromJson(const Json& json, bool& flag) {
    if (json.text != "true" && json.text != "false") ThrowUnfit("flag");
    flag = json.text == "true";
}
void FromJson(const Json& json, engine::Fixed& number) {
    // What is written as a number might mean the value itself.
    json.Expect(Json::Kind::Text, "raw fixed-point number");
    int64_t raw = 0;
    FromJson(json, raw);
    number = engine::Fixed::FromRaw(raw);
}
void FromJson(const Json& json, engine::BigInt& number) {
    if (!engine::BigInt::Parse(json.text, number)) ThrowUnfit("integer");
}
void FromJson(const Json& json, std::string& text) {
    text = json.text;
}
void FromJson(const Json& json, std::optional<std::string>& text) {
    text = json.text;
}
void FromJson(const Json& json, engine::Bytes& bytes) {
    // Four characters hold at most three bytes: "TQ==" gets room for 3, and the second resize cuts
    // that to the 1 that Decode reports.
    bytes.resize(json.text.size() / 4 * 3);
    bytes.resize(Base64Utils::Decode(engine::AsBytes(json.text), bytes.data()));
    if (bytes.empty() && !json.text.empty()) ThrowUnfit("Base64");
}

void ToJson(std::string& json, std::string_view text) {
    // Text without control characters, quotes and backslashes stands in JSON as it is. Anything
    // else goes through nlohmann, which escapes it and puts U+FFFD in place of broken UTF-8
    // instead of throwing.
    const auto is_plain = [](char c) { return static_cast<uint8_t>(c) >= ' ' && c != '"' && c != '\\'; };
    if (std::all_of(text.begin(), text.end(), is_plain) && engine::IsUtf8(text)) {
        json += '"';
        json += text;
        json += '"';
    } else {
        json += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    }
}
template <class Number>
requires std::is_arithmetic_v<Number>
void ToJson(std::string& json, Number number) {
    // JSON has no infinity and no NaN. They become null, which reading passes over, so the field
    // then keeps its initial value. The cast serves the test alone: a large int64_t is written
    // from the number itself.
    json += std::isfinite(static_cast<double>(number)) ? engine::Concat(number) : "null";
}
void ToJson(std::string& json, engine::Fixed number) {
    ToJson(json, engine::Concat(number.Raw()));
}
void ToJson(std::string& json, const engine::BigInt& number) {
    ToJson(json, number.ToText());
}
// The type must be exactly this optional. A plain parameter would also accept a std::string by
// conversion, and calls with one would be ambiguous between this overload and the one for
// std::string_view.
void ToJson(std::string& json, const std::same_as<std::optional<std::string>> auto& text) {
    if (text) return ToJson(json, *text);
    json += "null";
}
void ToJson(std::string& json, const engine::Bytes& bytes) {
    ToJson(json, engine::AsText(Base64Utils::encode_bytes(engine::AsText(bytes))));
}

// Calls use(value) with the value as what it is.
template <class Address, class Use>
void WithSingle(Kind kind, Address* value, const Use& use) {
    const auto as = [&]<class T>(std::type_identity<T>) {
        use(*static_cast<std::conditional_t<std::is_const_v<Address>, const T, T>*>(value));
    };
    switch (kind) {
        case Kind::Bool:
            return as(std::type_identity<bool>());
        case Kind::Int32:
            return as(std::type_identity<int32_t>());
        case Kind::Int64:
            return as(std::type_identity<int64_t>());
        case Kind::Float:
            return as(std::type_identity<float>());
        case Kind::Fixed:
            return as(std::type_identity<engine::Fixed>());
        case Kind::String:
            return as(std::type_identity<std::string>());
        case Kind::OptionalString:
            return as(std::type_identity<std::optional<std::string>>());
        case Kind::Bytes:
            return as(std::type_identity<engine::Bytes>());
        case Kind::BigInt:
            return as(std::type_identity<engine::BigInt>());
        default:
            engine::Throw(engine::ErrorKind::NotSupported, "there is no JSON for such a field");
    }
}

// ---- values that are made of others

// Calls use(keys) with the items of a set, or the keys of a map, as what they are.
template <class Address, class Use>
void WithKeys(const ValueType& key, Address* keys, const Use& use) {
    const auto as = [&]<class T>(std::type_identity<T>) {
        use(*static_cast<std::conditional_t<std::is_const_v<Address>, const T, T>*>(keys));
    };
    if (key.kind == Kind::Int32) {
        as(std::type_identity<OrderedSet<int32_t>>());
    } else {
        as(std::type_identity<OrderedSet<std::string>>());
    }
}

void FromJson(const Json& json, const ValueType& type, void* value);

void FieldFromJson(const Json& json, const RecordType& type, const Field& field, void* record) {
    // Each level puts its own type and field before the message, so a bad number deep inside reads
    // like "A.list: B.count: the JSON has no number". Kind and place of the first error are kept.
    try {
        FromJson(json, *field.type, field.In(record));
    } catch (const engine::Error& problem) {
        engine::Throw(problem.Kind(), engine::Concat(type.name, '.', field.name, ": ", problem.what()),
                      problem.Place());
    }
}

void RecordFromJson(const Json& json, const RecordType& type, void* record) {
    json.Expect(Json::Kind::Object, "record");
    for (size_t i = 0; i < json.items.size(); ++i) {
        // Goes from the JSON to the fields: a name without a field matches nothing, and a field
        // without a name keeps its value. When a name comes twice, the field is filled twice, in
        // the order of the text.
        for (const Field& field : type.fields) {
            if (field.name == json.keys[i]) FieldFromJson(json.items[i], type, field, record);
        }
    }
}

void ListFromJson(const std::vector<Json>& items, const ValueType& type, void* list) {
    // Emptied first so that the items are new ones. Null items and missing fields leave their
    // place untouched, and would otherwise show what an earlier list had there.
    type.resize(list, 0);
    auto* place = static_cast<char*>(type.resize(list, items.size()));
    for (const Json& item : items) {
        FromJson(item, *type.item, place);
        place += type.item->size;
    }
}

template <class K>
void KeysFromJson(const std::vector<Json>& items, OrderedSet<K>& keys) {
    keys.Clear();
    for (const Json& item : items) {
        K key{};
        FromJson(item, key);
        keys.Add(std::move(key));
    }
}

void FromJson(const Json& json, const ValueType& type, void* value) {
    if (json.kind == Json::Kind::Null) return;
    switch (type.kind) {
        case Kind::Record:
            return RecordFromJson(json, *type.record, value);
        case Kind::Row:
            return RecordFromJson(json, *type.record, type.resize(value, 1));
        case Kind::List:
            json.Expect(Json::Kind::List, "list");
            return ListFromJson(json.items, type, value);
        case Kind::Set:
            json.Expect(Json::Kind::List, "set");
            return WithKeys(*type.item, value, [&](auto& set) { KeysFromJson(json.items, set); });
        case Kind::Map: {
            json.Expect(Json::Kind::Object, "map");
            // Wraps the names as texts so that KeysFromJson serves maps as well as sets, and turns
            // "7" into 7 where the keys are numbers.
            std::vector<Json> keys;
            for (const std::string& key : json.keys) keys.push_back({Json::Kind::Text, key});
            const ValueType::Entries entries = type.entries(value);
            WithKeys(*type.key, entries.keys, [&](auto& set) {
                KeysFromJson(keys, set);
                // The set keeps equal keys once. With {"7":1,"7":2} it would have 1 key for 2
                // values, and the values would no longer stand at the places of their keys.
                if (set.Count() != keys.size()) ThrowUnfit("map with different keys");
            });
            return ListFromJson(json.items, *type.item, entries.values);
        }
        default:
            if (json.kind >= Json::Kind::List) ThrowUnfit("single value");
            WithSingle(type.kind, value, [&](auto& single) { FromJson(json, single); });
    }
}

enum class Secrets { Shown, Hidden };

// Rather one too many than one too few.
bool IsSecret(const Field& field) {
    // Goes down to the innermost item, so a list of texts, or a map with text values, is judged
    // like a single text. Records are not hidden as a whole: RecordToJson judges each of their
    // fields by itself.
    const ValueType* type = field.type;
    while (type->item) type = type->item;
    if (type->kind != Kind::String && type->kind != Kind::OptionalString && type->kind != Kind::Bytes)
        return false;
    std::string name(field.name);
    // Lower case lets "AccessToken" match "token". A harmless "keyboard" is hidden too, since it
    // contains "key".
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    constexpr std::string_view words[] = {"pass", "pwd", "token", "secret", "key", "auth", "code", "phone"};
    return std::any_of(std::begin(words), std::end(words),
                       [&](std::string_view word) { return name.find(word) != name.npos; });
}

void ToJson(std::string& json, const ValueType& type, const void* value, Secrets secrets);

// Writes the items with commas between them; write(i) writes one.
template <class Write>
void ListToJson(std::string& json, std::string_view brackets, size_t count, const Write& write) {
    json += brackets[0];
    for (size_t i = 0; i < count; ++i) {
        if (i > 0) json += ',';
        write(i);
    }
    json += brackets[1];
}

void RecordToJson(std::string& json, const RecordType& type, const void* record, Secrets secrets) {
    ListToJson(json, "{}", type.fields.size(), [&](size_t i) {
        const Field& field = type.fields[i];
        ToJson(json, field.name);
        json += ':';
        // Takes the place of the whole value, lists and maps included, so nothing of it gets into
        // the text.
        if (secrets == Secrets::Hidden && IsSecret(field)) return ToJson(json, std::string_view("***"));
        ToJson(json, *field.type, field.In(record), secrets);
    });
}

const void* ItemAt(const ValueType& list, const ValueType::Items& items, size_t i) {
    return static_cast<const char*>(items.first) + i * list.item->size;
}

void MapToJson(std::string& json, const ValueType& type, const void* map, Secrets secrets) {
    const ValueType::Entries entries = type.entries(const_cast<void*>(map));
    const ValueType::Items values = type.item->items(entries.values);
    WithKeys(*type.key, entries.keys, [&](const auto& keys) {
        ListToJson(json, "{}", values.count, [&](size_t i) {
            // JSON allows only texts as names, so the key 7 is written as "7".
            ToJson(json, engine::Concat(keys.Items()[i]));
            json += ':';
            ToJson(json, *type.item->item, ItemAt(*type.item, values, i), secrets);
        });
    });
}

void ToJson(std::string& json, const ValueType& type, const void* value, Secrets secrets) {
    switch (type.kind) {
        case Kind::Record:
            return RecordToJson(json, *type.record, value, secrets);
        case Kind::Row:
            if (const void* const record = type.items(value).first)
                return RecordToJson(json, *type.record, record, secrets);
            json += "null";
            return;
        case Kind::List: {
            const ValueType::Items items = type.items(value);
            return ListToJson(json, "[]", items.count,
                              [&](size_t i) { ToJson(json, *type.item, ItemAt(type, items, i), secrets); });
        }
        case Kind::Set:
            return WithKeys(*type.item, value, [&](const auto& set) {
                ListToJson(json, "[]", set.Count(), [&](size_t i) { ToJson(json, set.Items()[i]); });
            });
        case Kind::Map:
            return MapToJson(json, type, value, secrets);
        default:
            WithSingle(type.kind, value, [&](const auto& single) { ToJson(json, single); });
    }
}

}  // namespace

std::string JsonManager::JsonVoToString(const ValueType& type, const void* value) {
    std::string json;
    ToJson(json, type, value, Secrets::Shown);
    return json;
}

std::string JsonManager::ForLog(const RecordType& type, const void* record) {
    std::string json;
    RecordToJson(json, type, record, Secrets::Hidden);
    return json;
}

bool JsonManager::StringToVO(std::string_view text, const ValueType& type, void* value) {
    if (text.empty()) return false;
    const Json json = JsonReader::Read(text);
    // A throw from here may leave the value half filled; the template StringToVO then drops it
    // with the exception.
    FromJson(json, type, value);
    return json.kind != Json::Kind::Null;
}

}  // namespace tolvi
