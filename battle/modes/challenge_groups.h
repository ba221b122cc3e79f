#pragma once

#include <cstdint>
#include <functional>
#include <list>

#include "battle/loop/battle_events.h"
#include "battle/loop/state_digest.h"

namespace game {

struct ChanllengeVO;
struct EnemyVO;

// An enemy that comes through a door of its owner.
struct EnemyRelease {
    const EnemyVO& enemy;
    int32_t owner_session_id;
    int32_t door_index = 0;
    int32_t wave_group_count = 0;
    int32_t index = 0;  // chooses among the paths behind the door
};

// Groups of enemies that players have bought, to fight them for what they are worth.
class ChallengeGroups {
  public:
    // Hears of purchases from now on.
    void Start();
    void FrameUpdate(const std::function<void(const EnemyRelease&)>& release);
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    struct SpecialEnemyMaker {
        int32_t session_id;
        int32_t level;             // of the enemies
        int32_t make_enemy_frame;  // the next one comes then
        const ChanllengeVO* challenge;
        int32_t wave_enemy_index = 0;  // how many have come

        bool no_more_enemys() const;
    };

    void MakeSPEnemyGroup(SpecialEnemyEventVO bought);

    std::list<SpecialEnemyMaker> groups_;
};

}  // namespace game
