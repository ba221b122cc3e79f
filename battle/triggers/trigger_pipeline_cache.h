#pragma once

#include <cstdint>

#include "base/cell.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/fixed_array.h"
#include "base/ordered_map.h"
#include "engine/math/fixed.h"

namespace game {

// What all triggers of a player share for the whole battle. The battle writes it, and screens read it.
class TriggerMemory {
  public:
    // What screens preview goes into a memory of its own, which sees what is in the player's.
    explicit TriggerMemory(const TriggerMemory* below = nullptr) : below_(below) {}

    // False, and 0, when nothing was written.
    bool TryGetMemoryStorage(int32_t trigger_smid, int32_t memory_id, engine::Fixed& value) const;
    void SetMemoryStorage(int32_t trigger_smid, int32_t memory_id, engine::Fixed value);
    bool TryGetGlobalMemoryStorage(int32_t smid, int32_t& value) const;
    void SetGlobalMemoryStorage(int32_t smid, int32_t value);
    void Clear();

  private:
    const TriggerMemory* below_;
    tolvi::ConcurrentRefDictionary<int64_t, tolvi::Cell<engine::Fixed>> memory_storage_;
    tolvi::ConcurrentRefDictionary<int32_t, tolvi::Cell<int32_t>> global_cache_int_;
};

// What a pipeline remembers from one run to the next. Those that it starts while it runs share it.
struct TriggerPipelineCache {
    // Variables, by owner and node.
    tolvi::OrderedMap<int64_t, int32_t> cache_ints;
    tolvi::OrderedMap<int64_t, engine::Fixed> cache_fps;
    // Where a loop stands and what a node has made or left over, by node.
    tolvi::OrderedMap<int32_t, int32_t> int_parameter;
    tolvi::OrderedMap<int32_t, tolvi::FixedArray<int32_t>> int_array_parameter;

    void Clear() {
        cache_ints.Clear();
        cache_fps.Clear();
        int_parameter.Clear();
        int_array_parameter.Clear();
    }
    static int32_t GetKey(int32_t node_id, int32_t node_index) {
        return node_id << 16 | (node_index & 0xFFFF);
    }
};

}  // namespace game
