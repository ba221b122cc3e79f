#include "battle/combat/buffs/buff_v2_edge.h"

#include <algorithm>

namespace game {

using engine::Fixed;

BuffEdgeID GetEdgeID(int32_t from_point_id, int32_t to_point_id, TriggerBuffType type, int32_t override_id) {
    const auto from = static_cast<uint32_t>(from_point_id);
    const auto to = static_cast<uint32_t>(to_point_id);
    const bool from_is_larger = static_cast<int32_t>(from - to) > 0;
    const uint32_t larger = from_is_larger ? from : to;
    const uint32_t smaller = from_is_larger ? to : from;
    const uint32_t group = override_id == -1 ? 0 : static_cast<uint32_t>(override_id);
    return {.high = uint64_t{group} << 32 | static_cast<uint32_t>(type),
            .low = uint64_t{smaller} << 32 | larger};
}

BuffV2Edge::BuffV2Edge(const BuffEdgeID& smid, const AddBuffVO& first)
    : SMID(smid),
      source(first.source),
      target(first.target),
      type(first.type),
      OverrideID(first.override_id),
      min_(first.min),
      max_(first.max) {}

void BuffV2Edge::AddMerge(int64_t buff_id, Fixed value) {
    buffs_.push_back({buff_id, value});
    sum_ += value;
    SetValue();
}

bool BuffV2Edge::RemoveMerge(int64_t buff_id) {
    const auto found =
        std::find_if(buffs_.begin(), buffs_.end(), [&](const Buff& buff) { return buff.id == buff_id; });
    if (found == buffs_.end()) return false;
    sum_ -= found->value;
    buffs_.erase(found);
    SetValue();
    return true;
}

void BuffV2Edge::SetValue() {
    Fixed value = sum_;
    if (OverrideID != -1) {
        value = Fixed::lowest;
        for (const Buff& buff : buffs_) value = std::max(value, buff.value);
    }
    if (min_ != -1) value = std::max(min_, value);
    if (max_ != -1) value = std::min(max_, value);
    value_ = value;
}

}  // namespace game
