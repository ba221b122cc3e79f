#pragma once

#include <cstdint>
#include <map>

#include "base/singleton.h"
#include "config/constants/game_mode.h"
#include "config/records/battle_levels.h"

namespace game {

// What an event brings to each player (GameEventParamVO::event_type).
enum class GameEventType : int32_t {
    Ice = 1,
    Door = 2,
    Enemy = 3,
    Healing = 4,
    Enemy5 = 5,  // two more numbers for the same
    Burrow = 6,
    Enemy7 = 7,
    count,
};

// What else happens when a wave starts.
class BattleGameEventManager : public tolvi::WorldSingleton<BattleGameEventManager> {
  public:
    void Init(GameMode game_mode);
    void Clear() { triggers_.clear(); }
    // Once for each wave. A test repeats it as often as it likes.
    void SetWave(int32_t wave, bool is_test = false);
    void StartEvent(int32_t event_id, int32_t event_count) const;

  private:
    std::map<int32_t, const GameEventTriggerVO*> triggers_;  // by wave
    int32_t current_wave_ = 0;
    GameMode game_mode_ = GameMode::no_in_game;
};

}  // namespace game
