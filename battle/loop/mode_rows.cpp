#include "battle/loop/mode_rows.h"

#include <algorithm>
#include <array>
#include <bit>

#include "battle/loop/mode_family.h"
#include "engine/core/error.h"

namespace game {

namespace {

using Families = std::array<ModeRows, 32>;

// In the order of their bits.
Families AllFamilies() {
    Families families;
    for (const ModeRows* rows : AllModeRows()) {
        ModeRows& family = families.at(std::countr_zero(ModeFamily::Of(rows->front().mode)));
        if (!family.empty())
            engine::Throw(engine::ErrorKind::Argument, "two files in battle/modes/rows have the same family");
        family = *rows;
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
