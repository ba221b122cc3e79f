/*
 * Cuts an id at its first underscore, so "show_arrow_2" gives "show".
 */
#include "config/managers/steps/step_tables.h"

namespace game {

// The result is a view into the text of id and must not outlive it.
std::optional<std::string_view> CommandWord(std::string_view id) {
    const size_t end = id.find('_');
    if (end == id.npos) return std::nullopt;
    return id.substr(0, end);
}

}  // namespace game
