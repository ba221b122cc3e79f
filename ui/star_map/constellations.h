#pragma once

#include <cstdint>
#include <span>

#include "engine/math/vector.h"

namespace game {

// The parts of the star map, numbered like the types of talents in the table.
enum class StarMapType : int32_t {
    Null,  // all of it
    EndlessBook,
    ResourceLeft,
    ResourceRight,
    ResourceDown,
    HeroBattle,
    HeroAttribute,
};
inline constexpr int32_t star_map_parts = 6;

// Where the stars of a part lie, in the order of the table, and which of them are joined by lines.
struct Constellation {
    struct Way {
        uint8_t from, to;
    };
    std::span<const engine::Vec2> stars;  // points from the middle, y down
    std::span<const Way> ways;            // the first one is number 1 in the table

    static Constellation Of(StarMapType type);
};

}  // namespace game
