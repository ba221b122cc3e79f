#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/modes/coop_data.h"
#include "battle/modes/crystal.h"

namespace game {

// The endless mode, its replays and its training: players fight side by side, and defend a crystal together
// where the level has one. Training has no end but that the player leaves.
class EndlessGameDataInBattleManager : public CoopData,
                                       public tolvi::WorldSingleton<EndlessGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    int32_t current_blue_hp() const { return crystal_.left; }
    int32_t blue_hp_total() const { return crystal_.total; }
    // Nothing in a level without one.
    BaseHp BaseOf(bool /*is_blue*/) const override {
        return HasCrystal() ? BaseHp{crystal_.left, crystal_.total} : BaseHp();
    }
    // Where a player sees the crystal. All zero in a level without one, and for a stranger.
    struct CrystalPos {
        int32_t session_id = 0;
        bool is_blue = false;
        float x = 0, z = 0;
        float destroy_x = 0, destroy_z = 0;
    };
    CrystalPos GetCrystalPos(int32_t session_id) const;

  private:
    bool HasCrystal() const { return crystal_.total != hp_without_crystal; }
    bool HasEnd() const override;
    void Tell(bool is_win, QuitType quit) const override;
    void OnBuffsKnown() override;
    void OnWaveChanged(int32_t wave, int32_t next_start_index) override;
    void OnWaveStart(int32_t wave, int32_t time_index) override;
    void OnFrameUpdateCustom(int32_t time_index) override;
    void PlayerUnderAttack(bool, int32_t attacked_hp);

    static constexpr int32_t hp_without_crystal = 9999;
    Crystal crystal_;
};

}  // namespace game
