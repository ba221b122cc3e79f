#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/state_digest.h"

namespace game {

struct EndlessRandomEventVO;

// Events of a level that may send more enemies, and stronger ones each time.
class EndlessRandomEventsManager : public tolvi::WorldSingleton<EndlessRandomEventsManager> {
  public:
    enum Kind : int32_t { BY_WAVE, BY_WAVE_BOSS_DEAD, BY_KILL_COUNT, BY_HERO_STAR_UP, count };

    void Init(int32_t battle_level);
    void Clear();
    void AddTo(StateDigest& digest) const;

    void SetWave(int32_t current_wave);

  private:
    struct RandomEvent {
        const EndlessRandomEventVO* config;
        int32_t level = 0;                 // which enemies come next
        std::map<int32_t, int32_t> kills;  // by session id
    };

    void Add(int32_t random_event_id);
    void OnEnemyDead(int32_t session_id, int32_t enemy_type);
    void OnHeroStarUp(int32_t session_id);
    // Whether it is one of this kind that has begun.
    bool Reacts(const RandomEvent& event, Kind kind) const;
    // With luck an enemy comes: for this player, or for everybody.
    void Fire(RandomEvent& event, int32_t session_id) const;

    std::vector<RandomEvent> events_;
    int32_t current_wave_ = 0;
};

}  // namespace game
