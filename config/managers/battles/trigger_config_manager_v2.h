#pragma once

#include <cstdint>
#include <string_view>

#include "base/storage/manifest_data.h"
#include "config/constants/trigger_node.h"
#include "config/constants/trigger_type.h"
#include "config/managers/lookup.h"
#include "config/records/triggers.h"

namespace game {

// Lookups answer null when there is no such row.
class TriggerConfigManagerV2 : public tolvi::ManifestData<TriggerConfigManagerV2, TriggerConfigV2VO> {
  public:
    // The lists of nodes that graphs are made of.
    using ManifestData::Data;

    const BaseEventNode* GetBaseEventNode(int32_t node_index) const {
        return RowAt(Data().base_event_nodes, node_index);
    }
    const ExtendEventNode* GetExtendEventNode(int32_t node_index) const {
        return RowAt(Data().extend_event_nodes, node_index);
    }
    // -1 stands for no trigger.
    const TriggerDataConfigV2VO* GetTriggerConfigVO(int32_t id) const {
        return id == -1 ? nullptr : Data().triggers.Find(id);
    }
    const TriggerPipelineConfigV2VO* GetSkillActionConfigVO(int32_t id) const {
        return OrMissing(Data().skill_actions.Find(id), "GetSkillActionConfigVO ID Error: id", id);
    }
    const TriggerPipelineConfigV2VO* GetTriggerPipelineConfigVO(int32_t id,
                                                                std::string_view pipeline_key) const;

    // A running pipeline waits for an event with a node of its own kind: answers the node that pipelines
    // begin with at the same event.
    static NodeID ConvertTriggerEventType(NodeID et_node_type);
    // COUNT for a node that is no event.
    static TriggerType::Type ConvertEventTypeToTriggerType(NodeID event_node_type);
};

}  // namespace game
