#pragma once

#include <cstdint>
#include <string>

#include "engine/math/fixed_vector.h"

namespace game {

struct BulletConfigVO;

// What a hero does again and again by itself. Each emitter is removed by the id of its owner; several may
// have the same one.
struct EmitterStart {
    int32_t owner_smid = 0;
    int32_t hero_smid = 0;
    engine::FixedVec3 start_pos;
    int32_t interval = 0;  // frames between two shots, less one
    int32_t target_count = 0;
    int32_t shot_type = 0;  // 0: all at the first target
};

class BulletEmitterManager {
  public:
    // Until that frame; -1 for ever.
    void AddBulletTimeEmitter(const EmitterStart& start, int32_t skill_damage_id,
                              const BulletConfigVO* bullet, int32_t dead_time);
    void AddBulletCountEmitter(const EmitterStart& start, int32_t skill_damage_id,
                               const BulletConfigVO* bullet, int32_t bullet_count);
    void RemoveEmitter(int32_t smid);
};

class SkillEmitterManager {
  public:
    void AddSkillTimeEmitter(const EmitterStart& start, const std::string& skill_id, int32_t dead_time);
    void AddSkillCountEmitter(const EmitterStart& start, const std::string& skill_id, int32_t skill_count);
    void RemoveEmitter(int32_t smid);
};

}  // namespace game
