#pragma once

#include <cstdint>
#include <vector>

#include "battle/loop/state_digest.h"

namespace game {

// What enemies do to heroes, and for each other, without a blow. It waits until all of them have moved.
class SoldierCommonds {
  public:
    // All heroes of the player lose this part of their mp, in percent.
    void AddAbsorbHeroMpCommond(int32_t soldier_id, int32_t session_id, int32_t percent);
    // For so many frames; between `min` and `max` heroes of the player, by chance.
    void AddRandomFreezeHeroCommond(int32_t session_id, int32_t freeze_time, int32_t min, int32_t max);
    void AddRandomSilenceHeroCommond(int32_t session_id, int32_t silence_time, int32_t min, int32_t max);
    // Heals an enemy by this part of its health, in percent.
    void AddSoldierHpCommond(int32_t target_smid, int32_t percent);

    void FrameUpdate();
    void Clear() { queue_.clear(); }
    void AddTo(StateDigest& digest) const;

  private:
    struct Commond {
        void (*run)(const Commond& commond);
        int32_t soldier_smid = -1;
        int32_t session_id = -1;
        int32_t value = 0;  // percent or frames
        int32_t min = 0, max = 0;
    };

    static void AbsorbMp(const Commond& commond);
    static void FreezeHeroes(const Commond& commond);
    static void SilenceHeroes(const Commond& commond);
    static void AddHp(const Commond& commond);

    std::vector<Commond> queue_;
};

}  // namespace game
