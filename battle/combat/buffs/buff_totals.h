#pragma once

#include <cstdint>
#include <memory>

#include "base/concurrent_ref_dictionary.h"
#include "battle/combat/buffs/buff_v2_edge.h"
#include "battle/loop/state_digest.h"

namespace game {

// What buffs of one type come to: those without an override id add up, of each other id the largest counts.
class BuffTotal {
  public:
    void Add(const BuffV2Edge& edge);
    // False when nothing counts.
    bool Get(engine::Fixed& value) const;

  private:
    bool has_any_ = false;
    engine::Fixed sum_;
    engine::PoolMap<int32_t, engine::Fixed> largest_;  // by override id
};

// The totals of all targets, worked out when a buff changes: asking costs one look-up, from any thread.
class BuffTotals {
  public:
    void Add(const std::shared_ptr<BuffV2Edge>& edge);
    void Remove(const BuffV2Edge& edge);
    // After its value has changed.
    void Update(const BuffV2Edge& edge);
    bool TryGetValue(int32_t target, TriggerBuffType type, engine::Fixed& value) const;
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    using Edges = BuffDB::Edges;

    static uint64_t KeyOf(int32_t target, TriggerBuffType type) {
        return uint64_t{static_cast<uint32_t>(target)} << 32 | static_cast<uint32_t>(type);
    }

    engine::PoolHashMap<uint64_t, Edges> edges_;  // none is empty
    tolvi::ConcurrentRefDictionary<uint64_t, tolvi::Cell<engine::Fixed>> values_;
};

}  // namespace game
