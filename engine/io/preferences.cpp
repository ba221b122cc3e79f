#include "engine/io/preferences.h"

#include <cstdlib>
#include <limits>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <variant>

#include "engine/core/log.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace engine {

namespace {

using Json = nlohmann::json;
using Value = std::variant<int32_t, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;
using Keys = std::set<std::string, std::less<>>;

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
    return json.dump(1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace

// Shared with the job that writes it.
struct Preferences::State {
    explicit State(std::string path) : path(std::move(path)) {
        if (!FileExists(this->path)) return;
        const std::optional<std::string> text = ReadTextFile(this->path);
        std::optional<Values> parsed = text ? Parse(*text) : std::nullopt;
        if (parsed) {
            values = std::move(*parsed);
            return;
        }
        LogError("damaged preferences, put aside as ", this->path, ".damaged");
        MoveFile(this->path, this->path + ".damaged");
    }

    template <class T>
    T Get(std::string_view key, T otherwise) const {
        const std::lock_guard lock(mutex);
        const auto found = values.find(key);
        const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : std::move(otherwise);
    }

    void Set(std::string_view key, Value value) {
        const std::lock_guard lock(mutex);
        const auto found = values.find(key);
        if (found == values.end()) {
            values.emplace(key, std::move(value));
        } else if (found->second == value) {
            return;
        } else {
            found->second = std::move(value);
        }
        changed.emplace(key);
    }
    void Delete(std::string_view key) {
        const std::lock_guard lock(mutex);
        const auto found = values.find(key);
        if (found == values.end()) return;
        changed.insert(found->first);
        values.erase(found);
    }

    bool Write() {
        const std::lock_guard one_writer(writing);
        Values all;
        Keys news;
        {
            const std::lock_guard lock(mutex);
            write_is_due = false;
            if (changed.empty()) return true;
            all = values;
            news = std::exchange(changed, {});
        }
        if (WriteTextFile(path, Print(WithThoseOfOthers(std::move(all), news)))) return true;
        const std::lock_guard lock(mutex);
        changed.merge(news);
        return false;
    }

    // A second client on the same files has changes of its own there: it keeps all but what is new here.
    Values WithThoseOfOthers(Values own, const Keys& news) const {
        const std::optional<std::string> text = ReadTextFile(path);
        std::optional<Values> there = text ? Parse(*text) : std::nullopt;
        if (!there) return own;
        for (const std::string& key : news) {
            there->erase(key);
            there->insert(own.extract(key));
        }
        return std::move(*there);
    }

    const std::string path;
    mutable std::mutex mutex;
    Values values;
    Keys changed;               // since the last write
    bool write_is_due = false;  // a job waits to do it
    std::mutex writing;         // taken before the other one
};

Preferences::Preferences(std::string path) : state_(std::make_shared<State>(std::move(path))) {}

Preferences::~Preferences() {
    Flush();
}

Preferences& Preferences::Shared() {
    static Preferences& preferences = []() -> Preferences& {
        auto* const shared = new Preferences(PersistentFolder() + "/preferences.json");
        std::atexit([] {
            Shared().Flush();
            Shared().state_->write_is_due = true;  // by nobody: a job would no longer come to its end
        });
        return *shared;
    }();
    return preferences;
}

bool Preferences::Has(std::string_view key) const {
    const std::lock_guard lock(state_->mutex);
    return state_->values.count(key) > 0;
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
    Save();
}
void Preferences::SetFloat(std::string_view key, float value) {
    state_->Set(key, value);
    Save();
}
void Preferences::SetText(std::string_view key, std::string_view value) {
    state_->Set(key, std::string(value));
    Save();
}

void Preferences::Delete(std::string_view key) {
    state_->Delete(key);
    Save();
}

void Preferences::DeleteAll() {
    {
        const std::lock_guard lock(state_->mutex);
        for (const auto& [key, value] : state_->values) state_->changed.insert(key);
        state_->values.clear();
    }
    Save();
}

void Preferences::Save() {
    {
        const std::lock_guard lock(state_->mutex);
        if (state_->changed.empty() || std::exchange(state_->write_is_due, true)) return;
    }
    WorkerPool::Shared().Post([state = state_] { state->Write(); });
}

bool Preferences::Flush() {
    return state_->Write();
}

}  // namespace engine
