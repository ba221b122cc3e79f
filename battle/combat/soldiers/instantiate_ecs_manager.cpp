#include "battle/combat/soldiers/instantiate_ecs_manager.h"

#include <algorithm>
#include <utility>

#include "base/async_action_manager.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/tutorials/tutorial_reports.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/records/maps.h"

namespace game {

using engine::BigInt;
using engine::Fixed;

namespace {

constexpr Fixed default_circle = Fixed::Of("0.75");  // around every enemy

BigInt TotalHealth(const EnemySpawn& spawn, const EnemyConfigData& config) {
    if (spawn.total_hp != -1) return spawn.total_hp;
    if (spawn.player_count == 0) return config.hp;
    const int32_t growth =
        BattleConfigManager::Instance().GetLevelGlow(spawn.config->type, spawn.player_count);
    const BigInt grown = config.hp + config.hp * growth / 100;
    const bool is_final_boss = spawn.config->type == EnemyType::FINAL_BOSS_1;
    if (!is_final_boss || !IsMode(BattleConfigManager::Instance().game_mode(), ModeFamily::endless)) {
        return grown;
    }
    const PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(spawn.owner_session_id);
    const int32_t more = owner ? owner->GetBuffValue(TriggerBuffType::add_final_boss_hp).ToInt() : 0;
    return grown * (100 + more) / 100;
}

void StartTriggers(const EnemySpawn& spawn, int32_t smid) {
    PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(spawn.owner_session_id);
    if (!owner) return;
    for (const int32_t trigger : spawn.config->trigger_id) {
        owner->trigger_dispatch.MakeEnemyAddPipeline(trigger, smid);
    }
    if (!spawn.has_key_enemy_triggers) return;
    for (const int32_t trigger : owner->key_enemy_trigger_list.GetReadOnlyArray()) {
        owner->trigger_dispatch.MakeEnemyAddPipeline(trigger, smid);
    }
}

std::string_view ModelOf(const EnemySpawn& spawn) {
    return spawn.prefab.empty() ? spawn.config->prefab : spawn.prefab;
}

// How those outside hear of a new enemy.
struct Announcement {
    const tolvi::Event<CreateEnemyPrefab>& event;
    bool comes_always = false;  // also when the battle is skipped
};

// Once everything is there. They get copies: the battle may be over by then.
void Announce(const EnemySpawn& spawn, const EnemyConfigComponent& unit, const Announcement& announcement) {
    const auto is_heard = [always = announcement.comes_always] {
        return always || BattleUserDBManager::Instance().IsShowEffect();
    };
    if (!is_heard()) return;
    CreateEnemyPrefab created{.solider_smid = unit.smid,
                              .config_id = engine::PoolString(spawn.config->id),
                              .prefab_key = engine::PoolString(ModelOf(spawn)),
                              .start_pos = spawn.start_pos,
                              .forward = spawn.forward,
                              .animation_index = spawn.animation_index,
                              .scale = spawn.scale.ToFloat(),
                              .shadow_scale = spawn.shadow_scale.ToFloat(),
                              .is_black = unit.is_clone_enemy(),
                              .once_path_id = unit.once_paths_config_id,
                              .loop_path_id = unit.loop_paths_config_id,
                              .dist = spawn.dist.ToFloat(),
                              .is_move_loop = spawn.is_loop_move};
    tolvi::AsyncActionManager::Instance().DoAsyncAction(
        [created = std::move(created), is_heard, &event = announcement.event] {
            if (is_heard()) event.Queue(created);
        });
}

int32_t MakeEnemy(const EnemySpawn& spawn, SoldierSystem& soldiers, const Announcement& announcement) {
    const EnemyVO& enemy = *spawn.config;
    EnemyConfigComponent unit{EnemyType{enemy.type}};
    unit.smid =
        spawn.smid != -1
            ? spawn.smid
            : tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_INSTANTIATE_ENEMY);
    unit.config = BattleConfigManager::Instance().GetECSEnemyConfig(enemy.id);
    if (!unit.config) return -1;
    const EnemyConfigData& config = *unit.config;
    if (spawn.has_time_limit && enemy.type == EnemyType::LIMITED_TIME_BOSS) {
        EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(unit.smid, config.drop_args, spawn.owner_session_id);
    }

    if (spawn.is_shadow_enemy) unit.type_bit |= EnemyType::CLONE_ENEMY;
    unit.owner_smid = spawn.owner_session_id;
    unit.init_frame = spawn.init_frame;
    const bool has_reward = spawn.has_reward && !spawn.is_shadow_enemy;
    unit.coin = has_reward ? enemy.coin : 0;
    unit.soul = has_reward ? enemy.soul : 0;
    unit.pop = enemy.pop;
    unit.attack = enemy.attack;
    unit.damage_summon = enemy.damage_summon;
    unit.lable_bit = EnemyConfigManager::Instance().GetEnemyLable(enemy.prefab);
    unit.group = spawn.group;
    unit.behavior_id = enemy.behavior_id;
    unit.skill_id.assign(enemy.skill_list.begin(), enemy.skill_list.end());
    unit.once_paths_config_id = soldiers.Paths().GetCustomPathKey(spawn.once_path_id);
    unit.loop_paths_config_id = soldiers.Paths().GetCustomPathKey(spawn.loop_path_id);
    unit.door_index = spawn.door_index;
    unit.soul_boss_index = spawn.soul_boss_index;
    unit.wave_group_count = spawn.wave_group_count;

    UnitTransform transform;
    transform.SetValue(spawn.start_pos, spawn.forward, {spawn.scale, spawn.scale, spawn.scale});

    SoliderData soldier;
    soldier.type_bit = unit.type_bit;
    soldier.smid = unit.smid;
    soldier.move_speed = enemy.move_speed;
    soldier.dist = spawn.dist;
    soldier.is_loop_move = spawn.is_loop_move;
    soldier.is_can_move = enemy.move_speed != 0;
    soldier.destory_time = spawn.last_frame;
    if (spawn.last_frame == -1 && config.life_time != -1) {
        soldier.destory_time = TimeUtils::GetCurrentTimeIndex() + config.life_time;
    }

    HpComponentData health;
    health.type_bit = unit.type_bit;
    const BigInt total_hp = TotalHealth(spawn, config);
    health.hp = spawn.hp == -1 ? total_hp : spawn.hp;
    health.total_hp = total_hp;
    health.armor = spawn.armor == -1 ? Fixed(config.armor) : spawn.armor;
    health.shield = spawn.init_shield;
    health.total_shield = spawn.init_shield;

    ECSDataManager& units = ECSDataManager::Instance();
    soldiers.AddRecord(unit, soldier);
    units.soliderConfigDataDict.TrySet(unit.smid, unit);
    units.unitTransformDataDict.TrySet(unit.smid, transform);
    if (spawn.is_seen) {
        units.unitLookDict.TrySet(unit.smid, {.prefab_key = engine::PoolString(ModelOf(spawn)),
                                              .scale = spawn.scale.ToFloat(),
                                              .shadow_scale = spawn.shadow_scale.ToFloat(),
                                              .is_black = unit.is_clone_enemy()});
    }
    units.soldier_look_summon.TrySet(unit.smid, -1);
    units.soliderHpDataDict.TrySet(unit.smid, health);
    for (const bool is_blue : {true, false}) {
        const uint8_t side = is_blue ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
        if (!spawn.has_body || (spawn.group & side) == 0) continue;
        MutltPhyicsManager::Instance().CreatorCircleBody(
            default_circle, spawn.start_pos.XZ(), {unit.smid, CustomUserData::TYPE_ENEMY_GROUP, is_blue},
            true);
    }
    StartTriggers(spawn, unit.smid);
    soldiers.AddSoilder(unit.smid);
    if (spawn.is_seen) Announce(spawn, unit, announcement);
    return unit.smid;
}

}  // namespace

void EnemySpawn::ComeThrough(const MakeEnemyDoorData& door, const EnemyVO& enemy, int32_t turn) {
    config = &enemy;
    init_frame = TimeUtils::GetCurrentTimeIndex();
    once_path_id = door.oncePath_name;
    if (const size_t loops = door.loopPaths_names.size()) {
        loop_path_id = door.loopPaths_names[static_cast<size_t>(turn) % loops];
    }
    animation_index = static_cast<int32_t>(SoliderData::Animation::IDLE);
    scale = enemy.size;
    shadow_scale = enemy.shadow_size;
}

int32_t InstantiateEcsManager::InstantiateGVEEnemy(const EnemySpawn& spawn) {
    const int32_t smid =
        MakeEnemy(spawn, GVESoldierSystem::Instance(), {EVENT_DEFINE::INSTANTIATE_GVE_ENEMY});
    if (smid != -1 && spawn.is_seen) {
        TellTutorial(spawn.owner_session_id, EVENT_DEFINE::TUTORIAL_ENEMY_TYPE, spawn.config->type, smid);
        TellGuide(spawn.owner_session_id, EVENT_DEFINE::GUIDE_ENEMY_TYPE, spawn.config->type, smid);
        TellStory(spawn.owner_session_id, EVENT_DEFINE::STORYDIALOGUE_ENEMY_TYPE, spawn.config->type, smid);
    }
    return smid;
}

int32_t InstantiateEcsManager::InstantiateGVEReviveEnemy(EnemySpawn spawn) {
    const MapPaths& paths = GVESoldierSystem::Instance().Paths();
    spawn.start_pos =
        paths.GetMapPathPoint(paths.GetCustomPathKey(spawn.once_path_id),
                              paths.GetCustomPathKey(spawn.loop_path_id), spawn.is_loop_move, spawn.dist);
    spawn.has_time_limit = false;
    // Guides, lessons and stories don't wait for it.
    return MakeEnemy(spawn, GVESoldierSystem::Instance(), {EVENT_DEFINE::INSTANTIATE_GVE_ENEMY});
}

int32_t InstantiateEcsManager::InstantiateVirtualEnemy(EnemySpawn spawn) {
    spawn.is_seen = false;
    spawn.has_reward = false;
    spawn.has_time_limit = false;
    return InstantiateGVEEnemy(spawn);
}

int32_t InstantiateEcsManager::InstantiateRaidEnemy(EnemySpawn spawn, int32_t door_group_index) {
    const int32_t type = spawn.config->type, owner = spawn.owner_session_id;
    spawn.has_time_limit = false;
    spawn.is_seen = type != EnemyType::PHASE_3_BOSS;
    const int32_t smid = InstantiateGVEEnemy(spawn);
    const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
    if (!health) return smid;
    const BigInt total_hp = health->total_hp;
    switch (type) {
        case EnemyType::FINAL_DAMAGE_ENEMY:
        case EnemyType::PHASE_3_BOSS:
            EVENT_DEFINE::ADD_PHASE_3_BOSS.Raise(smid, owner, total_hp, door_group_index);
            break;
        case EnemyType::LIMITED_TIME_BOSS:
            EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(smid, spawn.config->drop_args, owner);
            break;
        case EnemyType::CANNON_READY_BOSS:
            EVENT_DEFINE::ADD_RANNON_BOSS.Raise(smid, owner, total_hp);
            Show(EVENT_DEFINE::RAID_CREATE_CANNON_HP, smid, total_hp);
            break;
        case EnemyType::PHASE_3_BOSS_CLONE: {
            const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
            const auto seat = std::find(sites.begin(), sites.end(), owner);
            EVENT_DEFINE::ADD_PHASE_3_BOSS_CLONE.Raise(
                smid, total_hp, owner, seat == sites.end() ? -1 : static_cast<int32_t>(seat - sites.begin()));
            break;
        }
        case EnemyType::ALCHEMY_EQUIP_BOSS:
            Show(EVENT_DEFINE::RAID_CREATE_DISPLE_ENEMY(owner));
            break;
        default:
            break;
    }
    return smid;
}

int32_t InstantiateEcsManager::InstantiateBSYZEnemy(const EnemySpawn& spawn) {
    return MakeEnemy(spawn, BSYZSoldierSystem::Instance(), {EVENT_DEFINE::INSTANTIATE_BSYZ_ENEMY, true});
}

int32_t InstantiateEcsManager::InstantiateJSKPEnemy(const EnemySpawn& spawn) {
    return MakeEnemy(spawn, JSKPSoldierSystem::Instance(), {EVENT_DEFINE::INSTANTIATE_KAIPAO_ENEMY, true});
}

int32_t InstantiateEcsManager::InstantiateJSKPReviveEnemy(EnemySpawn spawn) {
    const MapPaths& paths = JSKPSoldierSystem::Instance().Paths();
    const int32_t once = paths.GetCustomPathKey(spawn.once_path_id);
    spawn.start_pos = paths.GetMapPathPoint(once, -1, false, spawn.dist);
    spawn.loop_path_id = "empty";
    spawn.is_loop_move = false;
    return InstantiateJSKPEnemy(spawn);
}

int32_t InstantiateEcsManager::InstantiatePVPEnemy(const EnemySpawn& spawn) {
    EnemySpawn made = spawn;
    const int32_t type = spawn.config->type;
    made.is_seen = type != EnemyType::PVP_CHARGE_BOSS_BASE && type != EnemyType::PVP_CHARGE_BOSS_ATTAKC;
    PVPSoldierSystem& soldiers = PVPSoldierSystem::Instance();
    const int32_t smid = MakeEnemy(made, soldiers, {EVENT_DEFINE::INSTANTIATE_PVP_ENEMY});
    if (PVPSoliderData* soldier = soldiers.soldier_data_list.TryGetRefValue(smid)) {
        soldier->atk_charge_max = spawn.atk_charge_max;
        soldier->atk_charge_index = spawn.atk_charge_index;
    }
    if (smid != -1) Show(EVENT_DEFINE::STATISTICS_ADD_BOSS, spawn.owner_session_id, smid);
    return smid;
}

int32_t InstantiateEcsManager::InstantiateRandomPVPEnemy(EnemySpawn spawn) {
    spawn.has_time_limit = false;
    spawn.has_body = spawn.config->type != EnemyType::PVP_CHARGE_BOSS_BASE;
    return InstantiatePVPEnemy(spawn);
}

int32_t InstantiateEcsManager::InstantiateChargingBOSS(EnemySpawn spawn) {
    spawn.has_time_limit = false;
    spawn.has_body = false;
    return InstantiatePVPEnemy(spawn);
}

}  // namespace game

INSTANCE(game::InstantiateEcsManager)
