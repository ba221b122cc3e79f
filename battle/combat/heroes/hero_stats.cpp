/*
 * Works out a hero's combat numbers from its stats by star, its equipment and offsets, and the
 * buffs on it and on its player. SyncProperty refreshes the stored ones (attributes, attack,
 * attack speed and skill speed) one group per call, while the others are computed whenever they
 * are asked for. A new buff can therefore show in a range or a critical rate before it shows in
 * attack. Attack is built on the stored attributes, and the damage of a normal hit is built on
 * attack in turn.
 */
#include <algorithm>

#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/loop/time_utils.h"
#include "battle/players/hero_info_vo.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"

// The numbers of a hero. Every step rounds as it stands here: all clients must get the same.
namespace game {

using engine::BigInt;
using engine::Fixed;
using Buff = TriggerBuffType;
using Utils = AttackCommondUtils;

// Adds up what is registered under the hero's id and under the player's session id, and overwrites
// value in either case. The result tells whether one of the two had such a buff, which a sum of
// zero could not.
bool BasicHero::GetBuffValue(Buff type, Fixed& value) const {
    const BuffManagerV2& buffs = BuffManagerV2::Instance();
    Fixed own, of_player;
    const bool has_own = buffs.GetBuffValue(SMID(), type, own);
    const bool has_player = buffs.GetBuffValue(player_session_id, type, of_player);
    value = own + of_player;
    return has_own || has_player;
}

Fixed BasicHero::GetBuffValue(Buff type) const {
    Fixed value;
    GetBuffValue(type, value);
    return value;
}

// Without heroInfoVO each stat counts as 0. Otherwise the star is the index into the stat's row
// for the current game mode.
Fixed BasicHero::Stat(ByStar HeroStats::*property) const {
    if (!heroInfoVO) return 0;
    return (heroInfoVO->StatsIn(game_mode).*property)[static_cast<size_t>(star.Get())];
}

void BasicHero::SyncProperty() {
    // The percentage scales the whole sum, flat buff, equipment and offset included. With 20
    // percent, a flat buff of 10, a stat of 50 and equipment of 5, the result is 1.2 * 65 = 78.
    const auto grow = [&](Buff percent, Buff flat, ByStar HeroStats::*property, Fixed equipment,
                          Fixed offset) {
        return (1 + GetBuffValue(percent) / 100) * (GetBuffValue(flat) + Stat(property) + equipment + offset);
    };
    // Six time indexes in a row refresh everything once. Attack comes at remainder 5, after the
    // three attributes at 2, 3 and 4, so within such a round it is built on fresh values.
    switch (TimeUtils::GetCurrentTimeIndex() % 6) {
        case 0:
            return SyncAttackSpeed();
        case 1:
            return SyncSkillSpeed();
        case 2:
            strength = grow(Buff::add_strength_percent, Buff::add_strength, &HeroStats::strength,
                            equipment_strength, strength_offset);
            return;
        case 3:
            agility = grow(Buff::add_agility_percent, Buff::add_agility, &HeroStats::agility,
                           equipment_agility, agility_offset);
            return;
        case 4:
            intelligence = grow(Buff::add_ntelligence_percent, Buff::add_ntelligence,
                                &HeroStats::intelligence, equipment_intelligence, intelligence_offset);
            return;
        case 5:
            return SyncAttack();
        default:
            return;
    }
}

void BasicHero::SyncAttackSpeed() {
    Fixed seconds = Stat(&HeroStats::attack_speed);
    // A stat of zero or less is stored as -1 and skips the buffs and the lower bound below.
    if (seconds <= 0) {
        attack_speed = -1;
        return;
    }
    const Fixed faster = GetBuffValue(Buff::add_attack_speed);
    // Every 100 points halve the time between attacks: 1.6 seconds become 0.8 with 100 points and
    // 0.4 with 200. A negative sum is ignored here, so it does not slow the hero.
    if (faster > 0) seconds = seconds / engine::Pow(2, faster / 100);
    // The value is in frames, where fewer means faster, so the maximum speed is a lower bound and
    // needs std::max.
    attack_speed =
        std::max<Fixed>(BATTLE_DEFINE::MAX_ATTACK_SPEED, seconds * BATTLE_DEFINE::FRAME_RATE).ToInt();
}

void BasicHero::SyncSkillSpeed() {
    // The limit caps only this reduction, not the speed-up from cd_add_speed further down.
    const Fixed reduction = std::min(GetBuffValue(Buff::add_skill_cd_reduction) / 100,
                                     PlayerConfigManager::Instance().GetSkillCDLimit());
    Fixed frames = FieldOf(QualityRow(), &GveHeroDataPropertyVO::cd) * (1 - reduction);
    Fixed faster;
    // Here it takes 200 points to halve the time, and a negative sum lengthens it. A cd of 300
    // with 20 percent reduction and 200 points gives 300 * 0.8 / 2 = 120.
    if (GetBuffValue(Buff::cd_add_speed, faster)) frames = frames / engine::Pow(2, faster / 200);
    skill_speed = frames.ToInt();
}

void BasicHero::SyncAttack() {
    // Each of the three terms becomes a whole number before the addition. Adding first and
    // converting once could give a different result.
    attack = GetBuffValue(Buff::add_attack).ToInt() + AttackFrom({strength, agility, intelligence}) +
             Stat(&HeroStats::base_damage).ToInt();
}

// The main attribute is an index in the order strength, agility, intelligence, so callers must
// fill the array that way. With {10, 20, 30}, main 1 gives 20 times the correction; a value
// outside 0 to 2 gives the plain sum of 60, without the correction.
BigInt BasicHero::AttackFrom(const Attributes& attributes) const {
    const int32_t main = FieldOf(heroConfigData, &HeroDataVO::main_attribute);
    if (main >= 0 && static_cast<size_t>(main) < attributes.size()) {
        return BigInt(attributes[static_cast<size_t>(main)].ToInt()) * main_attribute_correction_;
    }
    BigInt sum;
    for (const Fixed attribute : attributes) sum += attribute.ToInt();
    return sum;
}

// Compares attack with and without the extra equipment and leaves the hero unchanged. Flat buffs
// and base damage would cancel out, so they are left out. For a main strength of 50, equipment of
// 10 and a 20 percent buff, the gain is 62 - 50 = 12 times the correction.
BigInt BasicHero::AttackGain(const Attributes& from_equipment) const {
    constexpr Buff percent[] = {Buff::add_strength_percent, Buff::add_agility_percent,
                                Buff::add_ntelligence_percent};
    const Attributes now = {strength, agility, intelligence};
    Attributes then = now;
    for (size_t i = 0; i < then.size(); ++i) {
        then[i] += (1 + GetBuffValue(percent[i]) / 100) * from_equipment[i];
    }
    return AttackFrom(then) - AttackFrom(now);
}

bool BasicHero::is_near_attack() const {
    // The low bit tells near from far, and values below 2 are physical: 0 is near and physical, 1
    // far and physical, 2 near and magic, 3 far and magic.
    return (FieldOf(heroConfigData, &HeroDataVO::attack_type) & 1) == 0;
}

bool BasicHero::is_physics_attack() const {
    return FieldOf(heroConfigData, &HeroDataVO::attack_type) < 2;
}

int32_t BasicHero::DamageKind() const {
    return is_physics_attack() ? Utils::TYPE::PHYSIC : Utils::TYPE::MAGIC;
}

BigInt BasicHero::basic_attack() const {
    const Fixed more =
        GetBuffValue(is_near_attack() ? Buff::add_short_range_attack_per : Buff::add_long_range_attack_per);
    // Multiplying before dividing keeps the percentage from being lost in whole numbers: 250 with
    // 12 percent more is 250 * 112 / 100 = 280. The offset is added last and is not scaled.
    return attack * BigInt((more + 100).ToLong()) / 100 + basic_attack_offset;
}

BigInt BasicHero::GetNormalAttackDamage(bool is_critical) const {
    const int32_t kind = Utils::ACTION_TYPE::NORMAL | DamageKind();
    // Both factors are applied as whole percentages, with a division after each. A basic attack of
    // 150 at 1.25 gives 187, and a critical factor of 2 then gives 374, not 375.
    const BigInt damage = basic_attack() * (GetDamagePercentage(kind) * 100).ToLong() / 100;
    if (!is_critical) return damage;
    return damage * (GetCriticalDamagePercentage(kind) * 100).ToInt() / 100;
}

Fixed BasicHero::GetDamagePercentage(int32_t bit_type) const {
    const bool is_physic = Utils::HAS_TYPE(bit_type, Utils::TYPE::PHYSIC);
    if (!is_physic && !Utils::HAS_TYPE(bit_type, Utils::TYPE::MAGIC)) return 1;
    // Bonuses add up instead of multiplying: 20 percent for normal attacks and 30 percent for
    // physical damage make 1.5, not 1.56.
    Fixed result = 1;
    if (Utils::HAS_ACTION_TYPE(bit_type, Utils::ACTION_TYPE::NORMAL)) {
        result += GetBuffValue(Buff::add_normal_attack_percentage) / 100;
    }
    if (Utils::HAS_ACTION_TYPE(bit_type, Utils::ACTION_TYPE::SKILL)) {
        result += GetBuffValue(Buff::add_skill_percentage) / 100;
    }
    return result +
           GetBuffValue(is_physic ? Buff::add_physic_percentage : Buff::add_magic_damage_percentage) / 100;
}

// The rate is a fraction: the stats are added as they are, the buffs after division by 100. Of the
// damage types only the first match counts, in the order physical, magic, summon.
Fixed BasicHero::GetCriticalRate(int32_t bit_type) const {
    Fixed rate;
    if (Utils::HAS_ACTION_TYPE(bit_type, Utils::ACTION_TYPE::NORMAL)) {
        rate +=
            Stat(&HeroStats::critical_hit_rate) + GetBuffValue(Buff::add_normal_attack_critical_rate) / 100;
    }
    if (Utils::HAS_ACTION_TYPE(bit_type, Utils::ACTION_TYPE::SKILL)) {
        rate += Stat(&HeroStats::skill_critical_hit_rate) +
                GetBuffValue(Buff::add_skill_attack_critical_rate) / 100;
    }
    if (Utils::HAS_TYPE(bit_type, Utils::TYPE::PHYSIC)) {
        return rate + GetBuffValue(Buff::add_physic_critical_hit_rate) / 100;
    }
    if (Utils::HAS_TYPE(bit_type, Utils::TYPE::MAGIC)) {
        return rate + GetBuffValue(Buff::add_magic_critical_hit_rate) / 100;
    }
    if (Utils::HAS_TYPE(bit_type, Utils::TYPE::SUMMON)) {
        return rate + GetBuffValue(Buff::add_summon_damage_critical_hit_rate) / 100;
    }
    // Without a damage type the rate is 0, whatever the action types have added so far.
    return 0;
}

Fixed BasicHero::GetCriticalDamagePercentage(int32_t bit_type) const {
    // Summons are checked first and take neither the hero's critical stats nor the action types
    // into account. They start from 150 percent, so a buff of 30 gives 1.8.
    if (Utils::HAS_TYPE(bit_type, Utils::TYPE::SUMMON)) {
        return (GetBuffValue(Buff::add_summon_damage_critical_damage_percentage) + 150) / 100;
    }
    const bool is_physic = Utils::HAS_TYPE(bit_type, Utils::TYPE::PHYSIC);
    if (!is_physic && !Utils::HAS_TYPE(bit_type, Utils::TYPE::MAGIC)) return 1;
    Fixed result = 1;
    if (Utils::HAS_ACTION_TYPE(bit_type, Utils::ACTION_TYPE::NORMAL)) {
        result += Stat(&HeroStats::critical_hit_damage) +
                  GetBuffValue(Buff::add_normal_attack_critical_hit_damage_percentage) / 100;
    }
    if (Utils::HAS_ACTION_TYPE(bit_type, Utils::ACTION_TYPE::SKILL)) {
        result += Stat(&HeroStats::skill_critical_hit) +
                  GetBuffValue(Buff::add_skill_attack_critical_hit_damage_percentage) / 100;
    }
    return result + GetBuffValue(is_physic ? Buff::add_physic_critical_hit_damage_percentage
                                           : Buff::add_magic_critical_hit_damage_percentage) /
                        100;
}

Fixed BasicHero::attack_range() const {
    const Fixed range = FieldOf(heroConfigData, &HeroDataVO::attack_range);
    // A configured range of -1 is passed on untouched; adding a buff would turn it into an
    // ordinary number.
    return range == -1 ? range : range + GetBuffValue(Buff::add_attack_range);
}

Fixed BasicHero::skill_range() const {
    return std::max<Fixed>(
        0, FieldOf(heroConfigData, &HeroDataVO::skill_range) + GetBuffValue(Buff::add_skill_spell_range));
}

int32_t BasicHero::GetSummonLimit() const {
    // The percentage scales only the configured limit, and the flat buff comes on top: 10 with 20
    // percent and 3 more is 12 + 3 = 15.
    const Fixed factor = 1 + GetBuffValue(Buff::add_summon_limit_percentage) / 100;
    return (FieldOf(heroConfigData, &HeroDataVO::summon_limit) * factor).ToInt() +
           GetBuffValue(Buff::add_summon_limit).ToInt();
}

int32_t BasicHero::GetLeftSummon() const {
    // Summon can push the current number above the limit, so the difference is kept from going
    // below 0.
    return std::max(0, GetSummonLimit() - currentSummonNumber);
}

int32_t BasicHero::GetPower() const {
    // The mean of the attributes times star + 1: 30, 60 and 90 at star 2 give 60 * 3 = 180.
    return ((strength + agility + intelligence) / 3 * (star + 1)).ToInt();
}

int32_t BasicHero::passive_skill_level() const {
    // Finds the last threshold that the star reaches, so the table must be in ascending order.
    // With thresholds 0, 2 and 4, star 3 gives 1; a star below the first threshold gives -1.
    const auto& needed = BATTLE_DEFINE::passive_skill_need_level;
    return static_cast<int32_t>(std::upper_bound(std::begin(needed), std::end(needed), star.Get()) -
                                std::begin(needed)) -
           1;
}

}  // namespace game
