#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <map>

#include "base/cell.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/raid_sync.h"
#include "engine/math/big_int.h"

// The last phase of level 1, a chain of steps that all rooms play together:
// - a race: who does least damage has to begin (dragon_hunt_phase.cpp);
// - a dragon with two lives, who goes from room to room behind his clones (two_lives.cpp);
// - two dragons, who do so by the clock, while another room fights their clones (twin_dragons.cpp).
// What all rooms know decides, and asks the own room for its part in it.
namespace game {

// Of the phase (PhaseBattleVO::args). Times are in frames. The first two are of what players buy against the
// dragons.
enum DragonArg : int32_t {
    DEBUFF_PAUSE = 0,
    DEBUFF_PRICE = 1,
    TWO_LIVES_HP = 2,  // both together
    TWIN_HP = 3,       // each
    TWO_LIVES_TIME = 4,
    TWINS_TIME = 5,
    TURN = 6,  // after which the twins go on
    REST = 7,  // before they come
};

// All rooms.
class RaidSyncP3VO : public RaidSyncBasicVO {
  public:
    static constexpr int32_t never = std::numeric_limits<int32_t>::max();

    void Construct(const RaidRoom& room);
    void AddTo(StateDigest& digest) const override;

    // One more step is over, and the next one begins in this room. Behind the last one the phase is won.
    void ChangeNextPhase(int32_t room);

    bool IsOwnTurn() const { return make_enemy_room_index == room_index(); }
    void PassTurn() { make_enemy_room_index = NextLiveRoom(make_enemy_room_index); }
    // Clones come here, one for each player.
    static void MakeBossClone(int32_t phase_3_index);
    // True once, when the step has taken too long: this room has lost then.
    bool LoseByTime();

    // Of the present step:
    int32_t make_enemy_room_index = -1;                 // whose turn it is
    tolvi::Cell<int32_t> game_over_time_index = never;  // frame
    std::array<engine::BigInt, 2> dragons;              // health, as all rooms know it
    tolvi::Cell<bool> are_twins_here = false;           // in the own room
    CloneBoard clones;
    std::map<int32_t, engine::BigInt> damage_boss_dict;  // of the race, by room

    int32_t GetRemainedTimeIndex() const override { return game_over_time_index; }
    std::vector<P3EnemyVO> GetCurrentPhase3EnemyCloneHp() const override { return clones.All(); }

  private:
    void OnRegister() override;
    void SwitchState(int32_t room);
};

// A step with clones, which begins in the room that it is asked for with.
class RaidSyncCloneState : public RaidStateOf<RaidSyncP3VO> {
  public:
    using RaidStateOf::RaidStateOf;

  protected:
    void InitWith(const tolvi::StateData& data) override { first_room_ = data.Get<int32_t>(0); }
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    // Which step it is, and for how long. Screens clear what they had, so it comes first.
    void Show() const override;
    // Screens know by then in which room they are.
    void ShowClones() const;

  private:
    void AddCloneBoss(const P3EnemyVO& clone) { raid_in_game_vo.clones.Add(clone); }
    void UpdateCloneBossHP(int32_t room_index, int32_t smid, const engine::BigInt& hp) {
        raid_in_game_vo.clones.Lower(room_index, smid, hp);
    }

    int32_t first_room_ = -1;
};

class RaidSyncStateP32 : public RaidSyncCloneState {
  public:
    using RaidSyncCloneState::RaidSyncCloneState;

  private:
    void OnEnter() override;
    void Show() const override;
    void Update() override;
    void AddTo(StateDigest& digest) const override {
        digest.AddAll(is_first_life_, need_update_make_boss_, is_boss_there_);
    }

    void MakeBoss() { need_update_make_boss_ = true; }
    void Update_3_2_BossHP(int32_t dragon, const engine::BigInt& reported);
    void LowerHealth(const engine::BigInt& left);
    void RaidPhase_3_2_BossDead(int32_t dragon);
    void EndFirstLife(int32_t now);
    void EndSecondLife(int32_t now);
    void ShowHealth() const;

    engine::BigInt phase_3_2_boss_hp_;  // of both lives
    bool is_first_life_ = true;
    bool need_update_make_boss_ = false;  // the clones have fallen
    bool is_boss_there_ = false;          // or they are
};

class RaidSyncStateP33 : public RaidSyncCloneState {
  public:
    using RaidSyncCloneState::RaidSyncCloneState;

  private:
    void OnEnter() override;
    void OnExit() override;
    void Show() const override;
    void Update() override;
    void AddTo(StateDigest& digest) const override;

    void UpdateBossHP(int32_t dragon, const engine::BigInt& hp);
    void RaidPhase_3_3_BossDead(int32_t dragon);
    void AllBossCloneDead();
    void UpdateBuff(int32_t type_0, int32_t value_0, int32_t type_1, int32_t value_1);
    void ChangePhase_3_3_BossRoomIndex(const engine::BigInt& hp_0, const engine::BigInt& hp_1);
    // The own room's: clones, or the dragons.
    void MakeEnemies() const;
    void ShowHealth(size_t dragon) const;
    void ShowTurn() const;
    void ShowDragons() const;

    std::map<int32_t, int32_t> phase_3_boss_buff_list_;  // values by type
    int32_t next_change_boss_room_index_time_index_ = RaidSyncP3VO::never;
};

}  // namespace game
