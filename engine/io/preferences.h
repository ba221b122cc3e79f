#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Small settings that survive a restart, each an integer, a float or a text. Reading a missing key, or one
// of another type, gives the default. Each change is written at once, so that it also survives a crash. Two
// windows may share the file (shared_file.h). Any thread. Never for passwords or tokens.
class Preferences {
  public:
    // Reads the file. A damaged one is put aside and logged.
    explicit Preferences(const std::string& path);
    // Flushes.
    ~Preferences();
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    // The process's own, in the persistent folder of its first use.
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

    // Returns when the disk has all changes: false when it cannot take them, which is also logged.
    bool Flush();

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
