#pragma once

#include <boost/container/flat_set.hpp>
#include <compare>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/triggers/trigger_value_reader.h"
#include "engine/core/pool.h"
#include "engine/core/ref.h"

namespace game {

// A pipeline of a trigger: when its event comes, it goes through its graph from step to step and is done
// before anything else goes on. What it does may end it, or start others, in the middle of that.
class TriggerPipelineInstanceV2 : public TriggerValueReader,
                                  public engine::Referable,
                                  public std::enable_shared_from_this<TriggerPipelineInstanceV2> {
  public:
    // Reads its event node, which may draw.
    explicit TriggerPipelineInstanceV2(const PipelineStart& pipeline_start);

    // From its first step. What escapes from a step ends the run.
    void DoPipeline();
    // From this step until the branch ends; null is the end. False when it went beyond the limits.
    bool RunNextNode(const TriggerOutPoint* point);
    // Its buffs go, and the pipelines that it has started. Buffs that still wait to be given come all the
    // same when an event has woken it, which may have been the end of its unit, or when it ends itself.
    void Clear();

    int32_t duration() const { return duration_; }  // frames; -1 for ever
    const std::string& desc_key() const { return desc_key_; }
    // By this its buffs know it.
    int32_t ppline_and_type_id() const { return start.smid | start.trigger_type << 24; }

    // For steps. A number or a list that a node leaves behind for those who read its port.
    void SetSlot(const TriggerOutPoint& node, int32_t value);
    void SetSlot(const TriggerOutPoint& node, const IntList& list);
    int32_t GetSlot(const TriggerOutPoint& node) const;
    // Goes on from the node, for the target, when its event comes.
    void CommondAddExtendPipeline(int32_t source_id, int32_t target_id, TriggerType::Type type,
                                  int32_t node_index);

  private:
    struct ChangeBuffVO {
        BuffEdgeID edge_id;
        int64_t buff_smid = 0;

        auto operator<=>(const ChangeBuffVO&) const = default;
    };

    void InitData();
    void ChanageBuffCallBack(bool is_add, BuffEdgeID edge_id, int64_t buff_smid);

    const TriggerOutPoint* start_point_ = nullptr;
    bool is_running_ = false;
    std::string desc_key_ = "empty";
    int32_t duration_ = -1;
    boost::container::flat_set<ChangeBuffVO, std::less<ChangeBuffVO>, engine::PoolAllocator<ChangeBuffVO>>
        add_buff_list_;  // they go in this order
    engine::PoolVector<int32_t> add_pipeline_list_;
};

}  // namespace game
