/*
 * Turns a hero's summon request into one fighter. The row found by `config_id` gives the base
 * values and the request adds the hero's bonuses. The results go into four records, all keyed by
 * one new id, before the fighter is handed to `SummonSoliderSystem` and an event is queued for the
 * screen. The caller gets the fighter's last frame, or -1 when there is no such row.
 */
#include <algorithm>

#include "base/async_action_manager.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/enemy_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

// A squared distance: 100 stands for a radius of 10.
constexpr Fixed watch_range_squared = 100;  // map units
constexpr Fixed least_attack_frames = 6;

// Frames between two attacks. A bonus of 1 halves them.
int32_t AttackFrames(Fixed seconds, Fixed bonus) {
    // A row of 2 seconds with a bonus of 1 gives 2 / 2^1 = 1 second; a bonus of -1 gives 4. A
    // bonus of 0 would divide by 1, so it is skipped.
    if (bonus != 0) seconds /= engine::Pow(2, bonus);
    // The floor applies after the bonus, so no bonus, however large, brings the interval below 6
    // frames.
    return std::max(least_attack_frames, seconds * BATTLE_DEFINE::FRAME_RATE).ToInt();
}

// The screens get copies: the battle may be over by then.
void SummonSoilderECSPrefab(const CreateSummonSoilderPrefab& created) {
    if (!BattleUserDBManager::Instance().IsShowEffect()) return;
    tolvi::AsyncActionManager::Instance().DoAsyncAction([created] {
        // Asked again because the setting may have changed before the queued action runs.
        if (!BattleUserDBManager::Instance().IsShowEffect()) return;
        EVENT_DEFINE::INSTANTIATE_SUMMON_SOLDIER.Queue(created);
    });
}

}  // namespace

int32_t InstantiateEcsManager::SummonSoilder(const SummonSpawn& spawn) {
    // Taken before the row is looked up, so a request with an unknown `config_id` uses up an id
    // too.
    const int32_t smid =
        tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_INSTANTIATE_ENEMY);
    const SummonSoliderConfigData* config =
        EnemyConfigManager::Instance().GetECSSummonSoliderConfig(spawn.config_id);
    if (!config) return -1;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(spawn.summon_hero_smid);

    SummonSoliderConfigComponent unit;
    unit.smid = smid;
    unit.owner_session_id = spawn.owner_session_id;
    unit.fellow_hero_target_smid = spawn.fellow_target_smid;
    unit.summon_hero_smid = spawn.summon_hero_smid;
    // The hero may not be found; its level then counts as 0 and the summon goes on.
    unit.hero_level = hero ? hero->level : 0;
    unit.watch_pos2d = spawn.start_pos.XZ();
    unit.watch_range_squared = watch_range_squared;
    unit.config = config;
    unit.behavior_id = config->behavior_id;

    UnitTransform transform;
    transform.SetValue(spawn.start_pos, spawn.forward, {config->size, config->size, config->size});

    SummonSoliderData soldier;
    soldier.smid = smid;
    soldier.summon_index = spawn.summon_index;
    soldier.move_target_smid = spawn.target_smid;
    soldier.attack_target_smid = -1;
    // Only the row's life time is scaled, not the added frames. With start 100, 30 added, a row of
    // 200 and a part of 0.25, the last frame is 100 + 30 + 200 + 50 = 380.
    soldier.dead_frame = spawn.init_frame + spawn.add_life_time + config->life_time +
                         (config->life_time * spawn.add_duartion_time_percentage).ToInt();
    soldier.state = SummonSoliderSystem::BIRTH;
    soldier.move_speed = config->move_speed * (1 + spawn.move_speed_add_percent);
    soldier.attack_speed_frame = AttackFrames(config->attack_speed, spawn.attack_speed_add_percent);
    // Range grows by a plain sum, whereas move speed above is multiplied: a speed of 4 with 0.5
    // added becomes 6.
    soldier.attack_range = config->attack_range + spawn.attack_range_add;
    soldier.start_attack_frame = -1;
    soldier.init_time = TimeUtils::GetCurrentTimeIndex();
    soldier.critical_percent = spawn.critical_percent + config->critical_rate;
    soldier.critical_damage_percentage = spawn.critical_damage_percentage;
    soldier.damage = spawn.damage;
    soldier.skill_id = config->skill_id;
    soldier.hp = config->hp;
    soldier.total_hp = config->hp;

    ECSDataManager& units = ECSDataManager::Instance();
    units.summonSoliderConfigDataDict.TrySet(smid, unit);
    units.unitTransformDataDict.TrySet(smid, transform);
    units.unitLookDict.TrySet(smid, {.prefab_key = engine::PoolString(spawn.prefab_key),
                                     .scale = config->size.ToFloat(),
                                     .shadow_scale = config->size.ToFloat()});
    units.summonSoliderDataDict.TrySet(smid, soldier);
    // Comes after the four records, so that the system can find them under this id.
    SummonSoliderSystem::Instance().AddSummonSoilder(smid);
    SummonSoilderECSPrefab({.summon_soilder_smid = smid,
                            .prefab_key = engine::PoolString(spawn.prefab_key),
                            .start_pos = spawn.start_pos,
                            .forward = spawn.forward,
                            .animation_index = spawn.animation_index,
                            .scale = config->size});
    return soldier.dead_frame;
}

}  // namespace game
