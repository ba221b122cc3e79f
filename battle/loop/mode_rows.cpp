#include "battle/loop/mode_rows.h"

#include <algorithm>
#include <array>
#include <bit>

#include "battle/commands/command_tables.h"
#include "battle/loop/mode_family.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace game {

namespace {

// The bits above those of the families are MoreCommands.
using Families = std::array<ModeRows, std::countr_zero(MoreCommands::gve_train)>;

// In the order of their bits.
Families AllFamilies() {
    Families families;
    for (const ModeRows* rows : AllModeRows()) {
        for (const ModeRow& row : *rows) {
            const auto place = static_cast<size_t>(std::countr_zero(ModeFamily::Of(row.mode)));
            if (place >= families.size()) {
                engine::Throw(
                    engine::ErrorKind::Argument,
                    engine::Concat("the mode ", row.name,
                                   " needs a family in ModeFamily::Of, with a bit below MoreCommands"));
            }
            ModeRows& family = families[place];
            if (!family.empty() && family.data() != rows->data()) {
                engine::Throw(engine::ErrorKind::Argument,
                              engine::Concat("the modes ", family.front().name, " and ", row.name,
                                             " have one family, but two files in battle/modes/rows"));
            }
            family = *rows;
        }
    }
    return families;
}

}  // namespace

const ModeRow* FindModeRow(GameMode mode) {
    static const Families families = AllFamilies();
    const auto place = static_cast<size_t>(std::countr_zero(ModeFamily::Of(mode)));
    if (place >= families.size()) return nullptr;  // no battle
    const auto row = std::ranges::find(families[place], mode, &ModeRow::mode);
    return row == families[place].end() ? nullptr : &*row;
}

const ModeRow* FindModeRow(std::string_view name) {
    for (const ModeRows* family : AllModeRows()) {
        const auto row = std::ranges::find(*family, name, &ModeRow::name);
        if (row != family->end()) return &*row;
    }
    return nullptr;
}

const BattleParts* FindBattleParts(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    return row ? row->battle : nullptr;
}

const Settlement* FindSettlement(std::string_view state) {
    for (const ModeRows* family : AllModeRows()) {
        for (const ModeRow& row : *family) {
            if (row.settlement.state == state) return &row.settlement;
        }
    }
    return nullptr;
}

}  // namespace game
