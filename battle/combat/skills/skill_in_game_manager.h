#pragma once

#include <cstdint>
#include <string>

#include "base/singleton.h"
#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;

// The skills that are being cast.
class SkillInGameManager : public tolvi::WorldSingleton<SkillInGameManager> {
  public:
    void Init();
    void Update();
    void Clear();

    // At the custom target; -1: at the hero's own first one.
    bool AutoSpellSkill(BasicHero& owner, const std::string& skill_id, engine::Fixed damage_scale_value,
                        int32_t custom_target);
    void HandSpellSkill(BasicHero& owner, const std::string& skill_id, engine::Fixed damage_scale_value,
                        engine::FixedVec3 target_pos);
    // All casts of a hero that leaves.
    void StopSkill(int32_t hero_smid);
};

}  // namespace game
