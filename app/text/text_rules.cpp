#include "app/text/text_rules.h"

#include <algorithm>
#include <charconv>
#include <regex>

#include "engine/core/text.h"

namespace game {

namespace {

std::optional<int32_t> WholeNumber(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

bool IsMatch(std::string_view text, const std::regex& pattern) {
    return std::regex_match(text.begin(), text.end(), pattern);
}

struct Bracket {
    size_t at = std::string_view::npos;
    size_t size = 0;
};
// The first bracket of either width.
Bracket FirstBracket(std::string_view text, std::string_view wide, std::string_view narrow) {
    const size_t wide_at = text.find(wide);
    const size_t narrow_at = text.find(narrow);
    return wide_at < narrow_at ? Bracket{wide_at, wide.size()} : Bracket{narrow_at, narrow.size()};
}

}  // namespace

bool TextRules::IsValidPhoneNumber(std::string_view text) {
    static const std::regex pattern("1[3-9]\\d{9}");
    return IsMatch(text, pattern);
}

bool TextRules::IsIDNumber(std::string_view text) {
    // Region, date of birth, number, check digit.
    static const std::regex pattern(
        "\\d{6}(18|19|[23]\\d)\\d{2}(0[1-9]|1[0-2])([0-2][1-9]|10|20|30|31)\\d{3}[0-9Xx]");
    return IsMatch(text, pattern);
}

bool TextRules::CheckChannel(std::string_view channels, int32_t channel_id) {
    constexpr int32_t all = -1;
    if (channels.empty() || channels == "empty") return true;
    while (true) {
        const size_t comma = channels.find(',');
        const std::optional<int32_t> channel = WholeNumber(channels.substr(0, comma));
        if (channel == all || channel == channel_id) return true;
        if (comma == std::string_view::npos) return false;
        channels.remove_prefix(comma + 1);
    }
}

std::string TextRules::GetExclusiveEquipmentNameSimple(std::string_view name) {
    const Bracket open = FirstBracket(name, "（", "(");
    const Bracket close = FirstBracket(name, "）", ")");
    if (close.at == std::string_view::npos || open.at > close.at) return std::string(name);
    return engine::Concat(name.substr(0, open.at), name.substr(close.at + close.size));
}

std::optional<TextRules::SpecialBuff> TextRules::GetSpecialBuffDesc(std::string_view key_code,
                                                                    std::string_view source) {
    const std::string token = engine::Concat("#", key_code, "#");
    const size_t at = source.find(token);
    if (at == std::string_view::npos) return {};
    const std::string_view rest = source.substr(at + token.size());
    const size_t title = std::min(rest.find('#'), rest.size());
    return SpecialBuff{.target_value = WholeNumber(source.substr(0, at)).value_or(0),
                       .desc_key = std::string(rest.substr(0, title)),
                       .title_key = std::string(rest.substr(std::min(title + 1, rest.size())))};
}

}  // namespace game
