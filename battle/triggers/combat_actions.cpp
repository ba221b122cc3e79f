/*
 * Carries out the action nodes of a trigger graph in the battle: damage, bullets, skills, buffs,
 * emitters, summons and effects. The table at the end pairs a node id with a member of the trigger
 * config and the handler for it, and CombatActions hands that table out. A handler pulls its
 * inputs through the running pipeline, looks up the hero, unit, bullet or player by id, and passes
 * the result to a manager, an event or the hero himself. Nothing is stored here between runs.
 * Direct damage and bullets share MakeHit, and the emitter handlers share two templates.
 */
#include <utility>

#include "base/fake_random.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/frozen_hero.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/play_effect.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_runtime.h"
#include "battle/triggers/trigger_steps.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/log.h"

// What triggers and skills do in the fight. Each action reads its inputs in the order in which they stand
// here, then acts or, without the units that it needs, does nothing. Even those that only show something read
// them all: what a graph connects may draw, and not every client shows effects.
namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec2;
using engine::FixedVec3;

namespace {

using Run = TriggerPipelineInstanceV2;
using Hero = engine::Shared<BasicHero>;

// An id without a hero gives an empty pointer, which the handlers take as the sign to do nothing.
Hero HeroOnField(int32_t smid) {
    return BasicHeroManager::Instance().GetHero(smid);
}

// With what the hero adds to it. Draws whether it is a critical one.
AttackCommond MakeHit(const Run& run, const BasicHero& hero, int32_t target, BigInt damage, int32_t word,
                      int32_t sound) {
    // Both factors become whole percentages, so finer fractions are lost: 1.5 turns into 150, and
    // 1.234 into 123.
    const int64_t percentage = (hero.GetDamagePercentage(word) * 100).ToLong();
    const int64_t critical_percentage = (hero.GetCriticalDamagePercentage(word) * 100).ToLong();
    const Fixed chance = hero.GetCriticalRate(word) * 100;
    // The callers check target and hero before they come here, so an attack that is dropped makes
    // no draw for a critical hit.
    const bool is_critical = tolvi::FakeRandom::IsInRandom0_100(chance);
    // Multiplying comes before dividing, or small numbers would be lost. The critical factor works
    // on the damage that is already raised: 200 at 150 percent is 300, and a critical hit at 200
    // percent makes it 600.
    damage = damage * percentage / 100;
    if (is_critical) damage = damage * critical_percentage / 100;
    // The lookups above have used the word as the node gave it. It is a copy, so the caller's own
    // value stays as it was.
    AttackCommondUtils::SetCritical(word, is_critical);
    // The hero's level is written into the hit here, so a later level up does not change a hit
    // that is already made.
    return {.target_smid = target,
            .damage = damage,
            .type_value = word,
            .attacker_session_id = run.start.session_id,
            .hero_smid = hero.SMID(),
            .hero_level = hero.level,
            .summon_smid = 0,
            .count = 1,
            .hit_sound_fx = sound};
}

// The hit is made and carried out in the same call, with no flight in between. A target of -1
// stands for no target.
void CommondMakeDamage(Run& run, const ActionTypeMakeDamageV2& node) {
    const int32_t attacker = run.Int(node.in_attacker);
    const int32_t target = run.Int(node.in_target);
    const BigInt damage = run.Long(node.in_damage_value);
    const int32_t word = run.Int(node.in_attack_type);
    const int32_t sound = run.Int(node.in_sfx_index, -1);
    const Hero hero = HeroOnField(attacker);
    if (target == -1 || !hero) return;
    AttackCommondSystem& attacks = AttackCommondSystem::Instance();
    const AttackCommond hit = MakeHit(run, *hero, target, damage, word, sound);
    // The attack is stored first and then carried out by its bucket id. A bullet gets the same
    // kind of id and takes it along instead.
    attacks.DoAttack(attacks.CreateAttackCommond(hit).bucket_id);
}

// Damage and critical draw are settled at launch. The bullet is given the bucket id of that
// finished hit, not the numbers.
void CommondMakeBullet(Run& run, const ActionTypeMakeBulletV2& node) {
    const int32_t attacker = run.Int(node.in_attacker);
    const int32_t target = run.Int(node.in_target);
    const BigInt damage = run.Long(node.in_damage_value);
    const int32_t word = run.Int(node.in_attack_type);
    const int32_t sound = run.Int(node.in_sfx_index, -1);
    const std::string bullet_id = run.Text(node.in_bullet_id);
    const BulletConfigVO* bullet = HeroConfigManager::Instance().GetBulletDataByID(bullet_id);
    const Hero hero = HeroOnField(attacker);
    FixedVec3 end;
    // The position lookup stands last because it fills in the end point, and it is skipped when
    // one of the other tests has already failed.
    if (target == -1 || !bullet || !hero || !ECSDataManager::Instance().GetEcsDataPos(target, end)) return;

    FixedVec3 from = hero->hero_pos;
    // The start position is an offset in the hero's own axes, not a place on the map. Without it
    // the bullet starts at the hero's position.
    if (node.in_start_pos) {
        const FixedVec3 offset = run.V3(node.in_start_pos);
        const FixedVec3 up{0, 1, 0};
        const FixedVec3 forward = hero->forward;
        // This is forward turned a quarter about the vertical axis. Facing (0, 0, 1) gives right
        // (1, 0, 0), so an offset of (1, 2, 3) is added unchanged; facing (1, 0, 0) gives right
        // (0, 0, -1), and the same offset becomes (3, 2, -1).
        const FixedVec3 right{forward.z, 0, -forward.x};
        from += right * offset.x + up * offset.y + forward * offset.z;
    }
    const AttackCommond hit = MakeHit(run, *hero, target, damage, word, sound);
    const int32_t bucket_id = AttackCommondSystem::Instance().CreateAttackCommond(hit).bucket_id;
    // The first argument is true when the node gave no start position, so the bullet system can
    // tell the hero's plain position from one that was worked out here.
    BulletInGameSystemManager::Instance().BulletDoAttack(!node.in_start_pos, attacker, target, bullet, from,
                                                         end, bucket_id);
}

// Shows the flight of a bullet without making a hit, so no damage is worked out and nothing is
// drawn for a critical one.
void CommondMakeBulletEffect(Run& run, const ActionTypeMakeBulletEffect& node) {
    const int32_t attacker = run.Int(node.in_attacker);
    const int32_t target = run.Int(node.in_target);
    const std::string bullet_id = run.Text(node.in_bullet_id);
    const BulletConfigVO* bullet = HeroConfigManager::Instance().GetBulletDataByID(bullet_id);
    const Hero hero = HeroOnField(attacker);
    if (target == -1 || !bullet || !hero) return;
    FixedVec3 end;
    if (!ECSDataManager::Instance().GetEcsDataPos(target, end)) {
        // The target may be a hero instead of a unit in the ECS data. His own position is then the
        // end, and the effect is dropped if he is not found either.
        const Hero target_hero = HeroOnField(target);
        if (!target_hero) return;
        end = target_hero->hero_pos;
    }
    // Starts one unit above the hero's position. The end point is not raised.
    const FixedVec3 from = hero->hero_pos.Get() + FixedVec3{0, 1, 0};
    ShowLive(EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT, false, from, end, TableRow<BulletConfigVO>{bullet},
             attacker, target);
}

// The skill id has to be connected. Without it the config id of the trigger is logged, to find the
// graph by, and no input is read.
void CommondSpellSkillEnemy(Run& run, const ActionTypeSpellSkillV2& node) {
    if (!node.in_skill_id) {
        engine::LogError("NullException ================ CommondSpellSkillEnemy ",
                         run.start.trigger_config_id);
        return;
    }
    const int32_t attacker = run.Int(node.in_attacker);
    const int32_t target = run.Int(node.in_target, -1);
    const std::string skill = run.Text(node.in_skill_id);
    // The fallback of 1 leaves the damage of the skill unscaled.
    const Fixed scale = run.FP(node.in_damage_fixed, 1);
    if (const Hero hero = HeroOnField(attacker)) {
        // A hero who is named as his own target is passed on as -1, the same value as for no
        // target: attacker 7 with target 7 gives -1, with target 9 it gives 9.
        SkillInGameManager::Instance().AutoSpellSkill(*hero, skill, scale, target == attacker ? -1 : target);
    }
}

// Casts at a place on the map instead of at a unit, so there is no target id to check and the hero
// alone decides whether the skill is cast.
void CommondSpellSkillToPos(Run& run, const ActionTypeSpellSkillToPosV2& node) {
    if (!node.in_skill_id) {
        engine::LogError("NullException ================ CommondSpellSkillToPos ",
                         run.start.trigger_config_id);
        return;
    }
    const int32_t attacker = run.Int(node.in_attacker);
    const FixedVec2 point = run.V2(node.in_target_pos);
    const std::string skill = run.Text(node.in_skill_id);
    const Fixed scale = run.FP(node.in_damage_fixed, 1);
    if (const Hero hero = HeroOnField(attacker)) {
        // The second coordinate of the flat point becomes z, and the height is set to 1: (3, 5)
        // turns into (3, 1, 5).
        SkillInGameManager::Instance().HandSpellSkill(*hero, skill, scale, {point.x, 1, point.y});
    }
}

// Gathers the buff in one record, marked with the id of the pipeline that gives it, and lets the
// type decide which way it goes into the manager.
void CommondAddBuff(Run& run, const ActionTypeAddBuffV2& node) {
    AddBuffVO buff{.ppline_id = run.ppline_and_type_id()};
    buff.source = run.Int(node.in_attacker_id);
    buff.type = static_cast<TriggerBuffType>(run.Int(node.in_buff_type));
    buff.duration = run.Int(node.in_duration, -1);
    buff.override_id = run.Int(node.in_override_key, -1);
    buff.BuffValue = run.FP(node.in_buff_value);
    buff.min = run.FP(node.in_min, -1);
    buff.max = run.FP(node.in_max, -1);
    buff.target = run.Int(node.in_target_id);

    // Burn has its own entry that takes the value as damage. Override key, minimum and maximum are
    // read for it too, but are not passed on.
    if (buff.type == TriggerBuffType::burn) {
        BuffManagerV2::Instance().AddBurnBuff({.player_session_id = run.start.session_id,
                                               .ppline_id = buff.ppline_id,
                                               .damage = buff.BuffValue,
                                               .duration = buff.duration,
                                               .target_smid = buff.target,
                                               .source_id = buff.source});
    } else {
        BuffManagerV2::Instance().AddBuff(buff);
    }
    // Raised for the statistics whatever AddBuff did with the buff, since its outcome is not
    // looked at. The duration can be the fallback of -1.
    if (buff.type == TriggerBuffType::dizzy) {
        EVENT_DEFINE::STATISTICS_ADD_DIZZY_BUFF.Raise(buff.source, buff.duration);
    }
}

// The counterpart of CommondAddBuff for an area. Type and duration are read in the same way, but
// the buff belongs to a place with a range instead of to one unit.
void CommondAddRangeBuff(Run& run, const ActionTypeAddRangeBuffV2& node) {
    AddRangeBuffVO buff{.player_session_id = run.start.session_id, .ppline_id = run.ppline_and_type_id()};
    buff.source_id = run.Int(node.in_attacker_id);
    buff.buff_type = static_cast<TriggerBuffType>(run.Int(node.in_buff_type));
    buff.duration = run.Int(node.in_duration, -1);
    buff.override_id = run.Int(node.in_override_key, -1);
    buff.buff_value = run.FP(node.in_buff_value);
    buff.min = run.FP(node.in_min, -1);
    buff.max = run.FP(node.in_max, -1);
    buff.range = run.FP(node.in_range);
    buff.is_watch = run.Bool(node.in_is_watch);
    // Here the port holds a point on the map, not the id of a unit.
    buff.pos = run.V2(node.in_target_id);
    buff.skill_target_is_hero = run.Bool(node.is_skill_target_is_hero);
    BuffManagerV2::Instance().AddRangeBuff(buff);
}

void CommondClearBuff(Run& run, const ActionTypeCleanBuffAction& node) {
    // With nothing connected no buff is removed, instead of asking the manager to remove one by a
    // fallback id.
    if (node.in_source) BuffManagerV2::Instance().RemoveBuff(run.Int(node.in_source));
}

void CommondAddHeroAbnormalNode(Run& run, const ActionTypeAddHeroAbnormal& node) {
    // These numbers are compared with the type stored in the node, so they have to stay in step
    // with the config.
    enum HeroAbnormalType : int32_t { FREEZE = 0, SILENCE = 1, DIZZY = 2 };
    const Hero hero = HeroOnField(run.Int(node.in_hero_target_smid));
    if (!hero) return;
    const int32_t frames = run.Int(node.in_frame);
    // Freezing acts on the hero directly. The other two types just raise an event for his id and
    // leave the effect to its listeners, and a type outside the three does nothing.
    if (node.type == FREEZE) return FreezeHero(*hero, frames);
    if (node.type != SILENCE && node.type != DIZZY) return;
    const auto& event = node.type == SILENCE ? EVENT_DEFINE::EVENT_SILENCE_HERO_CALL_BACK
                                             : EVENT_DEFINE::ENEMY_DIZZY_HERO_CALL_BACK;
    event(hero->SMID()).Raise(frames);
}

// An owner that the graph does not name gets a new id before anything else is read.
int32_t EmitterOwner(Run& run, const Run::In& in_smid) {
    // The new id is not handed back to the graph from here. RemoveEmitter goes by the owner that
    // its node names, so a graph that wants to stop an emitter that way should name the owner
    // itself.
    return in_smid ? run.Int(in_smid) : NewTriggerId();
}

// Turns a length into the frame at which it ends: 30 at frame 100 gives 130. The value -1 has to
// pass unchanged, as adding the current frame would make it 99, a frame that is already over.
int32_t EndFrame(int32_t duration) {
    return duration == -1 ? -1 : duration + TimeUtils::GetCurrentTimeIndex();
}

// The two kinds of bullet emitters, and what tells when they end.
template <class Node>
void MakeBulletEmitter(Run& run, const Node& node, const Run::In& in_end,
                       void (*add)(BulletEmitterManager& emitters, const EmitterStart& start,
                                   int32_t skill_damage_id, const BulletConfigVO* bullet, int32_t end)) {
    EmitterStart start{.shot_type = node.in_shot_type};
    start.owner_smid = EmitterOwner(run, node.in_smid);
    start.hero_smid = run.Int(node.in_attacker);
    const int32_t skill_damage_id = run.Int(node.in_skill_damage_id);
    start.start_pos = run.V3(node.in_start_pos);
    start.interval = run.Int(node.in_make_bullet_interval);
    const std::string bullet_id = run.Text(node.in_bullet_id);
    start.target_count = run.Int(node.in_target_count);
    // What this number means depends on the caller: a duration in frames or a count of bullets.
    // The function in add knows which.
    const int32_t end = run.Int(in_end);
    // The emitter lives in the player's own manager, so without that player there is nowhere to
    // put it. Both lookups wait until the inputs have been read.
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(run.start.session_id);
    const BulletConfigVO* bullet = HeroConfigManager::Instance().GetBulletDataByID(bullet_id);
    if (player && bullet) add(player->bulletEmitterManager, start, skill_damage_id, bullet, end);
}

void CommondMakeBulletTimeEmitter(Run& run, const ActionTypeMakeBulletEmitter& node) {
    MakeBulletEmitter(run, node, node.in_duration_time,
                      [](BulletEmitterManager& emitters, const EmitterStart& start, int32_t skill_damage_id,
                         const BulletConfigVO* bullet, int32_t duration) {
                          // The length becomes an end frame at this point, when the emitter is
                          // really added.
                          emitters.AddBulletTimeEmitter(start, skill_damage_id, bullet, EndFrame(duration));
                      });
}

// This emitter ends by the number of bullets, so the count goes on as it is, without EndFrame.
void CommondMakeBulletCountEmitter(Run& run, const ActionTypeMakeBulletCountEmitter& node) {
    MakeBulletEmitter(run, node, node.in_bullet_count,
                      [](BulletEmitterManager& emitters, const EmitterStart& start, int32_t skill_damage_id,
                         const BulletConfigVO* bullet, int32_t count) {
                          emitters.AddBulletCountEmitter(start, skill_damage_id, bullet, count);
                      });
}

// Does for skills what MakeBulletEmitter does for bullets. The skill id is passed on as text
// without a lookup, so a missing player is the one thing that stops it here.
template <class Node>
void MakeSkillEmitter(Run& run, const Node& node, const Run::In& in_end,
                      void (*add)(SkillEmitterManager& emitters, const EmitterStart& start,
                                  const std::string& skill_id, int32_t end)) {
    EmitterStart start{.shot_type = node.in_shot_type};
    start.owner_smid = EmitterOwner(run, node.in_smid);
    start.hero_smid = run.Int(node.in_attacker);
    start.start_pos = run.V3(node.in_start_pos);
    start.interval = run.Int(node.in_make_skill_interval);
    const std::string skill_id = run.Text(node.in_skill_id);
    start.target_count = run.Int(node.in_target_count);
    const int32_t end = run.Int(in_end);
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(run.start.session_id);
    if (player) add(player->skillEmitterManager, start, skill_id, end);
}

void CommondMakeSkillEmitter(Run& run, const ActionTypeMakeSkillEmitter& node) {
    MakeSkillEmitter(
        run, node, node.in_duration_time,
        [](SkillEmitterManager& emitters, const EmitterStart& start, const std::string& skill_id,
           int32_t duration) { emitters.AddSkillTimeEmitter(start, skill_id, EndFrame(duration)); });
}

// Ends after a number of skills, so the current frame plays no part in the value.
void CommondMakeSkillCountEmitter(Run& run, const ActionTypeMakeSkillCountEmitter& node) {
    MakeSkillEmitter(run, node, node.in_skill_count,
                     [](SkillEmitterManager& emitters, const EmitterStart& start, const std::string& skill_id,
                        int32_t count) { emitters.AddSkillCountEmitter(start, skill_id, count); });
}

// Emitters points to the member of the player to clear, so one body serves bullets and skills.
// Removing the bullet emitters of an owner leaves his skill emitters alone, and the other way
// round.
template <auto Emitters>
void RemoveEmitter(Run& run, const ActionTypeRemoveEmitter& node) {
    const int32_t owner = run.Int(node.in_smid);
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(run.start.session_id);
    if (player) (player->*Emitters).RemoveEmitter(owner);
}

// The hero himself does the summoning. The target to follow and the effect path go to him
// unchecked, so he has to deal with a target that is gone.
void CommondSummonSoilder(Run& run, const ActionTypeSummonSoilder& node) {
    const int32_t hero_smid = run.Int(node.in_hero_smid);
    const int32_t fellow_target = run.Int(node.in_fellow_target_smid);
    const std::string summon_id = run.Text(node.in_summon_config_id);
    const int32_t count = run.Int(node.in_summon_count);
    const Fixed offset = run.FP(node.in_summon_pos_offset);
    const std::string effect = run.Text(node.in_effect_prefab_path);
    if (const Hero hero = HeroOnField(hero_smid)) {
        hero->SummonSoilder(fellow_target, summon_id, count, offset, effect);
    }
}

void CommondAddEffectToEnemyNode(Run& run, const ActionTypeAddEffectToEnemy& node) {
    PlayEffectStruct effect;
    effect.target_smid = run.Int(node.in_enemy_smid);
    effect.effect_prefab_path = run.Text(node.in_effect_path);
    effect.effect_duration = run.Int(node.in_time);
    effect.follow = run.Bool(node.in_is_fellow);
    // Looked up in the data of the ECS units, so a target that has no transform there gets no
    // effect.
    const UnitTransform* transform =
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(effect.target_smid);
    if (!transform || !BattleSettingManager::Instance().GetIsHasEffect()) return;
    // Copied, so the effect keeps the place where the unit stood when the action ran.
    effect.transform = *transform;
    Show(EVENT_DEFINE::EFFECT_SOLDIER_ACTION_PLAY, effect);
}

using Table = TriggerConfigV2VO;
// A new action needs a row here. The handler must take the node type that the config member holds.
// The two remove rows share one member and differ in the manager they clear.
constexpr TriggerStepRow combat_actions[] = {
    {NodeID::MakeDamageNode, Act<&Table::at_make_damage, CommondMakeDamage>},
    {NodeID::MakeBulletNode, Act<&Table::at_make_bullet, CommondMakeBullet>},
    {NodeID::MakeBulletEffectNode, Act<&Table::at_make_bullet_effect, CommondMakeBulletEffect>},
    {NodeID::SpellSkillNode, Act<&Table::at_spell_skill, CommondSpellSkillEnemy>},
    {NodeID::SpellSkillNodeToPos, Act<&Table::at_spell_skill_to_pos, CommondSpellSkillToPos>},
    {NodeID::AddBuffNode, Act<&Table::at_add_buff, CommondAddBuff>},
    {NodeID::AddRangeBuffNode, Act<&Table::at_add_range_buff, CommondAddRangeBuff>},
    {NodeID::CleanBuffNode, Act<&Table::at_clean_buff_action, CommondClearBuff>},
    {NodeID::AddHeroAbnormalNode, Act<&Table::at_add_hero_abnormal, CommondAddHeroAbnormalNode>},
    {NodeID::MakeBulletEmitter, Act<&Table::at_make_bullet_emitter, CommondMakeBulletTimeEmitter>},
    {NodeID::MakeBulletCountEmitter,
     Act<&Table::at_make_bullet_count_emitter, CommondMakeBulletCountEmitter>},
    {NodeID::MakeSkillEmitter, Act<&Table::at_make_skill_emitter, CommondMakeSkillEmitter>},
    {NodeID::MakeSkillCountEmitter, Act<&Table::at_make_skill_count_emitter, CommondMakeSkillCountEmitter>},
    {NodeID::RemoveBulletEmitter,
     Act<&Table::at_remove_emitter, RemoveEmitter<&PlayerInGameVO::bulletEmitterManager>>},
    {NodeID::RemoveSkillEmitter,
     Act<&Table::at_remove_emitter, RemoveEmitter<&PlayerInGameVO::skillEmitterManager>>},
    {NodeID::SummonSoilderNode, Act<&Table::at_summon_soilder, CommondSummonSoilder>},
    {NodeID::AddEffectToEnemyNode, Act<&Table::at_add_effect_to_enemy, CommondAddEffectToEnemyNode>},
};

}  // namespace

// The span looks into a constant table that lives as long as the program, so it may be kept.
std::span<const TriggerStepRow> CombatActions() {
    return combat_actions;
}

}  // namespace game
