#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <set>

#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "engine/math/fixed_vector.h"

namespace game {

// The bosses that stand beside the way of each player, where two sides fight: who they are, and in which
// frames they act. The wave maker plans it, and their behaviours ask.
class SoulStateBehaviorData : public tolvi::WorldSingleton<SoulStateBehaviorData> {
  public:
    static constexpr int32_t BOSS_ID_POOL = 30;

    struct Summon {
        int32_t state_time = 0;  // frames
        int32_t wave = 0;
    };
    std::set<int32_t> summon_action_frames;
    std::map<int32_t, Summon> summon_states;  // by frame; the first of each wave
    std::set<int32_t> to_battle_pos_frames;

    bool IsSummonAction(int32_t frame) const { return summon_action_frames.contains(frame); }
    bool IsToBattlePosFrame(int32_t frame) const { return to_battle_pos_frames.contains(frame); }
    std::optional<int32_t> GetSummonStateTime(int32_t frame) const;
    std::optional<int32_t> GetWaveStateTime(int32_t frame) const;

    // Draws who comes one after the other: all kinds before one comes again, and none twice in a row.
    void RandomBossArray(int32_t boss_types);
    int32_t GetBossType(int32_t index) const;

    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    std::array<int32_t, BOSS_ID_POOL> next_boss_id_pool_{};
};

// Where the boss of a player stands, and where it looks.
engine::FixedVec3 GetSoulBossBirth(int32_t session_id);
engine::FixedVec3 GetSoulBossDir(int32_t session_id);

}  // namespace game
