#pragma once

#include <cstdint>
#include <string>

#include "battle/units/unit_records.h"

namespace game {

// For whoever shows an effect on a unit.
struct PlayEffectStruct {
    std::string effect_prefab_path;
    int32_t effect_target_type = 0;
    int32_t effect_duration = 0;  // frames; -1 for ever
    int32_t target_smid = 0;
    bool follow = false;
    UnitTransform transform;
};

}  // namespace game
