#include <algorithm>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/heroes/hero_config_manager.h"

// When a hero attacks, when it casts its skill, and what keeps it from both.
namespace game {

using engine::FixedVec3;

namespace {

constexpr int32_t semi_automatic = 2;  // kind of a skill: it aims, unless the player does

}  // namespace

void BasicHero::UpdateState() {
    if (IsState(HERO_STATE_INIT) || IsState(HERO_STATE_VERTIGO) || IsState(HERO_STATE_JUMP)) return;
    // Ice that came while it jumped has no state that ends it.
    if (freeze_target_id != 0 && !IsState(HERO_STATE_FREEZE) &&
        !ECSDataManager::Instance().soliderConfigDataDict.ContainsKey(freeze_target_id)) {
        freeze_target_id = 0;
    }
    if (TimeUtils::GetCurrentTimeIndex() < vertigo_finish_time || freeze_target_id != 0) return;
    silence_finish_time = std::max(0, silence_finish_time.Get() - 1);  // triggers may silence for -1 frames
    if (CanUseSkill() && UseSkill()) return;
    if (!CanAttack() || !IsState(HERO_STATE_STAND)) return;
    const int32_t target = firstAttackEnemyTarget();
    FixedVec3 pos;
    if (ECSDataManager::Instance().GetEcsDataPos(target, pos)) SetState(HERO_STATE_ATTACK);
}

// Answers whether the hero has something to do with its skill, if only to wait for it: it won't attack then.
bool BasicHero::UseSkill() {
    if (first_skill_type == semi_automatic) {
        const int32_t target = firstSkillEnemyTarget();
        if (target == -1) return true;
        FixedVec3 pos;
        if (hand_skill_target_pos == FixedVec3() && ECSDataManager::Instance().GetEcsDataPos(target, pos)) {
            hand_skill_target_pos = pos;
        }
        SetState(HERO_STATE_SKILL, {false, GetSkillID(), hand_skill_target_pos});
        return true;
    }
    if (!is_auto_use_skill) {
        if (hand_skill_target_pos == FixedVec3()) return false;
        SetState(HERO_STATE_SKILL, {false, GetSkillID(), hand_skill_target_pos});
        hand_skill_target_pos = {};
        return true;
    }
    if (HasSkillRange() && firstSkillEnemyTarget() == -1) return false;
    if (IsState(HERO_STATE_STAND)) SetState(HERO_STATE_SKILL, {true, GetSkillID()});
    return true;
}

bool BasicHero::CanUseSkill() const {
    return FieldOf(heroConfigData, &HeroDataVO::is_spell) > 0 && GetSkillID() != "empty" &&
           TimeUtils::GetCurrentTimeIndex() - last_skill_index_time >= skill_speed &&
           current_mp() >= skill_cost_mp && silence_finish_time == 0;
}

bool BasicHero::CanAttack() const {
    return HasAttackRange() && TimeUtils::GetCurrentTimeIndex() - last_attack_index_time >= attack_speed &&
           firstAttackEnemyTarget() != -1;
}

bool BasicHero::HandUseSkill(FixedVec3 target_pos) {
    if (is_auto_use_skill) return false;
    if (first_skill_type == semi_automatic || !CanUseSkill()) {
        hand_skill_target_pos = target_pos;
        return true;
    }
    const bool wants_last = target_pos.x == 0 && target_pos.z == 0;
    hand_skill_target_pos = wants_last ? record_hand_skill_target_pos.Get() : target_pos;
    record_hand_skill_target_pos = hand_skill_target_pos;
    return true;
}

// A second stun does not make the first one longer.
void BasicHero::HeroBeVertigo(int32_t vertigo_time) {
    if (IsState(HERO_STATE_VERTIGO)) return;
    vertigo_finish_time = TimeUtils::GetCurrentTimeIndex() + vertigo_time;
    SetState(HERO_STATE_VERTIGO);
}

void BasicHero::HeroBeFreeze(int32_t freezing_enemy) {
    if (IsState(HERO_STATE_FREEZE)) return;
    freeze_target_id = freezing_enemy;
    SetState(HERO_STATE_FREEZE);
}

void BasicHero::HeroBeSilence(int32_t silence_time) {
    silence_finish_time = silence_time;
    if (BattleSettingManager::Instance().GetIsHasEffect()) {
        Show(EVENT_DEFINE::EFFECT_SINGLE_HERO_SILENCE, SMID());
    }
}

}  // namespace game
