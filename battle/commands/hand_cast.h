#pragma once

#include <cstdint>

#include "config/records/heroes.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// Skills that the player aims at a hero or a pad, and nobody casts for him.
struct SkillRangeType {
    static constexpr int32_t HERO = 4;
    static constexpr int32_t PAD = 6;
};
inline bool IsForHeroOrPad(const SkillDataVO& skill) {
    return skill.range_type >= SkillRangeType::HERO && skill.range_type <= SkillRangeType::PAD;
}

// Where the hero's skill is aimed now: at a pad, or at the hero who stands there (-1: nobody).
void RememberAim(PlayerInGameVO& player, const BasicHero& caster, int32_t ditai_index, int32_t target_smid);

}  // namespace game
