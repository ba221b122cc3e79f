#include "engine/templates/layout_file.h"

#include "engine/core/log.h"

namespace engine {

namespace {

constexpr std::string_view blanks = " \t\r";

// A word, up to a blank or one of these characters.
std::string_view TakeWord(std::string_view& line, std::string_view ends = " \t\r") {
    const std::string_view word = line.substr(0, line.find_first_of(ends));
    line.remove_prefix(word.size());
    return word;
}

void SkipBlanks(std::string_view& line) {
    line.remove_prefix(std::min(line.size(), line.find_first_not_of(blanks)));
}

// Null, or what is wrong.
const char* ParseValues(std::string_view line, LayoutLine& parsed) {
    for (SkipBlanks(line); !line.empty(); SkipBlanks(line)) {
        const std::string_view key = TakeWord(line, " \t\r=");
        if (key.empty() || !line.starts_with('=')) return "a name must be followed by = and a value";
        line.remove_prefix(1);
        std::string_view value;
        if (line.starts_with('"')) {
            const size_t end = line.find('"', 1);
            if (end == std::string_view::npos) return "a quotation mark is missing";
            value = line.substr(1, end - 1);
            line.remove_prefix(end + 1);
        } else {
            value = TakeWord(line);
        }
        parsed.values.emplace_back(key, value);
    }
    return nullptr;
}

}  // namespace

std::vector<LayoutLine> ParseLayout(std::string_view text, std::string_view file) {
    std::vector<LayoutLine> lines;
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        LayoutLine parsed = {.number = number};
        for (; !line.empty() && blanks.find(line[0]) != std::string_view::npos; line.remove_prefix(1)) {
            parsed.indent += line[0] == '\t' ? 4 : 1;
        }
        if (line.empty() || line.starts_with('#')) continue;
        if (line.starts_with('+')) {
            line.remove_prefix(1);
            parsed.adds = TakeWord(line);
            SkipBlanks(line);
        }
        parsed.name = TakeWord(line);
        if (const char* problem = ParseValues(line, parsed)) LogWarning(file, ':', number, ": ", problem);
        lines.push_back(std::move(parsed));
    }
    return lines;
}

}  // namespace engine
