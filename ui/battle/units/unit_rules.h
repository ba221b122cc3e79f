#pragma once

#include <cstdint>
#include <span>

#include "base/fixed_array.h"
#include "engine/math/vector.h"
#include "ui/battle/units/figure_motion.h"

namespace game {

class BattleField;
class SoldierSystem;
struct UnitRules;

// Somebody who walks on the field: an enemy or a summon, as it is seen. Places are metres of the view; what
// has to do with its way counts in lengths of the battle.
struct Unit {
    int32_t smid = 0;
    const UnitRules* rules = nullptr;
    int figure = 0;
    int32_t type = 0;  // EnemyType; 0 for a summon
    float size = 1;
    float usual_size = 1;  // some grow or shrink
    float shadow_size = 1;
    bool is_black = false;
    bool is_soul = false;  // of a pet

    int32_t once_path = -1;
    int32_t loop_path = -1;
    float once_length = 0;
    float loop_length = 0;
    float walked = 0;
    bool is_in_loop = false;
    float moved = 0;  // seconds of the jump or the fall that it is in

    engine::Vec3 place;
    engine::Vec3 forward = {0, 0, 1};

    Clip clip = Clip::Idle;
    float clip_seconds = 0;  // since it began, as fast as it plays
    float clip_speed = 1;
    Clip gesture = Clip::Idle;  // in between, whatever else it does
    float gesture_seconds = 0;  // since it began
    float gesture_left = 0;
    float flash = 0;       // seconds: it was hit just now
    bool is_there = true;  // the battle has named it in this frame
    float left = -1;  // seconds until it goes, once the battle has no such unit any more; below 0: it has
};

// What all units need to know in a frame.
struct UnitStep {
    const BattleField& field;
    SoldierSystem* soldiers;  // of the mode; null without one
    float seconds;
    float game_speed;
    float closing;  // the part of the gap to where it should be that a unit closes in this time
    bool is_exact;  // who walks is where the battle has him: a lesson points at him
};

// One kind of units, for all modes. A new kind is a row in the source file.
struct UnitRules {
    tolvi::FixedArray<int32_t> (*ids)(const UnitStep& step);
    // What stays the same for its whole life, where it stands, and what it does. False when it has just left.
    bool (*meet)(const UnitStep& step, Unit& unit);
    // To where the battle has it now, or a little behind. Who has just left stays where he is.
    void (*move)(const UnitStep& step, Unit& unit);
    std::span<const Clip> clips;  // by the number that the battle has for each
};

std::span<const UnitRules> AllUnitRules();
UnitStep BeginUnitStep(float seconds);
// At once, without walking there.
void PutInPlace(const UnitStep& step, Unit& unit);

}  // namespace game
