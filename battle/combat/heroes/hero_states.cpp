#include "battle/combat/heroes/hero_states.h"

#include <algorithm>
#include <utility>

#include "base/fake_random.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/triggers/player_trigger_dispatch.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec3;

namespace {

constexpr FixedVec3 up{0, 1, 0};
constexpr Fixed skill_damage_scale = 1;

// A normal attack of the hero. Whether it is critical is drawn before its damage is worked out.
AttackCommond& MakeNormalHit(const BasicHero& hero, int32_t target_smid) {
    using Utils = AttackCommondUtils;
    const int32_t kind = Utils::ACTION_TYPE::NORMAL | hero.DamageKind();
    const Fixed chance = hero.GetCriticalRate(kind) * 100;
    const bool is_critical = tolvi::FakeRandom::IsInRandom0_100(chance);
    int32_t type_value = kind | (hero.is_near_attack() ? Utils::ACTION_MODE::NEAR : Utils::ACTION_MODE::FAR);
    Utils::SetCritical(type_value, is_critical);
    return AttackCommondSystem::Instance().CreateAttackCommond(
        {.target_smid = target_smid,
         .damage = hero.GetNormalAttackDamage(is_critical),
         .type_value = type_value,
         .attacker_session_id = hero.player_session_id,
         .hero_smid = hero.SMID(),
         .hero_level = hero.level,
         .hit_sound_fx = hero.heroAttackHitSfx});
}

void Shoot(const BasicHero& hero, int32_t target_smid, FixedVec3 target_pos, int32_t bucket_id) {
    const BulletConfigVO* bullet = HeroConfigManager::Instance().GetBulletDataByID(hero.bullet_id);
    BulletInGameSystemManager::Instance().BulletDoAttack(true, hero.SMID(), target_smid, bullet,
                                                         hero.hero_pos + up, target_pos + up, bucket_id);
}

}  // namespace

void HeroStateAttack::Init() {
    target_smid_ = hero.firstAttackEnemyTarget();
    ECSDataManager::Instance().GetEcsDataPos(target_smid_, target_pos_);
}

void HeroStateAttack::Enter() {
    start_attack_index_ = TimeUtils::GetCurrentTimeIndex();
    hero.last_attack_index_time = start_attack_index_;
    hero.SetForward(target_pos_);
    // The tables tell of an attack that takes a second.
    const Fixed seconds = Fixed(hero.attack_speed.Get()) / BATTLE_DEFINE::FRAME_RATE;
    const int32_t slowest = FieldOf(hero.heroConfigData, &HeroDataVO::damage_frame);
    damage_frame_ = std::min((seconds * slowest).ToInt(), slowest);
    finish_frame_ = (seconds * FieldOf(hero.heroConfigData, &HeroDataVO::attack_duration)).ToInt();
    hero.PlayAnimation("attack", 1 / seconds + Fixed::Of("0.3"));
}

void HeroStateAttack::Update() {
    const int32_t frames = TimeUtils::GetCurrentTimeIndex() - start_attack_index_;
    if (frames == damage_frame_) Attack();
    if (frames >= finish_frame_) hero.SetState(BasicHero::HERO_STATE_STAND);
}

void HeroStateAttack::Attack() const {
    hero.PlaySound(BasicHero::Sound::ATTACK);
    const AttackCommond& hit = MakeNormalHit(hero, target_smid_);
    const BigInt damage = hit.damage;
    if (hero.is_near_attack()) {
        AttackCommondSystem::Instance().DoAttack(hit.bucket_id);
    } else if (hero.bullet_id == "empty") {
        return AttackCommondSystem::Instance().ReturnCommond(hit.bucket_id);
    } else {
        Shoot(hero, target_smid_, target_pos_, hit.bucket_id);
    }
    ++hero.attack_count;
    if (hero.playerTriggerDispatch) {
        hero.playerTriggerDispatch->DoHeroOnDoAttack(hero.SMID(), damage, target_smid_);
    }
    if (!hero.is_near_attack()) ShootOthers();
}

// Shots at further enemies count for no trigger.
void HeroStateAttack::ShootOthers() const {
    Fixed more_shots;
    BuffManagerV2::Instance().GetBuffValue(hero.SMID(), TriggerBuffType::xuanyuangong, more_shots);
    int32_t left = more_shots.ToInt();
    if (left <= 0) return;
    const ECSDataManager& units = ECSDataManager::Instance();
    for (const int32_t enemy : hero.attack_enemy_targets) {
        FixedVec3 pos;
        if (enemy == target_smid_ || !units.soliderConfigDataDict.ContainsKey(enemy)) continue;
        if (!units.GetEcsDataPos(enemy, pos)) continue;
        Shoot(hero, enemy, pos, MakeNormalHit(hero, enemy).bucket_id);
        if (--left == 0) return;
    }
}

void HeroStateSkill::InitWith(const tolvi::StateData& skill) {
    skill_spell_scuess_ = false;  // nobody would end the state after a cast that fails
    const auto skill_id = skill.Get<std::string_view>(1);
    if (skill.Get<bool>(0)) {
        skill_spell_scuess_ = CastByItself(skill_id);
        return;
    }
    const auto aim = skill.Get<FixedVec3>(2);
    hero.SetForward(aim);
    SkillInGameManager::Instance().HandSpellSkill(hero, skill_id, skill_damage_scale, aim);
    skill_spell_scuess_ = true;
}

bool HeroStateSkill::CastByItself(std::string_view skill_id) const {
    const int32_t target = hero.firstSkillEnemyTarget();
    FixedVec3 pos;
    if (target != -1 && ECSDataManager::Instance().GetEcsDataPos(target, pos)) hero.SetForward(pos);
    if (target == -1 && hero.HasSkillRange()) return false;
    const bool has_begun =
        SkillInGameManager::Instance().AutoSpellSkill(hero, skill_id, skill_damage_scale, target);
    hero.PlaySound(BasicHero::Sound::SKILL);
    return has_begun;
}

void HeroStateSkill::Enter() {
    if (!skill_spell_scuess_) return hero.SetState(BasicHero::HERO_STATE_STAND);
    hero.SetCurrentMp(hero.current_mp() - hero.skill_cost_mp);
    hero.last_skill_index_time = TimeUtils::GetCurrentTimeIndex();
}

void HeroStateSkill::Exit() {
    if (hero.playerTriggerDispatch) hero.playerTriggerDispatch->DoHeroOnSpellSkill(hero.SMID());
    ShowLive(EVENT_DEFINE::HERO_SPELLKILL_UPDATE(hero.player_session_id));
}

void HeroStateInit::Enter() {
    exit_state_time_ = 30;
    hero.PlayAnimation("enter");
}

void HeroStateInit::Update() {
    if (--exit_state_time_ <= 0) hero.SetState(BasicHero::HERO_STATE_STAND);
}

void HeroStateInit::Exit() {
    hero.StopAnimation("Enter");
    if (std::exchange(hero.spell_orange_skin_skill, false)) {
        SkillInGameManager::Instance().AutoSpellSkill(hero, "skill_skin_nomal", skill_damage_scale, -1);
    }
    hero.AddMPToLimit();
}

void HeroStateVertigo::Update() {
    if (TimeUtils::GetCurrentTimeIndex() >= hero.vertigo_finish_time) {
        hero.ForceSetState(BasicHero::HERO_STATE_STAND);
    }
}

void HeroStateFreeze::Update() {
    if (hero.freeze_target_id == 0) {
        hero.ForceSetState(BasicHero::HERO_STATE_STAND);
    } else if (!ECSDataManager::Instance().soliderConfigDataDict.ContainsKey(hero.freeze_target_id)) {
        hero.freeze_target_id = 0;
    }
}

void HeroStateJump::Enter() {
    jump_finish_time_ = BasicHero::JUMP_FINISH_TIME;
    if (const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(target_ditai_index_)) {
        hero.SetForward({pad->pos_x, hero.hero_pos->y, pad->pos_z});
        hero.UpdatePos(pad->pos_x, pad->pos_z);
    }
    hero.PlayAnimation("jump");
}

void HeroStateJump::Update() {
    constexpr int32_t visible_move = 25;  // frames before the end
    if (jump_finish_time_-- == visible_move) {
        ShowLive(EVENT_DEFINE::HERO_MODE_SET_POSITION(hero.SMID()), hero.hero_pos.Get());
    }
    if (jump_finish_time_ < 1) hero.ForceSetState(BasicHero::HERO_STATE_STAND);
}

}  // namespace game
