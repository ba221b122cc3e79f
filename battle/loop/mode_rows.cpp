#include "battle/loop/mode_rows.h"

#include <algorithm>
#include <bit>

#include "battle/loop/mode_family.h"

namespace game {

// One file for each: battle/modes/rows.
namespace mode_rows {
extern const std::span<const ModeRow> pvp, angels, gve, endless, mgve, pve, tower, story, jskp, bsyz,
    prologue, raid, stone;
}

namespace {

struct Family {
    uint32_t bit;
    const std::span<const ModeRow>& rows;
};
constexpr Family families[] = {
    {ModeFamily::pvp, mode_rows::pvp},           {ModeFamily::angels, mode_rows::angels},
    {ModeFamily::gve, mode_rows::gve},           {ModeFamily::endless, mode_rows::endless},
    {ModeFamily::mgve, mode_rows::mgve},         {ModeFamily::pve, mode_rows::pve},
    {ModeFamily::tower, mode_rows::tower},       {ModeFamily::story, mode_rows::story},
    {ModeFamily::jskp, mode_rows::jskp},         {ModeFamily::bsyz, mode_rows::bsyz},
    {ModeFamily::prologue, mode_rows::prologue}, {ModeFamily::raid, mode_rows::raid},
    {ModeFamily::stone, mode_rows::stone},
};
static_assert(
    [] {
        for (size_t place = 0; place < std::size(families); ++place) {
            if (families[place].bit != 1u << place) return false;
        }
        return true;
    }(),
    "they stand in the order of their bits");

}  // namespace

const ModeRow* FindModeRow(GameMode mode) {
    const auto place = static_cast<size_t>(std::countr_zero(ModeFamily::Of(mode)));
    if (place >= std::size(families)) return nullptr;  // no battle
    const std::span<const ModeRow> rows = families[place].rows;
    const auto row =
        std::find_if(rows.begin(), rows.end(), [&](const ModeRow& one) { return one.mode == mode; });
    return row == rows.end() ? nullptr : &*row;
}

const ModeRow* FindModeRow(std::string_view name) {
    for (const Family& family : families) {
        const auto row = std::ranges::find(family.rows, name, &ModeRow::name);
        if (row != family.rows.end()) return &*row;
    }
    return nullptr;
}

const BattleParts* FindBattleParts(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    return row ? row->battle : nullptr;
}

const Settlement* FindSettlement(std::string_view state) {
    for (const Family& family : families) {
        for (const ModeRow& row : family.rows) {
            if (row.settlement.state == state) return &row.settlement;
        }
    }
    return nullptr;
}

}  // namespace game
