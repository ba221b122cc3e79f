/*
 * Brings a hero's summoned fighters into battle. Triggers come in through SummonSoilder and skills
 * through SummonBySkill; each looks up the actor, works out the damage in its own way and hands a
 * SummonBatch to Summon. Summon applies the count buffs, updates the hero's summon counters, and
 * passes one spawn per fighter to InstantiateEcsManager. The buffs and critical values come from
 * the summoning hero, the position and targets from the anchor, which may be another hero.
 */
#include <algorithm>
#include <vector>

#include "base/fake_random.h"
#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/hero_info_vo.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/records/skills.h"

namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec3;
using Buff = TriggerBuffType;
using Utils = AttackCommondUtils;

// Fighters of one kind that come at once.
struct BasicHero::SummonBatch {
    // Both references are borrowed, so the actor and the anchor must outlive the call to Summon.
    const SummonActorVO& actor;
    const BasicHero& anchor;  // whom they follow
    int32_t count;            // without buffs
    BigInt damage;
    Fixed radius;                    // of their circle around the anchor; 0: all where it stands
    bool has_whole_degrees = false;  // between two of them
    std::string effect{};            // empty: none
};

namespace {

constexpr Fixed distance = 2;

BigInt SummonDamage(const BasicHero& hero, const SummonActorVO& actor) {
    BigInt damage = actor.base_damage;
    int32_t at = 0;
    for (const auto* property : {&hero.strength, &hero.agility, &hero.intelligence}) {
        // The weight and the attribute become whole numbers before they are multiplied: a weight
        // of 1.2 and a strength of 10 add 10 here, but 12 in SkillSummonDamage. The weights must
        // be in the order strength, agility, intelligence.
        damage += BigInt(ItemAt(actor.damage_add_value, at++).ToLong()) * property->Get().ToLong();
    }
    damage += hero.GetBuffValue(Buff::add_summon_attack).ToLong();
    return damage * (100 + hero.GetBuffValue(Buff::add_summon_attack_percent)).ToLong() / 100;
}

// Skills round later than triggers.
BigInt SkillSummonDamage(const BasicHero& hero, const SummonActorVO& actor) {
    int64_t damage = actor.base_damage;
    int32_t at = 0;
    for (const auto* property : {&hero.strength, &hero.agility, &hero.intelligence}) {
        damage += (ItemAt(actor.damage_add_value, at++) * property->Get()).ToLong();
    }
    damage += hero.GetBuffValue(Buff::add_summon_attack).ToLong();
    return (100 + hero.GetBuffValue(Buff::add_summon_attack_percent)).ToLong() * damage / 100;
}

}  // namespace

void BasicHero::SummonSoilder(int32_t fellow_target_smid, const std::string& summon_config_id,
                              int32_t summon_count, Fixed summon_pos_offset,
                              const std::string& effect_prefab_path) {
    const SummonActorVO* actor = EnemyConfigManager::Instance().GetSummonActorVO(summon_config_id);
    // This handle stays in scope until Summon has returned, which keeps another hero alive while
    // the batch refers to it.
    const engine::Shared<BasicHero> other = BasicHeroManager::Instance().GetHero(fellow_target_smid);
    const BasicHero* anchor = fellow_target_smid == SMID() ? this : other.Get();
    if (!actor || !anchor) return;
    // An offset of 0 stays 0 and puts all on the anchor's spot; an offset of 1 gives a circle of
    // radius 3.
    SummonBatch batch{.actor = *actor,
                      .anchor = *anchor,
                      .count = summon_count,
                      .damage = SummonDamage(*this, *actor),
                      .radius = summon_pos_offset == 0 ? Fixed() : summon_pos_offset + distance};
    if (!effect_prefab_path.empty()) {
        batch.effect = engine::Concat("fx/hero_skill/", effect_prefab_path, ".prefab");
    }
    Summon(batch);
}

void BasicHero::SummonBySkill(const FSummonSoilderEventVO& summon) {
    const SummonActorVO* actor = EnemyConfigManager::Instance().GetSummonActorVO(summon.summon_id);
    if (!actor) return;
    // The word "empty" in the skill's data means no effect, which Summon knows as an empty string.
    // Any other path is used as it is, without the folder and ending that SummonSoilder adds.
    Summon({.actor = *actor,
            .anchor = *this,
            .count = summon.count,
            .damage = SkillSummonDamage(*this, *actor),
            .radius = summon.need_random_offset ? distance : Fixed(),
            .has_whole_degrees = true,
            .effect = summon.effect_prefab_path == "empty" ? "" : summon.effect_prefab_path});
}

void BasicHero::Summon(const SummonBatch& batch) {
    const SummonActorVO& actor = batch.actor;
    const BasicHero& anchor = batch.anchor;
    const Fixed factor = 1 + GetBuffValue(Buff::add_summon_unit_percentage) / 100;
    // Percentage first, then the flat buff, then the critical doubling: 2 with 50 percent and 1
    // more are 4, or 8 on a critical.
    int32_t count = (batch.count * factor).ToInt() + GetBuffValue(Buff::add_summon_unit).ToInt();
    const Fixed chance =
        Stat(&HeroStats::critical_hit_rate) * 100 + GetBuffValue(Buff::add_summon_critical_hit);
    if (tolvi::FakeRandom::IsInRandom0_100(chance)) count *= 2;
    // This must come before the new fighters are counted, as GetLeftSummon reads
    // currentSummonNumber. With a limit of 10, 8 present and 5 coming, 2 places are left, so 3 are
    // added to the number to remove and the current number becomes 13.
    currentRemoveSummonNumber += std::max(0, count - GetLeftSummon());
    currentSummonNumber += count;

    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // The check avoids dividing by zero when nobody comes. Seven fighters stand 360 / 7 degrees
    // apart, or exactly 51 with whole degrees.
    Fixed turn = count == 0 ? Fixed() : Fixed(360) / count;
    if (batch.has_whole_degrees) turn = turn.ToInt();
    // The starting angle is derived from battle values, both updated counters among them, and not
    // from a random draw.
    Fixed angle = (count + now + currentRemoveSummonNumber + currentSummonNumber + actor.base_damage) % 360;
    const engine::PoolVector<int32_t> targets(anchor.attack_enemy_targets.begin(),
                                              anchor.attack_enemy_targets.end());
    // For the critical rate, NORMAL brings in the hero's normal attack values and SUMMON the
    // summon buff. For critical damage only SUMMON matters.
    constexpr int32_t kind = Utils::ACTION_TYPE::NORMAL | Utils::TYPE::SUMMON;
    // Everything set here is shared by the whole batch; the loop changes only the index, position
    // and target.
    SummonSpawn spawn{
        .owner_session_id = player_session_id,
        .summon_hero_smid = SMID(),
        .fellow_target_smid = anchor.SMID(),
        .prefab_key = actor.prefab,
        .config_id = actor.id,
        .forward = forward,
        .animation_index = 2,
        .init_frame = now,
        .add_life_time = GetBuffValue(Buff::add_summon_duartion_time).ToInt(),
        .add_duartion_time_percentage = GetBuffValue(Buff::add_summon_duartion_time_percentage) / 100,
        .critical_percent = GetCriticalRate(kind),
        .critical_damage_percentage = GetCriticalDamagePercentage(kind),
        .move_speed_add_percent = GetBuffValue(Buff::add_summon_move_speed) / 100,
        .attack_speed_add_percent = GetBuffValue(Buff::add_summon_attack_speed) / 100,
        .attack_range_add = GetBuffValue(Buff::add_summon_attack_range),
        .damage = batch.damage};
    const bool has_effect = !batch.effect.empty() && BattleSettingManager::Instance().GetIsHasEffect();
    for (int32_t index = 0; index < count; ++index) {
        spawn.summon_index = index;
        spawn.start_pos = anchor.hero_pos;
        if (batch.radius != 0) {
            // The turn is added before the position is taken, so the first fighter stands one turn
            // past the starting angle.
            angle += turn;
            const Fixed radians = angle * Fixed::degree;
            spawn.start_pos += FixedVec3{engine::Cos(radians), 0, engine::Sin(radians)} * batch.radius;
        }
        // Targets are dealt out in rotation: with targets 7 and 9, five fighters get 7, 9, 7, 9,
        // 7. Without targets each gets -1.
        spawn.target_smid = targets.empty() ? -1 : targets[static_cast<size_t>(index) % targets.size()];
        InstantiateEcsManager::Instance().SummonSoilder(spawn);
        if (has_effect) ShowLive(EVENT_DEFINE::BATTLE_SUMMON_PLAYER_EFFECT, batch.effect, spawn.start_pos);
    }
}

}  // namespace game
