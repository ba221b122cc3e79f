#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/published.h"
#include "battle/modes/wave_core.h"

namespace game {

inline constexpr WaveRules jskp_waves{.waits_for_players = false,
                                      .behind_boss = WaveRules::BehindBoss::NeverCome,
                                      .stops_at_end = true,
                                      .shows = WaveRules::Shows::Sounds};

// The waves of monsters, and those that the player sends beside them through one of several lanes. A lane
// takes one group at a time, and another may wait behind it.
class JSKPMakeEnemyManager : public ModeWaves<JSKPMakeEnemyManager, jskp_waves> {
  public:
    void Init(const BattleStart& start);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // For screens: what waits at each lane; empty where there is room.
    tolvi::Published<std::vector<std::string>> waiting_enemies;

  private:
    struct JskpSpecialEnemyMaker {
        int32_t session_id;
        std::string enemy_id;
        int32_t count, interval;
        int32_t make_enemy_frame;      // the next one comes then
        int32_t wave_enemy_index = 0;  // how many have come
    };
    struct Lane {
        std::vector<int32_t> doors;  // one of them for each monster
        std::optional<JskpSpecialEnemyMaker> current, next;
    };

    // Ignored when the lane has no room.
    void MakeSPEnemyGroup(int32_t session_id, const std::string& enemy_id, int32_t door_index);
    void Update(Lane& lane);
    void PublishWaiting();

    std::vector<Lane> lanes_;
};

}  // namespace game
