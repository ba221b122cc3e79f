#include "battle/combat/soldiers/summon_hits.h"

#include <vector>

#include "base/fake_random.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec3;
using Utils = AttackCommondUtils;

namespace {

// -1 without the skill.
int32_t MoreTargets(const SummonSoliderData& data) {
    constexpr int32_t shoots_at_several = 2;
    int32_t count = -1;
    for (const int32_t id : data.skill_id) {
        const SummonSkillVO* skill = RowAt(EnemyConfigManager::Instance().GetSummonSkillConfig(), id);
        if (skill && skill->type == shoots_at_several) count = ItemAt(skill->args, 0).ToInt();
    }
    return count;
}

}  // namespace

void ActionAttackTarget(const SummonSoliderConfigComponent& config, const SummonSoliderData& data) {
    const bool is_critical = tolvi::FakeRandom::IsInRandom0_100(data.critical_percent * 100);
    const SummonSoliderConfigData& kind = *config.config;
    AttackCommond hit{.target_smid = data.attack_target_smid,
                      .damage = data.damage,
                      .type_value = Utils::ACTION_TYPE::NORMAL | Utils::TYPE::SUMMON,
                      .attacker_session_id = config.owner_session_id,
                      .hero_smid = config.summon_hero_smid,
                      .hero_level = config.hero_level,
                      .summon_smid = data.smid,
                      .hit_sound_fx = kind.attack_hit_sfx};
    if (is_critical) hit.damage = hit.damage * (data.critical_damage_percentage * 100).ToInt() / 100;
    hit.type_value |= kind.is_near_attack_mode ? Utils::ACTION_MODE::NEAR : Utils::ACTION_MODE::FAR;
    Utils::SetCritical(hit.type_value, is_critical);

    AttackCommondSystem& attacks = AttackCommondSystem::Instance();
    if (kind.is_near_attack_mode) return attacks.DoAttack(attacks.CreateAttackCommond(hit).bucket_id);

    const ECSDataManager& units = ECSDataManager::Instance();
    FixedVec3 from;
    if (!units.GetEcsDataPos(data.smid, from)) return;
    from.y = kind.bullet_offset_y;
    const BulletConfigVO* bullet = HeroConfigManager::Instance().GetBulletDataByID(kind.bullet_id);
    // It flies to where one enemy stands; that is also the one it hits, but for an attack whose target has
    // changed meanwhile.
    const auto shoot = [&](int32_t target, int32_t seen_target) {
        FixedVec3 to;
        if (!units.GetEcsDataPos(seen_target, to)) return;
        hit.target_smid = target;
        to.y = 1;
        BulletInGameSystemManager::Instance().BulletDoAttack(false, hit.hero_smid, target, bullet, from, to,
                                                             attacks.CreateAttackCommond(hit).bucket_id);
    };
    const int32_t more = MoreTargets(data);
    if (more <= 0) return shoot(data.attack_target_smid, data.move_target_smid);
    const engine::Shared<BasicHero> hero =
        BasicHeroManager::Instance().GetHero(config.fellow_hero_target_smid);
    if (!hero) return;
    int32_t left = more + 1;
    for (const int32_t enemy : hero->attack_enemy_targets) {
        if (left-- == 0) return;
        shoot(enemy, enemy);
    }
}

}  // namespace game
