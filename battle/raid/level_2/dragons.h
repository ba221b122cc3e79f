#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <vector>

#include "base/published.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/raid_boss_state.h"
#include "battle/raid/raid_clone_state.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_vo.h"

// The last phase of level 2: a black dragon and a white one, who change rooms. It has three steps, and a
// state on either side for each.
namespace game {

inline constexpr int32_t no_frame = -1;

// Arguments of the phase: frames, unless they say otherwise.
struct DragonArguments {
    enum : int32_t {
        first_wave_of_clones = 0,  // wave with which the first step ends
        clones_length,
        hp,  // of each dragon
        fight_length,
        change_interval,
        pause,
        // When they come back:
        healing_hp,
        healing_change_interval,
        healing_length,
        share_delay,    // from a change on, until the weaker one gets as much health as the other
        heal_interval,  // while there are clones
        heal_by_clone,  // health
        heal_by_attack,
    };
};

// ---- in all rooms

class RaidSyncL2P3VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room);
    void Clear() override;
    void AddTo(StateDigest& digest) const override;
    void QuitGame(int32_t session_id) override;

    std::vector<int32_t> GetNeedChangeDragonColorPlayers() const override {
        return *need_change_dragon_color_players_.Get();
    }
    std::vector<P3EnemyVO> GetCurrentPhase3EnemyCloneHp() const override { return clones.All(); }

    // The present step is over, and so many changes of rooms have been.
    void ChangeNextPhase(int32_t changes);
    // Black ones and white ones in turn, for whoever's clone falls first.
    void PrepareColors(int32_t changes);
    void GiveColor(int32_t room, int32_t clone);
    // Which dragon is in a room after so many changes.
    static RaidPlayerColor DragonOf(int32_t room, int32_t changes) {
        return room == changes % 2 ? RaidPlayerColor::BLACK : RaidPlayerColor::WHITE;
    }
    int32_t OwnDragon(int32_t changes) const { return static_cast<int32_t>(DragonOf(room_index(), changes)); }

    CloneBoard clones;

  private:
    void OnRegister() override;
    void SwitchState(int32_t changes);
    void UpdateNeedChangeDragonColorPlayers(int32_t session_id, int32_t offer);
    void ChangeColors(int32_t black, int32_t white);

    std::deque<int32_t> target_dragon_colors_;          // still to be given
    std::map<int32_t, int32_t> players_dragon_colors_;  // by session id
    // The players who offer their colour: the black one and the white one, -1 without.
    tolvi::Published<std::vector<int32_t>> need_change_dragon_color_players_{{-1, -1}};
};

// The rooms fight their waves until all have seen enough of them.
class RaidSyncStateL2P31 : public RaidStateOf<RaidSyncL2P3VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override;
    void Update() override;
    void AddTo(StateDigest& digest) const override { digest.Add(change_state_time_index_); }
    void SetChangeStateTimeIndex(int32_t frame);

    int32_t change_state_time_index_ = -1;
};

// The two dragons as both steps have them: how much is left of the one in each room, and when they change.
class DragonFight : public RaidStateOf<RaidSyncL2P3VO> {
  public:
    using RaidStateOf::RaidStateOf;

    void AddTo(StateDigest& digest) const override;

  protected:
    using Health = std::vector<engine::BigInt>;

    void InitWith(const tolvi::StateData& data) override { changes_ = data.Get<int32_t>(0); }
    void OnExit() override;

    // The dragon of this room fights in its next update, if it lives.
    void EnterRoom() const;
    virtual void MakeBoss(int32_t color, const engine::BigInt& hp) const = 0;
    // The dragons change places in so many frames.
    void ChangeDragonIn(int32_t frames);
    virtual void ShowDragons() const = 0;
    bool AllDead() const;
    // The time for it is up.
    bool IsTooLate(int32_t now);

    int32_t changes_ = -1;            // of rooms; they count from the frame in which the first step has ended
    Health current_phase_3_boss_hp_;  // by room; empty while there are none
    int32_t game_over_time_index_ = -1;  // frames
    int32_t change_dragon_time_index_ = -1;

  private:
    void ChangeDragon();
};

// First clones, whose owners get a colour when they fall, and then the dragons.
class RaidSyncStateL2P32 : public DragonFight {
  public:
    using DragonFight::DragonFight;

  private:
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override;
    void MakeBoss(int32_t color, const engine::BigInt& hp) const override;
    void ShowDragons() const override;

    void AddCloneBoss(int32_t room, const P3EnemyVO& clone);
    void UpdateCloneBossHP(int32_t room, int32_t smid, const engine::BigInt& hp);
    void CloneBossDead(int32_t room, int32_t smid);
    void ShowClones() const;
    bool HaveClonesFallen() const;
    void MakeDragons(int32_t now);
    void Update_3_2_BossHP(int32_t room, const engine::BigInt& hp);
    void RaidPhase_3_2_BossDead(int32_t room);
    void EndStep(int32_t now);

    std::set<std::pair<int32_t, int32_t>> kill_clone_boss_smids_;  // room and unit
    int32_t change_state_time_index_ = -1;
};

// Dragons that come back and heal.
class RaidSyncStateL2P33 : public DragonFight {
  public:
    using DragonFight::DragonFight;

  private:
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override;
    void MakeBoss(int32_t color, const engine::BigInt& hp) const override;
    void ShowDragons() const override;

    void SyncMaxHp() const;
    void UpdateBossHP(int32_t room, const engine::BigInt& hp);
    void RaidPhase_3_3_BossDead(int32_t room);

    int32_t sync_max_hp_interval_time_ = -1;  // frame
};

// ---- in a room

class RaidLevel2Phase3VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room);

  private:
    void OnRegister() override;
};

class RaidStateL2P3Idle : public RaidStateOf<RaidLevel2Phase3VO> {
    using RaidStateOf::RaidStateOf;

    void Update() override;
};

class RaidStateL2P3BossClone : public RaidCloneState {
  public:
    using RaidCloneState::RaidCloneState;
};

// The dragon that is in the room now.
class RaidStateL2P32Boss : public RaidBossState {
  public:
    using RaidBossState::RaidBossState;

  private:
    void InitWith(const tolvi::StateData& data) override;
    void MakeBoss() override;
    void OnExit() override;

    int32_t color_ = 0;
};

// The same, who heals.
class RaidStateL2P33Boss : public RaidStateOf<RaidBasicVO> {
  public:
    using RaidStateOf::RaidStateOf;

  private:
    // What is left of it is what it has brought along, less the damage that it takes here, and what it heals.
    // A heal is never more than it lacks.
    struct L2P3DragonVO {
        engine::BigInt total_hp, under_attack_damage, corrected_damage;

        engine::BigInt Now() const;
        engine::BigInt Heal(const engine::BigInt& most);
    };

    void InitWith(const tolvi::StateData& data) override;
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override;

    void AddSync_3_Boss(int32_t smid, int32_t owner, const engine::BigInt& hp, int32_t group);
    void CountDamage();
    void ReportHealth(int32_t now);
    void HealByClones(int32_t now);
    void EnemyAddHP(bool is_final, int32_t attack);
    void SyncMaxHp(int32_t room, const engine::BigInt& missing);
    void MakeClones();
    void AddSync_3_BossCloneHP(int32_t smid, const engine::BigInt& hp, int32_t owner, int32_t seat);
    void BossCloneDead(int32_t smid);

    int32_t color_ = 0;
    L2P3DragonVO dragon_;
    std::map<int32_t, P3EnemyVO> phase_3_boss_hp_;  // its units
    std::vector<int32_t> phase_3_boss_clone_hp_;    // units that live
    int32_t next_report_ = -1;                      // frames
    int32_t exit_state_time_index_ = -1;
    int32_t next_add_hp_time_index_ = -1;
};

}  // namespace game
