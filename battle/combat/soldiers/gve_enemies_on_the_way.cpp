#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/ecs_data_manager.h"
#include "battle/loop/instantiate_ecs_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_maker.h"
#include "config/managers/enemy_config_manager.h"
#include "config/records/enemies.h"
#include "config/records/maps.h"

// Enemies that no wave brings: they appear somewhere on the way from a door. And what ends many at once.
namespace game {

using engine::BigInt;

namespace {

// Who comes back, and what is left of it.
struct Comeback {
    GameMode game_mode;
    int32_t enemy_summon_id;
    int32_t owner_session_id;
    int32_t door_index;
    engine::FixedVec3 forward;
    engine::Fixed dist;
    bool is_loop_move;
    BigInt total_hp;
    BigInt hp;
};

// As it comes through the door. Without a row or a door there is none, and its row is null.
EnemySpawn SpawnBehindDoor(GameMode game_mode, std::string_view config_id, int32_t owner_session_id,
                           int32_t door_index) {
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(config_id);
    const WaveMaker* waves = WaveMaker::Of(game_mode);
    const MakeEnemyDoorData* door = waves ? waves->GetDoorData(owner_session_id, door_index) : nullptr;
    if (!enemy || !door) return {};
    constexpr int32_t turn = 1;
    EnemySpawn spawn = EnemySpawn::At(*door, *enemy, turn);
    spawn.owner_session_id = owner_session_id;
    spawn.door_index = door_index;
    return spawn;
}

void ComeBack(const Comeback& fallen) {
    const std::string& id = EnemyConfigManager::Instance().GetEnemyIdBySummonConfigId(fallen.enemy_summon_id);
    EnemySpawn spawn = SpawnBehindDoor(fallen.game_mode, id, fallen.owner_session_id, fallen.door_index);
    if (!spawn.config) return;
    spawn.forward = fallen.forward;
    spawn.dist = fallen.dist;
    spawn.is_loop_move = fallen.is_loop_move;
    spawn.total_hp = fallen.total_hp;
    spawn.hp = fallen.hp;
    InstantiateEcsManager::Instance().InstantiateGVEReviveEnemy(std::move(spawn));
}

void Kill(int32_t smid) {
    HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
    if (health) health->hp = 0;
}

}  // namespace

int32_t GVESoldierSystem::SummonEnemyNode(int32_t owner_session_id, const std::string& config_id,
                                          int32_t door_index, engine::Fixed dist, bool is_loop_move,
                                          const BigInt& total_hp, const std::string& effect_prefab_path) {
    EnemySpawn spawn = SpawnBehindDoor(start_.game_mode, config_id, owner_session_id, door_index);
    if (!spawn.config) return -1;
    spawn.dist = dist;
    spawn.is_loop_move = is_loop_move;
    spawn.total_hp = total_hp;
    const int32_t smid = InstantiateEcsManager::Instance().InstantiateGVEReviveEnemy(std::move(spawn));
    const UnitTransform* place = ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid);
    if (place && BattleSettingManager::Instance().GetIsHasEffect()) {
        Show("BATTLE_SUMMON_PLAYER_EFFECT",
             effect_prefab_path == "empty" ? "fx/hero_skill/common/zhaohuanhuwei_skill" : effect_prefab_path,
             place->Position.Get());
    }
    return smid;
}

void GVESoldierSystem::AddToRevive(const GVESoliderData& soldier, const EnemyConfigComponent& config) {
    const ECSDataManager& units = ECSDataManager::Instance();
    const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(soldier.smid);
    const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(soldier.smid);
    if (!health || !transform) return;
    const BigInt total_hp = health->total_hp;
    const Comeback fallen{.game_mode = start_.game_mode,
                          .enemy_summon_id = soldier.enemy_summon_id,
                          .owner_session_id = config.owner_smid,
                          .door_index = config.door_index,
                          .forward = transform->Forward,
                          .dist = soldier.dist,
                          .is_loop_move = soldier.is_loop_move,
                          .total_hp = total_hp,
                          .hp = total_hp * soldier.revive_hp_percent / 100};
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + soldier.revive_time,
                                            [fallen] { ComeBack(fallen); });
}

void GVESoldierSystem::KillAlllEnemy() {
    for (const int32_t smid : GetAllSoilder()) Kill(smid);
}

void GVESoldierSystem::PlayerQuitBattle(int32_t session_id) {
    for (const int32_t smid : GetAllSoilder()) {
        const EnemyConfigComponent* config =
            ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
        if (!config || config->owner_smid != session_id) continue;
        const int32_t type = config->enemy_type();
        if (type != EnemyType::FINAL_BOSS_1 && type != EnemyType::FINAL_BOSS_2) Kill(smid);
    }
}

}  // namespace game
