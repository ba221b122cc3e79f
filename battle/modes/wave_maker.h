#pragma once

#include <cstdint>
#include <vector>

#include "base/published.h"
#include "config/constants/game_mode.h"
#include "engine/math/big_int.h"

namespace game {

struct MakeEnemyDoorData;
struct WaveSVO;

// What the rest of a battle asks the one who sends its waves, whichever mode it is.
class WaveMaker {
  public:
    // The wave maker of the running battle; null for a mode without one.
    static WaveMaker* Of(GameMode game_mode);

    // How many final bosses must fall.
    virtual int32_t GetFinalBossCount() const = 0;
    virtual engine::BigInt GetFinalBossTotalHP() const { return 0; }
    // Through which the enemies of a player come. Null when there is none.
    virtual const MakeEnemyDoorData* GetDoorData(int32_t player_session_id, int32_t door_index) const = 0;
    // How many a side has to get rid of before it may strike the other one; 0 where they don't fight in
    // rounds.
    virtual int32_t EnemiesOfRound(bool /*is_blue*/) const { return 0; }
    // Modes that go on for points once the final bosses are dead.
    virtual bool CanScoreModel() const { return false; }
    virtual bool IsInFinalDamageState() const { return false; }
    virtual void SetInFinalDamageState() {}
    // Once the final bosses are dead: what is left for points comes soon. False when there is nothing, or
    // when it is on its way.
    bool BeginFinalDamage();
    virtual void DoMakeBattleLastEnemy() {}
    // For screens: the frame in which those who come for points end the battle; 0 before they do.
    virtual int32_t PointsEnd() const { return 0; }
    // A step of a tutorial lets these come, soon. In some modes they are for this player alone.
    virtual void TutotialCommondDoMakeEnemy(int32_t /*session_id*/, const WaveSVO& /*wave*/) {}
    // The same, at their own time behind this frame.
    virtual void TutotialWaveDoMakeEnemy(int32_t /*session_id*/, const WaveSVO& /*wave*/,
                                         int32_t /*time_index*/) {}

    // For screens: the frame in which the first enemy of each wave comes, from wave 1 on. Empty until that is
    // known.
    tolvi::Published<std::vector<int32_t>> wave_starts;

  protected:
    virtual ~WaveMaker() = default;
};

}  // namespace game
