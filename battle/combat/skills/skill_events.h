#pragma once

#include <memory>

#include "battle/combat/skills/spell_skill_vo.h"

namespace game {

// The event of this kind for a row of a timeline; null for a kind that does nothing.
std::unique_ptr<FSkillEventInstance> MakeSkillEvent(int32_t type, SpellSkillVO& owner,
                                                    const SkillConfigActionVO& config);

}  // namespace game
