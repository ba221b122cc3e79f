#include "battle/modes/wave_core.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/instantiate_ecs_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace game {

using engine::BigInt;

namespace {

constexpr int32_t announcement = 300;  // frames ahead

// Banners of the battle screen.
constexpr int32_t wave_boss_tip = 4;
constexpr int32_t gold_boss_tip = 8;
constexpr int32_t limited_boss_tip = 22;

void ShowTip(int32_t tip, int32_t wave) {
    Show(engine::Concat("COMMON_ANI_ONCE_TIPS", BattleUserDBManager::Instance().current_session_id.Get()),
         tip, wave);
}

}  // namespace

WaveMaker* WaveMaker::Of(GameMode game_mode) {
    switch (game_mode) {
        case GameMode::tower:
            return &TowerMakeEnemyManager::Instance();
        case GameMode::stone:
            return &StoneMakeEnemyManager::Instance();
        default:
            return nullptr;
    }
}

void WaveCore::Init(const BattleStart& start) {
    Clear();
    start_ = start;
    battle_start_frame_ = BattleConfigManager::Instance().GetMakeEnemyFrame();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    for (size_t seat = 0; seat < sites.size(); ++seat) {
        if (sites[seat] <= 0) continue;
        seats_[sites[seat]] = static_cast<int32_t>(seat);
        ++player_count_;
    }
}

BigInt WaveCore::HealthOf(const EnemyVO& enemy) const {
    return enemy.hp +
           enemy.hp * BattleConfigManager::Instance().GetLevelGlow(enemy.type, player_count_) / 100;
}

// Rows come in the order of their waves. Those behind the wave of the final boss never come.
void WaveCore::InitDoorAndDoMakeEnemy() {
    if (start_battle_ || battle_start_frame_ == -1) return;
    start_battle_ = true;
    BattleConfigManager& config = BattleConfigManager::Instance();
    int32_t wave = 1;
    int32_t wave_start = TimeUtils::GetCurrentTimeIndex();
    int32_t final_boss_wave = -1;
    for (const WaveSVO& row : config.GetSpawns()) {
        if (final_boss_wave != -1 && row.wave > final_boss_wave) continue;
        const EnemyVO* enemy = config.GetEnemyDataByID(row.enemy_id);
        if (enemy && enemy->type == EnemyType::FINAL_BOSS_1) {
            final_boss_wave = row.wave;
            final_boss_total_hp_ += HealthOf(*enemy) * row.count;
            player_final_boss_count_ += row.count;
        } else if (enemy && enemy->type == EnemyType::LIMITED_TIME_BOSS) {
            limited_enemies_[row.wave] = {HealthOf(*enemy) * row.count, row.count};
        }
        if (row.wave != wave) wave_start += config.GetCurrentWaveTimeIndex(wave);
        wave = row.wave;
        makers_.push_back({row, wave_start + row.spawn_enemy_time + battle_start_frame_});
    }
    config.RemoveBattleSpawnsConfigVO();
}

void WaveCore::FrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    for (auto maker = makers_.begin(); maker != makers_.end();) {
        if (maker->no_more_enemys()) {
            maker = makers_.erase(maker);
            continue;
        }
        if (maker->is_will_make_enemy && maker->make_enemy_frame - now <= announcement) Announce(*maker);
        if (maker->make_enemy_frame == now) Release(*maker);
        ++maker;
    }
}

void WaveCore::Announce(EnemyMaker& maker) {
    maker.is_will_make_enemy = false;
    const int32_t wave = maker.row.wave;
    BattleData* rules = BattleData::Of(start_.game_mode);
    const int32_t own_player = BattleUserDBManager::Instance().current_session_id;
    const MakeEnemyDoorData* door = GetDoorData(own_player, maker.row.door_index);
    if (wave == 1 && door && rules && !rules->IsFirstWaveKnown()) {
        Show("ENMEY_PATH_EFFECT", door->level_name, door->oncePath_name);
    }
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(maker.row.enemy_id);
    if (enemy && enemy->type == EnemyType::GOLD_BOSS) ShowTip(gold_boss_tip, wave);
    if (rules) rules->SetWaveData(wave, maker.make_enemy_frame);
}

// One enemy for each player. A row that names nobody still runs through, as it does for everybody else.
void WaveCore::Release(EnemyMaker& maker) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const EnemyVO* enemy = config.GetEnemyDataByID(maker.row.enemy_id);
    if (enemy && enemy->type == EnemyType::RANDOM_BOSS) {
        const std::string* drawn = DrawOne(config.GetRandomEnemys(enemy->id));
        enemy = drawn ? config.GetEnemyDataByID(*drawn) : nullptr;
    }
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (enemy && players) {
        ShowRelease(maker, *enemy);
        for (const int32_t session_id : players->player_session_ids.GetReadOnlyArray()) {
            MakeNormalEnemy(maker, *enemy, session_id);
        }
    }
    ++maker.wave_enemy_index;
    maker.make_enemy_frame += maker.row.interval;
}

void WaveCore::ShowRelease(const EnemyMaker& maker, const EnemyVO& enemy) const {
    if (maker.wave_enemy_index == 0 && !BattleSyncFrameManager::Instance().IsChaseFrame()) {
        Show("EVENT_ENEMY_BORN_SOUND", enemy.prefab);
    }
    const int32_t wave = maker.row.wave;
    switch (enemy.type) {
        case EnemyType::GOLD_BOSS:
            return Show("GOLD_BOSS_COMMING");
        case EnemyType::WAVE_BOSS:
            return ShowTip(wave_boss_tip, wave);
        case EnemyType::FINAL_BOSS_1:
            return Show("FINAL_BOSS_CREAT", final_boss_total_hp_, player_final_boss_count_);
        case EnemyType::LIMITED_TIME_BOSS:
            if (const auto limited = limited_enemies_.find(wave); limited != limited_enemies_.end()) {
                Show("LIMITET_TIME_BOSS_CREAT", limited->second.hp, limited->second.count, enemy.drop_args);
                ShowTip(limited_boss_tip, wave);
            }
            return;
        default:
            return;
    }
}

void WaveCore::MakeNormalEnemy(const EnemyMaker& maker, const EnemyVO& enemy,
                               int32_t owner_session_id) const {
    const MakeEnemyDoorData* door = GetDoorData(owner_session_id, maker.row.door_index);
    if (!door) {
        engine::LogError("no door ", maker.row.door_index, " for player ", owner_session_id);
        return;
    }
    EnemySpawn spawn;
    spawn.config = &enemy;
    spawn.owner_session_id = owner_session_id;
    spawn.init_frame = TimeUtils::GetCurrentTimeIndex();
    spawn.wave_group_count = maker.row.count;
    spawn.door_index = maker.row.door_index;
    spawn.start_pos = {door->start_pos_x, door->start_pos_y, door->start_pos_z};
    spawn.forward = {door->forward_x, door->forward_y, door->forward_z};
    spawn.once_path_id = door->oncePath_name;
    if (const size_t loops = door->loopPaths_names.size()) {
        spawn.loop_path_id = door->loopPaths_names[static_cast<size_t>(maker.wave_enemy_index) % loops];
    }
    spawn.player_count = player_count_;
    spawn.animation_index = static_cast<int32_t>(SoliderData::Animation::IDLE);
    spawn.scale = enemy.size;
    spawn.shadow_scale = enemy.shadow_size;
    InstantiateEcsManager::Instance().InstantiateGVEEnemy(spawn);
}

const MakeEnemyDoorData* WaveCore::GetDoorData(int32_t player_session_id, int32_t door_index) const {
    const auto seat = seats_.find(player_session_id);
    const DoorGroupData* doors = seat == seats_.end() ? nullptr : RowAt(start_.map->door_group, seat->second);
    return doors ? RowAt(doors->doors, door_index) : nullptr;
}

void WaveCore::Clear() {
    battle_start_frame_ = -1;
    start_battle_ = false;
    player_count_ = 0;
    seats_.clear();
    makers_.clear();
    player_final_boss_count_ = 0;
    final_boss_total_hp_ = 0;
    limited_enemies_.clear();
}

void WaveCore::AddTo(StateDigest& digest) const {
    digest.Add(start_battle_);
    for (const EnemyMaker& maker : makers_) digest.AddAll(maker.make_enemy_frame, maker.wave_enemy_index);
}

}  // namespace game
