#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/modes/coop_data.h"
#include "battle/modes/crystal.h"

namespace game {

// Win or die: besiegers from all sides strike the crystal of the players. It may fall once the final boss has
// come, and nobody has more than five minutes for that.
class BSYZGameDataInBattleManager : public CoopData,
                                    public tolvi::WorldSingleton<BSYZGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void Gameover(bool is_blue_win) override;
    void SetEnemyLimit() override {}
    void EndFinalCountdown() override {}
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    int32_t GetCurrentHP() const { return crystal_.left; }
    int32_t GetAllHP() const { return crystal_.total; }
    int32_t cracks() const { return cracks_; }  // of the crystal, which has two before it falls
    BaseHp BaseOf(bool is_blue) const override {
        return is_blue ? BaseHp{crystal_.left, crystal_.total} : BaseHp();
    }

  private:
    std::vector<int32_t> HeroesLeftOut() const override;
    int32_t FinalWaveFrames() const override;
    void Tell(bool is_win, QuitType quit) const override;
    void OnWaveChanged(int32_t, int32_t) override {}
    void OnFrameUpdateCustom(int32_t) override { UpdateFinalWave(); }
    void OnGameOverTimeReached() override { PlayerUnderAttack(false, crystal_.left); }
    void PlayerUnderAttack(bool, int32_t attacked_hp);

    Crystal crystal_;
    tolvi::Cell<int32_t> cracks_ = 0;
};

}  // namespace game
