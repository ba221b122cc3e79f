#pragma once

#include <cstdint>
#include <map>

#include "battle/raid/raid_vo.h"
#include "engine/math/big_int.h"

namespace game {

struct HpComponentData;

// Clones of a boss that fight in one room. All rooms hear of them: of new ones within a frame (message 6), of
// their health every few frames (11), and of each death (5). With the last one the room rests; when the state
// ends before, the others stay.
//
//     class RaidStateL4P1BossClone : public RaidCloneState {
//         using RaidCloneState::RaidCloneState;
//
//         int32_t CloneSet() const override { return phase_3_index / 2; }
//     };
class RaidCloneState : public RaidStateOf<RaidBasicVO> {
  public:
    using RaidStateOf::RaidStateOf;

  protected:
    using Clones = std::map<int32_t, P3EnemyVO>;  // by unit

    // From the request (RaidGameDataInBattleManager::MakeBossClone).
    int32_t phase_3_index = 0;
    int32_t player_count = 0;

    // Asks for them: one for each player, of this set. Sets count from 1.
    virtual void MakeClones();
    virtual int32_t CloneSet() const { return phase_3_index; }
    virtual engine::BigInt ShieldOfNew() const { return 0; }

    // What the others hear.
    virtual void Announce(const P3EnemyVO& clone) const;
    virtual void TellHealth(int32_t smid, const HpComponentData& health) const;
    virtual void CloneDead(const P3EnemyVO& clone);
    virtual void AllDead();

    // Answers whether there were any.
    bool KillClones();
    const Clones& Living() const { return phase_3_boss_clone_hp_; }

    void InitWith(const tolvi::StateData& data) override;
    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void AddTo(StateDigest& digest) const override;

  private:
    void AddClone(int32_t smid, const engine::BigInt& total_hp, int32_t owner, int32_t seat);
    void AnnounceNew();
    void CloneBossDead(int32_t smid);

    Clones phase_3_boss_clone_hp_;
    int32_t next_announcement_ = -1, next_report_ = -1;  // frames
};

}  // namespace game
