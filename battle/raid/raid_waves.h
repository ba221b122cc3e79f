#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <map>
#include <string>
#include <vector>

#include "battle/modes/wave_core.h"
#include "config/constants/battle_notice.h"
#include "engine/math/big_int.h"

namespace game {

struct PhaseBattleVO;

inline constexpr WaveRules raid_waves{.waits_for_players = false,
                                      .counts_each_final_boss = true,
                                      .has_robots = true,
                                      .has_challenges = true,
                                      .has_super_enemies = true,
                                      .shows_doors = true,
                                      .limited_boss_tip = BattleNotice::limited_raid_boss};

// Sends the waves of one room of a raid, and the bosses and clones that its phase asks for: those come in the
// same tick.
class RaidMakeEnemyManager : public ModeWaves<RaidMakeEnemyManager, raid_waves> {
  public:
    static constexpr int32_t never = std::numeric_limits<int32_t>::max();

    void Init(const BattleStart& start);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // ---- For the states of phases

    // Enemies that have to fall before a cannon fires; -1: one for each player.
    void MakeCannonReadyEnemy(int32_t count);
    void MakeL3P33Boss(int32_t count, int32_t phase_3_index);
    void MakeL4P1Boss(int32_t phase_3_index);
    // Clones, one for each of so many players, of a set that counts from 1.
    void MakeBossClone(int32_t phase_3_index, int32_t count);
    // The same again and again, with so many frames between.
    void StartBossCloneSpawn(int32_t phase_3_index, int32_t count, int32_t interval);
    void StopBossCloneSpawn();
    // A boss behind each group of doors that is 1, with these buffs. Those of a phase count from 1.
    using Groups = std::vector<int32_t>;
    using Buffs = std::map<int32_t, int32_t>;  // values by type
    void MakePhase_3_Boss(int32_t phase_3_index, const Groups& groups = {1, 1, 1, 1},
                          const Buffs& buffs = {});
    // A clone for one player, with a shield.
    void L4P31MakeBossClone(int32_t phase_3_index, const engine::BigInt& shield_value,
                            int32_t target_session_id);

    // When the last final boss is due, from the start of the waves; `never` without one.
    int32_t final_boss_time_index() const { return final_boss_time_index_; }
    // True in the first frame in which such a thing is due, and then no more: what the rooms have done to
    // their bosses is told, or a phase goes on.
    bool TakeDamageSync(int32_t now) { return Take(sync_damage_boss_statistics_time_index_, now); }
    bool TakeStateChange(int32_t now) { return Take(raid_set_change_state_time_index_, now); }

  protected:
    void OnPlanned(const WaveSVO& row, int32_t wave_start) override;
    int32_t Instantiate(const EnemySpawn& spawn) const override;

  private:
    struct L4P3CloneRequest {
        int32_t phase_enemy_index = 0;
        engine::BigInt shield_value;
        int32_t session_id = 0;
    };
    // Where an enemy comes from, and with what.
    struct Place {
        int32_t door_index = 0;
        int32_t door_group = 0;
        const MakeEnemyDoorData* door = nullptr;  // null: that of its owner
        engine::BigInt shield = 0;
    };

    static bool Take(int32_t& frame, int32_t now);
    void ReleaseCannonReadyEnemies();
    void ReleaseClones(int32_t now);
    void ReleaseAskedClones();
    void ReleaseBosses();
    int32_t Release(const std::string& enemy_id, int32_t owner_session_id, const Place& place);
    int32_t LastDoorOf(int32_t group) const;
    int32_t GetCannonBossDoorIndex() const;
    int32_t GetBossCloneDoorIndex() const;
    int32_t GetLevel3Phase3RaidBossDoorIndex() const;
    // One of the last doors of the first group: in turn, or any of them.
    int32_t OneOfLastDoors(int32_t count, int32_t turn, int32_t otherwise) const;
    const std::string& CloneOf(int32_t session_id, int32_t set) const;
    std::vector<int32_t> PlayersNow() const;

    const PhaseBattleVO* phase_battle_ = nullptr;
    int32_t make_phase_3_boss_clone_enemy_time_index_ = -1;  // frames, from here on
    int32_t make_phase_3_boss_enemy_time_index_ = -1;
    int32_t cannon_ready_make_enemy_time_index_ = -1;
    int32_t phase_enemy_index_ = 0;
    int32_t cannon_ready_make_enemy_index_ = 0;
    int32_t cannon_ready_enemy_count_ = 0;
    int32_t player_count_by_boss_clone_ = 0;
    int32_t boss_clone_spawn_interval_ = 0;
    std::vector<L4P3CloneRequest> l4p3_clone_queue_;
    Groups can_make_enemy_index_;
    Buffs boss_buff_list_;
    int32_t final_boss_time_index_ = never;
    int32_t sync_damage_boss_statistics_time_index_ = -1;
    int32_t change_sync_wave_ = -1;
    int32_t raid_set_change_state_time_index_ = -1;
};

}  // namespace game
