#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "battle/raid/level_4/finale.h"
#include "battle/raid/raid_clone_state.h"

// The first step of level 4's last phase: tasks, and a clone for who has done his.
namespace game {

// In one room.
class RaidStateL4P3BossClone : public RaidCloneState {
  public:
    using RaidCloneState::RaidCloneState;

  private:
    void InitWith(const tolvi::StateData& data) override;
    void MakeClones() override;
    void Update() override;
    void OnExit() override;
    void AddTo(StateDigest& digest) const override;
    engine::BigInt ShieldOfNew() const override { return accumulated_shield_; }
    void Announce(const P3EnemyVO& clone) const override;
    void TellHealth(int32_t smid, const HpComponentData& health) const override;
    void CloneDead(const P3EnemyVO& clone) override;
    void AllDead() override {}  // others are still to come

    void OpenTaskSystem();
    void TellPreviews() const;
    void CheckTaskCompletion();
    void CheckAddShield();

    int32_t task_count_ = 0;  // that bring a player his clone
    engine::BigInt shield_value_ = 0;
    int32_t shield_stack_interval_ = 0;  // frames
    engine::BigInt accumulated_shield_ = 0;
    int32_t next_shield_add_time_index_ = -1;  // frame; -1: it no longer grows
    bool has_tasks_ = false;
    std::set<int32_t> completed_task_player_ids_;       // their clones have been sent
    std::map<int32_t, int32_t> last_player_completed_;  // tasks by session id, as the others have heard
};

// In all rooms.
class RaidSyncStateL4P31 : public RaidStateOf<RaidSyncL4P3VO> {
  public:
    using RaidStateOf::RaidStateOf;

  private:
    void InitWith(const tolvi::StateData& data) override;
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override {
        digest.AddAll(start_task_time_index_, game_over_time_index_);
        digest.AddList(need_kill_clone_boss_players_);
    }

    void StartTasks(int32_t now);
    void AddCloneBoss(int32_t room_index, const P3EnemyVO& clone);
    void UpdateCloneBossHP(int32_t room_index, int32_t smid, const engine::BigInt& hp,
                           const engine::BigInt& shield);
    void PlayerQuit(int32_t session_id);
    void CheckFallen();
    void CloneBossDead(int32_t room_index, int32_t smid, int32_t owner);
    void OnPreviewBossCloneHP(int32_t room_index, const std::map<int32_t, engine::BigInt>& hps);
    void OnPreviewBossCloneShield(int32_t room_index, const engine::BigInt& shield);
    void OnTaskPlayerCompleted(int32_t room_index, int32_t session_id, int32_t count);

    int32_t start_task_time_index_ = -1, game_over_time_index_ = -1;  // frames
    std::set<int32_t> need_kill_clone_boss_players_;                  // session ids
};

}  // namespace game
