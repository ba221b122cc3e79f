#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "battle/raid/raid_vo.h"
#include "engine/math/big_int.h"

namespace game {

// A boss that fights in one room. Its life is a budget: damage to any of its units counts, whatever health
// they have themselves. All rooms hear what is left of it every few frames (message 12).
//
//     class RaidStateL4P1Boss : public RaidBossState {
//         using RaidBossState::RaidBossState;
//
//         void InitWith(const tolvi::StateData& data) override {
//             phase_3_index_ = data.Get<int32_t>(0);
//             boss_hp = data.Get<engine::BigInt>(1);
//         }
//         void MakeBoss() override { RaidMakeEnemyManager::Instance().MakeL4P1Boss(phase_3_index_ / 2); }
//     };
class RaidBossState : public RaidStateOf<RaidBasicVO> {
  public:
    using RaidStateOf::RaidStateOf;

  protected:
    static constexpr int32_t never = std::numeric_limits<int32_t>::max();

    // Asks for its units. What it sets of these two counts, too.
    virtual void MakeBoss() = 0;
    engine::BigInt boss_hp = 0;
    int32_t time_limit = never;  // frames from now on; `never` for a boss who stays

    // The boss has fallen. Tells all rooms (message 7), and the room rests.
    virtual void BossDead();
    // The time was up first; what was left has been told.
    virtual void TimeIsOver();
    // Where they hear that nothing is left, too.
    virtual bool TellsLastHealth() const { return false; }

    void OnEnter() override;
    // The units of the phase go with it.
    void OnExit() override;
    void Update() override;
    void AddTo(StateDigest& digest) const override;

  private:
    void AddBoss(int32_t smid, int32_t owner, const engine::BigInt& total_hp, int32_t group);
    void CheckHealth();

    std::vector<int32_t> phase_3_boss_;  // units
    int32_t next_check_ = -1;            // frames; -1 before there are units
    int32_t exit_time_index_ = never;
    bool is_dead_ = false;
};

}  // namespace game
