#include "tools/local_server/names.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "engine/core/utf8.h"
#include "tools/local_server/people.h"
#include "tools/local_server/players.h"
#include "tools/local_server/settings/refusals.h"

namespace game {

namespace {

// Signs that nobody sees, or that look like nothing: with them two would seem to have the same name.
bool IsInvisible(char32_t sign) {
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x80, 0xA0},     {0xAD, 0xAD},      {0x34F, 0x34F},   {0x61C, 0x61C},   {0x115F, 0x1160},
        {0x17B4, 0x17B5}, {0x180B, 0x180F},  {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F},
        {0x2800, 0x2800}, {0x3164, 0x3164},  {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0},
        {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(
        ranges, [sign](const auto& range) { return sign >= range.first && sign <= range.second; });
}

std::string Visible(std::string_view text) {
    std::string visible;
    while (!text.empty()) {
        std::string_view rest = text;
        if (!IsInvisible(engine::TakeCharacter(rest))) visible += text.substr(0, text.size() - rest.size());
        text = rest;
    }
    return visible;
}

}  // namespace

std::string NameIn(std::string_view written, size_t longest) {
    constexpr size_t of_a_sign = 4, around = 100;  // bytes
    if (written.size() > longest * of_a_sign + around || !engine::IsUtf8(written)) return {};
    const std::string visible = Visible(written);
    written = visible;
    constexpr std::string_view blanks = " \t\r\n", wide_blank = "\u3000";
    for (size_t before = written.size() + 1; before != written.size();) {
        before = written.size();
        written.remove_prefix(std::min(written.find_first_not_of(blanks), before));
        written = written.substr(0, written.find_last_not_of(blanks) + 1);
        if (written.starts_with(wide_blank)) written.remove_prefix(wide_blank.size());
        if (written.ends_with(wide_blank)) written.remove_suffix(wide_blank.size());
    }
    const bool can_be_typed = std::ranges::none_of(
        written, [](char sign) { return static_cast<uint8_t>(sign) < 0x20 || sign == 0x7F; });
    return can_be_typed && engine::Utf16Units(written) <= longest ? std::string(written) : std::string();
}

bool HasInName(std::string_view name, std::string_view part) {
    const auto lower = [](char letter) {
        return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
    };
    const auto same = [lower](char a, char b) { return lower(a) == lower(b); };
    return !part.empty() &&
           std::search(name.begin(), name.end(), part.begin(), part.end(), same) != name.end();
}

Refused WhyNotCalled(const Players& players, const std::string& name) {
    if (name.empty()) return refused::BadName;
    const bool is_taken =
        std::ranges::any_of(People(), [&](const Person& one) { return one.player.character.name == name; }) ||
        std::ranges::any_of(players.Ids(),
                            [&](int32_t id) { return players.Find(id)->character.name == name; });
    return is_taken ? refused::NameIsTaken : Refused::No;
}

}  // namespace game
