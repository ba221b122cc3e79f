#pragma once

#include <cstdint>
#include <span>

#include "base/fixed_array.h"
#include "engine/math/vector.h"
#include "ui/battle/units/gpu_skinning_animation.h"

namespace game {

class BattleField;
class SoldierSystem;
struct UnitRules;

// A unit that walks on the field, an enemy or a summon, as it is seen. Places are metres of the view; numbers
// about its way count in lengths of the battle.
struct Unit {
    int32_t smid = 0;
    const UnitRules* rules = nullptr;
    int figure = 0;
    int32_t type = 0;       // EnemyType; 0 for a summon
    bool is_enemy = false;  // else a hero has summoned it
    float size = 1;
    float usual_size = 1;  // some grow or shrink
    float shadow_size = 1;
    bool is_black = false;
    bool is_soul = false;   // of a pet
    bool is_thing = false;  // stands on the way until it's broken, or around a frozen hero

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

// What all units need in a frame.
struct UnitStep {
    const BattleField& field;
    SoldierSystem* soldiers;  // of the mode; null without one
    float seconds;
    float game_speed;
    float closing;  // the part of the gap to where it should be that a unit closes in this time
    bool is_exact;  // shows units exactly where the battle has them, as a tutorial points at one
};

// The functions for one kind of units, which all modes share. A new kind is a row in the source file.
struct UnitRules {
    tolvi::FixedArray<int32_t> (*ids)(const UnitStep& step);
    // Fills in a new unit: what never changes, its place, and what it does. False when it has just left.
    bool (*meet)(const UnitStep& step, Unit& unit);
    // Moves the unit to where the battle has it now, or a little behind. One that has just left stays where
    // it is.
    void (*move)(const UnitStep& step, Unit& unit);
    std::span<const Clip> clips;  // by the number that the battle has for each
};

std::span<const UnitRules> AllUnitRules();
UnitStep BeginUnitStep(float seconds);
// Puts the unit in its place without letting it walk there.
void PutInPlace(const UnitStep& step, Unit& unit);

}  // namespace game
