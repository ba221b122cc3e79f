/*
 * Holds settings in a typed map and saves them as one JSON object through SharedFile. Reads look
 * only into this process's copy. A setter first compares with that copy and then hands over a
 * function, which SharedFile runs on the copy and again on what the file holds when a worker
 * writes it. Parse and Print translate between map and text.
 */
#include "engine/io/preferences.h"

#include <limits>
#include <map>
#include <nlohmann/json.hpp>
#include <variant>

#include "engine/io/files.h"
#include "engine/io/shared_file.h"

namespace engine {

namespace {

using Json = nlohmann::json;
using Value = std::variant<int32_t, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

// The way a number is written decides its type: 3 is an integer, 3.0 a float. 2147483648 doesn't
// fit and is left out rather than wrapped.
std::optional<Value> ToValue(const Json& json) {
    if (json.is_number_float()) return json.get<float>();
    if (json.is_string()) return json.get<std::string>();
    if (json.is_number_integer() && json >= std::numeric_limits<int32_t>::min() &&
        json <= std::numeric_limits<int32_t>::max()) {
        return json.get<int32_t>();
    }
    return std::nullopt;
}

// None when the text is no such file at all. An entry of a strange kind is only left out.
std::optional<Values> Parse(const std::string& text) {
    // With false the parser doesn't throw but returns a discarded value, which is no object
    // either.
    const Json json = Json::parse(text, nullptr, false);
    if (!json.is_object()) return std::nullopt;
    Values values;
    for (const auto& [key, entry] : json.items()) {
        if (std::optional<Value> value = ToValue(entry)) values.emplace(key, std::move(*value));
    }
    return values;
}

std::string Print(const Values& values) {
    Json json = Json::object();
    for (const auto& [key, value] : values) {
        std::visit([&, &key = key](const auto& plain) { json[key] = plain; }, value);
    }
    // By default dump throws on text that isn't UTF-8, and one such value would keep all others
    // from being saved. Here the bad bytes are replaced.
    return json.dump(1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace

struct Preferences::State {
    // The functions hold copies of the path because a worker's job may outlive the Preferences
    // object.
    explicit State(const std::string& path)
        : file({.path = [path] { return path; },
                .read = [path]() -> std::optional<Values> {
                    const std::optional<std::string> text = ReadTextFile(path);
                    return text ? Parse(*text) : std::nullopt;
                },
                .write = [path](const Values& values) { return WriteTextFile(path, Print(values)); }}) {}

    template <class T>
    T Get(std::string_view key, T otherwise) const {
        return file.Own([&](const Values& values) {
            const auto found = values.find(key);
            // get_if gives null for another type: with the integer 5 stored, GetFloat returns its
            // default.
            const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
            return value ? *value : std::move(otherwise);
        });
    }

    void Set(std::string_view key, Value value) {
        const bool is_new = file.Own([&](const Values& values) {
            const auto found = values.find(key);
            // Values of different types differ too: the float 1 over the integer 1 is a change.
            return found == values.end() || found->second != value;
        });
        if (!is_new) return;
        Change([key = std::string(key), value = std::move(value)](Values& values) {
            // Copies the value and doesn't move it, since this runs a second time for the file.
            values.insert_or_assign(key, value);
        });
    }

    void Change(std::function<void(Values&)> change) {
        // Recorded before Save: a job that started earlier could find nothing to write, and the
        // change would wait.
        file.Change(std::move(change));
        file.Save();
    }

    SharedFile<Values> file;
};

Preferences::Preferences(const std::string& path) : state_(std::make_unique<State>(path)) {}

// Defined here, where State is complete, as unique_ptr needs it to be. The SharedFile inside
// writes what is left.
Preferences::~Preferences() = default;

Preferences& Preferences::Shared() {
    // Never destroyed; what is unsaved at the end is written by FinishSharedFiles.
    static Preferences& preferences = *new Preferences(PersistentFolder() + "/preferences.json");
    return preferences;
}

bool Preferences::Has(std::string_view key) const {
    return state_->file.Own([&](const Values& values) { return values.contains(key); });
}
int32_t Preferences::GetInt(std::string_view key, int32_t otherwise) const {
    return state_->Get(key, otherwise);
}
float Preferences::GetFloat(std::string_view key, float otherwise) const {
    return state_->Get(key, otherwise);
}
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    return state_->Get(key, std::string(otherwise));
}
void Preferences::SetInt(std::string_view key, int32_t value) {
    state_->Set(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
    state_->Set(key, value);
}
void Preferences::SetText(std::string_view key, std::string_view value) {
    state_->Set(key, std::string(value));
}

void Preferences::Delete(std::string_view key) {
    if (Has(key)) state_->Change([key = std::string(key)](Values& values) { values.erase(key); });
}

void Preferences::DeleteAll() {
    if (state_->file.Own([](const Values& values) { return values.empty(); })) return;
    // Runs on the file's content as well, so keys that another process has added meanwhile also
    // go.
    state_->Change([](Values& values) { values.clear(); });
}

bool Preferences::Flush() {
    return state_->file.Finish();
}

}  // namespace engine
