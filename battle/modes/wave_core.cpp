#include "battle/modes/wave_core.h"

#include <algorithm>

#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/free_field.h"
#include "battle/modes/limited_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_notice.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

using engine::BigInt;

namespace {

constexpr uint32_t modes_with_key_enemies = ModeFamily::endless | ModeFamily::raid | ModeFamily::jskp;
constexpr uint32_t modes_without_growth = ModeFamily::pve | ModeFamily::jskp;  // however many play
constexpr uint32_t modes_with_book = ModeFamily::gve | ModeFamily::endless;    // of the enemies met

void ShowTip(int32_t tip, int32_t wave) {
    ShowLive(EVENT_DEFINE::COMMON_ANI_ONCE_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             tip, wave);
}

}  // namespace

WaveMaker* WaveMaker::Of(GameMode game_mode) {
    const BattleParts* mode = FindBattleParts(game_mode);
    return mode ? &mode->waves() : nullptr;
}

bool WaveMaker::BeginFinalDamage() {
    constexpr int32_t pause = 30;  // frames
    if (!CanScoreModel() || IsInFinalDamageState()) return false;
    SetInFinalDamageState();
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + pause,
                                            [this] { DoMakeBattleLastEnemy(); });
    return true;
}

void WaveCore::Init(const BattleStart& start) {
    Clear();
    start_ = start;
    battle_start_frame_ = BattleConfigManager::Instance().GetMakeEnemyFrame();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    for (size_t seat = 0; seat < sites.size(); ++seat) {
        if (sites[seat] == 0 || (sites[seat] < 0 && !rules_.has_robots)) continue;
        seats_[sites[seat]] = static_cast<int32_t>(seat);
        ++player_count_;
    }
    if (rules_.has_challenges) {
        challenges_.Start([this](const EnemyRelease& release) { MakeNormalEnemy(release); },
                          rules_.has_super_enemies);
        challenges_.HearPurchases();
    }
    if (!rules_.waits_for_players) InitDoorAndDoMakeEnemy();
}

bool WaveCore::IsFinalBoss(const EnemyVO& enemy) const {
    return enemy.type == EnemyType::FINAL_BOSS_1 ||
           (rules_.has_shared_boss && enemy.type == EnemyType::FINAL_BOSS_2);
}

BigInt WaveCore::HealthOf(const EnemyVO& enemy) const {
    return enemy.hp +
           enemy.hp * BattleConfigManager::Instance().GetLevelGlow(enemy.type, player_count_) / 100;
}

void WaveCore::InitDoorAndDoMakeEnemy() {
    if (start_battle_ || battle_start_frame_ == -1) return;
    Schedule(TimeUtils::GetCurrentTimeIndex() + battle_start_frame_, {});
    BattleConfigManager::Instance().RemoveBattleSpawnsConfigVO();
}

// Rows come in the order of their waves.
void WaveCore::Schedule(int32_t first_frame, const Part& part) {
    start_battle_ = true;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    int32_t wave = 1;
    int32_t wave_start = first_frame;
    std::vector<int32_t> starts = *wave_starts.Get();
    starts.resize(std::min(starts.size(), static_cast<size_t>(part.behind)));
    for (const WaveSVO& row : config.GetBattleSpawnsConfigVO()) {
        if (!part.Has(row)) continue;
        const bool is_behind = final_boss_wave_ != -1 && row.wave > final_boss_wave_;
        if (is_behind && rules_.behind_boss != WaveRules::BehindBoss::Come) {
            if (IsForPoints()) final_wave_list_.push_back(row);
            continue;
        }
        if (row.wave != wave) wave_start += config.GetCurrentWaveTimeIndex(wave);
        wave = row.wave;
        const int32_t frame = wave_start + row.spawn_enemy_time;
        AddRow(row, frame);
        OnPlanned(row, wave_start);
        starts.resize(std::max<size_t>(starts.size(), static_cast<size_t>(wave)), frame);
        if (rules_.tells_plan) {
            EVENT_DEFINE::STORYEVENT_REFRESH_ENEMY_TIME.Queue(row.enemy_id, frame - battle_start_frame_);
        }
    }
    wave_starts.Set(std::move(starts));
    if (rules_.shows_doors) PlanDoors(first_frame, part);
}

void WaveCore::AddRow(const WaveSVO& row, int32_t first_frame, int32_t owner_session_id) {
    CountBosses(row);
    AddUncountedRow(row, first_frame, owner_session_id);
}

void WaveCore::DropRows() {
    makers_.clear();
    challenges_.DropGroups();
    ForgetFinalBosses();
}

void WaveCore::ForgetFinalBosses() {
    final_boss_wave_ = -1;
    final_boss_total_hp_ = 0;
    player_final_boss_count_ = 0;
}

void WaveCore::CountBosses(const WaveSVO& row) {
    all_enemy_count_ += row.count;
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(row.enemy_id);
    if (!enemy) return;
    if (IsFinalBoss(*enemy)) {
        final_boss_wave_ = row.wave;
        if (rules_.behind_boss != WaveRules::BehindBoss::Come) {
            engine::LogInfo("最终BOSS 波数:", row.wave);
        }
        final_boss_total_hp_ += HealthOf(*enemy) * (100 + more_final_boss_hp_) / 100 * row.count;
        player_final_boss_count_ += row.count;
    } else if (enemy->type == EnemyType::LIMITED_TIME_BOSS) {
        limited_enemies_[row.wave] = {HealthOf(*enemy) * row.count, row.count};
    }
}

void WaveCore::PlanDoors(int32_t first_frame, const Part& part) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    int32_t wave = 1;
    int32_t wave_start = first_frame;
    for (const WaveSVO& row : config.GetBattleSpawnsConfigVO()) {
        if (!part.Has(row)) continue;
        if (row.wave != wave) wave_start += config.GetCurrentWaveTimeIndex(wave);
        wave = row.wave;
        const bool is_open = row.door_open_time != -1 && row.door_close_time != -1;
        if (!is_open || (IsForPoints() && row.wave > final_boss_wave_)) continue;
        int32_t& time = door_times_[wave_start + row.door_open_time];
        time = std::max(time, row.door_close_time - row.door_open_time);
    }
}

void WaveCore::ShowDoors(int32_t now) {
    if (const auto opening = door_times_.extract(now))
        ShowFor(opening.mapped(), [](int32_t left) { EVENT_DEFINE::GVE_DOOR_EFFECT_SHOW(0).Queue(left); });
}

void WaveCore::FrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    for (auto maker = makers_.begin(); maker != makers_.end();) {
        if (maker->no_more_enemys()) {
            maker = makers_.erase(maker);
            continue;
        }
        if (maker->is_will_make_enemy && maker->make_enemy_frame - now <= rules_.announcement) {
            maker->is_will_make_enemy = false;
            OnAnnounced(maker->row, maker->make_enemy_frame);
        }
        if (maker->make_enemy_frame == now) Release(*maker);
        ++maker;
    }
    challenges_.FrameUpdate();
    ShowDoors(now);
}

void WaveCore::OnAnnounced(const WaveSVO& row, int32_t first_frame) {
    const int32_t wave = row.wave;
    BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(start_.game_mode);
    const int32_t own_player = BattleUserDBManager::Instance().current_session_id;
    const MakeEnemyDoorData* door = GetDoorData(own_player, row.door_index);
    const bool shows_way = rules_.shows != WaveRules::Shows::Sounds;
    if (shows_way && wave == 1 && door && rules && !rules->IsFirstWaveKnown()) {
        Show(EVENT_DEFINE::ENMEY_PATH_EFFECT, door->level_name, door->oncePath_name);
    }
    const EnemyVO* enemy = BattleConfigManager::Instance().FindEnemy(row.enemy_id);
    if (rules_.shows == WaveRules::Shows::FinalBossesToo && enemy && enemy->type == EnemyType::GOLD_BOSS) {
        ShowTip(BattleNotice::gold_boss, wave);
    }
    if (rules) rules->SetWaveData(wave, first_frame);
}

int32_t WaveCore::CountOf(const EnemyVO& enemy, int32_t players) {
    if (!CountsEachFinalBoss() || !IsFinalBoss(enemy)) return players;
    if (player_count_by_final_boss_time_ == 0) {
        player_count_by_final_boss_time_ = enemy.type == EnemyType::FINAL_BOSS_2 ? 1 : players;
    }
    return player_count_by_final_boss_time_;
}

// One enemy for each player. A row that names nobody still runs through, as it does for everybody else.
void WaveCore::Release(EnemyMaker& maker) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const EnemyVO* enemy = config.GetEnemyDataByID(maker.row.enemy_id);
    if (enemy && enemy->type == EnemyType::RANDOM_BOSS) {
        const std::string* drawn = DrawOne(config.GetRandomEnemys(enemy->id));
        enemy = drawn ? config.GetEnemyDataByID(*drawn) : nullptr;
    }
    released_count_ += 1;
    const tolvi::FixedArray<int32_t> players = OwnersOf(maker);
    if (enemy && players.Count() > 0) {
        const int32_t count = CountOf(*enemy, players.Count());
        const bool is_own_row = maker.owner_session_id != everybody || rules_.ways == WaveRules::Ways::OfRow;
        const int32_t way = is_own_row                               ? maker.wave_enemy_index
                            : rules_.ways == WaveRules::Ways::InTurn ? released_count_.Get()
                                                                     : 1;
        if (IsForPoints() && IsFinalBoss(*enemy)) EVENT_DEFINE::FINAL_WAVE.Raise();
        ShowRelease(maker.row, *enemy, maker.wave_enemy_index == 0, count);
        for (int32_t i = 0; i < count; ++i) {
            MakeNormalEnemy({.enemy = *enemy,
                             .owner_session_id = players[i % players.Count()],
                             .door_index = maker.row.door_index,
                             .wave_group_count = maker.row.count,
                             .index = way});
        }
    }
    ++maker.wave_enemy_index;
    maker.make_enemy_frame += maker.row.interval;
    CheckUpdateWave(maker.row);
}

tolvi::FixedArray<int32_t> WaveCore::OwnersOf(const EnemyMaker& maker) const {
    if (maker.owner_session_id != everybody) {
        return tolvi::FixedArray<int32_t>(std::vector<int32_t>{maker.owner_session_id});
    }
    return IsFreeField() ? OwnerOfSide(maker.row.door_index) : Owners();
}

tolvi::FixedArray<int32_t> WaveCore::Owners() const {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players ? players->player_session_ids.GetReadOnlyArray() : tolvi::FixedArray<int32_t>();
}

void WaveCore::ShowFinalBosses(int32_t times) const {
    Show(EVENT_DEFINE::FINAL_BOSS_CREAT, final_boss_total_hp_ * times, player_final_boss_count_ * times);
}

void WaveCore::ShowRelease(const WaveSVO& row, const EnemyVO& enemy, bool is_first, int32_t count) const {
    if (rules_.shows == WaveRules::Shows::Nothing) return;
    if (is_first) ShowLive(EVENT_DEFINE::EVENT_ENEMY_BORN_SOUND, enemy.prefab);
    if (rules_.shows == WaveRules::Shows::Sounds) return;
    const int32_t wave = row.wave;
    switch (enemy.type) {
        case EnemyType::GOLD_BOSS:
            return Show(EVENT_DEFINE::GOLD_BOSS_COMMING);
        case EnemyType::WAVE_BOSS:
            return ShowTip(BattleNotice::boss, wave);
        case EnemyType::FINAL_BOSS_1:
        case EnemyType::FINAL_BOSS_2:
            if (rules_.shows == WaveRules::Shows::FinalBossesToo && IsFinalBoss(enemy)) {
                ShowFinalBosses(CountsEachFinalBoss() ? count : 1);
            }
            return;
        case EnemyType::LIMITED_TIME_BOSS:
            if (CountsEachFinalBoss() && !IsFreeField()) {
                ShowLimitedBosses(HealthOf(enemy) * row.count, row.count, enemy.drop_args);
                ShowTip(rules_.limited_boss_tip, wave);
            } else if (const auto limited = limited_enemies_.find(wave); limited != limited_enemies_.end()) {
                ShowLimitedBosses(limited->second.hp, limited->second.count, enemy.drop_args);
                ShowTip(rules_.limited_boss_tip, wave);
            }
            return;
        default:
            return;
    }
}

bool WaveCore::IsFreeField() const {
    return IsMode(start_.game_mode, ModeFamily::bsyz);
}

bool WaveCore::FindWay(const EnemyRelease& release, EnemySpawn& spawn, const MakeEnemyDoorData* door) const {
    if (IsFreeField()) {
        ComeFromSide(release.door_index, release.enemy, spawn);
        return true;
    }
    if (!door) door = GetDoorData(release.owner_session_id, release.door_index);
    if (!door) {
        engine::LogError("no door ", release.door_index, " for player ", release.owner_session_id);
        return false;
    }
    spawn.ComeThrough(*door, release.enemy, release.index);
    if (rules_.stops_at_end) spawn.loop_path_id = "empty";
    spawn.start_pos = {door->start_pos_x, door->start_pos_y, door->start_pos_z};
    spawn.forward = {door->forward_x, door->forward_y, door->forward_z};
    return true;
}

bool WaveCore::PrepareSpawn(const EnemyRelease& release, EnemySpawn& spawn,
                            const MakeEnemyDoorData* door) const {
    if (!FindWay(release, spawn, door)) return false;
    spawn.owner_session_id = release.owner_session_id;
    spawn.wave_group_count = release.wave_group_count;
    spawn.door_index = release.door_index;
    if (!IsMode(start_.game_mode, modes_without_growth)) spawn.player_count = player_count_;
    spawn.has_time_limit = rules_.has_time_limits;
    spawn.has_key_enemy_triggers = IsMode(start_.game_mode, modes_with_key_enemies);
    return true;
}

int32_t WaveCore::Instantiate(const EnemySpawn& spawn) const {
    return SoldierSystem::Of(start_.game_mode)->MakeOfWave(spawn);
}

void WaveCore::MakeNormalEnemy(const EnemyRelease& release) const {
    EnemySpawn spawn;
    if (!PrepareSpawn(release, spawn)) return;
    Instantiate(spawn);
    if (IsMode(start_.game_mode, modes_with_book)) {
        StatisticsManager::Instance().AddEnemy(release.owner_session_id, release.enemy.prefab);
    }
}

// All at once, and whatever is left of them when the last one's time is over, the battle is won.
void WaveCore::DoMakeBattleLastEnemy() {
    constexpr int32_t countdown_ends = 30, first_enemy = 90, last_look = 270;  // frames
    if (!start_battle_) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    int32_t life_time = 0;
    for (const WaveSVO& row : final_wave_list_) {
        life_time =
            FieldOf(BattleConfigManager::Instance().GetEnemyDataByID(row.enemy_id), &EnemyVO::life_time);
        makers_.push_back({row, now + first_enemy, everybody});
    }
    DelayFrameManager& later = DelayFrameManager::Instance();
    later.AddAction(now + countdown_ends, [mode = start_.game_mode, has_tip = rules_.ends_with_points] {
        if (BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(mode))
            rules->EndFinalCountdown();
        Show(EVENT_DEFINE::HIDE_FINAL_BOSS_HP);
        if (has_tip) Show(EVENT_DEFINE::BATTLE_TIP_FINAL_DAMAGE_ENEMY, first_enemy - countdown_ends);
    });
    if (!rules_.ends_with_points) return;
    points_end_ = now + life_time + last_look;
    later.AddAction(points_end_, [mode = start_.game_mode] {
        if (BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(mode)) rules->Gameover(true);
    });
}

int32_t WaveCore::GetFinalBossCount() const {
    if (CountsEachFinalBoss()) return player_final_boss_count_ * player_count_by_final_boss_time_;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const int32_t times = rules_.counts_boss_for_each && players ? players->GetInGamePlayerCount() : 1;
    return player_final_boss_count_ * times;
}

const MakeEnemyDoorData* WaveCore::GetDoorData(int32_t player_session_id, int32_t door_index) const {
    const auto seat = seats_.find(player_session_id);
    const DoorGroupData* doors = seat == seats_.end() ? nullptr : RowAt(start_.map->door_group, seat->second);
    return doors ? RowAt(doors->doors, door_index) : nullptr;
}

void WaveCore::ChangeSeats(int32_t session_id, int32_t seat) {
    const auto own = seats_.find(session_id);
    if (own == seats_.end()) return;
    for (auto& [other, taken] : seats_) {
        if (taken == seat) taken = own->second;
    }
    own->second = seat;
}

void WaveCore::Clear() {
    battle_start_frame_ = -1;
    start_battle_ = false;
    player_count_ = 0;
    seats_.clear();
    makers_.clear();
    wave_starts.Set({});
    challenges_.Clear();
    all_enemy_count_ = 0;
    released_count_ = 0;
    final_boss_wave_ = -1;
    player_final_boss_count_ = 0;
    final_boss_total_hp_ = 0;
    more_final_boss_hp_ = 0;
    player_count_by_final_boss_time_ = 0;
    final_wave_list_.clear();
    is_in_final_damage_state_ = false;
    points_end_ = 0;
    door_times_.clear();
    limited_enemies_.clear();
}

void WaveCore::AddTo(StateDigest& digest) const {
    digest.AddAll(start_battle_, released_count_);
    if (IsForPoints()) digest.AddAll(player_count_by_final_boss_time_, is_in_final_damage_state_);
    for (const EnemyMaker& maker : makers_) {
        digest.AddAll(maker.row.enemy_id, maker.row.count, maker.row.interval, maker.row.door_index,
                      maker.make_enemy_frame, maker.wave_enemy_index, maker.owner_session_id);
    }
    challenges_.AddTo(digest);
}

void SinglePrologueMakeEnemyManager::TutotialCommondDoMakeEnemy(int32_t, const WaveSVO& wave) {
    constexpr int32_t first_enemy = 60;  // frames
    AddUncountedRow(wave,
                    TimeUtils::GetCurrentTimeIndex() + wave.spawn_enemy_time + first_enemy + ReadyFrames());
}

}  // namespace game

INSTANCE(game::TowerMakeEnemyManager)
INSTANCE(game::StoneMakeEnemyManager)
INSTANCE(game::StoryMakeEnemyManager)
INSTANCE(game::PveMakeEnemyManager)
INSTANCE(game::SinglePrologueMakeEnemyManager)
INSTANCE(game::GVEMakeEnemyManager)
INSTANCE(game::MGVEMakeEnemyManager)
INSTANCE(game::BSYZMakeEnemyManager)
