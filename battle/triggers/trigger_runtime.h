#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "battle/loop/state_digest.h"
#include "battle/triggers/trigger_pipeline_instance.h"
#include "battle/triggers/trigger_pipeline_timer.h"

namespace game {

// What a player's pipelines have in common.
struct TriggerOwner {
    GameMode game_mode = GameMode::no_in_game;
    int32_t session_id = 0;
    std::shared_ptr<TriggerMemory> memory;
    TriggerPipelineTimer* timer = nullptr;
    TriggerRunLimits* limits = nullptr;
};

// Triggers, pipelines and emitters take their ids from the category of the bullets.
int32_t NewTriggerId();

// A pipeline to be started.
struct PipelineRequest {
    bool is_extend = false;
    std::shared_ptr<TriggerPipelineCache> caches;
    int32_t trigger_smid = 0;
    int32_t source = 0;
    int32_t target = 0;
    int32_t dict_key = -1;  // whose events it hears; -1: those of all
    int32_t trigger_config_id = 0;
    int32_t node_index = 0;
};

// All pipelines of one player that wait for the same type of event.
class TriggerRuntime {
  public:
    TriggerRuntime(TriggerType::Type type, const TriggerOwner& owner);

    // Answers its id, or -1 for types whose pipelines only run at once.
    int32_t AddTriggerRuntime(const PipelineRequest& request);
    // Runs those that hear events of this unit, then those that hear all. Each is done before the next one
    // begins; those that come meanwhile wait for the next event.
    template <class... Values>
    void OnTriggerRun(int32_t key_unit, const Values&... values) {
        size_t slot = 0;
        (((*source_data_)[slot++] = values), ...);
        RunFor(key_unit);
    }
    void OnFrameUpdate(int32_t current_time);

    bool ContainsTriggerSmid(int32_t trigger_smid) const {
        return trigger_smid_instances_.contains(trigger_smid);
    }
    // All that were started with this trigger.
    void RemoveTriggerRuntimeByTriggerID(int32_t trigger_smid);
    // When its edge has gone.
    void RemoveTriggerRuntime(int32_t ppline_smid);
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    using Instance = std::shared_ptr<TriggerPipelineInstanceV2>;

    static constexpr int32_t SQUE = 30;  // frames between two runs of a timer

    int32_t KeyOf(const PipelineRequest& request) const;
    void RunFor(int32_t key_unit);
    void RunAll(int32_t key);
    void Run(TriggerPipelineInstanceV2& instance);

    struct Registered {
        Instance instance;
        int32_t key = -1;
    };

    const TriggerType::Type trigger_type_;
    const TriggerOwner owner_;
    const std::shared_ptr<std::vector<TriggerValue>> source_data_;
    std::map<int32_t, Registered> instances_;                               // by id
    std::unordered_map<int32_t, std::vector<int32_t>> dict_run_instances_;  // ids by key, -1 for all
    std::unordered_map<int32_t, std::vector<int32_t>> trigger_smid_instances_;
    // Ids of the lists that run now, one behind the other: a run may start another one of this type.
    std::vector<int32_t> running_;
    std::deque<Instance> queue_;  // for their first run; also those that have gone meanwhile
};

}  // namespace game
