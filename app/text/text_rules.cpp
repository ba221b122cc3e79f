#include "app/text/text_rules.h"

#include <algorithm>
#include <regex>

#include "base/serialization/base64_utils.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"

namespace game {

namespace {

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

std::string_view TextRules::WhyNoPhoneNumber(std::string_view text) {
    if (text.empty()) return "SYSTEM_TIPS_186";
    return IsValidPhoneNumber(text) ? "" : "CASE_TIPS_5";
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
        int32_t channel = 0;
        const bool is_one = engine::ParseNumber(channels.substr(0, comma), channel);
        if (is_one && (channel == all || channel == channel_id)) return true;
        if (comma == std::string_view::npos) return false;
        channels.remove_prefix(comma + 1);
    }
}

std::string TextRules::Base64Decode(std::string_view text) {
    std::string decoded;
    engine::Guard("Base64", [&] { tolvi::Base64Utils::Decode(engine::AsBytes(text), decoded); });
    return decoded;
}

std::string TextRules::GetExclusiveEquipmentNameSimple(std::string_view name) {
    const Bracket open = FirstBracket(name, "（", "(");
    const Bracket close = FirstBracket(name, "）", ")");
    if (close.at == std::string_view::npos || open.at > close.at) return std::string(name);
    return engine::Concat(name.substr(0, open.at), name.substr(close.at + close.size));
}

std::string_view TextRules::GetSuitNameSimple(std::string_view name) {
    size_t at = 0;
    for (int characters = 0; at < name.size(); ++at) {
        const bool begins_one = (static_cast<uint8_t>(name[at]) & 0xc0) != 0x80;
        if (begins_one && ++characters > 2) break;
    }
    return name.substr(at);
}

std::string TextRules::PetSubSuitNameStr(std::string_view name) {
    std::string plain(name);
    for (const std::string_view part : {"八", "九", "品", "|"}) {
        for (size_t at = plain.find(part); at != std::string::npos; at = plain.find(part, at))
            plain.erase(at, part.size());
    }
    return plain;
}

std::optional<TextRules::SpecialBuff> TextRules::GetSpecialBuffDesc(std::string_view key_code,
                                                                    std::string_view source) {
    const std::string token = engine::Concat("#", key_code, "#");
    const size_t at = source.find(token);
    if (at == std::string_view::npos) return {};
    const std::string_view rest = source.substr(at + token.size());
    const size_t title = std::min(rest.find('#'), rest.size());
    SpecialBuff buff{.desc_key = std::string(rest.substr(0, title)),
                     .title_key = std::string(rest.substr(std::min(title + 1, rest.size())))};
    engine::ParseNumber(source.substr(0, at), buff.target_value);
    return buff;
}

}  // namespace game
