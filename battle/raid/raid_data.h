#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <set>
#include <string_view>
#include <utility>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "base/singleton.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/refusal.h"
#include "battle/raid/raid_hykes.h"
#include "battle/raid/raid_tasks.h"
#include "battle/raid/raid_vo.h"

namespace game {

struct BattleStart;

// The rules of one room of a raid. Its phase has a machine of its own (RaidBasicVO), whose states what all
// rooms decide can choose. The room's end is told to the others; the battle ends when the raid does.
class RaidGameDataInBattleManager : public BaseGameDataInBattleManager,
                                    public tolvi::WorldSingleton<RaidGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start, const RaidRoom& room);
    void FrameUpdate() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    int32_t level() const { return level_; }
    int32_t phase() const { return phase_; }  // from 0
    int32_t difficulty() const { return difficulty_; }
    int32_t room_index() const { return room_index_; }

    // ---- The end

    // This room has won or lost, and tells the others.
    void Gameover(bool is_blue_win) override;
    // The raid has. Only the first call counts.
    void RealGameOver(bool is_blue_win);
    bool IsRealGameOver() const { return real_game_over_; }
    // The same, decided by all rooms. `is_me` unless another room has lost it.
    void GameOverBySyncMessage(bool is_win, bool is_me);
    // What the raid or this room had to reach in time isn't reached: told before it is lost by that.
    void SetTimeUp() { is_time_up_ = true; }
    bool IsTimeUp() const { return is_time_up_; }
    // Also for who has won here and waits for the other rooms.
    void ForceGameOver() override;
    void QuitGame() override;
    // A player of this room leaves: all rooms hear of it.
    void QuitGame(int32_t session_id);

    // ---- For screens, from any thread

    int32_t GetEnemyLimit() const override;
    int32_t GetGameOverTime() const;
    int32_t game_over_time() const override { return GetGameOverTime(); }
    BaseHp BaseOf(bool is_blue) const override;
    CrystalPos GetOwnerCrystalPos(int32_t session_id) const;
    CrystalPos GetSelfCrystalPos(int32_t session_id) const;
    std::vector<std::set<int32_t>> GetCurrentChooses() const;
    // The room's machine, whose class has more to ask; null outside a battle, or when it is of another class.
    template <class Vo = RaidBasicVO>
    engine::Shared<const Vo> GetVo() const {
        return std::dynamic_pointer_cast<const Vo>(raid_in_game_vo_.Get()->Pointer());
    }

    // ---- What the decisions of all rooms do to this one

    void ResetToIdle();
    void MakeBossClone(int32_t phase_3_index, int32_t args);
    void MakeBossCloneWithShield(int32_t task_count, int64_t shield_value, int32_t shield_stack_interval);
    void MakePhase_3_2_Boss(int32_t phase_3_index);
    void MakePhase_3_3_Boss(const P3SwitchStateVO& state);
    void MakeL2P32Boss(int32_t phase_3_index, const engine::BigInt& boss_hp);
    void MakeL2Phase33Boss(int32_t phase_3_index, const engine::BigInt& boss_hp);
    void MakeL3P23Boss();
    void MakeL3P32Boss(const engine::BigInt& boss_hp, bool has_shield);
    void MakeL3P33Boss(int32_t phase_3_index, const engine::BigInt& boss_hp);
    void MakeL4P1Boss(int32_t phase_3_index, const engine::BigInt& boss_hp);
    void MakeL4P3Boss(int32_t phase_3_index, const engine::BigInt& boss_hp);
    // Where the next boss goes, and which perks players get.
    using Options = std::vector<std::vector<int32_t>>;
    void MakeL4P3VoteEnemy(int32_t vote_time, const Options& enemy_hykes_ids);
    void MakeL4P3VoteBuff(int32_t vote_time, const Options& buff_hykes_ids);
    void SetPlayerColor(int32_t session_id, RaidPlayerColor color);
    void SetAllPlayerColorNone();
    // All players of the room get these perks, in place of those of the last vote.
    void AddHykesToAllPlayers(const std::vector<int32_t>& hykes_ids);

    // ---- Tasks

    RaidTaskInBattleManager& Tasks() { return raid_task_manager_; }
    const RaidTaskInBattleManager& Tasks() const { return raid_task_manager_; }
    // How the player's tasks have ended, the first one first: task, whether it was done.
    using TaskHistory = std::vector<std::pair<int32_t, bool>>;
    TaskHistory GetTaskHistory(int32_t session_id) const;
    // Commands of players.
    Refusal AcceptAvailableTask(int32_t session_id);
    Refusal RefreshAvailableTask(int32_t session_id);
    Refusal OnL4P3PlayerVote(int32_t session_id, int32_t choice);

  protected:
    void OnWaveChanged(int32_t wave, int32_t next_start_index) override;
    void BeforePlayersStartWave(int32_t wave) override;
    void LimitedTimeEnemyUpdate(int32_t smid, int32_t cannon_cd, int32_t session_id) override;

  private:
    // An enemy that shells the pads of its owner.
    struct RaidLimitedTimeEnemyVO {
        int32_t session_id = 0;
        int32_t enemy_smid = 0;
        int32_t next_cannon_time_index = 0;  // frame
        int32_t ditai_index = 0;             // that it aims at
        int32_t cannon_cd = 0;               // frames
    };

    RaidBasicVO* Vo() const { return raid_in_game_vo_.Get()->Get(); }
    template <class... Arguments>
    void Make(std::string_view state, const Arguments&... arguments);
    void AddLimitedTimeEnemy(int32_t smid, int32_t cannon_cd, int32_t session_id);
    void RemoveLimitedTimeEnemy(int32_t smid);
    int32_t DrawPad(int32_t session_id) const;
    void FireCannons(int32_t now);
    void Shoot(const RaidLimitedTimeEnemyVO& enemy, const std::vector<int32_t>& pads);
    void ApplyTaskOutcome(int32_t session_id, int32_t task_id, bool is_reward);
    int32_t BlackStoreWave() const;

    tolvi::Cell<int32_t> level_ = -1, phase_ = -1, difficulty_ = -1, room_index_ = -1;
    std::atomic<bool> real_game_over_{false};
    bool is_time_up_ = false;
    tolvi::Published<engine::Shared<RaidBasicVO>> raid_in_game_vo_;

    std::map<int32_t, RaidLimitedTimeEnemyVO> limited_time_enemy_dict_;  // by enemy
    std::map<int32_t, std::vector<int32_t>> cannon_time_list_;           // enemies that fire, by frame
    int32_t limited_wave_ = -1;
    int32_t ditai_count_ = 0;  // pads of each seat

    RaidTaskInBattleManager raid_task_manager_;
    RaidHykesInBattleManager raid_hykes_manager_;
    tolvi::Published<std::map<int32_t, TaskHistory>> task_history_;  // by session id
};

}  // namespace game
