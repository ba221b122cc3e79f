#include "tools/local_server/names.h"

#include <algorithm>

#include "engine/core/utf8.h"
#include "tools/local_server/people.h"
#include "tools/local_server/players.h"
#include "tools/local_server/settings/refusals.h"

namespace game {

std::string NameIn(std::string_view written, size_t longest) {
    constexpr std::string_view blanks = " \t\r\n", wide_blank = "\u3000";
    for (size_t before = written.size() + 1; before != written.size();) {
        before = written.size();
        written.remove_prefix(std::min(written.find_first_not_of(blanks), before));
        written = written.substr(0, written.find_last_not_of(blanks) + 1);
        if (written.starts_with(wide_blank)) written.remove_prefix(wide_blank.size());
        if (written.ends_with(wide_blank)) written.remove_suffix(wide_blank.size());
    }
    const bool can_be_typed = engine::IsUtf8(written) && std::ranges::none_of(written, [](char sign) {
                                  return static_cast<uint8_t>(sign) < 0x20 || sign == 0x7F;
                              });
    return can_be_typed && engine::Utf16Units(written) <= longest ? std::string(written) : std::string();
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
