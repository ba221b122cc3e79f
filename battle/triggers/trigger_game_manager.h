#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "battle/combat/buffs/memory_graph_db.h"
#include "engine/math/fixed.h"

namespace game {

// A running pipeline, from the source whose end is its own to the unit that it works on.
struct TriggerPipelineEdge {
    int32_t session_id = 0;
    int32_t SMID = 0;          // of the pipeline
    int32_t trigger_smid = 0;  // of the trigger that it was started with
    int32_t source = 0;
    int32_t target = 0;
    int32_t trigger_type = 0;
    std::string desc_key;  // "empty" when there is none
};

// Which triggers of all players belong to whom: when a unit, an item or another source leaves the battle, all
// that it has brought ends.
class TriggerGameManager : public tolvi::WorldSingleton<TriggerGameManager> {
  public:
    using Pipelines = MemoryGraphDB<const TriggerPipelineEdge>::Edges;

    // Under these numbers pipelines write down what screens show of them.
    static constexpr int32_t HYKES_MEM_KEY = 100;             // level of a perk
    static constexpr int32_t HERO_BUFF_RANGE_MEM_KEY = 101;   // of an item, around heroes
    static constexpr int32_t ENEMY_BUFF_RANGE_MEM_KEY = 102;  // of an item, for enemies
    static constexpr int32_t BUFF_SPECIAL_DESC_KEY = 103;
    static constexpr int32_t HYKES_PROGRESS_MEM_KEY = 107;
    static constexpr int32_t BUFF_TASK_DESC_KEY = 113;
    static constexpr int32_t HERO_CWJ_SKILL_STATE_KEY = 114;
    static constexpr int32_t STONE_BUFF_DESC_KEY = 115;
    static constexpr int32_t STONE_SKILL_DESC_KEY = 116;
    static constexpr int32_t HERO_DW_SKILL_STATE_KEY = 117;

    // Sources that shall go at the end of this tick.
    engine::PoolDeque<int32_t> remove_ppid;

    // Players and their triggers are there already, and stay.
    void Init();
    void FrameUpdate();
    void Clear();

    void AddSourceDB(int32_t point_id) { memoryGraphDB_.AddPoint(point_id); }
    void RemoveSourceDB(int32_t point_id);
    void AddDB(const TriggerPipelineEdge& pipeline);
    void RemoveEdge(int32_t edge_id) { memoryGraphDB_.RemoveEdge(edge_id); }

    // Those from this source or for it, and those between the two, the oldest first. False when there are
    // none, or no such source. From any thread.
    bool GetPipelines(int32_t source_id, Pipelines& eeges) const {
        return memoryGraphDB_.TryGetEege(source_id, eeges);
    }
    bool GetPipelines(int32_t source_id, int32_t target_id, Pipelines& eeges) const {
        return memoryGraphDB_.TryGetEeges(source_id, target_id, eeges);
    }
    // What a trigger of the player has written down. False, and 0, when there is nothing. From any thread.
    static bool TryGetMemoryStorage(int32_t session_id, int32_t trigger_smid, int32_t memory_id,
                                    engine::Fixed& value);

  private:
    void OnEdgeRemoved(const std::shared_ptr<const TriggerPipelineEdge>& pipeline);

    MemoryGraphDB<const TriggerPipelineEdge> memoryGraphDB_;
};

}  // namespace game
