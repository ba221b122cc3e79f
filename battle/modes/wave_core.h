#pragma once

#include <cstdint>
#include <list>
#include <map>
#include <string>

#include "base/cell.h"
#include "base/singleton.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/wave_maker.h"
#include "config/records/enemies.h"
#include "engine/math/big_int.h"

namespace game {

// Sends the waves of a level: each row of its spawns file is announced, and then lets one enemy for each
// player out of the doors, again and again. Nothing comes before the player has started the battle.
class WaveCore : public WaveMaker {
  public:
    void Init(const BattleStart& start);
    // The player's command. Only the first one counts.
    void InitDoorAndDoMakeEnemy();
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    bool IsStartBattle() const { return start_battle_; }
    int32_t GetFinalBossCount() const override { return player_final_boss_count_; }
    const MakeEnemyDoorData* GetDoorData(int32_t player_session_id, int32_t door_index) const override;

  protected:
    WaveCore() = default;

  private:
    // A row of the spawns file on its way.
    struct EnemyMaker {
        WaveSVO row;
        int32_t make_enemy_frame;      // the next one comes then
        int32_t wave_enemy_index = 0;  // how many have come
        bool is_will_make_enemy = true;

        bool no_more_enemys() const { return wave_enemy_index >= row.count; }
    };

    engine::BigInt HealthOf(const EnemyVO& enemy) const;
    void Announce(EnemyMaker& maker);
    void Release(EnemyMaker& maker);
    void ShowRelease(const EnemyMaker& maker, const EnemyVO& enemy) const;
    void MakeNormalEnemy(const EnemyMaker& maker, const EnemyVO& enemy, int32_t owner_session_id) const;

    BattleStart start_;
    int32_t battle_start_frame_ = -1;  // frames until the first wave
    tolvi::Cell<bool> start_battle_ = false;
    int32_t player_count_ = 0;
    std::map<int32_t, int32_t> seats_;  // by session id
    std::list<EnemyMaker> makers_;
    int32_t player_final_boss_count_ = 0;
    engine::BigInt final_boss_total_hp_;
    // Enemies that must die in time, by wave.
    struct LimitedEnemies {
        engine::BigInt hp;
        int32_t count = 0;
    };
    std::map<int32_t, LimitedEnemies> limited_enemies_;
};

class TowerMakeEnemyManager : public WaveCore, public tolvi::WorldSingleton<TowerMakeEnemyManager> {};
class StoneMakeEnemyManager : public WaveCore, public tolvi::WorldSingleton<StoneMakeEnemyManager> {};

}  // namespace game
