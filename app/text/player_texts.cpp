#include "app/text/player_texts.h"

#include <cmath>
#include <iterator>

#include "app/text/text_of.h"
#include "config/constants/define.h"

namespace game {

std::string PlayerTexts::Level(int32_t level) {
    return TextOf("LEVEL_SHORT", {std::to_string(level)});
}

std::string PlayerTexts::Age(int32_t age) {
    constexpr int32_t not_told = -1, adult = 18;
    if (age == not_told) return TextOf("AGE_TIPS_02");
    return age >= adult ? std::to_string(age) + TextOf("AGE_TIPS_01") : TextOf("AGE_TIPS_04");
}

std::string PlayerTexts::Online(int32_t state) {
    static constexpr const char* states[] = {"SYSTEM_TIPS_210", "SYSTEM_TIPS_212", "SYSTEM_TIPS_211"};
    const bool is_known = state >= 0 && state < static_cast<int32_t>(std::size(states));
    return is_known ? TextOf(states[state]) : "";
}

std::string PlayerTexts::Distance(int32_t metres) {
    return std::to_string(metres) + TextOf("SYSTEM_TIPS_338");
}

std::string PlayerTexts::WinRatio(int64_t wins, int64_t battles) {
    const float ratio = battles > 0 ? static_cast<float>(wins) / static_cast<float>(battles) : 0;
    return std::to_string(std::lrint(ratio * 100)) + '%';  // halves go to the even neighbour
}

bool PlayerTexts::IsTold(const std::string& text) {
    return !text.empty() && text != DEFINE::EMPTY;
}

}  // namespace game
