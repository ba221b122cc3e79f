/*
 * Takes one hit on an enemy from the lookup of its records to the last effect on the screen. The
 * enemy may first escape it; otherwise buffs, armor and levels turn the raw damage into the final
 * one, and shield and health pay for it. What got through then goes to triggers, statistics and
 * display, and an enemy without health is handed on for its rewards. The order of these steps in
 * Run matters, since later ones read the health and the shield flag that earlier ones leave.
 */
#include "battle/combat/attack/hit_resolution.h"

#include <algorithm>
#include <iterator>

#include "base/fake_random.h"
#include "battle/combat/attack/attack_commond.h"
#include "battle/combat/attack/damage_tips.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/kill_rewards.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/show.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"

namespace game {

using engine::BigInt;
using engine::Fixed;
using Buff = TriggerBuffType;
using Utils = AttackCommondUtils;

namespace {

// How an enemy may escape a kind of hits, and weaken them.
struct Defence {
    // A flag of AttackCommondUtils that the hit must carry for the two buffs to matter.
    int32_t bit;
    Buff miss;
    Buff reduce;
};
// Of each group only the first that fits counts.
constexpr Defence by_type[] = {
    {Utils::TYPE::PHYSIC, Buff::miss_physic_prob, Buff::reduce_physic_damage_percentage},
    {Utils::TYPE::MAGIC, Buff::miss_magic_prob, Buff::reduce_magic_damage_percentage},
    {Utils::TYPE::SUMMON, Buff::miss_summon_prob, Buff::reduce_summon_damage_percentage},
    {Utils::TYPE::OTHER, Buff::miss_other_prob, Buff::reduce_other_damage_percentage},
    {Utils::TYPE::REAL_DAMAGE, Buff::miss_real_damage_prob, Buff::reduce_real_damage_percentage},
};
constexpr Defence by_action[] = {
    {Utils::ACTION_TYPE::NORMAL, Buff::miss_normal_prob, Buff::reduce_normal_damage_percentage},
    {Utils::ACTION_TYPE::SKILL, Buff::miss_skill_prob, Buff::reduce_skill_damage_percentage},
};
constexpr Defence by_mode[] = {
    {Utils::ACTION_MODE::NEAR, Buff::miss_near_prob, Buff::reduce_near_damage_percentage},
    {Utils::ACTION_MODE::FAR, Buff::miss_far_prob, Buff::reduce_far_damage_percentage},
};

bool HasBuff(int32_t smid, Buff type, Fixed& value) {
    return BuffManagerV2::Instance().GetBuffValue(smid, type, value);
}
// 0 without it.
Fixed BuffOf(int32_t smid, Buff type) {
    Fixed value;
    HasBuff(smid, type, value);
    return value;
}

// Nothing takes away more than all.
BigInt ChangedBy(const BigInt& damage, Fixed percent) {
    // A percent of -30 turns 200 into 200 * 70 / 100 = 140. One of -150 is held at -100 and gives
    // 0, not a negative damage.
    return damage * (std::max(-100, percent.ToInt()) + 100) / 100;
}

// Holds the state of a single hit. Run fills the pointers and the other methods use them
// unchecked, so they may only be called after its first tests.
class Resolution {
  public:
    explicit Resolution(const AttackCommond& hit) : hit_(hit) {}

    void Run() {
        const ECSDataManager& units = ECSDataManager::Instance();
        player_ = PlayerInGameManager::GetPlayer(hit_.attacker_session_id);
        health_ = units.soliderHpDataDict.TryGetRefValue(hit_.target_smid);
        enemy_ = units.soliderConfigDataDict.TryGetRefValue(hit_.target_smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(hit_.target_smid);
        // Player or enemy may be gone since the hit was queued. A hit without damage ends here
        // too, before it can set anything off.
        if (!player_ || !health_ || !enemy_ || !transform || hit_.damage <= 0) return;
        pos_ = transform->Position;
        Fixed value;
        // Ends without a tip, unlike a miss or an immunity.
        if (HasBuff(hit_.target_smid, Buff::invincible, value)) return;
        if (IsImmune()) return ShowMissDamageTip();
        // Stands before the look at the health and before the miss is drawn, so a hit that misses
        // raises this as well.
        if (HasBuff(hit_.target_smid, Buff::enemy_buff_absorb_hero_mp, value)) {
            EVENT_DEFINE::ENEMY_AB_MP_HERO_CALL_BACK(hit_.hero_smid).Raise(value / 100);
        }
        // Several hits may reach the same enemy in one tick. Once one of them has killed it, the
        // rest stop here and do not kill it again.
        if (health_->hp <= 0) return;

        Fixed percent;
        if (!Hits(percent)) return ShowMissDamageTip();
        const BigInt damage = LosesHealth(UnderAttackDamage(percent));
        // Told after the health has changed but before Kill, so the triggers for the hurt run
        // ahead of those for the death.
        TellTriggers(damage);
        if (enemy_->enemy_type() == EnemyType::GOLD_BOSS) {
            StatisticsManager::Instance().AddGoldBossDamage(hit_.attacker_session_id, damage);
        }
        if (health_->hp <= 0) Kill();
        ShowHit(damage);
    }

  private:
    bool Has(int32_t bit) const { return (hit_.type_value & bit) != 0; }

    bool IsImmune() const {
        const int32_t styles = enemy_->config->immunity_damage_style;
        if (styles < 1) return false;
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hit_.hero_smid);
        // Without its hero the hit has no style to compare, and the enemy counts as not immune.
        return hero && hero->IsStyleMatchedBy(styles);
    }

    // Each group may let it miss, which is drawn in this order. `percent` is how much the damage changes.
    bool Hits(Fixed& percent) const {
        const int32_t target = hit_.target_smid;
        // The percentages are summed over the groups and applied once in UnderAttackDamage: 10
        // less for a critical hit and 20 less for its type make -30, not two steps.
        if (hit_.is_critical()) percent -= BuffOf(target, Buff::reduce_critical_damage_percentage);
        for (const std::span<const Defence> group :
             {std::span<const Defence>(by_type), {by_action}, {by_mode}}) {
            // The order of the table decides: with both PHYSIC and MAGIC set, only the PHYSIC row
            // is used.
            const auto defence =
                std::find_if(group.begin(), group.end(), [&](const Defence& one) { return Has(one.bit); });
            // A group in which the hit has no flag neither draws a miss nor changes the
            // percentage.
            if (defence == group.end()) continue;
            Fixed chance;
            // Nothing is drawn without the buff, and a miss spares the later groups their draw.
            // Another order of groups or tests would change which draws are made.
            if (HasBuff(target, defence->miss, chance) && tolvi::FakeRandom::IsInRandom0_100(chance)) {
                return false;
            }
            if (defence->bit == Utils::TYPE::MAGIC) {
                percent += BuffOf(target, Buff::add_enemy_magic_damage_percentage);
            }
            percent -= BuffOf(target, defence->reduce);
        }
        // Looked up under the session id, so it belongs to the player and not to the hero.
        percent += BuffOf(hit_.attacker_session_id, Buff::gold_increase_damage);
        return true;
    }

    // The steps multiply, each on the result of the one before. Damage 1000 with 20 percent more
    // is 1200, with 10 percent more final damage 1320, behind 25 armor 990, and with 10 percent
    // off for the level 891.
    BigInt UnderAttackDamage(Fixed percent) const {
        const int32_t target = hit_.target_smid;
        BigInt damage = ChangedBy(hit_.damage, percent);
        damage = ChangedBy(damage, BuffOf(hit_.hero_smid, Buff::add_final_damage_percentage) +
                                       BuffOf(hit_.attacker_session_id, Buff::add_final_damage_percentage) -
                                       BuffOf(target, Buff::reduce_final_damage_percentage));
        if (!Has(Utils::TYPE::REAL_DAMAGE)) {
            // The buff can push armor below 0, and the hit then gains: 10 - 30 = -20 gives 120
            // percent.
            const Fixed armor = health_->armor - BuffOf(target, Buff::reduce_enemy_armor);
            damage = damage * (100 - armor.ToInt()) / 100;
        }
        // Only an enemy of a higher level weakens the hit: level 12 against a hero of level 10
        // looks up the reduction for 2.
        const int32_t levels_above = enemy_->config->level - hit_.hero_level;
        if (levels_above > 0) {
            const int32_t less = EnemyConfigManager::Instance().GetLevelDiffReduceDamage(levels_above);
            damage = damage * (100 - less) / 100;
        }
        Fixed value;
        // This buff replaces the whole result by one point for each merged hit, so a count of 3
        // takes 3.
        return HasBuff(target, Buff::enemy_buff_only_1_hp, value) ? BigInt(hit_.count) : damage;
    }

    // Answers what got through.
    BigInt LosesHealth(BigInt damage) {
        if (health_->shield > 0) {
            // A shield of 50 against damage 80 leaves -30: the shield drops to 0 and 30 goes on to
            // the health. Against damage 50 it leaves 0, which still counts as taken by the
            // shield.
            const BigInt left = health_->shield - damage;
            is_shield_ = left >= 0;
            damage = is_shield_ ? 0 : -left;
            health_->shield = is_shield_ ? left : 0;
        }
        const int32_t type = enemy_->enemy_type();
        const int32_t colour = enemy_->config->drop_args;
        // Enemies with drop_args 0 can be hurt by any player; for others the player is asked.
        if (colour != 0 && !player_->CanMakeDamage(type, colour)) damage = 0;
        Fixed thousandths;
        if ((type == EnemyType::EQUIT_BOSS || type == EnemyType::NORMAL_BOSS) &&
            HasBuff(hit_.target_smid, Buff::enemy_buff_max_precent_hp, thousandths)) {
            // Caps one hit at so many thousandths of the health that is left, not of the total.
            // With 50000 left and a value of 20 that is 50 * 20 = 1000.
            damage = std::min(damage, health_->hp / BigInt(1000) * BigInt(thousandths.ToInt()));
        }
        // Health stops at 0, but the damage answered is not cut to it: 100 against 30 health still
        // reports 100.
        health_->hp = std::max<BigInt>(0, health_->hp - damage);
        EVENT_DEFINE::HURT_SOLDIER_COUNT.Raise(enemy_->bucket_id);
        // The two kill flags work even when the damage has come down to 0, and they leave the
        // answered damage as it is. This one spares enemies that are not NORMAL.
        if (Has(Utils::TYPE::KILL_SMALL_ENEMY) && type == EnemyType::NORMAL) health_->hp = 0;
        if (Has(Utils::TYPE::ALL_KILL)) {
            health_->hp = 0;
            health_->dead_type = 1;
        }
        return damage;
    }

    void TellTriggers(const BigInt& damage) const {
        PlayerTriggerDispatch& triggers = player_->trigger_dispatch;
        const BigInt total_hp = health_->total_hp;
        // A hit with PHYSIC or MAGIC counts as the hero's own even if SUMMON is set too. Other
        // kinds reach only DoEnemyHurt below, which is told in each case.
        if (Has(Utils::TYPE::PHYSIC | Utils::TYPE::MAGIC)) {
            triggers.DoTriggerHeroOnMakeDamage(hit_.hero_smid, hit_.target_smid, total_hp, damage,
                                               hit_.type_value, hit_.count);
        } else if (Has(Utils::TYPE::SUMMON)) {
            triggers.DoTriggerSummonAfterMakeDamage(hit_.hero_smid, hit_.summon_smid, hit_.target_smid,
                                                    total_hp, damage, hit_.type_value, hit_.count);
        }
        triggers.DoEnemyHurt(hit_.hero_smid, hit_.target_smid, damage, hit_.type_value);
    }

    void Kill() const {
        // Rewards come first, then the event, then the hero's triggers for a kill.
        InGameShopManager::EnemyDead({.attacker_session_id = hit_.attacker_session_id,
                                      .enemy_owner_session_id = enemy_->owner_smid,
                                      .hero_smid = hit_.hero_smid,
                                      .enemy_smid = hit_.target_smid,
                                      .enemy_config_id = enemy_->config->config_id,
                                      .enemy_type = enemy_->enemy_type(),
                                      .is_clone_enemy = enemy_->is_clone_enemy(),
                                      .coin = enemy_->coin,
                                      .soul = enemy_->soul,
                                      .pos = pos_});
        EVENT_DEFINE::ENDLESS_ENEMY_DEAD.Raise(hit_.attacker_session_id, enemy_->enemy_type());
        player_->trigger_dispatch.DoHeroOnKillEnemy(hit_.hero_smid, hit_.type_value, hit_.target_smid);
    }

    bool ShowsTips() const {
        // Numbers are shown only for hits of the player on this client, and only if the setting
        // asks for them.
        return BattleSettingManager::Instance().GetIsHasDamageTip() > 0 &&
               BattleUserDBManager::Instance().current_session_id == hit_.attacker_session_id;
    }
    DamageTips Tips(const BigInt& damage) const {
        // The type bits move up by one to make room for the critical flag: MAGIC, which is 2,
        // gives 4, or 5 when critical.
        return {.tip_type = BattleSettingManager::Instance().GetIsHasDamageTip(),
                .target_smid = hit_.target_smid,
                .hero_smid = hit_.hero_smid,
                .x = pos_.x.ToFloat(),
                .y = pos_.y.ToFloat(),
                .z = pos_.z.ToFloat(),
                .damage = damage,
                .damage_type = hit_.type() << 1 | static_cast<int32_t>(hit_.is_critical())};
    }
    void ShowMissDamageTip() const {
        // A damage of -1 tells the receiver to show a miss, as no real hit has a negative number.
        if (ShowsTips()) ShowLive(EVENT_DEFINE::DAMAGE_TIPS, Tips(-1));
    }
    void ShowHit(const BigInt& damage) const {
        const BigInt hp = health_->hp;
        const int32_t type = enemy_->enemy_type();
        // Packs both ids into one number, the session in the upper 32 bits. The cast to unsigned
        // keeps a negative hero id from filling the upper half with ones.
        const int64_t attacker =
            int64_t{hit_.attacker_session_id} << 32 | static_cast<uint32_t>(hit_.hero_smid);
        // Raised before the display checks, so the statistics do not depend on what this client
        // shows.
        EVENT_DEFINE::STATISTICS_ADD_LOG.Raise(attacker, damage, hit_.is_critical(), hp <= 0,
                                               enemy_->owner_smid, type);
        if (!BattleUserDBManager::Instance().IsShowEffect()) return;
        if (ShowsTips()) {
            // Merged hits are shown as separate numbers of equal size: damage 90 with a count of 3
            // gives three tips of 30.
            DamageTips tips = Tips(damage / hit_.count);
            tips.is_shield = is_shield_;
            tips.is_charge_boss = type == EnemyType::PVP_CHARGE_BOSS_BASE;
            for (int32_t i = 0; i < hit_.count; ++i) ShowLive(EVENT_DEFINE::DAMAGE_TIPS, tips);
            // Played once, however many hits were merged.
            ShowLive(EVENT_DEFINE::EVENT_ATTACK_HIT_SOUND, hit_.hit_sound_fx);
        }
        Show(EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(type), hit_.target_smid, hp,
             health_->total_shield.Get(), health_->shield.Get(),
             (enemy_->group & EnemyConfigComponent::BLUE_GROUP) != 0, damage);
    }

    // Refers to the caller's record, which has to live until Run is done.
    const AttackCommond& hit_;
    PlayerInGameVO* player_ = nullptr;
    // The enemy's records stay as they are to the end of the tick, also when it leaves.
    HpComponentData* health_ = nullptr;
    const EnemyConfigComponent* enemy_ = nullptr;
    engine::FixedVec3 pos_;
    // Set by LosesHealth and read by ShowHit, so the damage has to be taken before the hit is
    // shown.
    bool is_shield_ = false;
};

}  // namespace

void ResolveHit(const AttackCommond& hit) {
    Resolution(hit).Run();
}

}  // namespace game
