#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_maker.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/records/enemies.h"
#include "config/records/maps.h"

// Enemies that no wave brings: they appear somewhere on the way from a door. And what ends many at once.
namespace game {

using engine::BigInt;

namespace {

const MakeEnemyDoorData* FindDoor(GameMode game_mode, int32_t owner_session_id, int32_t door_index) {
    const WaveMaker* waves = WaveMaker::Of(game_mode);
    return waves ? waves->GetDoorData(owner_session_id, door_index) : nullptr;
}

void Kill(int32_t smid) {
    HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
    if (health) health->hp = 0;
}

}  // namespace

int32_t SoldierSystem::MakeBehindDoor(const std::string& config_id, EnemySpawn spawn) {
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(config_id);
    const MakeEnemyDoorData* door = FindDoor(start_.game_mode, spawn.owner_session_id, spawn.door_index);
    if (!enemy || !door) return -1;
    spawn.ComeThrough(*door, *enemy, 1);
    return MakeOnTheWay(spawn);
}

int32_t SoldierSystem::SummonEnemyNode(int32_t owner_session_id, const std::string& config_id,
                                       int32_t door_index, engine::Fixed dist, bool is_loop_move,
                                       const BigInt& total_hp, const std::string& effect_prefab_path) {
    const MakeEnemyDoorData* door = FindDoor(start_.game_mode, owner_session_id, door_index);
    if (!door) return -1;
    const int32_t smid =
        MakeBehindDoor(config_id, {.owner_session_id = owner_session_id,
                                   .door_index = door_index,
                                   .forward = {door->forward_x, door->forward_y, door->forward_z},
                                   .dist = dist,
                                   .is_loop_move = is_loop_move,
                                   .total_hp = total_hp});
    const UnitTransform* place = ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid);
    if (place && BattleSettingManager::Instance().GetIsHasEffect()) {
        ShowLive(EVENT_DEFINE::BATTLE_SUMMON_PLAYER_EFFECT,
                 effect_prefab_path == "empty" ? "fx/hero_skill/common/zhaohuanhuwei_skill.prefab"
                                               : effect_prefab_path,
                 place->Position.Get());
    }
    return smid;
}

void SoldierSystem::FuncSoldierAddToRevive(const EnemyConfigComponent& config) {
    const ECSDataManager& units = ECSDataManager::Instance();
    const SoliderData* dead = FindData(config.smid);
    const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(config.smid);
    const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(config.smid);
    if (!dead || !dead->add_to_revive || !health || !transform) return;
    const SoliderData& soldier = *dead;
    const BigInt total_hp = health->total_hp;
    DelayFrameManager::Instance().AddAction(
        TimeUtils::GetCurrentTimeIndex() + soldier.revive_time,
        [this, summon_id = soldier.enemy_summon_id,
         spawn = EnemySpawn{.owner_session_id = config.owner_smid,
                            .group = config.group,
                            .door_index = config.door_index,
                            .forward = transform->Forward,
                            .dist = soldier.dist + StepAhead(),
                            .is_loop_move = soldier.is_loop_move,
                            .total_hp = total_hp,
                            .hp = total_hp * soldier.revive_hp_percent / 100}] {
            MakeBehindDoor(EnemyConfigManager::Instance().GetEnemyIdBySummonConfigId(summon_id), spawn);
        });
}

void SoldierSystem::KillAlllEnemy() {
    for (const int32_t smid : GetAllSoilder()) Kill(smid);
}

void SoldierSystem::KillEnemyBySmid(int32_t soilder_smid) {
    Kill(soilder_smid);
}

void SoldierSystem::PlayerQuitBattle(int32_t session_id) {
    for (const int32_t smid : GetAllSoilder()) {
        const EnemyConfigComponent* config =
            ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
        if (!config || config->owner_smid != session_id) continue;
        const int32_t type = config->enemy_type();
        if (type == EnemyType::FINAL_BOSS_2) continue;  // all fight that one
        Kill(smid);
        // The bar that counts them only hears of hits.
        if (type == EnemyType::FINAL_BOSS_1) {
            Show(EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(type), smid, 0, 0, 0,
                 (config->group & EnemyConfigComponent::BLUE_GROUP) != 0, 0);
        }
        // Nobody is left to kill it in time.
        if (type == EnemyType::LIMITED_TIME_BOSS) {
            EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(smid, -1, session_id);
        }
    }
}

}  // namespace game
