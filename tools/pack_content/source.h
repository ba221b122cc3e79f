#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

struct SourcePlace {
    std::string_view file;  // whose name outlives what is read from it
    int line = 1;
};

// What is wrong with the sources, one line each: "hero_config.json:12: skin_list[1].skill_id: ...".
class Problems {
  public:
    void Add(const SourcePlace& place, std::string_view where, std::string_view what);

    bool Empty() const { return lines_.empty(); }
    const std::vector<std::string>& Lines() const { return lines_; }

  private:
    std::vector<std::string> lines_;
};

// A value of a source file: JSON, in which // and /* */ comments are welcome.
struct Source {
    enum class Kind { Null, Flag, Number, Text, List, Object };

    // Answers null for a text that is no JSON, and adds why.
    static Source Parse(std::string_view text, std::string_view file, Problems& problems);

    static Source Number(int64_t number, const SourcePlace& place);

    // Of an object; null when it has no such key, or is none.
    const Source* Find(std::string_view key) const;
    Source* Find(std::string_view key) { return const_cast<Source*>(std::as_const(*this).Find(key)); }
    // Adds it, unless there is one already.
    void Offer(std::string_view key, Source value);
    void Remove(std::string_view key);

    Kind kind = Kind::Null;
    SourcePlace place{};
    std::string text{};               // Flag, Number (as it was written, if it is not whole), Text
    std::vector<Source> items{};      // List, Object
    std::vector<std::string> keys{};  // Object: one for each item, all different
};

}  // namespace game
