/*
 * Keeps the pipelines that one player has for one trigger type and runs them when an event, a
 * frame or their first tick asks for it. AddTriggerRuntime enters a pipeline under its id, its key
 * and its trigger; events and frames then choose a list by key and run the ids in it. The
 * pipelines share one vector of event values, which has to be filled before a run. A trigger is
 * removed by way of its edges, and RemoveTriggerRuntime takes the entries out of the maps.
 */
#include "battle/triggers/trigger_runtime.h"

#include <algorithm>
#include <utility>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/time_utils.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "engine/core/log.h"

namespace game {

namespace {

// One pipeline may start others, as many as this allows in the limits of one event.
constexpr int32_t start_cost = 100;

// When the pipelines of a type run.
enum class Runs {
    OnEvents,        // of their key, and without one on all
    OnEventsOfKey,   // without a key on none
    OnEventsOfNode,  // the event node may ask for those of all units
    OnPlayerEvents,  // nobody has a key
    OnTime,
    AtOnce,
    NextTick,
    ByCall,  // never registered
};

struct TypeRow {
    Runs runs;
    int32_t player_slot = -1;  // the value of the event that is always the player
};

// A row is found by the number of its type, so the order has to be that of TriggerType. A type at
// the end without a row would count as OnEvents without a player slot.
constexpr TypeRow types[TriggerType::COUNT] = {
    {Runs::OnEvents},           // HERO_AFTER_MAKE_DAMAGE
    {Runs::OnEvents},           // HERO_SPELL_SKILL
    {Runs::OnEvents},           // HERO_NORMAL_ATTACK
    {Runs::OnEvents},           // HERO_KILL_ENEMY
    {Runs::OnEventsOfNode},     // ENEMY_DEAD
    {Runs::OnEventsOfNode},     // HERO_ON_GROUND
    {Runs::OnTime},             // HERO_TIMER
    {Runs::OnTime},             // ENEMY_TIMER
    {Runs::OnTime, 0},          // PLAYER_TIMER
    {Runs::AtOnce},             // HERO_PASSIVE
    {Runs::NextTick},           // ENEMY_PASSIVE
    {Runs::NextTick, 0},        // PLAYER_PASSIVE
    {Runs::OnPlayerEvents, 2},  // FETTER_ON_READY
    {Runs::OnEventsOfNode},     // EQUIP_ITEM
    {Runs::OnPlayerEvents, 1},  // BATTLE_WAVE
    {Runs::OnEventsOfKey},      // ENEMY_HURT
    {Runs::OnEvents},           // HERO_LEVEL_UP
    {Runs::ByCall},             // SKILL_EDITOR
    {Runs::OnPlayerEvents, 0},  // PLAYER_REFRESH_HERO_SHOP
    {Runs::OnPlayerEvents, 0},  // PLAYER_POPULATION_EXP
    {Runs::OnPlayerEvents, 0},  // PLAYER_PVP_HP
    {Runs::OnEvents},           // SUMMON_AFTER_MAKE_DAMAGE
    {Runs::OnEvents},           // SUMMON_DEAD
    {Runs::OnPlayerEvents, 0},  // PLAYER_BUY_EQUIP
    {Runs::ByCall},             // HERO_BEFORE_ON_GROUND
    {Runs::OnEventsOfKey},      // HERO_SPELL_SKILL_TO_GROUND
};

// The first argument of the event node decides: 1 asks for the events of all units. A missing
// node, no arguments or another number leave the pipeline with its own key.
bool HearsAllUnits(const PipelineRequest& request) {
    const TriggerConfigManagerV2& graphs = TriggerConfigManagerV2::Instance();
    const auto asks = [](const auto* node) { return node && !node->args.empty() && node->args[0] == 1; };
    return request.is_extend ? asks(graphs.GetExtendEventNode(request.node_index))
                             : asks(graphs.GetBaseEventNode(request.node_index));
}

// An emptied list leaves the map too, because ContainsTriggerSmid only asks whether the key is
// there.
void Forget(std::unordered_map<int32_t, std::vector<int32_t>>& lists, int32_t key, int32_t id) {
    const auto list = lists.find(key);
    if (list == lists.end()) return;
    std::erase(list->second, id);
    if (list->second.empty()) lists.erase(list);
}

}  // namespace

int32_t NewTriggerId() {
    return tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_BULLET);
}

TriggerRuntime::TriggerRuntime(TriggerType::Type type, const TriggerOwner& owner)
    : trigger_type_(type),
      owner_(owner),
      source_data_(std::make_shared<std::vector<TriggerValue>>(TriggerType::source_type[type])) {
    const int32_t slot = types[type].player_slot;
    if (slot >= 0) (*source_data_)[static_cast<size_t>(slot)] = owner.session_id;
}

int32_t TriggerRuntime::KeyOf(const PipelineRequest& request) const {
    switch (types[trigger_type_].runs) {
        case Runs::OnEventsOfNode:
            return HearsAllUnits(request) ? -1 : request.dict_key;
        case Runs::OnPlayerEvents:
            return -1;
        case Runs::OnTime:
            // The frame of the start fixes the turn: a pipeline started in frame 95 gets key 5 and
            // is due in frames such as 125 and 155.
            return TimeUtils::GetCurrentTimeIndex() % SQUE;
        default:
            return request.dict_key;
    }
}

// Also answers -1 when the limits are used up. A pipeline is registered before its first run, so a
// run that removes it finds its entries; the caller may then get an id that is gone already.
int32_t TriggerRuntime::AddTriggerRuntime(const PipelineRequest& request) {
    const Runs runs = types[trigger_type_].runs;
    if (runs == Runs::ByCall) return -1;
    const TriggerRunLimits::Level level(*owner_.limits);
    // A nested start takes 101 steps, one for the level and 100 here, so one event gets fewer than
    // 5000 of them.
    if (!level || !owner_.limits->Step(start_cost)) return -1;
    const int32_t key = KeyOf(request);
    const int32_t smid = NewTriggerId();
    const auto instance = std::make_shared<TriggerPipelineInstanceV2>(
        PipelineStart{.kind = PipelineStart::Kind::Registered,
                      .game_mode = owner_.game_mode,
                      .session_id = owner_.session_id,
                      .trigger_type = trigger_type_,
                      .smid = smid,
                      .trigger_smid = request.trigger_smid,
                      .trigger_config_id = request.trigger_config_id,
                      .pipeline_target_smid = request.target,
                      .node_index = request.node_index,
                      .is_extend = request.is_extend,
                      .source_data = source_data_,
                      .caches = request.caches,
                      .memory = owner_.memory,
                      .limits = owner_.limits});
    TriggerGameManager::Instance().AddDB({.session_id = owner_.session_id,
                                          .SMID = smid,
                                          .trigger_smid = request.trigger_smid,
                                          .source = request.source,
                                          .target = request.target,
                                          .trigger_type = trigger_type_,
                                          .desc_key = instance->desc_key()});
    instances_[smid] = {instance, key};
    dict_run_instances_[key].push_back(smid);
    trigger_smid_instances_[request.trigger_smid].push_back(smid);

    // Only reported: the timer below is set all the same, for the current frame.
    if (instance->duration() == 0) {
        engine::LogError("trigger ", request.trigger_config_id, " Pipeline 持续时间是 0  ????");
    }
    // -1 stands for no end by time.
    if (instance->duration() != -1) {
        owner_.timer->AddTimer(smid, TimeUtils::GetCurrentTimeIndex() + instance->duration());
    }
    if (runs == Runs::AtOnce) Run(*instance);
    if (runs == Runs::NextTick) queue_.push_back(instance);
    return smid;
}

// An event without a unit comes with -1, which must not run the list for all twice.
void TriggerRuntime::RunFor(int32_t key_unit) {
    if (key_unit != -1) RunAll(key_unit);
    if (types[trigger_type_].runs != Runs::OnEventsOfKey) RunAll(-1);
}

// Works on a copy of the ids, because a run may add or remove pipelines and so change the list.
// The copies lie in running_ like a stack: behind 3 ids at 0 to 2, a nested call puts its 2 at 3
// and 4 and cuts back to 3 at its end. Indices survive this growth, iterators would not.
void TriggerRuntime::RunAll(int32_t key) {
    const auto list = dict_run_instances_.find(key);
    if (list == dict_run_instances_.end()) return;
    const size_t begin = running_.size();
    running_.insert(running_.end(), list->second.begin(), list->second.end());
    const size_t end = running_.size();
    for (size_t i = begin; i < end; ++i) {
        const auto found = instances_.find(running_[i]);
        // An earlier pipeline of this list may have removed this one.
        if (found == instances_.end()) continue;
        // A pointer of its own keeps the pipeline alive if its run removes it from the map.
        const Instance instance = found->second.instance;
        // No event has filled the values for a timer, so Run puts the target there first.
        if (types[trigger_type_].runs == Runs::OnTime) {
            Run(*instance);
        } else {
            instance->DoPipeline();
        }
    }
    running_.resize(begin);
}

// One that no event has woken: it works on its own target, or on the player.
void TriggerRuntime::Run(TriggerPipelineInstanceV2& instance) {
    const bool is_players = types[trigger_type_].player_slot == 0;
    // The slot is shared by all pipelines of this runtime, so it is set again before each run.
    source_data_->front() = is_players ? owner_.session_id : instance.start.pipeline_target_smid;
    instance.DoPipeline();
}

void TriggerRuntime::OnFrameUpdate(int32_t current_time) {
    if (types[trigger_type_].runs == Runs::OnTime) RunAll(current_time % SQUE);
    // Pipelines that are started here run here, within the limits of one event.
    const TriggerRunLimits::Level level(*owner_.limits);
    // What the limits do not let through stays in the queue for the next frame.
    while (!queue_.empty() && owner_.limits->Step()) {
        const Instance instance = std::move(queue_.front());
        queue_.pop_front();
        // Asked before the run: one that was removed while it waited still gets its first run and
        // is cleared again after it. One that its own run removes is cleared by
        // RemoveTriggerRuntime.
        const bool has_ended = !instances_.contains(instance->start.smid);
        Run(*instance);
        if (has_ended) instance->Clear();
    }
}

void TriggerRuntime::RemoveTriggerRuntimeByTriggerID(int32_t trigger_smid) {
    const auto list = trigger_smid_instances_.find(trigger_smid);
    if (list == trigger_smid_instances_.end()) return;
    // Copied, since removing an edge may come back to RemoveTriggerRuntime, which shortens this
    // list or erases it.
    const std::vector<int32_t> ids = list->second;
    for (const int32_t id : ids) TriggerGameManager::Instance().RemoveEdge(id);
}

void TriggerRuntime::RemoveTriggerRuntime(int32_t ppline_smid) {
    // Taken out of the map before Clear, so that a call for the same id from within does not clear
    // it again.
    if (auto removed = instances_.extract(ppline_smid)) {
        const Registered& pipeline = removed.mapped();
        Forget(dict_run_instances_, pipeline.key, ppline_smid);
        Forget(trigger_smid_instances_, pipeline.instance->start.trigger_smid, ppline_smid);
        pipeline.instance->Clear();
    }
    BuffManagerV2::Instance().RemoveBuff(ppline_smid);
}

void TriggerRuntime::Clear() {
    // Clearing one may remove others, here and in other runtimes.
    std::vector<int32_t> ids;
    for (const auto& [id, pipeline] : instances_) ids.push_back(id);
    for (const int32_t id : ids) {
        const auto found = instances_.find(id);
        if (found == instances_.end()) continue;
        const Instance instance = found->second.instance;
        instance->Clear();
    }
    instances_.clear();
    dict_run_instances_.clear();
    trigger_smid_instances_.clear();
    queue_.clear();
}

// The map is ordered by id, so equal states are added in the same order on each client. Of the
// queue only the length counts.
void TriggerRuntime::AddTo(StateDigest& digest) const {
    for (const auto& [id, pipeline] : instances_) {
        const TriggerPipelineCache& caches = *pipeline.instance->start.caches;
        digest.AddAll(id, pipeline.key);
        for (const auto& [key, value] : caches.cache_ints) digest.AddAll(key, value);
        for (const auto& [key, value] : caches.cache_fps) digest.AddAll(key, value);
        for (const auto& [node, value] : caches.int_parameter) digest.AddAll(node, value);
    }
    digest.Add(queue_.size());
}

}  // namespace game
