#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "battle/raid/ballot.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_vo.h"

// The last phase of level 4. First everybody does tasks, and then has to beat a clone of the king; the later
// it comes, the harder its shield. Then the king himself comes to one room after the other: before each of
// his lives the players vote on where, and on what it brings them.
namespace game {

// The arguments of the finale.
namespace finale {
enum Argument : int32_t {
    TASKS_BEGIN,  // frame
    TASKS_LENGTH,
    TASK_COUNT,  // that each player has to do
    SHIELD_VALUE,
    SHIELD_INTERVAL,
    FIRST_VOTE,
    VOTE_LENGTH,
    BOSS_LIVES,
    BOSS_HP,  // of one life
    BOSS_LENGTH,
    CLONE_INTERVAL,  // in the room without the king
};
}

// The room's own fight. Each player has a crystal, and with any of them the raid is lost.
class RaidLevel4Phase3VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room);
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    BaseGameDataInBattleManager::BaseHp Base() const override;
    // From any thread. 0 for who doesn't sit here.
    int32_t GetPlayerBlueHp(int32_t session_id) const;
    // The players by the answer that they have chosen; nothing while there is no vote.
    std::vector<std::set<int32_t>> GetCurrentChooses() const override { return ballot.All(); }

    Ballot ballot;

  private:
    void OnRegister() override;
    void RaidPlayerUnderAttack(int32_t session_id, bool is_final, int32_t attacked_hp);

    int32_t total_blue_hp_ = 0;
    tolvi::Published<std::map<int32_t, int32_t>> player_blue_hp_;  // by session id; perhaps below 0
};

class RaidSyncL4P3VO : public RaidSyncBasicVO {
  public:
    using Options = RaidGameDataInBattleManager::Options;

    void Construct(const RaidRoom& room);
    void AddTo(StateDigest& digest) const override;
    void StartPhase32();

    int32_t GetRemainedTimeIndex() const override { return remained_time_index; }
    std::vector<P3EnemyVO> GetCurrentPhase3EnemyCloneHp() const override { return clones.All(); }
    std::map<int32_t, engine::BigInt> GetPreviewCloneInitHps() const override {
        return known.Get()->preview_clone_init_hps;
    }
    engine::BigInt GetPreviewCloneShield() const override { return known.Get()->preview_clone_shield; }
    std::map<int32_t, int32_t> GetPlayerTaskCompleted() const override {
        return known.Get()->player_task_completed;
    }
    Options GetBuffVoteOptions() const override { return known.Get()->buff_vote_options; }
    Options GetEnemyVoteOptions() const override { return known.Get()->enemy_vote_options; }
    std::vector<int32_t> GetVotedPerks() const override { return *voted_perks.Get(); }
    int32_t GetL4P3PlayerBlueHp(int32_t session_id) const override;
    int32_t GetKingRoom() const override { return king_room; }

    // What all rooms know.
    struct Known {
        std::map<int32_t, engine::BigInt>
            preview_clone_init_hps;                        // of those who are still to come: by player
        engine::BigInt preview_clone_shield = 0;           // that they would have now
        std::map<int32_t, int32_t> player_task_completed;  // by session id
        std::map<int32_t, int32_t> player_blue_hp;         // the same
        // Perks by option, -1 for none. Of the buffs columns 0 and 2 are for room 0, 1 and 3 for the other;
        // of the enemies' perks each room has one column.
        Options buff_vote_options = Options(3, std::vector<int32_t>(4));
        Options enemy_vote_options = Options(2, std::vector<int32_t>(2));
    };
    tolvi::Published<Known> known;
    tolvi::Published<std::vector<int32_t>> voted_perks;
    CloneBoard clones;
    tolvi::Cell<int32_t> remained_time_index = -1;  // frame in which the present step ends
    tolvi::Cell<int32_t> king_room = -1;

  private:
    void OnRegister() override;
};

}  // namespace game
