#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "battle/combat/attack/attack_commond_utils.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"

namespace game {

// One hit on its way. Whoever hits takes one from the pool and hands over its id; after that it is not
// theirs.
struct AttackCommond {
    int32_t bucket_id = 0;  // never changes
    int32_t target_smid = 0;
    engine::BigInt damage;   // before what the target takes off
    int32_t type_value = 0;  // AttackCommondUtils
    int32_t attacker_session_id = 0;
    int32_t hero_smid = 0;  // an enemy's own id, when it hits
    int32_t hero_level = 0;
    int32_t summon_smid = 0;  // 0 none
    int32_t count = 1;        // hits merged into this one
    int32_t hit_sound_fx = -1;

    bool is_critical() const { return AttackCommondUtils::IsCritical(type_value); }
    int32_t type() const { return AttackCommondUtils::GET_TYPE(type_value); }
    int32_t action_type() const { return AttackCommondUtils::GET_ACTION_TYPE(type_value); }
    // Whether a buff with this value reacts to it.
    bool buff_try_active(engine::Fixed buff_type_value) const {
        return AttackCommondUtils::BUFF_TRY_ACTIVE(type_value, buff_type_value.ToInt());
    }
};

// Hits that are used again and again. They stay where they are until Clear.
class AttackCommondCacheBucket {
  public:
    AttackCommondCacheBucket() { Clear(); }

    // The one that has been free for the longest time, as its last user left it.
    AttackCommond& Spawn();
    AttackCommond& GetCommondByID(int32_t bucket_id) { return records_.at(static_cast<size_t>(bucket_id)); }
    const AttackCommond& GetCommondByID(int32_t bucket_id) const {
        return records_.at(static_cast<size_t>(bucket_id));
    }
    void UnSpawn(int32_t bucket_id) { free_.push_back(bucket_id); }
    // The commands that somebody has taken, by id.
    std::vector<const AttackCommond*> Spawned() const;
    void Clear();

  private:
    static constexpr int32_t default_bucket_size = 4096;

    void AddBlock();

    std::deque<AttackCommond> records_;  // by id
    std::vector<int32_t> free_;          // from the first free one on
    size_t first_free_ = 0;
};

}  // namespace game
