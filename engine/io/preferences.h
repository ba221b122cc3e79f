#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Small settings that survive a restart, each an integer, a float or a text. Reading a missing key, or one
// of another type, gives the default. Any thread. Never for passwords or tokens.
class Preferences {
  public:
    explicit Preferences(std::string path);

    // The process's own, in the persistent folder.
    static Preferences& Shared();

    bool Has(std::string_view key) const;
    int32_t GetInt(std::string_view key, int32_t otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetText(std::string_view key, std::string_view otherwise = "") const;
    void SetInt(std::string_view key, int32_t value);
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value);
    void Delete(std::string_view key);
    void DeleteAll();

    // Writes what has changed; also done at a normal quit. A damaged file is put aside and logged.
    bool Save();

  private:
    using Value = std::variant<int32_t, float, std::string>;

    void Load();

    mutable std::mutex mutex_;
    std::string path_;
    std::map<std::string, Value, std::less<>> values_;
    bool changed_ = false;
};

}  // namespace engine
