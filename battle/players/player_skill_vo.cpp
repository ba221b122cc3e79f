/*
 * Binds a player's skill to its config rows, keeps its cooldown and works out the draws and prices
 * of some skills.
 */
#include "battle/players/player_skill_vo.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/loop/time_utils.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

using engine::Fixed;
using tolvi::FakeRandom;

PlayerSkillVO::PlayerSkillVO(int32_t skill_id, int32_t skill_level, bool is_break)
    : skill_id(skill_id), skill_level(skill_level), is_break(is_break) {
    // Without a skill both config pointers stay null and the type stays 0.
    if (IsNone()) return;
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    playerSkillConfigVO = heroes.GetPlayerSkillVOByID(skill_id);
    playerSkillLvUpVO = heroes.GetPlayerSkillLvUpVO(skill_id, skill_level, is_break);
    skill_type = FieldOf(playerSkillConfigVO, &PlayerSkillConfigVO::type);
}

void PlayerSkillVO::SetNextCanUseTime(Fixed skill_level_effect) {
    const int32_t cooldown = FieldOf(playerSkillLvUpVO, &PlayerSkillLvUpVO::cd);
    // With a cooldown of 300 and an effect of 0.5, 150 frames are spared: used in frame 1000, it
    // is ready in 1150.
    next_can_use_time_index =
        TimeUtils::GetCurrentTimeIndex() + cooldown - (cooldown * skill_level_effect).ToInt();
}

int32_t PlayerSkillVO::ZHAOBING_Utils(int32_t wave) {
    if (wave <= 10) return 0;
    if (wave > 30) return 2;
    // Waves 11 to 20 give 0 or 1, waves 21 to 30 give 1 or 2.
    const int32_t lower = wave <= 20 ? 0 : 1;
    return FakeRandom::IsInRandom0_100(50) ? lower : lower + 1;
}

int32_t PlayerSkillVO::XUNBAO_Utils() {
    const int32_t drawn = FakeRandom::Range(0, 100);
    if (drawn < 70) return 0;
    return drawn < 95 ? 1 : 2;
}

Fixed PlayerSkillVO::SHANG_YE_TOU_NAO_Utils(int32_t sell_gold, int32_t level, bool is_wake) {
    static constexpr Fixed asleep[] = {Fixed::Of("1.25"), Fixed::Of("1.2"), Fixed::Of("1.15")};
    static constexpr Fixed awake[] = {Fixed::Of("1.5"), Fixed::Of("1.4"), Fixed::Of("1.3")};
    // Levels outside 1 to 3 use the nearest row. An item of 200 gold at level 1 brings 300 when
    // awake and 250 otherwise.
    const int32_t row = std::clamp(level, 1, 3) - 1;
    return (is_wake ? awake : asleep)[row] * 100 * sell_gold / 100;
}

}  // namespace game
