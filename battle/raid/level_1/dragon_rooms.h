#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "battle/raid/raid_boss_state.h"
#include "battle/raid/raid_clone_state.h"
#include "engine/math/big_int.h"

// What one room has of the dragons of level 1 (dragon_hunt.h), until its turn is over.
namespace game {

class RaidStateP3BossClone : public RaidCloneState {
    using RaidCloneState::RaidCloneState;

    void CloneDead(const P3EnemyVO& clone) override;
    void AllDead() override;
};

// One life of the first dragon.
class RaidStateP32Boss : public RaidBossState {
    using RaidBossState::RaidBossState;

    void InitWith(const tolvi::StateData& data) override { phase_3_index_ = data.Get<int32_t>(0); }
    void MakeBoss() override;

    int32_t phase_3_index_ = 0;
};

// The two dragons. Each has two units, behind groups of doors of its own, and what all of them lose counts.
class RaidStateP33Boss : public RaidStateOf<RaidBasicVO> {
    using RaidStateOf::RaidStateOf;

    struct P3DragonVO {
        engine::BigInt total_hp, under_attack_damage;  // of this turn
        bool is_dead = false;

        engine::BigInt current_hp() const;
    };

    void InitWith(const tolvi::StateData& data) override { p3SwitchStateVO_ = data.Get<P3SwitchStateVO>(0); }
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void AddTo(StateDigest& digest) const override;

    void AddSync_3_Boss(int32_t smid, int32_t owner, const engine::BigInt& total_hp, int32_t group);
    void AddDebuffToBoss(int32_t type_0, int32_t value_0, int32_t type_1, int32_t value_1);
    void CheckPhase_3_BossHP(int32_t now);
    void CheckChangePhase_3_3_BossRoomIndex(int32_t now);
    void Kill(size_t dragon);

    static size_t DragonOf(const P3EnemyVO& unit) { return unit.pos_index < 2 ? 0 : 1; }

    P3SwitchStateVO p3SwitchStateVO_;
    std::array<P3DragonVO, 2> dragons_;
    std::map<int32_t, P3EnemyVO> phase_3_boss_hp_;  // by unit
    int32_t next_sync_phase_3_boss_hp_time_ = -1;   // frame
};

}  // namespace game
