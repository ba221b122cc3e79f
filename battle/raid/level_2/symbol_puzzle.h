#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/math/random.h"

namespace game {

// An equation with three gaps, one for each room: x op y op z = r. Each room knows three values, one of which
// is right; others may be, too, with other values in the other gaps.
struct SymbolPuzzle {
    static constexpr int32_t rooms = 3;
    static constexpr int32_t plus = -1, minus = -2, times = -3, divide = -4, equals = -5;

    std::vector<int32_t> symbols;               // 7 of them; 0 is a gap. Empty without a puzzle
    std::vector<int32_t> gaps;                  // their places, by room
    std::vector<std::vector<int32_t>> choices;  // by room

    // The same in every room, whose generators stand at the same place. A hard one has all four operators,
    // which may be missing, too.
    static SymbolPuzzle GenerateSymbol(engine::SeededRandom& random, bool is_hard);
    // Times and divide come first. Divisions are cut, and by 0 they give 0.
    static int32_t SymbolCalculateWithPrecedence(int32_t x, int32_t op1, int32_t y, int32_t op2, int32_t z);
    // Whether the equation holds, with nothing missing.
    static bool CheckSymbol(const std::vector<int32_t>& symbols);

    // The first choice of each room that makes it right, with what some have answered already: by room. The
    // usual one where those have left no way.
    std::array<int32_t, rooms> Solve(const std::vector<int32_t>& answered) const;
};

}  // namespace game
