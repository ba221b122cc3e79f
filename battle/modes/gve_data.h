#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/modes/coop_data.h"

namespace game {

// The co-operative mode, its training and its tutorial. Those two have no waves and no end but that the
// player leaves.
class GVEGameDataInBattleManager : public CoopData, public tolvi::WorldSingleton<GVEGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void FrameUpdate() override;

  private:
    bool HasEnd() const override;
    void OnWaveStart(int32_t wave, int32_t time_index) override;
};

}  // namespace game
