#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the steps of tutorials, guides and dialogues have in common. Each table has words for what a step
// does, what it waits for and what ends it, and whoever plays it has a row for each word:
//
//     constexpr WordRow<bool(const StepValues& values)> tests[] = {
//         {"playlevel", [](const StepValues& values) { return ... }},
//     };
//     const auto* test = FindWord(tests, condition.condition_type);
//     return !test || test->act(condition.condition_value);
namespace game {

// What stands behind a word.
using StepValues = std::vector<std::string>;

template <class Function>
struct WordRow {
    std::string_view word;
    Function* act;
};

// Null for a word that isn't there.
template <class Row, size_t count>
const Row* FindWord(const Row (&rows)[count], std::string_view word) {
    const auto* row = std::ranges::find(rows, word, &Row::word);
    return row == std::end(rows) ? nullptr : row;
}

// Tables say "empty" for what has no name.
inline bool IsNamed(std::string_view text) {
    return !text.empty() && text != "empty";
}

// Nothing for what is no number, or isn't there.
std::optional<int32_t> NumberAt(const StepValues& values, size_t place);
// The values that are numbers.
std::vector<int32_t> NumbersOf(const StepValues& values);
std::string_view TextAt(const StepValues& values, size_t place);

// By "<", "<=", ">", ">=" or "=". Nothing when it's another word.
std::optional<bool> Compare(int64_t value, std::string_view how, int64_t with);

}  // namespace game
