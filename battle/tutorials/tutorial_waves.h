#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/modes/train_waves.h"

namespace game {

inline constexpr WaveRules tutorial_waves{.announcement = WaveRules::unannounced, .has_challenges = true};

// Enemies for a tutorial side by side with a companion: its steps say who comes, and for whom. They are as
// strong as for one player.
class TutorialMakeEnemyManager : public CalledWaves, public tolvi::WorldSingleton<TutorialMakeEnemyManager> {
  public:
    TutorialMakeEnemyManager() : CalledWaves(tutorial_waves) {}
    void Init(const BattleStart& start);

    void TutotialCommondDoMakeEnemy(int32_t session_id, const WaveSVO& wave) override;
    void TutotialWaveDoMakeEnemy(int32_t session_id, const WaveSVO& wave, int32_t time_index) override;
    void GVETutotialSetPlayerPos(int32_t session_id, int32_t targetpos) {
        ChangeSeats(session_id, targetpos);
    }
};

}  // namespace game
