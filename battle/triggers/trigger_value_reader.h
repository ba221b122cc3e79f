#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/serialization/row.h"
#include "battle/triggers/trigger_pipeline_cache.h"
#include "battle/triggers/trigger_properties.h"
#include "battle/triggers/trigger_run_limits.h"
#include "config/constants/game_mode.h"
#include "config/constants/trigger_node.h"
#include "config/constants/trigger_type.h"
#include "config/records/triggers.h"

namespace game {

// What a pipeline was started for, and what it works with. None of it changes.
struct PipelineStart {
    enum class Kind {
        Registered,  // waits for events, and ends with its source
        Once,        // runs at once, and is forgotten
        Preview,     // answers a screen: changes and draws nothing
    };

    Kind kind = Kind::Registered;
    GameMode game_mode = GameMode::no_in_game;
    int32_t session_id = 0;
    TriggerType::Type trigger_type = TriggerType::SKILL_EDITOR;
    int32_t smid = 0;
    int32_t trigger_smid = 0;  // shared by all pipelines that were started with one trigger
    int32_t trigger_config_id = 0;
    int32_t pipeline_target_smid = 0;
    int32_t node_index = 0;  // its event node
    bool is_extend = false;  // started by another pipeline that waits for something

    // What the latest event of this type has brought: an event inside of another one replaces its values.
    std::shared_ptr<std::vector<TriggerValue>> source_data;
    std::shared_ptr<TriggerPipelineCache> caches;
    std::shared_ptr<TriggerMemory> memory;
    TriggerRunLimits* limits = nullptr;
};

// Works out what comes along the edges of a graph, each time anew: nodes ask others for what they need. Some
// draw a number or an id, so the order of reading is the same on every client: read each value into a local
// of its own, never two in one expression.
//
//     const int32_t target = run.Int(node.in_target);
//     const int32_t frames = run.Int(node.in_duration, -1);   // -1 without an edge
//
// A value of another type than the one asked for is 0, and so is everything that a graph gets wrong.
class TriggerValueReader {
  public:
    using In = tolvi::Row<SourceInPoint>;
    using IntList = tolvi::FixedArray<int32_t>;

    const PipelineStart start;

    int32_t Int(const In& in, int32_t otherwise = 0);
    bool Bool(const In& in);
    engine::Fixed FP(const In& in, engine::Fixed otherwise = 0);
    engine::BigInt Long(const In& in, const engine::BigInt& otherwise = 0);
    std::string Text(const In& in);
    std::optional<IntList> List(const In& in);
    engine::FixedVec2 V2(const In& in);
    engine::FixedVec3 V3(const In& in);
    // Names a variable: its owner in the upper half.
    int64_t Key(const In& in);

    const TriggerConfigV2VO& Nodes() const { return nodes_; }

  protected:
    explicit TriggerValueReader(const PipelineStart& pipeline_start);
    ~TriggerValueReader() = default;

  private:
    template <class T, T (TriggerValueReader::*Read)(const SourceInPoint&)>
    T Pull(const In& in, const T& otherwise);

    int32_t ReadInt(const SourceInPoint& in);
    bool ReadBool(const SourceInPoint& in);
    engine::Fixed ReadFP(const SourceInPoint& in);
    engine::BigInt ReadLong(const SourceInPoint& in);
    std::string ReadText(const SourceInPoint& in);
    std::optional<IntList> ReadList(const SourceInPoint& in);
    engine::FixedVec2 ReadV2(const SourceInPoint& in);
    engine::FixedVec3 ReadV3(const SourceInPoint& in);
    int64_t ReadKey(const SourceInPoint& in);
    // Events and units have values of many types.
    TriggerValue ReadAny(const SourceInPoint& in);
    template <class T>
    T ReadAs(const SourceInPoint& in);

    int32_t Calculate(NodeID operation, const MathInt& math);
    engine::Fixed Calculate(NodeID operation, const MathFP& math);
    engine::BigInt Calculate(NodeID operation, const MathLong& math);
    bool CompareBits(NodeID operation, const CompareLR& compare);
    bool IsFetterActive(const CompareFetter& compare);
    int32_t PackAttackType(const PropertyAttackTypePackage& parts);
    int32_t GlobalInt(const LiteralCacheInt& variable, int32_t port);
    int32_t Slot(const SourceInPoint& in, int32_t port) const;
    int64_t VariableKey(const In& owner, int32_t index);
    int32_t NewId() const;

    const TriggerConfigV2VO& nodes_;
};

// Symbols: 0 greater, 1 at least, 2 less, 3 at most, 4 equal, all others unequal.
template <class T>
bool CompareAB(const T& left, const T& right, int32_t symbol) {
    switch (symbol) {
        case 0:
            return left > right;
        case 1:
            return left >= right;
        case 2:
            return left < right;
        case 3:
            return left <= right;
        case 4:
            return left == right;
        default:
            return left != right;
    }
}
// Texts: 0 equal, all others unequal.
inline bool CompareAB(const std::string& left, const std::string& right, int32_t symbol) {
    return (left == right) == (symbol == 0);
}

}  // namespace game
