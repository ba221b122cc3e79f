#pragma once

#include <array>
#include <cstdint>
#include <utility>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "engine/math/big_int.h"

namespace game {

// Damage that comes again every second. One source burns a target once: more of it makes the burn stronger
// and longer, but keeps its rhythm.
class BurnWatchManagerV2 {
  public:
    void AddBurnBuff(const AddBurnBuffVO& burn);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    static constexpr int32_t rhythm = 30;  // frames between two hits

    using Key = std::pair<int32_t, int32_t>;  // source, target
    struct BurnsInstance {
        int32_t end_frame = 0;
        engine::BigInt damage;  // of each hit
        int32_t attacker_session_id = 0;
        int32_t hero_level = 0;  // 0 when the source is no hero
    };

    static void Hit(const Key& key, const BurnsInstance& burn);

    // By the frame of their first hit, modulo the rhythm.
    std::array<engine::PoolVector<Key>, rhythm> burnsWatches_;
    engine::PoolMap<Key, BurnsInstance> damage_map_;
};

}  // namespace game
