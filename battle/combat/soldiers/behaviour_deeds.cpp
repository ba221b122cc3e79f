#include <algorithm>
#include <utility>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/enemy_attack_commond_system.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/soldiers/soldier_behaviours.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"

// What enemies do to heroes, to each other and for their side.
namespace game {

using engine::BigInt;
using engine::Fixed;

namespace behaviour_rows {

namespace {

// ---- itself

Result Die(Turn& turn, Parameters p) {
    turn.soldiers.Die(turn.data, turn.config, p[0]);
    return Result::SUCCEED;
}

Result ComeBack(Turn& turn, Parameters p) {
    turn.data.add_to_revive = true;
    turn.data.revive_time = p[0];
    turn.data.revive_hp_percent = p[1];
    turn.data.enemy_summon_id = p[2];
    return Result::SUCCEED;
}

Result Recover(Turn& turn, Parameters p) {
    const BigInt total_hp = turn.health.total_hp;
    turn.health.hp = std::min(turn.health.hp + total_hp / 100 * p[0], total_hp);
    return Result::SUCCEED;
}

Result TakeShield(Turn& turn, Parameters p) {
    const BigInt shield = turn.health.total_hp * BigInt(p[0]) / 100;
    turn.health.shield = shield;
    turn.health.total_shield = shield;
    if (shield > 0) Show(EVENT_DEFINE::EFFECT_SINGLE_ADD_SHIELD, turn.data.smid);
    return Result::SUCCEED;
}

Result StartTrigger(Turn& turn, Parameters p) {
    if (PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(turn.config.owner_smid)) {
        owner->trigger_dispatch.MakeEnemyAddPipeline(p[0], turn.data.smid);
    }
    return Result::SUCCEED;
}

// ---- others

// The small ones of its side, and all clones.
Result EatSouls(Turn& turn, Parameters p) {
    const ECSDataManager& units = ECSDataManager::Instance();
    BigInt gained = 0;
    for (const int32_t smid : turn.soldiers.GetAllSoilder()) {
        PVPSoliderData* prey = turn.soldiers.soldier_data_list.TryGetRefValue(smid);
        const EnemyConfigComponent* config = units.soliderConfigDataDict.TryGetRefValue(smid);
        const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
        if (!prey || !config || !health || !transform || config->group != turn.config.group) continue;
        if (config->enemy_type() == turn.config.enemy_type()) continue;
        if (config->enemy_type() != EnemyType::NORMAL && !config->is_clone_enemy()) continue;
        if (!turn.soldiers.Die(*prey, *config, SoldierSystem::SOLDIER_DEAD_TYPE_SOULEATE)) continue;
        gained += std::max<BigInt>(0, health->hp);
        if (!BattleSettingManager::Instance().GetIsHasEffect()) continue;
        ShowLive(EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL_BOSS, p[0],
                 PVP_ENEMY_DEAD_SOULVO{config->group != EnemyConfigComponent::BLUE_GROUP, transform->Position,
                                       turn.transform.Position});
    }
    turn.health.total_hp = turn.health.total_hp + gained;
    turn.health.hp = turn.health.hp + gained;
    // The screen shows the own player's boss alone.
    if (turn.config.owner_smid == BattleUserDBManager::Instance().current_session_id) {
        Show(EVENT_DEFINE::PVP_UPDATE_BOSS_HP, turn.health.hp.Get(), turn.health.total_hp.Get());
    }
    return Result::SUCCEED;
}

Result HealAround(Turn& turn, Parameters p) {
    const ECSDataManager& units = ECSDataManager::Instance();
    const Fixed range_squared = Fixed(p[0]) * p[0];
    for (const int32_t smid : turn.soldiers.GetAllSoilder()) {
        const UnitTransform* other = units.unitTransformDataDict.TryGetRefValue(smid);
        if (smid == turn.data.smid || !other) continue;
        const engine::FixedVec3 way = other->Position.Get() - turn.transform.Position;
        if (way.x * way.x + way.y * way.y + way.z * way.z <= range_squared) {
            turn.soldiers.commonds.AddSoldierHpCommond(smid, p[1]);
        }
    }
    return Result::SUCCEED;
}

// ---- fighters that heroes have summoned

Result StrikeSummon(Turn& turn, Parameters) {
    const ECSDataManager& units = ECSDataManager::Instance();
    const tolvi::Cell<int32_t>* opponent = units.soldier_look_summon.TryGetRefValue(turn.data.smid);
    if (!opponent || *opponent == -1) return Result::SUCCEED;
    if (const UnitTransform* place = units.unitTransformDataDict.TryGetRefValue(*opponent)) {
        turn.data.jump_start = place->Position.Get();
    }
    const AttackCommond& hit = AttackCommondSystem::Instance().CreateAttackCommond(
        {.target_smid = *opponent,
         .damage = turn.config.damage_summon,
         .type_value = AttackCommondUtils::ACTION_TYPE::NORMAL | AttackCommondUtils::TYPE::REAL_DAMAGE,
         .attacker_session_id = turn.config.owner_smid,
         .hero_smid = turn.data.smid});
    EnemyAttackCommondSystem::Instance().DoAttack(hit.bucket_id);
    return Result::SUCCEED;
}

Result FaceSummon(Turn& turn, Parameters) {
    const ECSDataManager& units = ECSDataManager::Instance();
    const tolvi::Cell<int32_t>* opponent = units.soldier_look_summon.TryGetRefValue(turn.data.smid);
    if (!opponent || *opponent == -1) return Result::SUCCEED;
    turn.data.graph_state = ECSDataManager::SOLIDER_GRAPH_STATE_ATTACK_SUMMON;
    if (const UnitTransform* place = units.unitTransformDataDict.TryGetRefValue(*opponent)) {
        turn.data.jump_start = place->Position.Get();
    }
    return Result::SUCCEED;
}

Result ForgetSummon(Turn& turn, Parameters) {
    tolvi::Cell<int32_t>* opponent =
        ECSDataManager::Instance().soldier_look_summon.TryGetRefValue(turn.data.smid);
    if (opponent) *opponent = -1;
    return Result::SUCCEED;
}

// ---- escorts

const EnemyVO* RowOf(int32_t summon_config_id) {
    return BattleConfigManager::Instance().GetEnemyDataByID(
        EnemyConfigManager::Instance().GetEnemyIdBySummonConfigId(summon_config_id));
}

// One that follows this one. Without a health of its own it has that of its row.
EnemySpawn Escort(const Turn& turn, int32_t summon_config_id) {
    const EnemyVO* enemy = RowOf(summon_config_id);
    return {.owner_session_id = turn.config.owner_smid,
            .group = turn.config.group,
            .door_index = turn.config.door_index,
            .forward = turn.transform.Forward,
            .dist = turn.data.dist,
            .is_loop_move = turn.data.is_loop_move,
            .total_hp = enemy ? enemy->hp : BigInt(-1)};
}

Result Summon(Turn& turn, Parameters p) {
    turn.soldiers.MakePvpSummon(p[0], p[1], Escort(turn, p[0]));
    return Result::SUCCEED;
}

// With a part of what this one has, or had at first.
Result SummonWithOwnHp(Turn& turn, Parameters p) {
    const bool is_of_total = p.size() <= 3 || p[3] == 1;
    const BigInt base = is_of_total ? turn.health.total_hp : turn.health.hp;
    EnemySpawn spawn = Escort(turn, p[0]);
    spawn.total_hp = base * BigInt(p[2]) / 100;
    if (!is_of_total) spawn.armor = turn.health.armor;
    turn.soldiers.MakePvpSummon(p[0], p[1], std::move(spawn));
    return Result::SUCCEED;
}

// A door that lets out p[1] of them, one every p[2] frames.
Result PourOut(Turn& turn, Parameters p) {
    int32_t& next = turn.memory[SoldierMemory::blackboard_wait_id];
    int32_t& done = turn.memory[SoldierMemory::blackboard_summon_num];
    if (next == 0) next = Now() + p[2];
    if (Now() < next) return Result::RUNNING;
    turn.soldiers.MakePvpSummon(p[0], 1, Escort(turn, p[0]));
    if (++done < p[1]) {
        next = 0;
        return Result::RUNNING;
    }
    done = 0;
    return Result::SUCCEED;
}

Result SummonAtStart(Turn& turn, Parameters p) {
    const bool is_red = (turn.config.group & EnemyConfigComponent::RED_GROUP) != 0;
    const int32_t summon_config_id = is_red ? p[1] : p[0];
    EnemySpawn spawn = Escort(turn, summon_config_id);
    spawn.dist = 0;
    const int32_t smid = turn.soldiers.MakePvpChargeSummon(summon_config_id, spawn);
    const UnitTransform* place = ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid);
    if (!place) return Result::SUCCEED;
    if (BattleSettingManager::Instance().GetIsHasEffect()) {
        Show(EVENT_DEFINE::BATTLE_CNG_SUMMON_PLAYER_EFFECT,
             "fx/enemy/cng_zhoahuan_xiaoguai/cng_zhoahuan_xiaoguai.prefab", place->Position.Get());
    }
    Show(EVENT_DEFINE::ADD_PET_SOUL_SMALL_MONSTER_MODEL, turn.config.owner_smid, smid, place->Position.Get(),
         place->Forward.Get(), RowOf(summon_config_id)->size);
    return Result::SUCCEED;
}

// ---- bosses that are charged

Result BeginCharging(Turn& turn, Parameters p) {
    if (PVPChargeData* charge = turn.soldiers.charge_data.TryGetRefValue(turn.config.owner_smid)) {
        charge->charge_smid = turn.data.smid;
        charge->charge_max = p[0] + 1;
        charge->cur_charge_num = p[0] + 1;
    }
    return Result::SUCCEED;
}

// All the damage that this one has taken goes to the other side as the health of another one.
Result SendCharged(Turn& turn, Parameters p) {
    const int32_t owner = turn.config.owner_smid;
    PVPChargeData* charge = turn.soldiers.charge_data.TryGetRefValue(owner);
    if (!charge) return Result::SUCCEED;
    const bool is_blue = (turn.config.group & EnemyConfigComponent::RED_GROUP) != 0;
    const int32_t index = charge->charge_max - charge->cur_charge_num;
    PVPChargingBossMaker boss{.player_session_id = owner,
                              .is_blue = is_blue,
                              .total_hp = turn.health.total_hp.Get() - turn.health.hp.Get(),
                              .start_pos = turn.transform.Position,
                              .atk_charge_max = charge->charge_max,
                              .atk_charge_index = index};
    DelayFrameManager::Instance().AddAction(Now() + 1, [boss = std::move(boss),
                                                        summon_config_id = is_blue ? p[1] : p[0],
                                                        forward = turn.transform.Forward.Get()]() mutable {
        const EnemyVO* enemy = RowOf(summon_config_id);
        if (!enemy) return;
        boss.enemy_config_id = enemy->id;
        boss.owner_smid = tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES);
        boss.start_make_index = Now();
        EVENT_DEFINE::PVP_MAKE_CHARGING_BOSS.Raise(boss);
        Show(EVENT_DEFINE::ADD_PET_SOUL_SMALL_TISHEN_MODEL, boss.player_session_id, boss.owner_smid,
             boss.start_pos, forward, enemy->size);
    });
    turn.data.atk_charge_max = charge->charge_max;
    turn.data.charge_jump_index = index;
    charge->cur_charge_num -= 1;
    if (charge->cur_charge_num == 0) {
        charge->has_portal = false;
        Show(EVENT_DEFINE::PVP_CHARGE_DOOR_EFFECT_HIDE, owner, engine::FixedVec3());
        Show(EVENT_DEFINE::PET_RESET_LOCALSCALE(owner));
    }
    return Result::SUCCEED;
}

constexpr BehaviourRow deed_rows[] = {
    {Node::ACTION_DEAD, 1, Die},
    {Node::ACTION_REVIVE, 3, ComeBack},
    {Node::ACTION_RECOVER_HP, 1, Recover},
    {Node::ACTION_TOTAL_HP_TO_ADD_SHIELD, 1, TakeShield},
    {Node::ACTION_SELF_ADD_BUFF, 1, StartTrigger},
    {Node::ACTION_INIT_LIFE_TIME, 0,
     [](Turn& turn, Parameters) {
         turn.data.destory_time = Now() + turn.config.config->life_time;
         return Result::SUCCEED;
     }},

    {Node::ACTION_BOSS_SOUL_EATER, 1, EatSouls},
    {Node::ACTION_TREAT_TRAP, 2, HealAround},
    {Node::ACTION_ABSORB_ALL_HERO_MP, 1,
     [](Turn& turn, Parameters p) {
         turn.soldiers.commonds.AddAbsorbHeroMpCommond(turn.data.smid, turn.config.owner_smid, p[0]);
         return Result::SUCCEED;
     }},
    {Node::ACTION_RANDOM_FREEZE_HERO, 3,
     [](Turn& turn, Parameters p) {
         turn.soldiers.commonds.AddRandomFreezeHeroCommond(turn.config.owner_smid, p[0], p[1], p[2]);
         return Result::SUCCEED;
     }},
    {Node::ACTION_RANDOM_SILENCE_HERO, 3,
     [](Turn& turn, Parameters p) {
         turn.soldiers.commonds.AddRandomSilenceHeroCommond(turn.config.owner_smid, p[0], p[1], p[2]);
         return Result::SUCCEED;
     }},

    {Node::ACTION_ATTACK_SUMMON, 0, StrikeSummon},
    {Node::ACTION_ATTACK_SUMMON_ROTATE, 0, FaceSummon},
    {Node::ACTION_UNLOCK_SUMMON, 0, ForgetSummon},

    {Node::ACTION_ENEMY_SUMMON, 2, Summon},
    {Node::ACTION_ENEMY_SUMMON_SELF_HP, 3, SummonWithOwnHp},
    {Node::ACTION_ENEMY_SUMMON_DOOR, 3, PourOut},
    {Node::ACTION_ENEMY_SUMMON_SHADOW_POS, 2, SummonAtStart},

    {Node::ACTION_CHARGE_BOSS_READY, 1, BeginCharging},
    {Node::ACTION_SUMMON_CHARGING_TO_ENEMY, 2, SendCharged},
};

}  // namespace

extern const BehaviourRows deeds = deed_rows;

}  // namespace behaviour_rows

}  // namespace game
