#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "base/fixed_array.h"
#include "engine/math/vector.h"
#include "ui/battle/units/figure_motion.h"

namespace game {

class BattleField;
struct UnitRules;

// Somebody who walks on the field: an enemy or a summon, as it is seen. Places are metres of the view; what
// has to do with its way counts in lengths of the battle.
struct Unit {
    int32_t smid = 0;
    const UnitRules* rules = nullptr;
    int figure = 0;
    int32_t type = 0;  // EnemyType; 0 for a summon
    float size = 1;
    float shadow_size = 1;
    bool is_black = false;

    int32_t once_path = -1;
    int32_t loop_path = -1;
    float walked = 0;
    bool is_in_loop = false;

    engine::Vec3 place;
    engine::Vec3 forward = {0, 0, 1};

    Clip clip = Clip::Idle;
    float clip_seconds = 0;  // since it began, as fast as it plays
    float clip_speed = 1;
    float left = -1;  // seconds until it goes, once the battle has no such unit any more; below 0: it has
};

// What the battle says of a unit now.
struct UnitMotion {
    engine::Vec3 place;
    engine::Vec3 forward;
    float walked = 0;
    float speed = 0;  // hundredths of a length a second
    bool is_in_loop = false;
    bool is_held = false;   // its way stands still: stunned, for example
    int32_t state = 0;      // ECSDataManager::SOLIDER_GRAPH_STATE_...
    engine::Vec3 looks_at;  // in a state that has something to look at
};

// One kind of units: what differs between modes is here, and nowhere else. A new mode is a row in the source
// file.
struct UnitRules {
    tolvi::FixedArray<int32_t> (*ids)();
    // What stays the same for its whole life, where it stands, and what it does. False when it has just left.
    bool (*meet)(int32_t smid, Unit& unit);
    bool (*read)(int32_t smid, UnitMotion& motion);
    void (*walk)(const BattleField& field, const UnitMotion& motion, float seconds, Unit& unit);
    std::span<const Clip> clips;  // by the number that the battle has for each
};

std::span<const UnitRules> AllUnitRules();

}  // namespace game
