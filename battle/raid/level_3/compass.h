#pragma once

#include <cstdint>

#include "engine/math/big_int.h"

namespace game {

// The compass that two rooms turn against each other: a wheel of twelve sectors, 30 degrees each. Some of
// them are the winning arc, which lies before the sector in which it ends.
struct CompassArc {
    static constexpr int32_t sectors = 12, sector = 30, circle = 360;

    int32_t start = 0;   // sector where it ends, 0 to 11
    int32_t length = 0;  // in sectors; with none, a single degree wins

    // With both of its ends.
    bool Holds(int32_t degrees) const;
    // How far its middle is from there: -179 to 180.
    int32_t From(int32_t degrees) const;

    // What the rounds against clones do to it, by the frames that they took.
    void Shrink(int32_t frames, int32_t frames_of_each);
    void Turn(int32_t frames, int32_t frames_of_each);
};

// Where the pointer stands after the damage of both rooms: the first one turns it back, the second one on.
int32_t TurnedPointer(int32_t degrees, const engine::BigInt& first, const engine::BigInt& second,
                      const engine::BigInt& damage_of_degree);

}  // namespace game
