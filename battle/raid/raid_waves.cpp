#include "battle/raid/raid_waves.h"

#include <algorithm>
#include <utility>

#include "base/fake_random.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_events.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

using engine::BigInt;

namespace {

constexpr int32_t seats = 4;  // a set of clones has one for each

const BattleUserDB& Battle() {
    return BattleUserDBManager::Instance().userDB;
}
// The place of the player's seat; -1 without one.
int32_t SeatOf(int32_t session_id) {
    const auto seat = std::ranges::find(Battle().sites, session_id);
    return seat == Battle().sites.end() ? -1 : static_cast<int32_t>(seat - Battle().sites.begin());
}
bool IsPhase(int32_t level, int32_t phase) {
    return Battle().level == level && Battle().phase == phase;
}

}  // namespace

void RaidMakeEnemyManager::Init(const BattleStart& start) {
    Clear();
    const BattleUserDB& battle = Battle();
    phase_battle_ =
        RaidBattleConfigManager::Instance().GetPhaseBattleVO(battle.level, battle.phase, battle.difficulty);
    if (IsPhase(2, 2))
        change_sync_wave_ = static_cast<int32_t>(ItemAt(FieldOf(phase_battle_, &PhaseBattleVO::args), 0));
    WaveCore::Init(start);
    EVENT_DEFINE::RAID_MAKE_CANNON_READY_ENEMY.Listen(
        engine::Bind<&RaidMakeEnemyManager::MakeCannonReadyEnemy>(this));
}

void RaidMakeEnemyManager::OnPlanned(const WaveSVO& row, int32_t wave_start) {
    constexpr int32_t last_look = 30;  // frames
    if (row.wave == change_sync_wave_) {
        raid_set_change_state_time_index_ = wave_start;
        change_sync_wave_ = -1;
    }
    const EnemyVO* enemy = BattleConfigManager::Instance().FindEnemy(row.enemy_id);
    if (!enemy) return;
    if (enemy->type == EnemyType::FINAL_DAMAGE_ENEMY) {
        sync_damage_boss_statistics_time_index_ =
            wave_start + row.count * row.interval + row.spawn_enemy_time + enemy->life_time + last_look;
    }
    if (enemy->type == EnemyType::FINAL_BOSS_1) final_boss_time_index_ = wave_start - ReadyFrames();
}

bool RaidMakeEnemyManager::Take(int32_t& frame, int32_t now) {
    if (frame == -1 || now < frame) return false;
    frame = -1;
    return true;
}

void RaidMakeEnemyManager::FrameUpdate() {
    WaveCore::FrameUpdate();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // What was asked for behind this manager's last turn comes now.
    if (Take(cannon_ready_make_enemy_time_index_, now)) ReleaseCannonReadyEnemies();
    if (Take(make_phase_3_boss_clone_enemy_time_index_, now)) ReleaseClones(now);
    ReleaseAskedClones();
    if (Take(make_phase_3_boss_enemy_time_index_, now)) ReleaseBosses();
}

// What phases ask for.

void RaidMakeEnemyManager::MakeCannonReadyEnemy(int32_t count) {
    cannon_ready_enemy_count_ = count;
    cannon_ready_make_enemy_time_index_ = TimeUtils::GetCurrentTimeIndex();
}
void RaidMakeEnemyManager::MakeL3P33Boss(int32_t count, int32_t phase_3_index) {
    cannon_ready_make_enemy_index_ = phase_3_index + 1;
    MakeCannonReadyEnemy(count);
}
void RaidMakeEnemyManager::MakeL4P1Boss(int32_t phase_3_index) {
    constexpr int32_t one_for_each = -1;
    cannon_ready_make_enemy_index_ = phase_3_index;
    MakeCannonReadyEnemy(one_for_each);
}
void RaidMakeEnemyManager::MakeBossClone(int32_t phase_3_index, int32_t count) {
    engine::LogInfo("MakePhase_3_BossClone === ", phase_3_index);
    make_phase_3_boss_clone_enemy_time_index_ = TimeUtils::GetCurrentTimeIndex();
    phase_enemy_index_ = std::max(0, phase_3_index - 1);
    player_count_by_boss_clone_ = count;
}
void RaidMakeEnemyManager::StartBossCloneSpawn(int32_t phase_3_index, int32_t count, int32_t interval) {
    boss_clone_spawn_interval_ = interval;
    MakeBossClone(phase_3_index, count);
}
void RaidMakeEnemyManager::StopBossCloneSpawn() {
    boss_clone_spawn_interval_ = 0;
    make_phase_3_boss_clone_enemy_time_index_ = -1;
}
void RaidMakeEnemyManager::MakePhase_3_Boss(int32_t phase_3_index, const Groups& groups, const Buffs& buffs) {
    engine::LogInfo("MakePhase_3_Boss");
    can_make_enemy_index_ = groups;
    boss_buff_list_ = buffs;
    make_phase_3_boss_enemy_time_index_ = TimeUtils::GetCurrentTimeIndex();
    phase_enemy_index_ = phase_3_index - 1;
}
void RaidMakeEnemyManager::L4P31MakeBossClone(int32_t phase_3_index, const BigInt& shield_value,
                                              int32_t target_session_id) {
    l4p3_clone_queue_.push_back({std::max(0, phase_3_index - 1), shield_value, target_session_id});
}

// And how it comes.

void RaidMakeEnemyManager::ReleaseCannonReadyEnemies() {
    const std::string& boss =
        ItemAt(FieldOf(phase_battle_, &PhaseBattleVO::boss_enemy), cannon_ready_make_enemy_index_);
    const std::vector<int32_t> players = PlayersNow();
    if (cannon_ready_enemy_count_ == -1) {
        for (const int32_t session_id : players)
            Release(boss, session_id, {.door_index = GetCannonBossDoorIndex()});
    } else if (!players.empty()) {
        const int32_t door = GetLevel3Phase3RaidBossDoorIndex();
        for (int32_t i = 0; i < cannon_ready_enemy_count_; ++i) {
            Release(boss, players[static_cast<size_t>(i) % players.size()], {.door_index = door});
        }
    }
    cannon_ready_enemy_count_ = 0;
    ++cannon_ready_make_enemy_index_;
}

void RaidMakeEnemyManager::ReleaseClones(int32_t now) {
    const std::vector<int32_t> players = PlayersNow();
    for (int32_t i = 0; i < player_count_by_boss_clone_ && !players.empty(); ++i) {
        const int32_t owner = players[static_cast<size_t>(i) % players.size()];
        Release(CloneOf(owner, phase_enemy_index_), owner, {.door_index = GetBossCloneDoorIndex()});
    }
    if (boss_clone_spawn_interval_ > 0) {
        make_phase_3_boss_clone_enemy_time_index_ = now + boss_clone_spawn_interval_;
    }
}

void RaidMakeEnemyManager::ReleaseAskedClones() {
    constexpr int32_t door = 2;
    for (const L4P3CloneRequest& clone : std::exchange(l4p3_clone_queue_, {})) {
        if (SeatOf(clone.session_id) == -1) {
            engine::LogWarning("ProcessL4P3CloneQueue: session_id ", clone.session_id,
                               " not found in sites, skip.");
            continue;
        }
        Release(CloneOf(clone.session_id, clone.phase_enemy_index), clone.session_id,
                {.door_index = door, .shield = clone.shield_value});
    }
}

void RaidMakeEnemyManager::ReleaseBosses() {
    const std::string& boss = ItemAt(FieldOf(phase_battle_, &PhaseBattleVO::boss_enemy), phase_enemy_index_);
    const std::vector<int32_t> players = PlayersNow();
    const Groups groups = std::exchange(can_make_enemy_index_, {});
    for (size_t group = 0; group < groups.size() && !players.empty(); ++group) {
        if (groups[group] != 1) continue;
        const auto place = static_cast<int32_t>(group);
        const DoorGroupData* doors = RowAt(Map().door_group, place);
        if (!doors) continue;
        // Of who sits there; others have moved up when somebody has left.
        const int32_t seated = ItemAt(Battle().sites, place);
        const int32_t owner = Has(players, seated) ? seated : players[group % players.size()];
        const int32_t smid =
            Release(boss, owner,
                    {.door_index = 2, .door_group = place, .door = RowAt(doors->doors, LastDoorOf(place))});
        for (const auto& [type, value] : boss_buff_list_) {
            BuffManagerV2::Instance().AddBuff({.source = smid,
                                               .target = smid,
                                               .ppline_id = -1,
                                               .type = static_cast<TriggerBuffType>(type),
                                               .BuffValue = value});
        }
    }
    boss_buff_list_.clear();
}

int32_t RaidMakeEnemyManager::Release(const std::string& enemy_id, int32_t owner_session_id,
                                      const Place& place) {
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(enemy_id);
    EnemySpawn spawn;
    if (!enemy ||
        !PrepareSpawn({.enemy = *enemy, .owner_session_id = owner_session_id, .door_index = place.door_index},
                      spawn, place.door)) {
        return -1;
    }
    spawn.init_shield = place.shield;
    return InstantiateEcsManager::Instance().InstantiateRaidEnemy(spawn, place.door_group);
}

int32_t RaidMakeEnemyManager::Instantiate(const EnemySpawn& spawn) const {
    return InstantiateEcsManager::Instance().InstantiateRaidEnemy(spawn, 0);
}

// Doors.

int32_t RaidMakeEnemyManager::LastDoorOf(int32_t group) const {
    const DoorGroupData* doors = RowAt(Map().door_group, group);
    return doors ? static_cast<int32_t>(doors->doors.Count()) - 1 : 0;
}

int32_t RaidMakeEnemyManager::OneOfLastDoors(int32_t count, int32_t turn, int32_t otherwise) const {
    const int32_t first = std::max(LastDoorOf(0) + 1 - count, 0);
    switch (Battle().difficulty) {
        case 1:
            return first + turn % count;
        case 2:
            return first + tolvi::FakeRandom::Range(0, count);
        default:
            return otherwise;
    }
}

int32_t RaidMakeEnemyManager::GetCannonBossDoorIndex() const {
    constexpr int32_t usual = 2;
    return Battle().level == 2 ? OneOfLastDoors(3, cannon_ready_make_enemy_index_, usual) : usual;
}

int32_t RaidMakeEnemyManager::GetLevel3Phase3RaidBossDoorIndex() const {
    constexpr int32_t usual = 2;
    return Battle().level == 3 ? LastDoorOf(0) : usual;
}

int32_t RaidMakeEnemyManager::GetBossCloneDoorIndex() const {
    constexpr int32_t usual = 1;
    return IsPhase(4, 1) ? OneOfLastDoors(4, phase_enemy_index_, usual) : usual;
}

const std::string& RaidMakeEnemyManager::CloneOf(int32_t session_id, int32_t set) const {
    return ItemAt(FieldOf(phase_battle_, &PhaseBattleVO::boss_clone_enemy),
                  std::max(SeatOf(session_id), 0) + seats * set);
}

std::vector<int32_t> RaidMakeEnemyManager::PlayersNow() const {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return {};
    const auto present = players->player_session_ids.GetReadOnlyArray();
    return {present.begin(), present.end()};
}

void RaidMakeEnemyManager::Clear() {
    WaveCore::Clear();
    EVENT_DEFINE::RAID_MAKE_CANNON_READY_ENEMY.Ignore(
        engine::Bind<&RaidMakeEnemyManager::MakeCannonReadyEnemy>(this));
    phase_battle_ = nullptr;
    make_phase_3_boss_clone_enemy_time_index_ = make_phase_3_boss_enemy_time_index_ =
        cannon_ready_make_enemy_time_index_ = -1;
    phase_enemy_index_ = cannon_ready_make_enemy_index_ = cannon_ready_enemy_count_ = 0;
    player_count_by_boss_clone_ = boss_clone_spawn_interval_ = 0;
    l4p3_clone_queue_.clear();
    can_make_enemy_index_.clear();
    boss_buff_list_.clear();
    final_boss_time_index_ = never;
    sync_damage_boss_statistics_time_index_ = change_sync_wave_ = raid_set_change_state_time_index_ = -1;
}

void RaidMakeEnemyManager::AddTo(StateDigest& digest) const {
    WaveCore::AddTo(digest);
    digest.AddAll(make_phase_3_boss_clone_enemy_time_index_, make_phase_3_boss_enemy_time_index_,
                  cannon_ready_make_enemy_time_index_, phase_enemy_index_, cannon_ready_make_enemy_index_,
                  sync_damage_boss_statistics_time_index_, raid_set_change_state_time_index_);
}

}  // namespace game

INSTANCE(game::RaidMakeEnemyManager)
