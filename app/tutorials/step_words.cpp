#include "app/tutorials/step_words.h"

#include "engine/core/text.h"

namespace game {

std::optional<int32_t> NumberAt(const StepValues& values, size_t place) {
    int32_t number = 0;
    if (place >= values.size() || !engine::ParseNumber(values[place], number)) return std::nullopt;
    return number;
}

std::vector<int32_t> NumbersOf(const StepValues& values) {
    std::vector<int32_t> numbers;
    for (size_t place = 0; place < values.size(); ++place) {
        if (const std::optional<int32_t> number = NumberAt(values, place)) numbers.push_back(*number);
    }
    return numbers;
}

std::string_view TextAt(const StepValues& values, size_t place) {
    return place < values.size() ? std::string_view(values[place]) : std::string_view();
}

std::optional<bool> Compare(int64_t value, std::string_view how, int64_t with) {
    if (how == "<") return value < with;
    if (how == "<=") return value <= with;
    if (how == ">") return value > with;
    if (how == ">=") return value >= with;
    if (how == "=") return value == with;
    return std::nullopt;
}

}  // namespace game
