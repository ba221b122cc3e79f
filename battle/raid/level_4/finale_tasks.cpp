#include "battle/raid/level_4/finale_tasks.h"

#include <algorithm>
#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_notice.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"

namespace game {

using engine::BigInt;
using engine::Bind;

namespace {

constexpr int32_t clone_set = 1;

std::vector<int32_t> PlayersOfRoom() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return {};
    const auto present = players->player_session_ids.GetReadOnlyArray();
    return {present.begin(), present.end()};
}

const PhaseBattleVO* Phase() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    return RaidBattleConfigManager::Instance().GetPhaseBattleVO(battle.level, battle.phase,
                                                                battle.difficulty);
}

}  // namespace

// ---- in one room

void RaidStateL4P3BossClone::InitWith(const tolvi::StateData& data) {
    task_count_ = data.Get<int32_t>(0);
    shield_value_ = data.Get<int64_t>(1);
    shield_stack_interval_ = data.Get<int32_t>(2);
}

// Clones come one by one; for now every player hears how strong his own will be.
void RaidStateL4P3BossClone::MakeClones() {
    OpenTaskSystem();
    player_count = static_cast<int32_t>(PlayersOfRoom().size());
    TellPreviews();
    if (shield_stack_interval_ > 0)
        next_shield_add_time_index_ = TimeUtils::GetCurrentTimeIndex() + shield_stack_interval_;
}

void RaidStateL4P3BossClone::OpenTaskSystem() {
    RaidTaskInBattleManager& tasks = RaidGameDataInBattleManager::Instance().Tasks();
    has_tasks_ = tasks.IsTaskPoolActive();
    if (!has_tasks_) return;
    for (const int32_t session_id : PlayersOfRoom()) tasks.InitAvailableTask(session_id);
    game::Show(EVENT_DEFINE::RAID_L4_P3_TASK_OPEN_SYSTEM);
}

void RaidStateL4P3BossClone::TellPreviews() const {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto taken = static_cast<int32_t>(sites.size() - static_cast<size_t>(std::ranges::count(sites, 0)));
    const BattleConfigManager& config = BattleConfigManager::Instance();
    std::vector<RaidValue> values = {0};
    for (const int32_t session_id : PlayersOfRoom()) {
        const auto seat = static_cast<int32_t>(std::ranges::find(sites, session_id) - sites.begin());
        const EnemyVO* clone =
            config.GetEnemyDataByID(ItemAt(FieldOf(Phase(), &PhaseBattleVO::boss_clone_enemy), seat));
        if (!clone) continue;
        const BigInt hp = clone->hp;
        values.emplace_back(session_id);
        values.emplace_back(BigInt(hp + hp * config.GetLevelGlow(clone->type, taken) / 100));
    }
    const auto clones = static_cast<int32_t>(values.size() / 2);
    values[0] = clones;
    if (clones > 0) SendRaidSync(SyncMeaasgeType::L4_P3_Preview_Boss_Clone_HP, values);
}

void RaidStateL4P3BossClone::Update() {
    RaidCloneState::Update();
    if (has_tasks_) CheckTaskCompletion();
    CheckAddShield();
}

void RaidStateL4P3BossClone::CheckTaskCompletion() {
    const RaidGameDataInBattleManager& rules = RaidGameDataInBattleManager::Instance();
    for (const int32_t session_id : PlayersOfRoom()) {
        if (completed_task_player_ids_.contains(session_id)) continue;
        const auto history = rules.GetTaskHistory(session_id);
        const auto done =
            static_cast<int32_t>(std::ranges::count(history, true, &std::pair<int32_t, bool>::second));
        if (std::exchange(last_player_completed_[session_id], done) != done)
            SendRaidSync(SyncMeaasgeType::L4_P3_Task_Player_Completed, {session_id, done});
        if (done < task_count_) continue;
        completed_task_player_ids_.insert(session_id);
        RaidMakeEnemyManager::Instance().L4P31MakeBossClone(clone_set, accumulated_shield_, session_id);
        if (static_cast<int32_t>(completed_task_player_ids_.size()) >= player_count)
            next_shield_add_time_index_ = -1;
    }
}

void RaidStateL4P3BossClone::CheckAddShield() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (next_shield_add_time_index_ == -1 || now < next_shield_add_time_index_) return;
    next_shield_add_time_index_ = now + shield_stack_interval_;
    accumulated_shield_ += shield_value_;
    SendRaidSync(SyncMeaasgeType::L4_P3_Preview_Boss_Clone_Shield, {accumulated_shield_});
}

void RaidStateL4P3BossClone::Announce(const P3EnemyVO& clone) const {
    SendRaidSync(SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP,
                 {clone.smid, clone.session_id, clone.pos_index, clone.total_hp, clone.init_shield});
}
void RaidStateL4P3BossClone::TellHealth(int32_t smid, const HpComponentData& health) const {
    SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
                 {smid, std::max<BigInt>(health.hp, 0), std::max<BigInt>(health.shield, 0)});
}
void RaidStateL4P3BossClone::CloneDead(const P3EnemyVO& clone) {
    SendRaidSync(SyncMeaasgeType::Clone_Boss_Dead, {clone.smid, clone.session_id});
}

void RaidStateL4P3BossClone::OnExit() {
    RaidCloneState::OnExit();
    has_tasks_ = false;
    accumulated_shield_ = 0;
    next_shield_add_time_index_ = -1;
    completed_task_player_ids_.clear();
    last_player_completed_.clear();
}

void RaidStateL4P3BossClone::AddTo(StateDigest& digest) const {
    RaidCloneState::AddTo(digest);
    digest.AddAll(accumulated_shield_, next_shield_add_time_index_, has_tasks_);
    digest.AddList(completed_task_player_ids_);
    for (const auto& [session_id, tasks] : last_player_completed_) digest.AddAll(session_id, tasks);
}

// ---- in all rooms

void RaidSyncStateL4P31::InitWith(const tolvi::StateData& data) {
    start_task_time_index_ = TimeUtils::GetCurrentTimeIndex() + data.Get<int32_t>(0);
}

void RaidSyncStateL4P31::OnEnter() {
    raid_in_game_vo.remained_time_index = start_task_time_index_;
    for (const int32_t session_id : raid_in_game_vo.players.GetReadOnlyArray())
        need_kill_clone_boss_players_.insert(session_id);
    Hear(EVENT_DEFINE::L4_CLONE_BOSS_DEAD, Bind<&RaidSyncStateL4P31::CloneBossDead>(this));
    Hear(EVENT_DEFINE::RAID_QUIT_GAME, Bind<&RaidSyncStateL4P31::PlayerQuit>(this));
    Hear(EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncStateL4P31::AddCloneBoss>(this));
    Hear(EVENT_DEFINE::L4_P3_UPDATE_PHASE_3_BOSS_CLONE_HP,
         Bind<&RaidSyncStateL4P31::UpdateCloneBossHP>(this));
    Hear(EVENT_DEFINE::RAID_L4_P3_PREVIEW_BOSS_CLONE_HP,
         Bind<&RaidSyncStateL4P31::OnPreviewBossCloneHP>(this));
    Hear(EVENT_DEFINE::RAID_L4_P3_PREVIEW_BOSS_CLONE_SHIELD,
         Bind<&RaidSyncStateL4P31::OnPreviewBossCloneShield>(this));
    Hear(EVENT_DEFINE::RAID_L4_P3_TASK_PLAYER_COMPLETED,
         Bind<&RaidSyncStateL4P31::OnTaskPlayerCompleted>(this));
}

void RaidSyncStateL4P31::Show() const {
    constexpr int32_t tasks = 1;
    if (game_over_time_index_ == -1) return;
    game::Show(EVENT_DEFINE::RAID_L4_P3_CHANGE_STEP, tasks);
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_ENEMY_HP, false);
    const auto known = raid_in_game_vo.known.Get();
    for (const auto& [session_id, hp] : known->preview_clone_init_hps)
        game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_CLONE_BOSS_STATE, session_id, true);
}

void RaidSyncStateL4P31::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (raid_in_game_vo.clones.TakeChange()) game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_ENEMY_HP, false);
    if (start_task_time_index_ != -1 && now >= start_task_time_index_) StartTasks(now);
    if (game_over_time_index_ == -1 || now < game_over_time_index_) return;
    game_over_time_index_ = -1;
    RaidGameDataInBattleManager::Instance().SetTimeUp();
    RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(false, true);
}

void RaidSyncStateL4P31::StartTasks(int32_t now) {
    start_task_time_index_ = -1;
    game_over_time_index_ = now + raid_in_game_vo.IntArg(finale::TASKS_LENGTH);
    raid_in_game_vo.remained_time_index = game_over_time_index_;
    RaidGameDataInBattleManager& rules = RaidGameDataInBattleManager::Instance();
    rules.Tasks().RegisterTaskPool(FieldOf(Phase(), &PhaseBattleVO::task_pool_ids));
    rules.MakeBossCloneWithShield(raid_in_game_vo.IntArg(finale::TASK_COUNT),
                                  raid_in_game_vo.Arg(finale::SHIELD_VALUE),
                                  raid_in_game_vo.IntArg(finale::SHIELD_INTERVAL));
    Show();
}

// All clones of a room are told of again when a new one comes; those that are known keep what they have lost.
void RaidSyncStateL4P31::AddCloneBoss(int32_t room_index, const P3EnemyVO& clone) {
    if (raid_in_game_vo.clones.Find(room_index, clone.smid)) return;
    raid_in_game_vo.clones.Add(clone);
    OnTaskPlayerCompleted(room_index, clone.session_id, raid_in_game_vo.IntArg(finale::TASK_COUNT));
    raid_in_game_vo.known.Change([&](RaidSyncL4P3VO::Known& known) {
        known.preview_clone_init_hps.erase(clone.session_id);
        if (known.preview_clone_init_hps.empty()) known.preview_clone_shield = 0;
    });
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_CLONE_BOSS_STATE, clone.session_id, false);
}

void RaidSyncStateL4P31::UpdateCloneBossHP(int32_t room_index, int32_t smid, const BigInt& hp,
                                           const BigInt& shield) {
    raid_in_game_vo.clones.Lower(room_index, smid, hp);
    raid_in_game_vo.clones.LowerShield(room_index, smid, shield);
}

void RaidSyncStateL4P31::CloneBossDead(int32_t room_index, int32_t smid, int32_t owner) {
    UpdateCloneBossHP(room_index, smid, 0, 0);
    if (need_kill_clone_boss_players_.erase(owner) > 0) CheckFallen();
}

// Whoever leaves before his clone has come has none.
void RaidSyncStateL4P31::PlayerQuit(int32_t session_id) {
    const auto clones = raid_in_game_vo.clones.All();
    if (std::ranges::count(clones, session_id, &P3EnemyVO::session_id) > 0) return;
    if (need_kill_clone_boss_players_.erase(session_id) > 0) CheckFallen();
}

void RaidSyncStateL4P31::CheckFallen() {
    if (!need_kill_clone_boss_players_.empty()) return;
    game_over_time_index_ = -1;
    raid_in_game_vo.StartPhase32();
    game::ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
                   BattleNotice::clones_fallen);
}

void RaidSyncStateL4P31::OnPreviewBossCloneHP(int32_t, const std::map<int32_t, BigInt>& hps) {
    raid_in_game_vo.known.Change([&](RaidSyncL4P3VO::Known& known) {
        for (const auto& [session_id, hp] : hps) known.preview_clone_init_hps[session_id] = hp;
    });
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_ENEMY_HP, true);
    for (const auto& [session_id, hp] : hps)
        game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_CLONE_BOSS_STATE, session_id, true);
}

void RaidSyncStateL4P31::OnPreviewBossCloneShield(int32_t, const BigInt& shield) {
    raid_in_game_vo.known.Change([&](RaidSyncL4P3VO::Known& known) {
        known.preview_clone_shield = std::max(known.preview_clone_shield, shield);
    });
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_ENEMY_HP, true);
}

void RaidSyncStateL4P31::OnTaskPlayerCompleted(int32_t room_index, int32_t session_id, int32_t count) {
    raid_in_game_vo.known.Change([&](RaidSyncL4P3VO::Known& known) {
        int32_t& done = known.player_task_completed[session_id];
        done = std::max(done, count);
    });
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_TASK_PLAYER_COMPLETED, room_index, session_id);
}

void RaidSyncStateL4P31::OnExit() {
    start_task_time_index_ = game_over_time_index_ = -1;
    need_kill_clone_boss_players_.clear();
}

}  // namespace game
