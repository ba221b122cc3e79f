#pragma once

#include <cstdint>
#include <deque>
#include <list>
#include <map>

#include "base/singleton.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/challenge_groups.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/refusal.h"
#include "config/records/enemies.h"

namespace game {

// Sends the waves where two sides fight: the same ones to each player, through the player's own doors. Each
// player has an opponent, who gets to fight what the player has killed.
class DuelWaves : public WaveMaker {
  public:
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // The number of final bosses decides nothing: half of the players must have killed theirs.
    int32_t GetFinalBossCount() const override { return 0; }
    const MakeEnemyDoorData* GetDoorData(int32_t player_session_id, int32_t door_index) const override;
    // Through which the opponent's enemies come; null without one.
    const MakeEnemyDoorData* GetPVPShadowDoorData(int32_t player_session_id) const;
    int32_t GetEnemyPlayerSessionID(int32_t player_session_id) const;  // 0: none

  protected:
    DuelWaves() = default;

    static constexpr int32_t highest_challenge = 81;  // level
    void Start(const BattleStart& start, int32_t highest_level = highest_challenge);
    // Plans it for each player. Its own time begins with this frame.
    void AddRow(const WaveSVO& row, int32_t first_frame);
    // Plans it for one player, unannounced: in this frame the first enemy comes.
    void AddRowFor(int32_t session_id, bool is_blue, const WaveSVO& row, int32_t frame) {
        makers_.push_back({session_id, is_blue, row, frame, 0, false});
    }
    void DropRows() { makers_.clear(); }
    virtual int32_t MakeEnemyOfWave(const WaveSVO& row, EnemySpawn spawn) const = 0;
    virtual void MakeSPEnemyGroup(PvpSpecialEnemyEventVO bought);
    virtual void MakePlayerBossEnemy(const EnemyRelease& release) const;
    // The player who has to fight the boss that another one has charged, and the door through which it comes.
    struct Receiver {
        int32_t session_id = 0;
        const MakeEnemyDoorData* door = nullptr;
    };
    virtual Receiver ReceiverOfBoss(int32_t player_session_id) const;
    const MakeEnemyDoorData* ShadowDoorAt(int32_t seat) const;
    // Chooses the soul bosses that stand beside the ways, one after the other.
    static void InitSouleBoss();
    // With how much health it comes, if it's one that must fall in time.
    void ShowLimitedBoss(const WaveSVO& row, const EnemyVO& enemy) const;
    // Enemies are as strong as for so many players.
    void SetPlayerCount(int32_t count) { player_count_ = count; }
    ChallengeGroups& challenges() { return challenges_; }

  private:
    // A row of the spawns file, for one player.
    struct PVPEnemyMaker {
        int32_t session_id;
        bool is_blue;
        WaveSVO row;
        int32_t make_enemy_frame;      // the next one comes then
        int32_t wave_enemy_index = 0;  // how many have come
        bool is_will_make_enemy = true;
    };

    void PairPlayers();
    void Announce(PVPEnemyMaker& maker) const;
    void Release(PVPEnemyMaker& maker);
    void MakeShadowEnemy(const ShadowEnemyMaker& shadow) const;
    void MakeChargingBoss(const PVPChargingBossMaker& boss) const;

    void AddShadowEnemy(ShadowEnemyMaker enemy);
    void AddChargingBoss(PVPChargingBossMaker boss);

    const DoorGroupData* DoorsOf(int32_t session_id) const;

    BattleStart start_;
    int32_t player_count_ = 0;
    std::map<int32_t, int32_t> seats_;      // by session id
    std::map<int32_t, int32_t> opponents_;  // both ways
    std::list<PVPEnemyMaker> makers_;
    ChallengeGroups challenges_;
    // In the order in which they were asked for.
    std::deque<ShadowEnemyMaker> shadow_enemy_list_;
    std::deque<PVPChargingBossMaker> charging_boss_list_;
};

// Enemies for training: a wave comes when the player calls it.
class PvpTrainMakeEnemyManager : public DuelWaves, public tolvi::WorldSingleton<PvpTrainMakeEnemyManager> {
  public:
    void Init(const BattleStart& start);
    void Clear();

    // Waves count from 0 here.
    Refusal PvpDoMakeEnemy(int32_t session_id, int32_t wave_index);
    // How strong enemies are: as for so many players. Stays for later calls.
    void ChangeMakeEnemyCount(int32_t count) { SetPlayerCount(count); }

    // What a tutorial lets come: soon, or at its own time behind that frame.
    void PvpTutotialDoMakeEnemy(int32_t session_id, const WaveSVO& wave, bool is_blue);
    void PvpTutotialWaveDoMakeEnemy(int32_t session_id, bool is_blue, const WaveSVO& wave,
                                    int32_t time_index);
    void TutotialCommondDoMakeEnemy(int32_t session_id, const WaveSVO& wave) override;
    void TutotialWaveDoMakeEnemy(int32_t session_id, const WaveSVO& wave, int32_t time_index) override;

  private:
    static constexpr int32_t first_enemy = 60;  // frames after the call

    void KillAlllEnemy();
    int32_t MakeEnemyOfWave(const WaveSVO& row, EnemySpawn spawn) const override;
    void MakePlayerBossEnemy(const EnemyRelease& release) const override;
    Receiver ReceiverOfBoss(int32_t player_session_id) const override;
};

class PVPMakeEnemyManager : public DuelWaves, public tolvi::WorldSingleton<PVPMakeEnemyManager> {
  public:
    void Init(const BattleStart& start);

  private:
    // When the bosses beside the way call others, and when they join the fight.
    void SetSoulStageBehaviorFrame(int32_t first_frame) const;
    int32_t MakeEnemyOfWave(const WaveSVO& row, EnemySpawn spawn) const override;
};

}  // namespace game
