#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "battle/combat/soldiers/gold_boss_rewards.h"
#include "battle/combat/soldiers/soldier_commonds.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/state_digest.h"
#include "battle/units/unit_records.h"
#include "engine/core/pool.h"

namespace game {

struct EnemySpawn;

// What the enemies of all modes have in common: who is alive, who has just come, and who has died; how they
// are slowed and stunned, and how they walk. A new one acts from the next tick on; all who die in a tick go
// together at its end. Modes differ in what an enemy does, and in what follows from its death.
class SoldierSystem {
  public:
    static constexpr int32_t SOLDIER_DEAD_TYPE_HP = 0;
    static constexpr int32_t SOLDIER_DEAD_TYPE_PATHEND = 1;  // also when its time is up
    static constexpr int32_t SOLDIER_DEAD_TYPE_SOULEATE = 2;

    // The system of the running battle; null for a mode without one.
    static SoldierSystem* Of(GameMode game_mode);

    SoldierCommonds commonds;
    GoldBossRewards gold_bosses;

    void FrameUpdate();

    // In the order in which they came. From any thread.
    tolvi::FixedArray<int32_t> GetAllSoilder() const { return solid_list_.GetReadOnlyArray(); }
    // Once its records are there. Ignored outside a battle.
    void AddSoilder(int32_t smid);
    bool init_finish() const { return init_finish_; }
    const MapPaths& Paths() const { return start_.map->paths; }
    // Population of the living enemies of a side, as of the last tick.
    int32_t AliveEnemyCount(bool is_blue) const { return is_blue ? blue_alive_ : red_alive_; }

    // What the mode remembers of an enemy; null for one that is gone.
    virtual SoliderData* FindData(int32_t smid) const = 0;
    // What one of them is doing. Nothing where it follows a behaviour tree.
    virtual std::optional<SoliderData::State> StateOf(const SoliderData&) const { return {}; }
    // One that comes through its door. Answers its id; -1 when the battle has no such enemy.
    virtual int32_t MakeOfWave(const EnemySpawn& spawn) = 0;
    // Keeps what this mode remembers of an enemy that is being made, and may add to its record.
    virtual void AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) = 0;
    // Another enemy of the level, already on its way. Answers its id; -1 where triggers make none.
    virtual int32_t SummonEnemyNode(int32_t owner_session_id, const std::string& config_id,
                                    int32_t door_index, engine::Fixed dist, bool is_loop_move,
                                    const engine::BigInt& total_hp, const std::string& effect_prefab_path);

    // Killed enemies die in their next update.
    void KillAlllEnemy();
    void KillEnemyBySmid(int32_t soilder_smid);
    // All on the side of a player who leaves, but for the final bosses.
    void PlayerQuitBattle(int32_t session_id);

  protected:
    struct DeadSoldierStruct {
        uint8_t group = 0;  // sides
        int32_t dead_type = SOLDIER_DEAD_TYPE_HP;
    };
    static constexpr int32_t strike_frame = 15;   // after an attack has begun
    static constexpr int32_t attack_frames = 30;  // until it may begin again
    // An enemy while it acts. Its records stay valid to the end of the tick.
    struct Soldier {
        SoliderData& data;
        const EnemyConfigComponent& config;
        HpComponentData& health;
        UnitTransform& transform;
    };

    SoldierSystem() = default;
    virtual ~SoldierSystem() = default;

    void Init(const BattleStart& start);
    void Clear();
    void AddTo(StateDigest& digest) const;

    virtual void ForgetData(const EnemyConfigComponent* config, int32_t smid) = 0;
    // What it dies of in this tick.
    virtual std::optional<int32_t> DeathOf(const Soldier& soldier) const;
    // How its buffs slow, hasten and stun it.
    virtual void UpdateStatus(SoliderData& soldier, const EnemyConfigComponent& config) const;
    virtual void Act(const Soldier& soldier) = 0;
    virtual void OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) = 0;
    virtual void ShowDeath(const EnemyConfigComponent& config, engine::FixedVec3 place,
                           int32_t dead_type) const;
    // A dead one comes back, or one that was called: where its path says.
    virtual int32_t MakeOnTheWay(const EnemySpawn& spawn) = 0;

    // How far in front of whoever calls it, or of where it fell, a new one appears.
    virtual engine::Fixed StepAhead() const { return 0; }

    // False when it has died in this tick already.
    bool Die(SoliderData& soldier, const EnemyConfigComponent& config, int32_t dead_type);
    // One step along its path.
    void Walk(SoliderData& soldier, const EnemyConfigComponent& config, UnitTransform& transform) const;
    // Hits a unit that heroes have summoned.
    static void Strike(const Soldier& soldier, int32_t opponent, int32_t damage);
    // Some come back where they fell, perhaps as another enemy.
    void FuncSoldierAddToRevive(const EnemyConfigComponent& config);
    // Behind a door of its owner. Without a row or a door there is none.
    int32_t MakeBehindDoor(const std::string& config_id, EnemySpawn spawn);

    // The parts of a tick. The first takes in those who are new.
    void BeginFrame();
    void UpdateSoldier(int32_t smid);
    void FunSoldiersDead();

    BattleStart start_;

  private:
    bool init_finish_ = false;
    tolvi::ConcurrentList<int32_t> solid_list_;
    engine::PoolVector<int32_t> add_solider_list_;
    engine::PoolMap<int32_t, DeadSoldierStruct> remove_solider_list_;  // by id: they go in this order
    std::map<int32_t, int32_t> player_enemey_count_;  // in this tick, by session id of their owner
    tolvi::Cell<int32_t> blue_alive_ = 0, red_alive_ = 0;
    int32_t blue_counted_ = 0, red_counted_ = 0;  // in this tick
};

}  // namespace game
