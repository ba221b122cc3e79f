/*
 * Runs the enemies that lay siege to a city, one after the other in each frame, and takes out the
 * dead after each of them. Act chooses for a unit between striking, walking and waiting, and
 * SetState is where its state changes. The two derived systems say when the city is in reach, how
 * a step is made, where a hit is shown and what a death leads to. Blows are timed by
 * start_attack_frame in the unit's record in besiegers_, so that record must exist before the unit
 * first acts.
 */
#include "battle/combat/soldiers/siege_soldier_systems.h"

#include <algorithm>

#include "battle/combat/attack/damage_tips.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/bsyz/bsyz_data.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/modes/wave_core.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/guard.h"

namespace game {

using engine::Fixed;
using State = SoliderData::State;
using Animation = SoliderData::Animation;

namespace {

constexpr int32_t nobody = -1;

// Also when the battle is skipped: this is how scripts follow it.
void QueueAnimation(int32_t smid, Animation animation) {
    EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION.Queue(smid, static_cast<int32_t>(animation), 1.0f);
}

// The unit that blocks the way of this enemy.
int32_t OpponentOf(int32_t smid) {
    // A unit without an entry has nobody in its way. An entry alone does not block it, for Act
    // also asks whether that summon still has its data.
    const tolvi::Cell<int32_t>* opponent =
        ECSDataManager::Instance().soldier_look_summon.TryGetRefValue(smid);
    return opponent ? opponent->Get() : nobody;
}

}  // namespace

void SiegeSoldierSystem::FrameUpdate() {
    if (!init_finish()) return;
    BeginFrame();
    for (const int32_t smid : GetAllSoilder()) {
        engine::Guard("besieger", [&] { UpdateSoldier(smid); });
        FunSoldiersDead();
    }
}

void SiegeSoldierSystem::Clear() {
    SoldierSystem::Clear();
    besiegers_.Clear();
}

void SiegeSoldierSystem::AddRecord(EnemyConfigComponent&, const SoliderData& soldier) {
    // The braces fill the inherited part from the given record. What BesiegerData adds starts with
    // its default, so is_at_city stays false until Act begins an attack.
    besiegers_.TrySet(soldier.smid, {{soldier}});
}

std::optional<int32_t> SiegeSoldierSystem::DeathOf(const Soldier& soldier) const {
    // Health is asked first: a unit that loses its last hp in the frame in which it also ends its
    // path counts as killed, and JSKPSoldierSystem then takes nothing from the player for it.
    if (soldier.health.hp <= 0) return SOLDIER_DEAD_TYPE_HP;
    return soldier.data.is_loop_move ? std::optional(SOLDIER_DEAD_TYPE_PATHEND) : std::nullopt;
}

// Turns buffs from percent into fractions for the steps that follow: a slow of 50 becomes 0.5, one
// of 95 becomes 0.95 and is cut to 0.9.
void SiegeSoldierSystem::UpdateStatus(SoliderData& soldier, const EnemyConfigComponent&) const {
    const auto value_of = [&](TriggerBuffType type) {
        Fixed percent;
        BuffManagerV2::Instance().GetBuffValue(soldier.smid, type, percent);
        return percent / 100;
    };
    Fixed immune;
    const bool is_immune =
        BuffManagerV2::Instance().GetBuffValue(soldier.smid, TriggerBuffType::immune_control, immune);
    // The cap leaves a slowed unit at least a tenth of its speed, so it still gets to the city.
    // Immunity drops the slow altogether but leaves the speed-up below as it is.
    soldier.slow_speed_value =
        is_immune ? Fixed() : std::min(Fixed::Of("0.9"), value_of(TriggerBuffType::slow_move_speed));
    soldier.add_speed_value = std::max<Fixed>(0, value_of(TriggerBuffType::add_move_speed));
}

void SiegeSoldierSystem::Act(const Soldier& unit) {
    // The cast holds only for records that come out of besiegers_, as those from FindData do.
    auto& soldier = static_cast<BesiegerData&>(unit.data);
    const int32_t opponent = OpponentOf(soldier.smid);
    if (soldier.state == State::ATTACK) {
        const int32_t frames = TimeUtils::GetCurrentTimeIndex() - soldier.start_attack_frame;
        // Compared for equality, so that one attack lands one blow: begun in frame 100, it hits in
        // frame 100 + strike_frame and in no other.
        const bool is_strike = frames == strike_frame;
        // Only blows at the city are checked again. When it is out of reach by now, the attack
        // ends without damage, and the unit can walk on from its next turn.
        if (is_strike && soldier.is_at_city && !StillReachesCity(unit)) {
            return SetState(soldier, State::IDLE, true);
        }
        if (is_strike && soldier.is_at_city) {
            // What was chosen at the start of the attack counts: somebody who steps in the way
            // later does not draw this blow away from the city.
            StrikeCity(unit);
        } else if (is_strike && opponent != nobody) {
            // The opponent is the one found in this frame, not the one at the start of the attack.
            // With nobody there, the attack just runs out.
            Strike(unit, opponent, unit.config.pop);
        }
        // Were attack_frames 30, an attack begun in frame 100 would still hold in frame 130 and
        // end in 131. The change has to be forced, as SetState does not leave ATTACK otherwise.
        if (frames > attack_frames) {
            soldier.start_attack_frame = -1;
            SetState(soldier, State::IDLE, true);
        }
        return;
    }
    const bool is_blocked = ECSDataManager::Instance().summonSoliderDataDict.TryGetRefValue(opponent);
    // Whoever blocks the way comes before the city, even when both are in reach.
    if (is_blocked || CanAttackCity(unit)) {
        soldier.is_at_city = !is_blocked;
        SetState(soldier, State::ATTACK, false);
    } else if (soldier.state == State::MOVE) {
        Step(unit);
    } else if (soldier.is_can_move) {
        // This turn only changes the state; the first step follows in the next one.
        SetState(soldier, State::MOVE, false);
    }
}

void SiegeSoldierSystem::StrikeCity(const Soldier& unit) const {
    constexpr int32_t city_tip = -1, city_damage = 8;
    // The player loses the unit's pop, and the tip below shows the same number.
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(false, unit.config.pop);
    const engine::FixedVec3 place = PlaceOfHit(unit);
    // Places are turned into floats only here, for display; the battle itself reckons in fixed
    // point.
    ShowLive(EVENT_DEFINE::DAMAGE_TIPS, DamageTips{.tip_type = city_tip,
                                                   .target_smid = -unit.data.smid,
                                                   .hero_smid = nobody,
                                                   .x = place.x.ToFloat(),
                                                   .y = place.y.ToFloat(),
                                                   .z = place.z.ToFloat(),
                                                   .damage = unit.config.pop,
                                                   .damage_type = city_damage});
}

void SiegeSoldierSystem::SetState(BesiegerData& soldier, State next_state, bool is_force) {
    // An attack, once begun, is left by force only, which Act uses when it breaks off or has run
    // its time.
    if (!is_force && soldier.state == State::ATTACK) return;
    soldier.state = next_state;
    if (next_state == State::ATTACK) {
        soldier.start_attack_frame = TimeUtils::GetCurrentTimeIndex();
        soldier.is_force_use_logic_pos = true;  // the drawn one stops too
    }
    QueueAnimation(soldier.smid, next_state == State::ATTACK ? Animation::ATTACK
                                 : next_state == State::MOVE ? Animation::MOVE
                                                             : Animation::IDLE);
}

// Place and kind of death are ignored: those who were killed and those who reached the end of
// their path fall alike.
void SiegeSoldierSystem::ShowDeath(const EnemyConfigComponent& config, engine::FixedVec3, int32_t) const {
    Show(EVENT_DEFINE::REMOVE_ENEMY_HP, config.smid);
    Show(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, config.smid, static_cast<int32_t>(Animation::DEAD), 1.0f);
}

void SiegeSoldierSystem::AddTo(StateDigest& digest) const {
    SoldierSystem::AddTo(digest);
    // Adds the fields that steer the next turn in Act. A unit without a record is passed over.
    for (const int32_t smid : GetAllSoilder()) {
        const BesiegerData* soldier = besiegers_.TryGetRefValue(smid);
        if (soldier) digest.AddAll(soldier->state, soldier->start_attack_frame, soldier->is_at_city);
    }
}

// ---- Win or die

void BSYZSoldierSystem::Clear() {
    SiegeSoldierSystem::Clear();
    // Bosses counted in an earlier battle would otherwise start the final damage too early.
    final_boss_dead_count_ = 0;
}

void BSYZSoldierSystem::AddTo(StateDigest& digest) const {
    SiegeSoldierSystem::AddTo(digest);
    digest.Add(final_boss_dead_count_);
}

void BSYZSoldierSystem::AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) {
    unit.door_index = 0;
    SiegeSoldierSystem::AddRecord(unit, soldier);
}

int32_t BSYZSoldierSystem::MakeOfWave(const EnemySpawn& spawn) {
    return InstantiateEcsManager::Instance().InstantiateBSYZEnemy(spawn);
}

bool BSYZSoldierSystem::CanAttackCity(const Soldier& soldier) const {
    // Step sums up dist, so with a way of 30 a unit at 29.9 still walks and one at 30 strikes.
    return soldier.data.dist >= way_to_city;
}

engine::FixedVec3 BSYZSoldierSystem::PlaceOfHit(const Soldier& soldier) const {
    return soldier.transform.Position.Get() + engine::FixedVec3{0, 1, 0};
}

void BSYZSoldierSystem::Step(const Soldier& unit) const {
    SoliderData& soldier = unit.data;
    // Slow and speed-up are added up, not multiplied: 0.5 slower and 0.2 faster give 1 - 0.5 + 0.2
    // = 0.7. A move_speed of 200 then makes a step of 1.4 * dt.
    const Fixed factor = 1 - soldier.slow_speed_value.Get() + soldier.add_speed_value.Get();
    const Fixed step = soldier.move_speed * factor * TimeUtils::dt * Fixed::Of("0.01");
    soldier.speed_precent = factor;
    soldier.dist = soldier.dist + step;
    // Moves by the same step that dist has grown by. The two agree only while Forward has length
    // 1; otherwise the unit would halt at the wrong distance.
    unit.transform.Position = unit.transform.Position.Get() + unit.transform.Forward.Get() * step;
}

void BSYZSoldierSystem::OnEnemyDead(const EnemyConfigComponent& config, int32_t) {
    if (config.enemy_type() != EnemyType::FINAL_BOSS_1) return;
    WaveMaker* waves = WaveMaker::Of(start_.game_mode);
    // Counts only when the mode has a wave maker. With two final bosses, the first death gives 1
    // and nothing happens; the second gives 2 and begins the final damage.
    if (waves && ++final_boss_dead_count_ >= waves->GetFinalBossCount()) waves->BeginFinalDamage();
}

// ---- The player's monsters

void JSKPSoldierSystem::AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) {
    // Must come first: FindData finds the unit only once its record is stored.
    SiegeSoldierSystem::AddRecord(unit, soldier);
    FindData(unit.smid)->is_can_move = true;  // whatever its speed
}

int32_t JSKPSoldierSystem::MakeOfWave(const EnemySpawn& spawn) {
    return InstantiateEcsManager::Instance().InstantiateJSKPEnemy(spawn);
}

int32_t JSKPSoldierSystem::MakeOnTheWay(const EnemySpawn& spawn) {
    return InstantiateEcsManager::Instance().InstantiateJSKPReviveEnemy(spawn);
}

bool JSKPSoldierSystem::CanAttackCity(const Soldier& soldier) const {
    // These units come from greater x. The line is asked for anew each time, so if it moves to a
    // smaller x between the start of an attack and its blow, StillReachesCity says no.
    return soldier.transform.Position->x < JSKPGameDataInBattleManager::Instance().CityLine();
}

engine::FixedVec3 JSKPSoldierSystem::PlaceOfHit(const Soldier& soldier) const {
    // On the line itself, at the height of the ground, but level with the unit, so hits spread
    // along the city as the attackers do.
    return {JSKPGameDataInBattleManager::Instance().CityLine(), 0, soldier.transform.Position->z};
}

void JSKPSoldierSystem::Step(const Soldier& unit) const {
    Walk(unit.data, unit.config, unit.transform);
}

void JSKPSoldierSystem::OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) {
    // Coming through costs the player the unit's pop once more, on top of what its blows at cities
    // have cost. Killed units cost nothing here.
    if (dead_type == SOLDIER_DEAD_TYPE_PATHEND) {
        EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(false, config.pop);
    }
}

}  // namespace game

INSTANCE(game::BSYZSoldierSystem)
INSTANCE(game::JSKPSoldierSystem)
