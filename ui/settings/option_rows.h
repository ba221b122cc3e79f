#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/services/setting_manager.h"

namespace game {

// In the order of the tabs.
enum class OptionPage { Basic, Sound, Fighting, Credits, Privacy };
enum class OptionPlace { Hall, Battle };

struct OptionChoice {
    int32_t value;
    std::string_view text;  // a key, as all texts of a row
};

// A line in the windows of settings, in the hall and in battles: what the player may choose, or a way to
// more. All of them stand in the source file.
struct OptionRow {
    std::string_view name;
    uint32_t hall = 0;  // the pages there that have it: On(OptionPage)
    uint32_t battle = 0;
    Option option = Option::Count;               // none: the row leads somewhere
    std::span<const OptionChoice> choices = {};  // none: it's on or off
    std::string_view note = {};                  // what that means, where the name isn't enough
    std::optional<Volume> volume = {};           // how loud it is while it's on
    std::string_view question = {};              // asked before it's switched on
    bool is_fixed_in_battle = false;             // only shown there
    uint32_t modes = ~0u;                        // of ModeFamily
    void (*open)() = nullptr;
    std::string (*state)() = nullptr;  // of what it leads to, in words

    static constexpr uint32_t On(OptionPage page) { return 1u << static_cast<uint32_t>(page); }
};

std::span<const OptionRow> OptionRows();
// Those of a page. In a battle, of its mode.
std::vector<const OptionRow*> OptionsOn(OptionPage page, OptionPlace place);

}  // namespace game
