#pragma once

#include <cstdint>
#include <limits>
#include <list>
#include <map>
#include <vector>

#include "base/cell.h"
#include "base/fixed_array.h"
#include "base/singleton.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/challenge_groups.h"
#include "battle/modes/wave_maker.h"
#include "config/constants/battle_notice.h"
#include "config/records/enemies.h"
#include "engine/math/big_int.h"

namespace game {

struct EnemySpawn;

// How a mode sends its waves.
struct WaveRules {
    static constexpr int32_t unannounced = std::numeric_limits<int32_t>::min();

    int32_t announcement = 300;     // frames ahead
    bool waits_for_players = true;  // else the waves begin with the battle
    // What becomes of the waves behind that of the final boss. For points they come once it is dead, and by
    // then the players have won.
    enum class BehindBoss { Come, NeverCome, ForPoints } behind_boss = BehindBoss::Come;
    bool ends_with_points = true;         // once the last of those who come for points has had its time
    bool counts_boss_for_each = false;    // final bosses must fall once for each player
    bool counts_each_final_boss = false;  // of so many players as there were when the first one came
    bool has_shared_boss = false;         // there are also final bosses that come once for all players
    bool has_robots = false;              // some seats may be those of robots, whose session ids are negative
    bool has_challenges = false;          // players may buy groups of enemies
    bool has_super_enemies = false;       // among those, with luck
    bool shows_doors = false;
    // Which way enemies take, where several lead on from a door: all in turn, or by row, or always the same.
    enum class Ways { InTurn, OfRow, OnlyOne } ways = Ways::InTurn;
    bool stops_at_end = false;    // of the way from the door, even if others lead on
    bool tells_plan = false;      // when each row begins
    bool has_time_limits = true;  // for the bosses whose type says so
    int32_t limited_boss_tip = BattleNotice::limited_boss;  // when one of them comes
    // What the screens hear of the enemies that come.
    enum class Shows { Nothing, Sounds, Waves, FinalBossesToo } shows = Shows::FinalBossesToo;
};

// Sends the waves of a level: each row of its spawns file is announced, and then lets one enemy for each
// player out of the doors, again and again.
class WaveCore : public WaveMaker {
  public:
    void Init(const BattleStart& start);
    // The player's command, unless the battle starts them itself. Only the first one counts.
    virtual void InitDoorAndDoMakeEnemy();
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    bool IsStartBattle() const { return start_battle_; }
    int32_t GetFinalBossCount() const override;
    engine::BigInt GetFinalBossTotalHP() const override {
        return final_boss_total_hp_ * player_count_by_final_boss_time_;
    }
    // The rest is for points: only where there is a final boss.
    bool CanScoreModel() const override { return IsForPoints() && final_boss_wave_ != -1; }
    bool IsInFinalDamageState() const override { return is_in_final_damage_state_; }
    void SetInFinalDamageState() override { is_in_final_damage_state_ = true; }
    void DoMakeBattleLastEnemy() override;
    int32_t PointsEnd() const override { return points_end_; }
    const MakeEnemyDoorData* GetDoorData(int32_t player_session_id, int32_t door_index) const override;
    // Of all rows, and how many times enemies have come.
    int32_t GetAllEnemyCount() const { return all_enemy_count_; }
    int32_t GetHasMakeEnemyCount() const { return released_count_; }

  protected:
    explicit WaveCore(const WaveRules& rules) : rules_(rules) {}

    // Waves of the level: those behind one of them, up to another.
    struct Part {
        int32_t behind = 0;
        int32_t last = std::numeric_limits<int32_t>::max();

        bool Has(const WaveSVO& row) const { return row.wave > behind && row.wave <= last; }
    };
    // Plans these waves, as if wave 1 began in this frame and led to the first of them.
    void Schedule(int32_t first_frame, const Part& part);
    // For this player alone, or for everybody.
    void AddRow(const WaveSVO& row, int32_t first_frame, int32_t owner_session_id = everybody);
    // The same for enemies that the battle's end doesn't wait for.
    void AddUncountedRow(const WaveSVO& row, int32_t first_frame, int32_t owner_session_id = everybody) {
        makers_.push_back({row, first_frame, owner_session_id});
    }
    // What is planned never comes.
    void DropRows();
    // Whether all that was planned has come.
    bool HasRows() const { return !makers_.empty(); }
    void ForgetFinalBosses();
    // For whom enemies come, one each.
    virtual tolvi::FixedArray<int32_t> Owners() const;
    virtual void ShowRelease(const WaveSVO& row, const EnemyVO& enemy, bool is_first, int32_t count) const;
    // An enemy of this row has come for everybody.
    virtual void CheckUpdateWave(const WaveSVO&) {}
    // This row begins in so many frames as the mode's rules say, and then its first enemy comes.
    virtual void OnAnnounced(const WaveSVO& row, int32_t first_frame);
    // This row has got its place in the plan; its wave begins in this frame.
    virtual void OnPlanned(const WaveSVO&, int32_t /*wave_start*/) {}
    virtual int32_t Instantiate(const EnemySpawn& spawn) const;
    void MakeNormalEnemy(const EnemyRelease& release) const;
    // Everything about one that comes through a door, or through this one. False, and a word in the log, when
    // there is no such door.
    bool PrepareSpawn(const EnemyRelease& release, EnemySpawn& spawn,
                      const MakeEnemyDoorData* door = nullptr) const;
    const BattleMap& Map() const { return *start_.map; }
    // Enemies are as strong as for so many players.
    void SetPlayerCount(int32_t count) { player_count_ = count; }
    void ShowFinalBosses(int32_t times) const;
    // In percent, how much more health final bosses have.
    void StrengthenFinalBosses(int32_t percent) { more_final_boss_hp_ = percent; }
    int32_t ReadyFrames() const { return battle_start_frame_; }
    // The player's enemies come through the doors of this seat, and those of whoever sits there through his.
    void ChangeSeats(int32_t session_id, int32_t seat);

  private:
    static constexpr int32_t everybody = 0;

    // A row of the spawns file on its way.
    struct EnemyMaker {
        WaveSVO row;
        int32_t make_enemy_frame;  // the next one comes then
        int32_t owner_session_id;
        int32_t wave_enemy_index = 0;  // how many have come
        bool is_will_make_enemy = true;

        bool no_more_enemys() const { return wave_enemy_index >= row.count; }
    };

    bool IsForPoints() const { return rules_.behind_boss == WaveRules::BehindBoss::ForPoints; }
    bool CountsEachFinalBoss() const { return IsForPoints() || rules_.counts_each_final_boss; }
    bool IsFinalBoss(const EnemyVO& enemy) const;
    engine::BigInt HealthOf(const EnemyVO& enemy) const;
    // Counts the bosses that such a row brings.
    void CountBosses(const WaveSVO& row);
    bool IsFreeField() const;
    // False, and a word in the log, when there is no such door.
    bool FindWay(const EnemyRelease& release, EnemySpawn& spawn, const MakeEnemyDoorData* door) const;
    void PlanDoors(int32_t first_frame, const Part& part);
    void ShowDoors(int32_t now);
    void Release(EnemyMaker& maker);
    tolvi::FixedArray<int32_t> OwnersOf(const EnemyMaker& maker) const;
    // How many come at once, when there are so many players.
    int32_t CountOf(const EnemyVO& enemy, int32_t players);

    const WaveRules& rules_;
    BattleStart start_;
    int32_t battle_start_frame_ = -1;  // frames until the first wave
    tolvi::Cell<bool> start_battle_ = false;
    int32_t player_count_ = 0;
    std::map<int32_t, int32_t> seats_;  // by session id
    std::list<EnemyMaker> makers_;
    ChallengeGroups challenges_;
    tolvi::Cell<int32_t> all_enemy_count_ = 0, released_count_ = 0;
    int32_t final_boss_wave_ = -1;
    int32_t player_final_boss_count_ = 0;
    engine::BigInt final_boss_total_hp_;
    int32_t more_final_boss_hp_ = 0;  // percent
    // As many final bosses come at once as there were players when the first one came; 0 before.
    int32_t player_count_by_final_boss_time_ = 0;
    std::vector<WaveSVO> final_wave_list_;  // behind the final boss, for points
    bool is_in_final_damage_state_ = false;
    tolvi::Cell<int32_t> points_end_ = 0;
    std::map<int32_t, int32_t> door_times_;  // frames that a door stays open, by when it opens
    // Enemies that must die in time, by wave.
    struct LimitedEnemyVO {
        engine::BigInt hp;
        int32_t count = 0;
    };
    std::map<int32_t, LimitedEnemyVO> limited_enemies_;
};

inline constexpr WaveRules tower_waves{.behind_boss = WaveRules::BehindBoss::NeverCome};
inline constexpr WaveRules story_waves{.tells_plan = true, .shows = WaveRules::Shows::Waves};
inline constexpr WaveRules pve_waves{.has_time_limits = false, .shows = WaveRules::Shows::Nothing};
inline constexpr WaveRules prologue_waves{.announcement = 90,
                                          .waits_for_players = false,
                                          .counts_boss_for_each = true,
                                          .has_challenges = true,
                                          .shows_doors = true};
inline constexpr WaveRules gve_waves{.waits_for_players = false,
                                     .behind_boss = WaveRules::BehindBoss::ForPoints,
                                     .has_shared_boss = true,
                                     .has_robots = true,
                                     .has_challenges = true,
                                     .has_super_enemies = true,
                                     .shows_doors = true};
inline constexpr WaveRules mgve_waves{.waits_for_players = false,
                                      .behind_boss = WaveRules::BehindBoss::ForPoints,
                                      .has_challenges = true,
                                      .ways = WaveRules::Ways::OnlyOne};

inline constexpr WaveRules bsyz_waves{
    .waits_for_players = false, .behind_boss = WaveRules::BehindBoss::ForPoints, .ends_with_points = false};

template <class Maker, const WaveRules& rules>
class ModeWaves : public WaveCore, public tolvi::WorldSingleton<Maker> {
  public:
    ModeWaves() : WaveCore(rules) {}
};
class TowerMakeEnemyManager : public ModeWaves<TowerMakeEnemyManager, tower_waves> {};
class StoneMakeEnemyManager : public ModeWaves<StoneMakeEnemyManager, tower_waves> {};
class StoryMakeEnemyManager : public ModeWaves<StoryMakeEnemyManager, story_waves> {};
class PveMakeEnemyManager : public ModeWaves<PveMakeEnemyManager, pve_waves> {};
class SinglePrologueMakeEnemyManager : public ModeWaves<SinglePrologueMakeEnemyManager, prologue_waves> {
  public:
    void TutotialCommondDoMakeEnemy(int32_t session_id, const WaveSVO& wave) override;
    // Soon, whatever the frame.
    void TutotialWaveDoMakeEnemy(int32_t session_id, const WaveSVO& wave, int32_t) override {
        TutotialCommondDoMakeEnemy(session_id, wave);
    }
};
class GVEMakeEnemyManager : public ModeWaves<GVEMakeEnemyManager, gve_waves> {};
class MGVEMakeEnemyManager : public ModeWaves<MGVEMakeEnemyManager, mgve_waves> {};
class BSYZMakeEnemyManager : public ModeWaves<BSYZMakeEnemyManager, bsyz_waves> {};

}  // namespace game
