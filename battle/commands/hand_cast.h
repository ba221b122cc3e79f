#pragma once

#include <cstdint>

#include "battle/players/refusal.h"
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

namespace InGameShopManager {

// By hand, or by itself again (1).
Refusal SetUseHeroSkillType(int32_t session_id, int32_t hero_smid, int32_t use_skill_type);
// At a place of the battle, in hundredths.
Refusal HandUseSkill(int32_t session_id, int32_t hero_smid, int32_t x, int32_t y, int32_t z);
Refusal HandUseSkillToGround(int32_t session_id, int32_t hero_smid, int32_t ditai_index);

}  // namespace InGameShopManager

}  // namespace game
