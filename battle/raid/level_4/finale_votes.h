#pragma once

#include <cstdint>

#include "battle/raid/level_4/finale.h"
#include "battle/raid/raid_boss_state.h"
#include "battle/raid/raid_message.h"

// The second step of level 4's last phase: votes, and the king. In each round one room decides where he goes,
// and the other one which perks all players get.
namespace game {

enum class L4P3Vote : int32_t { Enemy = 0, Buff = 1 };

// A vote of one room: the option that leads, or any when several do.
template <L4P3Vote kind>
class RaidStateL4P3Vote : public RaidStateOf<RaidLevel4Phase3VO> {
  public:
    using RaidStateOf::RaidStateOf;

  private:
    static constexpr bool is_buff = kind == L4P3Vote::Buff;
    static constexpr int32_t options = is_buff ? 3 : 2;

    void InitWith(const tolvi::StateData& data) override { vote_time_ = data.Get<int32_t>(0); }
    void OnEnter() override;
    void OnExit() override { raid_in_game_vo.ballot.Start(0); }
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override { digest.Add(exit_time_); }
    void OnPlayerVote(int32_t session_id, int32_t choice);

    int32_t vote_time_ = 0;   // frames
    int32_t exit_time_ = -1;  // frame; -1 once it's decided
};
using RaidStateL4P3VoteEnemy = RaidStateL4P3Vote<L4P3Vote::Enemy>;
using RaidStateL4P3VoteBuff = RaidStateL4P3Vote<L4P3Vote::Buff>;

// One life of the king, in the room that he was sent to.
class RaidStateL4P3Boss : public RaidBossState {
  public:
    using RaidBossState::RaidBossState;

  private:
    void InitWith(const tolvi::StateData& data) override;
    void MakeBoss() override;

    int32_t phase_3_index_ = 0;  // the round
};

// What all rooms make of it.
class RaidSyncStateL4P32 : public RaidStateOf<RaidSyncL4P3VO> {
  public:
    using RaidStateOf::RaidStateOf;

  private:
    using Options = RaidSyncL4P3VO::Options;

    void InitWith(const tolvi::StateData& data) override;
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override;

    void StartRound(int32_t now, L4P3Vote own_vote);
    Options GenerateBuffHykesIds();
    Options GenerateEnemyHykesIds();
    bool CanApply(int32_t now) const;
    void ApplyVoteResults();
    void AddHykes() const;

    void OnEnemyVoteResult(int32_t room_index, int32_t result);
    void OnBuffVoteResult(int32_t room_index, int32_t result);
    void OnBossDead();
    void OnBossHPUpdate(int32_t room_index, const engine::BigInt& hp);
    void OnCrystalHPUpdate(int32_t room_index, int32_t session_id, int32_t hp);
    engine::BigInt HpOfAllLives() const { return boss_hp_ * (remaining_hp_bars_ - 1) + boss_current_hp_; }

    int32_t start_choose_time_index_ = -1, apply_result_time_index_ = -1, game_over_time_index_ = -1;
    L4P3Vote initial_vote_type_ = L4P3Vote::Enemy;  // of this room
    int32_t enemy_vote_result_ = -1, buff_vote_result_ = -1;
    int32_t vote_round_ = 0;
    int32_t total_hp_bars_ = 0, remaining_hp_bars_ = 0;
    engine::BigInt boss_hp_ = 0;  // of one life
    engine::BigInt boss_current_hp_ = 0;
    bool is_boss_there_ = false;
};

}  // namespace game
