#include "battle/triggers/trigger_pipeline_instance.h"

#include <array>
#include <utility>

#include "battle/combat/unit_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/triggers/trigger_runtime.h"
#include "battle/triggers/trigger_steps.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "engine/core/guard.h"

namespace game {

namespace {

using Run = TriggerPipelineInstanceV2;

// A passive pipeline runs when it starts, and what it gives lasts as long as itself.
bool IsPassive(TriggerType::Type type) {
    return type == TriggerType::HERO_PASSIVE || type == TriggerType::ENEMY_PASSIVE ||
           type == TriggerType::PLAYER_PASSIVE;
}

// In the slot of a loop: no further round.
constexpr int32_t loop_break = INT32_MAX;

const TriggerOutPoint* CommondIfThen(Run& run, const TriggerOutPoint& at) {
    const FlowControlCondition* node = Required(run.Nodes().fc_condition, at.node_index);
    if (!node) return nullptr;
    return run.Bool(node->in_condition) ? node->out_result_true.Get() : node->out_result_false.Get();
}

// Runs the body for one number or element. False when that was the last time.
bool RunBody(Run& run, const TriggerOutPoint& loop, int32_t current, const TriggerOutPoint* body) {
    if (run.GetSlot(loop) == loop_break) return false;
    run.SetSlot(loop, current);
    return run.RunNextNode(body);
}

// A body that enters its own loop on another port than 0 ends it.
bool IsBreak(Run& run, const TriggerOutPoint& loop) {
    run.SetSlot(loop, loop.port_id == 0 ? 0 : loop_break);
    return loop.port_id != 0;
}

const TriggerOutPoint* CommondControlForLoop(Run& run, const TriggerOutPoint& at) {
    const FlowControlForLoop* node = Required(run.Nodes().fc_for_loop, at.node_index);
    if (!node || IsBreak(run, at)) return nullptr;
    const int32_t begin = run.Int(node->in_start_index);
    const int32_t end = run.Int(node->in_end_index);
    for (int32_t i = begin; i < end && RunBody(run, at, i, node->out_for_current.Get()); ++i) {
    }
    return node->out_for_end.Get();
}

const TriggerOutPoint* CommondControlForEachLoop(Run& run, const TriggerOutPoint& at) {
    const FlowControlForEachLoop* node = Required(run.Nodes().fc_for_each_loop, at.node_index);
    if (!node || IsBreak(run, at)) return nullptr;
    for (const int32_t element : run.List(node->in_source).value_or(Run::IntList())) {
        if (!RunBody(run, at, element, node->out_for_current.Get())) break;
    }
    return node->out_for_end.Get();
}

const TriggerOutPoint* CommondControlElementFilter(Run& run, const TriggerOutPoint& at) {
    const FlowControlElementFilter* node = Required(run.Nodes().fc_element_filter, at.node_index);
    const auto list = node ? run.List(node->in_sources) : std::nullopt;
    if (!list) return nullptr;
    run.SetSlot(at, list->FindFixedAll([&](int32_t element) {
        run.SetSlot(at, element);
        return run.Bool(node->in_condition);
    }));
    return node->out_point.Get();
}

const TriggerOutPoint* Sequence(Run& run, const TriggerOutPoint& at) {
    const FlowControlSequence* node = Required(run.Nodes().fc_sequence, at.node_index);
    for (size_t i = 0; node && i < node->out_list.Count(); ++i) run.RunNextNode(node->out_list.Find(i));
    return nullptr;
}

const TriggerOutPoint* SwitchInt(Run& run, const TriggerOutPoint& at) {
    const FlowControlSwitchInt* node = Required(run.Nodes().fc_switch_int, at.node_index);
    if (!node) return nullptr;
    const int32_t key = run.Int(node->in_swtich);
    const bool is_known = node->out_switch.Has(key);
    return is_known ? node->out_switch.Find(key) : node->out_default.Get();
}

const TriggerOutPoint* SwitchString(Run& run, const TriggerOutPoint& at) {
    const FlowControlSwitchString* node = Required(run.Nodes().fc_switch_string, at.node_index);
    const std::string key = node ? run.Text(node->in_swtich) : std::string();
    if (key.empty()) return nullptr;
    const bool is_known = node->out_switch.Has(key);
    return is_known ? node->out_switch.Find(key) : node->out_default.Get();
}

// The rest of the branch waits for an event.
const TriggerOutPoint* Wait(Run& run, const TriggerOutPoint& at) {
    const ExtendEventNode* node = Required(run.Nodes().extend_event_nodes, at.node_index);
    if (!node || run.start.kind == PipelineStart::Kind::Preview) return nullptr;
    const int32_t target = run.Int(node->in_event_source);
    const int32_t source = run.Int(node->in_caster_id, run.start.smid);
    const NodeID event = TriggerConfigManagerV2::ConvertTriggerEventType(static_cast<NodeID>(at.node_id));
    run.CommondAddExtendPipeline(source, target, TriggerConfigManagerV2::ConvertEventTypeToTriggerType(event),
                                 at.node_index);
    return nullptr;
}

constexpr TriggerStepRow control_steps[] = {
    {NodeID::IFThenNode, CommondIfThen},
    {NodeID::ForLoopNode, CommondControlForLoop},
    {NodeID::EnemyListForEachLoopNode, CommondControlForEachLoop},
    {NodeID::HeroListForEachLoopNode, CommondControlForEachLoop},
    {NodeID::IntListForEachLoopNode, CommondControlForEachLoop},
    {NodeID::EnemyListFilterNode, CommondControlElementFilter},
    {NodeID::HeroListFilterNode, CommondControlElementFilter},
    {NodeID::IntListFilterNode, CommondControlElementFilter},
    {NodeID::SequenceNode, Sequence},
    {NodeID::SwitchIntNode, SwitchInt},
    {NodeID::SwitchStringNode, SwitchString},
};

constexpr size_t node_count = static_cast<size_t>(NodeID::count);

// By kind of node. A branch ends at those that are no steps.
std::array<TriggerStep, node_count> MakeSteps() {
    std::array<TriggerStep, node_count> steps{};
    for (size_t kind = 0; kind < node_count; ++kind) {
        const bool waits =
            TriggerConfigManagerV2::ConvertTriggerEventType(static_cast<NodeID>(kind)) != NodeID::none;
        if (waits) steps[kind] = Wait;
    }
    for (const auto rows :
         {std::span<const TriggerStepRow>(control_steps), CombatActions(), BoardActions()}) {
        for (const TriggerStepRow& row : rows) steps[static_cast<size_t>(row.node)] = row.step;
    }
    return steps;
}

TriggerStep StepOf(int32_t node_id) {
    static const std::array<TriggerStep, node_count> steps = MakeSteps();
    const auto kind = static_cast<uint32_t>(node_id);
    return kind < steps.size() ? steps[kind] : nullptr;
}

}  // namespace

TriggerPipelineInstanceV2::TriggerPipelineInstanceV2(const PipelineStart& pipeline_start)
    : TriggerValueReader(pipeline_start) {
    if (start.kind == PipelineStart::Kind::Registered) {
        EVENT_DEFINE::GAME_EVENT_BUFF_CHANGE(start.smid)
            .Listen(engine::Bind<&TriggerPipelineInstanceV2::ChanageBuffCallBack>(this));
    }
    InitData();
}

void TriggerPipelineInstanceV2::InitData() {
    const auto read = [this](const auto* node) {
        if (!node) return;
        start_point_ = node->out_point.Get();
        if (node->in_desc_key) desc_key_ = Text(node->in_desc_key);
        duration_ = Int(node->in_duration, duration_);
    };
    if (start.is_extend) {
        read(Required(Nodes().extend_event_nodes, start.node_index));
    } else {
        read(Required(Nodes().base_event_nodes, start.node_index));
    }
}

void TriggerPipelineInstanceV2::DoPipeline() {
    // A step may remove it. Those that run only once belong to their caller.
    const std::shared_ptr<TriggerPipelineInstanceV2> self = weak_from_this().lock();
    const bool was_running = std::exchange(is_running_, true);
    engine::Guard("trigger", [&] { RunNextNode(start_point_); });
    is_running_ = was_running;
}

bool TriggerPipelineInstanceV2::RunNextNode(const TriggerOutPoint* point) {
    const TriggerRunLimits::Level level(*start.limits);
    if (!level) return false;
    while (point) {
        const TriggerStep step = StepOf(point->node_id);
        if (!step) return true;
        if (!start.limits->Step()) return false;
        point = step(*this, *point);
    }
    return true;
}

void TriggerPipelineInstanceV2::Clear() {
    // Removing buffs may change the lists.
    for (const ChangeBuffVO& buff : std::exchange(add_buff_list_, {})) {
        BuffManagerV2::Instance().RemoveBuffByEdgeID(buff.edge_id, buff.buff_smid);
    }
    if (IsPassive(start.trigger_type) && !is_running_) {
        BuffManagerV2::Instance().RemoveWaiting(ppline_and_type_id());
    }
    for (const int32_t pipeline : std::exchange(add_pipeline_list_, {})) {
        TriggerGameManager::Instance().RemoveEdge(pipeline);
    }
    if (start.kind == PipelineStart::Kind::Registered) {
        EVENT_DEFINE::GAME_EVENT_BUFF_CHANGE(start.smid)
            .Ignore(engine::Bind<&TriggerPipelineInstanceV2::ChanageBuffCallBack>(this));
    }
}

void TriggerPipelineInstanceV2::ChanageBuffCallBack(bool is_add, BuffEdgeID edge_id, int64_t buff_smid) {
    if (is_add) {
        add_buff_list_.insert({edge_id, buff_smid});
    } else {
        add_buff_list_.erase({edge_id, buff_smid});
    }
}

void TriggerPipelineInstanceV2::SetSlot(const TriggerOutPoint& node, int32_t value) {
    start.caches->int_parameter[TriggerPipelineCache::GetKey(node.node_id, node.node_index)] = value;
}

void TriggerPipelineInstanceV2::SetSlot(const TriggerOutPoint& node, const IntList& list) {
    start.caches->int_array_parameter[TriggerPipelineCache::GetKey(node.node_id, node.node_index)] = list;
}

int32_t TriggerPipelineInstanceV2::GetSlot(const TriggerOutPoint& node) const {
    const int32_t* value =
        start.caches->int_parameter.Find(TriggerPipelineCache::GetKey(node.node_id, node.node_index));
    return value ? *value : 0;
}

void TriggerPipelineInstanceV2::CommondAddExtendPipeline(int32_t source_id, int32_t target_id,
                                                         TriggerType::Type type, int32_t node_index) {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(start.session_id);
    if (!player) return;
    const int32_t pipeline =
        player->trigger_dispatch.AddRunTime(type, {.is_extend = true,
                                                   .caches = start.caches,
                                                   .trigger_smid = start.trigger_smid,
                                                   .source = source_id,
                                                   .target = target_id,
                                                   .dict_key = target_id,
                                                   .trigger_config_id = start.trigger_config_id,
                                                   .node_index = node_index});
    if (pipeline != -1) add_pipeline_list_.push_back(pipeline);
}

}  // namespace game
