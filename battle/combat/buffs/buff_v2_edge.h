#pragma once

#include <cstddef>
#include <cstdint>

#include "base/cell.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/buffs/memory_graph_db.h"

namespace game {

// All buffs of one type between two points that count together. The battle changes it, others may read what
// they come to.
class BuffV2Edge {
  public:
    // For any kind of buff after the first one, too.
    BuffV2Edge(const BuffEdgeID& smid, const AddBuffVO& first);

    const BuffEdgeID SMID;
    const int32_t source;
    const int32_t target;
    const TriggerBuffType type;
    const int32_t OverrideID;

    engine::Fixed BuffValue() const { return value_; }
    bool IsEmpty() const { return buffs_.empty(); }

    void AddMerge(int64_t buff_id, engine::Fixed value);
    // False for an unknown one.
    bool RemoveMerge(int64_t buff_id);

  private:
    struct Buff {
        int64_t id;
        engine::Fixed value;
    };

    void SetValue();

    const engine::Fixed min_;  // -1 no bound
    const engine::Fixed max_;
    engine::PoolVector<Buff> buffs_;  // in the order of adding
    engine::Fixed sum_;
    tolvi::Cell<engine::Fixed> value_;
};

// Names the edge. Both directions have the same one, and so have override ids -1 and 0.
BuffEdgeID GetEdgeID(int32_t from_point_id, int32_t to_point_id, TriggerBuffType type, int32_t override_id);

struct BuffEdgeHash {
    size_t operator()(const BuffEdgeID& id) const {
        return (id.low ^ id.high * 0x9E3779B97F4A7C15u) * 0x9E3779B97F4A7C15u >> 16;
    }
};

// All buffs, by who has given them to whom.
class BuffDB : public MemoryGraphDB<BuffV2Edge, BuffEdgeID, BuffEdgeHash> {};

}  // namespace game
