#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/services/setting_manager.h"

namespace game {

// Pages in the order of their tabs.
enum class OptionPage { Basic, Sound, Fighting, Credits, Privacy };
enum class OptionPlace { Hall, Battle };

struct OptionChoice {
    int32_t value;
    std::string_view text;  // a key, as all texts of a row
};

// A line in the windows of settings, in the hall and in battles: an option, or a button that opens more. All
// of them are in the source file.
struct OptionRow {
    std::string_view name;
    uint32_t hall = 0;  // the pages there that have it: On(OptionPage)
    uint32_t battle = 0;
    Option option = Option::Count;               // none: the row leads somewhere
    std::span<const OptionChoice> choices = {};  // none: it's on or off
    std::string_view note = {};                  // explains the option, if its name doesn't
    std::optional<Volume> volume = {};           // how loud it is while it's on
    std::string_view question = {};              // asked before it's switched on
    bool is_fixed_in_battle = false;             // only shown there
    uint32_t modes = ~0u;                        // of ModeFamily
    void (*open)() = nullptr;
    std::string (*state)() = nullptr;  // of what it leads to, in words

    static constexpr uint32_t On(OptionPage page) { return 1u << static_cast<uint32_t>(page); }
};

std::span<const OptionRow> OptionRows();
// The rows of a page; in a battle only those for its mode.
std::vector<const OptionRow*> OptionsOn(OptionPage page, OptionPlace place);

}  // namespace game
