/*
 * Works out the inputs of trigger nodes by going backwards through the graph: an input names a
 * node and a port, and that node first reads its own inputs in the same way. The typed calls pass
 * through Pull, which handles open inputs and the run limits, and then switch on the kind of node;
 * ReadAny asks units or the current event for the rest. Apart from variables, results are not
 * kept, so a node that is read twice is worked out twice. Inputs are read one by one into locals,
 * because reading may draw random numbers or ids, in an order that clients share.
 */
#include "battle/triggers/trigger_value_reader.h"

#include <algorithm>
#include <type_traits>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec2;
using engine::FixedVec3;

namespace {

// read(node), or nothing when the table has no such node.
template <class T, class Read>
auto With(const tolvi::Rows<T>& nodes, int32_t index, const Read& read)
    -> std::invoke_result_t<const Read&, const T&> {
    // A missing row gives {}, which is 0, false or an empty value, whatever type read would
    // answer; the graph goes on with that.
    const T* node = Required(nodes, index);
    if (!node) return {};
    return read(*node);
}

template <class T>
T Literal(const std::vector<T>& values, int32_t index) {
    // These tables hold bare values instead of records, so there is no pointer to test. An index
    // outside is reported and reads as the default value of the type.
    if (index >= 0 && static_cast<size_t>(index) < values.size()) return values[static_cast<size_t>(index)];
    ReportMissingRow(typeid(T), index);
    return {};
}

bool IsEvent(NodeID kind) {
    // Both ends belong to the range. The test goes by the numbers of NodeID, so a kind that is put
    // between two ends becomes an event, and ReadAny then gives it the values of the event.
    const auto between = [kind](NodeID first, NodeID last) { return kind >= first && kind <= last; };
    switch (kind) {
        case NodeID::SkillEditorViewModel:
        case NodeID::PlayerRefreshHeroShopViewModel:
        case NodeID::SummonAfterMakeDamageViewModel:
        case NodeID::ETSummonAfterMakeDamageViewModel:
        case NodeID::SummonDeadViewModel:
        case NodeID::ETSummonDeadViewModel:
        case NodeID::BuyEquipViewModel:
        case NodeID::ETBuyEquipViewModel:
            return true;
        default:
            return between(NodeID::ETEnemyDeadViewModel, NodeID::ETPlayerTimerViewModel) ||
                   between(NodeID::BattleWaveViewModel, NodeID::PlayerTimerViewModel) ||
                   between(NodeID::PlayerPVPHpViewModel, NodeID::ETPlayerPopulationEXPViewModel) ||
                   between(NodeID::PlayerHeroBeforcOnGroundViewModel,
                           NodeID::ETHeroSpellSkillToGroundViewModel);
    }
}

// 0 counts as 1. The smallest integer divided by -1 stays what it is.
int32_t Divide(int32_t a, int32_t b) {
    if (b == -1) return -a;
    return b == 0 ? a : a / b;
}
int32_t Remainder(int32_t a, int32_t b) {
    // Nothing is left over when dividing by -1, and with 0 counted as 1, as in Divide, the rest is
    // 0 too. Both are caught before %, which is undefined for 0 and for INT32_MIN % -1.
    return b == 0 || b == -1 ? 0 : a % b;
}

// The numeric parts of a packed attack type. Port 3, the critical flag, is a bool: ReadBool
// answers it, and ReadInt returns before it gets here.
int32_t GetPropertyAttackTypeSplit(int32_t word, int32_t port) {
    switch (port) {
        case 0:
            return AttackCommondUtils::GET_TYPE(word);
        case 1:
            return AttackCommondUtils::GET_ACTION_TYPE(word);
        case 2:
            return AttackCommondUtils::GET_ACTION_MODE(word);
        default:
            return -1;
    }
}

int32_t EquipmentValue(int32_t id, int32_t port) {
    // An unknown id reads as 0 on every port, the same as a port above 5.
    const EquipmentConfigVO* equipment = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
    if (!equipment) return 0;
    switch (port) {
        case 0:
            return equipment->strength;
        case 1:
            return equipment->agility;
        case 2:
            return equipment->intelligence;
        case 3:
            return equipment->lv;
        case 4:
            return equipment->hero_config_id;
        case 5:
            return equipment->trigger_id;
        default:
            return 0;
    }
}

// The variable; the first time it gets its initial value.
template <class T, class Initial>
T Variable(tolvi::OrderedMap<int64_t, T>& variables, int64_t key, const Initial& initial) {
    if (const T* value = variables.Find(key)) return *value;
    // Called only when there is no value yet, since it may draw random numbers or ids. It comes
    // before Add because it may itself add other variables to this map.
    const T value = initial();
    variables.Add(key, value);
    return value;
}

}  // namespace

TriggerValueReader::TriggerValueReader(const PipelineStart& pipeline_start)
    : start(pipeline_start), nodes_(TriggerConfigManagerV2::Instance().Data()) {}

// The way into each typed reader. An open input gives the caller's default, an input beyond the
// limits gives T() instead: Int(in, 5) answers 5 in the first case and 0 in the second.
template <class T, T (TriggerValueReader::*Read)(const SourceInPoint&)>
T TriggerValueReader::Pull(const In& in, const T& otherwise) {
    if (!in) return otherwise;
    // Lives until the value is read, so that the inputs of that node count as one level deeper.
    const TriggerRunLimits::Level level(*start.limits);
    return level ? (this->*Read)(*in) : T();
}

int32_t TriggerValueReader::Int(const In& in, int32_t otherwise) {
    return Pull<int32_t, &TriggerValueReader::ReadInt>(in, otherwise);
}
bool TriggerValueReader::Bool(const In& in) {
    return Pull<bool, &TriggerValueReader::ReadBool>(in, false);
}
Fixed TriggerValueReader::FP(const In& in, Fixed otherwise) {
    return Pull<Fixed, &TriggerValueReader::ReadFP>(in, otherwise);
}
BigInt TriggerValueReader::Long(const In& in, const BigInt& otherwise) {
    return Pull<BigInt, &TriggerValueReader::ReadLong>(in, otherwise);
}
std::string TriggerValueReader::Text(const In& in) {
    return Pull<std::string, &TriggerValueReader::ReadText>(in, {});
}
// Nothing is answered for an open input, beyond the limits or for a value that is no list. An
// empty list is a real answer and stays apart from these.
std::optional<TriggerValueReader::IntList> TriggerValueReader::List(const In& in) {
    return Pull<std::optional<IntList>, &TriggerValueReader::ReadList>(in, {});
}
FixedVec2 TriggerValueReader::V2(const In& in) {
    return Pull<FixedVec2, &TriggerValueReader::ReadV2>(in, {});
}
FixedVec3 TriggerValueReader::V3(const In& in) {
    return Pull<FixedVec3, &TriggerValueReader::ReadV3>(in, {});
}
int64_t TriggerValueReader::Key(const In& in) {
    return Pull<int64_t, &TriggerValueReader::ReadKey>(in, 0);
}

// The index is a row in the table that belongs to the kind of node, so it means nothing without
// the kind. Kinds without a case here go on to ReadAs, which takes an int from a unit or an event.
int32_t TriggerValueReader::ReadInt(const SourceInPoint& in) {
    const int32_t index = in.node_index, port = in.out_port_id;
    switch (const auto kind = static_cast<NodeID>(in.node_id)) {
        case NodeID::FPAsIntViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) { return FP(to.in_point).ToInt(); });
        case NodeID::SMIDAsEnemyViewModel:
        case NodeID::SMIDAsHeroViewModel:
        case NodeID::SMIDAsPlayerViewModel:
        case NodeID::SMIDAsIntViewModel:
        case NodeID::IntAsSMIDViewModel:
        case NodeID::EnemyTypeAsIntViewModel:
            // These change only the kind of the port; the number goes through as it is.
            return With(nodes_.as_to, index, [&](const ASTo& to) { return Int(to.in_point); });

        case NodeID::ActionModeLiteralNode:
            return Literal(nodes_.literal_attack_mode, index);
        case NodeID::ActionTypeLiteralNode:
            return Literal(nodes_.literal_attack_action_type, index);
        case NodeID::BuffTypeLiteralNode:
            return Literal(nodes_.literal_buff_type, index);
        case NodeID::DamageTypeLiteralNode:
            return Literal(nodes_.literal_damage_type, index);
        case NodeID::EnemyTypeLiteralNode:
            return Literal(nodes_.literal_enemy_type, index);
        case NodeID::HeroLableLiteralNode:
            return Literal(nodes_.literal_hero_lable, index);
        case NodeID::EnemyLableLiteralNode:
            return Literal(nodes_.literal_enemy_lable, index);
        case NodeID::IntLiteralNode:
            return Literal(nodes_.literal_int, index);

        case NodeID::CustomIntLiteralNode:
            return With(nodes_.literal_cache_int, index, [&](const LiteralCacheInt& variable) {
                // The owner is read before the port is looked at, so its input is worked out for
                // the other ports too. Port 0 is the value; port 1 is the key, which ReadKey
                // answers.
                const int64_t key = VariableKey(variable.in_smid, index);
                if (port != 0) return 0;
                return Variable(start.caches->cache_ints, key,
                                [&] { return Int(variable.in_point, variable.value); });
            });
        case NodeID::CustomGlobalIntLiteralNode:
            return With(nodes_.literal_global_cache_int, index,
                        [&](const LiteralCacheInt& variable) { return GlobalInt(variable, port); });

        case NodeID::IntSumNodeViewModel:
        case NodeID::IntSubtractionNodeViewModel:
        case NodeID::IntProductNodeViewModel:
        case NodeID::IntDivisionNodeViewModel:
        case NodeID::IntRemainderNodeViewModel:
        case NodeID::IntRandomNodeViewModel:
        case NodeID::IntMaxNodeViewModel:
        case NodeID::IntMinNodeViewModel:
            return With(nodes_.math_int, index, [&](const MathInt& math) { return Calculate(kind, math); });

        case NodeID::AttackTypePackNodeViewModel:
            return With(nodes_.property_attack_type_package, index,
                        [&](const PropertyAttackTypePackage& parts) { return PackAttackType(parts); });
        case NodeID::AttackTypePropertyNodeViewModel:
            if (port == 3) return 0;  // a bool
            return With(nodes_.property_ins, index, [&](const PropertyIn& word) {
                return GetPropertyAttackTypeSplit(Int(word.in_p), port);
            });
        case NodeID::EnemyListPropertyNodeViewModel:
        case NodeID::HeroListPropertyNodeViewModel:
        case NodeID::IntListPropertyNodeViewModel:
            // No list counts as one with 0 elements.
            return With(nodes_.property_ins, index,
                        [&](const PropertyIn& list) { return List(list.in_p).value_or(IntList()).Count(); });
        case NodeID::EnemyListGetElementNodeViewModel:
        case NodeID::HeroListGetElementNodeViewModel:
        case NodeID::IntListGetElementNodeViewModel:
            return With(nodes_.utils_get_element_by_array, index, [&](const UtilsGetElementByArray& element) {
                // List first, then index. Outside of the list the answer is 0: with 3 elements
                // that is so for -1 and for 3.
                const IntList list = List(element.in_source).value_or(IntList());
                const int32_t at = Int(element.in_index);
                return at >= 0 && at < list.Count() ? list[at] : 0;
            });
        case NodeID::EquipPropertyNodeViewModel:
            return With(nodes_.property_ins, index, [&](const PropertyIn& equipment) {
                return EquipmentValue(Int(equipment.in_p), port);
            });

        case NodeID::CurrentFrameNode:
            return TimeUtils::GetCurrentTimeIndex();
        case NodeID::CurrentTriggerSMIDNode:
            return start.trigger_smid;
        case NodeID::CurrentPlayerSMIDNode:
            return start.session_id;
        case NodeID::CreateNewSMIDNode:
            // Outside of a preview each read takes a new id, so two readers of the same node get
            // different ones.
            return NewId();
        case NodeID::CurrentBattleWaveNode:
            return CurrentBattleWave(start.game_mode);

        case NodeID::ForLoopNode:
        case NodeID::EnemyListForEachLoopNode:
        case NodeID::HeroListForEachLoopNode:
        case NodeID::IntListForEachLoopNode:
            // Values that a step has left in the caches: loops offer theirs on port 2, filters and
            // makers on port 1. As an int, other ports of these nodes read as 0.
            return Slot(in, 2);
        case NodeID::EnemyListFilterNode:
        case NodeID::HeroListFilterNode:
        case NodeID::IntListFilterNode:
            return Slot(in, 1);
        case NodeID::SummonEnemyNode:
        case NodeID::MakeHeroNode:
        case NodeID::MakeTriggerNode: {
            const int32_t made = Slot(in, 1);
            // -1 in the slot reads as 0, like a slot that nothing has written yet.
            return made == -1 ? 0 : made;
        }
        default:
            return ReadAs<int32_t>(in);
    }
}

bool TriggerValueReader::ReadBool(const SourceInPoint& in) {
    const int32_t index = in.node_index;
    switch (const auto kind = static_cast<NodeID>(in.node_id)) {
        case NodeID::BoolLiteralNode:
            return With(nodes_.literal_bool, index, [](const LiteralBool& literal) { return literal.value; });
        case NodeID::BoolenAsNotViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) { return !Bool(to.in_point); });
        case NodeID::BoolAndCompareNode:
        case NodeID::BoolOrCompareNode:
            return With(nodes_.compare_lr, index, [&](const CompareLR& compare) {
                // Both sides are read before they are combined. Bool(a) && Bool(b) would skip the
                // right one when the left is false, and with it the random numbers, ids and first
                // values of variables that it takes.
                const bool left = Bool(compare.in_left);
                const bool right = Bool(compare.in_right);
                return kind == NodeID::BoolAndCompareNode ? left && right : left || right;
            });
        case NodeID::ActionModeCompareNode:
        case NodeID::ActionTypeCompareNode:
        case NodeID::DamageTypeCompareNode:
        case NodeID::HeroLableCompareNode:
        case NodeID::EnemyLableCompareNode:
        case NodeID::EnemyTypeCompareNode:
        case NodeID::SMIDCompareNode:
            return With(nodes_.compare_lr, index,
                        [&](const CompareLR& compare) { return CompareBits(kind, compare); });
        case NodeID::IntCompareNode:
            return With(nodes_.compare_int, index, [&](const CompareInt& compare) {
                // An open side takes the constant of the row, def_a or def_b. The bool and bit
                // comparisons have no such constants and take false or 0.
                const int32_t left = Int(compare.in_left, compare.def_a);
                const int32_t right = Int(compare.in_right, compare.def_b);
                return CompareAB(left, right, compare.symbol);
            });
        case NodeID::FPCompareNode:
            return With(nodes_.compare_fp, index, [&](const CompareFP& compare) {
                const Fixed left = FP(compare.in_left, compare.def_a);
                const Fixed right = FP(compare.in_right, compare.def_b);
                return CompareAB(left, right, compare.symbol);
            });
        case NodeID::LongCompareNode:
            return With(nodes_.compare_long, index, [&](const CompareLong& compare) {
                const BigInt left = Long(compare.in_left, compare.def_a);
                const BigInt right = Long(compare.in_right, compare.def_b);
                return CompareAB(left, right, compare.symbol);
            });
        case NodeID::StringCompareNode:
            return With(nodes_.compare_string, index, [&](const CompareString& compare) {
                const std::string left = Text(compare.in_left);
                const std::string right = Text(compare.in_right);
                return CompareAB(left, right, compare.symbol);
            });
        case NodeID::V2DistanceCompareNode:
            return With(nodes_.compare_v2_distance, index, [&](const CompareV2Distance& compare) {
                const FixedVec2 a = V2(compare.in_a);
                const FixedVec2 b = V2(compare.in_b);
                const Fixed distance = FP(compare.in_d);
                // Squares are compared, so no root is needed. Points (0, 0) and (3, 4) with
                // distance 5 give 25 <= 25, which is true: the border belongs to it. The sign of
                // the distance is lost, so -5 works like 5.
                return SquaredDistance(a, b) <= distance * distance;
            });
        case NodeID::FetterCompareNode:
            return With(nodes_.compare_fetter, index,
                        [&](const CompareFetter& compare) { return IsFetterActive(compare); });
        case NodeID::AttackTypePropertyNodeViewModel:
            if (in.out_port_id != 3) return false;  // an int
            return With(nodes_.property_ins, index, [&](const PropertyIn& word) {
                return AttackCommondUtils::IsCritical(Int(word.in_p));
            });
        default:
            return ReadAs<bool>(in);
    }
}

Fixed TriggerValueReader::ReadFP(const SourceInPoint& in) {
    const int32_t index = in.node_index, port = in.out_port_id;
    switch (const auto kind = static_cast<NodeID>(in.node_id)) {
        case NodeID::FPLiteralNode:
            return Literal(nodes_.literal_fp, index);
        case NodeID::IntAsFPViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) { return Fixed(Int(to.in_point)); });
        case NodeID::LongAsFPViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) {
                const BigInt value = Long(to.in_point);
                // Cut to the int32 range before it becomes a Fixed: 5000000000 turns into
                // 2147483647, and what lies below INT32_MIN into INT32_MIN.
                return Fixed(std::clamp<BigInt>(value, INT32_MIN, INT32_MAX).ToLong());
            });
        case NodeID::CustomFPLiteralNode:
            // The return type is written out because one return gives the int 0 and the other a
            // Fixed, which cannot be deduced together.
            return With(nodes_.literal_cache_fp, index, [&](const LiteralCacheFP& variable) -> Fixed {
                const int64_t key = VariableKey(variable.in_smid, index);
                if (port != 0) return 0;
                return Variable(start.caches->cache_fps, key,
                                [&] { return FP(variable.in_point, variable.value); });
            });
        case NodeID::FPSumNodeViewModel:
        case NodeID::FPSubtractionNodeViewModel:
        case NodeID::FPProductNodeViewModel:
        case NodeID::FPDivisionNodeViewModel:
        case NodeID::FPMaxNodeViewModel:
        case NodeID::FPMinNodeViewModel:
            return With(nodes_.math_fp, index, [&](const MathFP& math) { return Calculate(kind, math); });
        case NodeID::GetBuffValueNodeViewModel:
            return With(nodes_.property_buff_value, index, [&](const PropertyBuffValue& buff) {
                const int32_t unit = Int(buff.in_smid);
                const auto type = static_cast<TriggerBuffType>(Int(buff.in_buff_type));
                // Stays a default Fixed if GetBuffValue writes nothing into it.
                Fixed value;
                BuffManagerV2::Instance().GetBuffValue(unit, type, value);
                return value;
            });
        case NodeID::V2PropertyNodeViewModel:
            return With(nodes_.property_ins, index, [&](const PropertyIn& vector) {
                // The whole vector is worked out for one component. Reading x and y goes through
                // its source twice, so a random source may give parts of two different vectors.
                const FixedVec2 value = V2(vector.in_p);
                return port == 0 ? value.x : port == 1 ? value.y : Fixed();
            });
        case NodeID::V3PropertyNodeViewModel:
            return With(nodes_.property_ins, index, [&](const PropertyIn& vector) {
                const FixedVec3 value = V3(vector.in_p);
                return port == 0 ? value.x : port == 1 ? value.y : port == 2 ? value.z : Fixed();
            });
        default:
            return ReadAs<Fixed>(in);
    }
}

BigInt TriggerValueReader::ReadLong(const SourceInPoint& in) {
    const int32_t index = in.node_index;
    switch (const auto kind = static_cast<NodeID>(in.node_id)) {
        case NodeID::LongLiteralNode:
            return Literal(nodes_.literal_long, index);
        case NodeID::FPAsLongViewModel:
            return With(nodes_.as_to, index,
                        [&](const ASTo& to) { return BigInt(FP(to.in_point).ToLong()); });
        case NodeID::IntAsLongViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) { return BigInt(Int(to.in_point)); });
        case NodeID::LongSumNodeViewModel:
        case NodeID::LongSubtractionNodeViewModel:
        case NodeID::LongProductNodeViewModel:
        case NodeID::LongDivisionNodeViewModel:
        case NodeID::LongRemainderNodeViewModel:
        case NodeID::LongMaxNodeViewModel:
        case NodeID::LongMinNodeViewModel:
            return With(nodes_.math_long, index, [&](const MathLong& math) { return Calculate(kind, math); });
        default:
            return ReadAs<BigInt>(in);
    }
}

// Numbers become text only through the conversion nodes. A number that is read as text without one
// ends in ReadAs and gives an empty string.
std::string TriggerValueReader::ReadText(const SourceInPoint& in) {
    const int32_t index = in.node_index;
    switch (static_cast<NodeID>(in.node_id)) {
        case NodeID::TextLiteralNode:
            return Literal(nodes_.literal_string, index);
        case NodeID::FPAsStringViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) { return FP(to.in_point).ToText(); });
        case NodeID::IntAsStringViewModel:
            return With(nodes_.as_to, index,
                        [&](const ASTo& to) { return engine::Concat(Int(to.in_point)); });
        case NodeID::LongAsStringViewModel:
            return With(nodes_.as_to, index, [&](const ASTo& to) { return Long(to.in_point).ToText(); });
        default:
            return ReadAs<std::string>(in);
    }
}

std::optional<TriggerValueReader::IntList> TriggerValueReader::ReadList(const SourceInPoint& in) {
    switch (static_cast<NodeID>(in.node_id)) {
        case NodeID::EnemyListFilterNode:
        case NodeID::HeroListFilterNode:
        case NodeID::IntListFilterNode: {
            // The filter step leaves its result in the caches, found by kind and row of the node.
            // Before that there is no list. Port 1 of the same node is an int and belongs to
            // ReadInt.
            const IntList* list = start.caches->int_array_parameter.Find(
                TriggerPipelineCache::GetKey(in.node_id, in.node_index));
            return in.out_port_id == 2 && list ? std::optional(*list) : std::nullopt;
        }
        default: {
            TriggerValue value = ReadAny(in);
            IntList* list = std::get_if<IntList>(&value);
            return list ? std::optional(std::move(*list)) : std::nullopt;
        }
    }
}

FixedVec2 TriggerValueReader::ReadV2(const SourceInPoint& in) {
    // Only packing is worked out here; what an event brings or a unit has is a FixedVec2 in
    // ReadAny already.
    if (static_cast<NodeID>(in.node_id) != NodeID::V2PackNodeViewModel) return ReadAs<FixedVec2>(in);
    return With(nodes_.property_v2_package, in.node_index, [&](const PropertyV2Package& parts) {
        const Fixed x = FP(parts.in_x);
        const Fixed y = FP(parts.in_y);
        return FixedVec2{x, y};
    });
}

FixedVec3 TriggerValueReader::ReadV3(const SourceInPoint& in) {
    // TriggerValue has no FixedVec3, so neither units nor events can bring one; any node but the
    // packing one reads as a default vector.
    if (static_cast<NodeID>(in.node_id) != NodeID::V3PackNodeViewModel) return {};
    return With(nodes_.property_v3_package, in.node_index, [&](const PropertyV3Package& parts) {
        const Fixed x = FP(parts.in_x);
        const Fixed y = FP(parts.in_y);
        const Fixed z = FP(parts.in_z);
        return FixedVec3{x, y, z};
    });
}

// Answers which variable is meant, not its value: port 1 of the variable nodes gives the key under
// which Variable keeps it.
int64_t TriggerValueReader::ReadKey(const SourceInPoint& in) {
    const int32_t index = in.node_index;
    switch (static_cast<NodeID>(in.node_id)) {
        case NodeID::CustomIntLiteralNode:
            // The other ports are read below as an int, like those of other nodes, and the number
            // is taken for an id.
            if (in.out_port_id != 1) break;
            return With(nodes_.literal_cache_int, index, [&](const LiteralCacheInt& variable) {
                return VariableKey(variable.in_smid, index);
            });
        case NodeID::CustomFPLiteralNode:
            // The value of this node is a Fixed, and no id is made of it.
            if (in.out_port_id != 1) return 0;
            return With(nodes_.literal_cache_fp, index,
                        [&](const LiteralCacheFP& variable) { return VariableKey(variable.in_smid, index); });
        default:
            break;
    }
    // Ids stand for keys without an owner, and -1 for 4294967295.
    return static_cast<uint32_t>(ReadInt(in));
}

template <class T>
T TriggerValueReader::ReadAs(const SourceInPoint& in) {
    TriggerValue value = ReadAny(in);
    // The type must match exactly, nothing is converted: a bool property that is read as an int
    // gives 0, even when it is true.
    T* wanted = std::get_if<T>(&value);
    return wanted ? std::move(*wanted) : T();
}

TriggerValue TriggerValueReader::ReadAny(const SourceInPoint& in) {
    const int32_t port = in.out_port_id;
    // For property nodes: reads the id from the input of the node, then asks that unit or player.
    // The port is the number of the property, so the enums of the properties must keep their
    // order.
    const auto unit = [&](const auto& read) {
        return With(nodes_.property_ins, in.node_index,
                    [&](const PropertyIn& property) { return read(Int(property.in_p)); });
    };
    switch (const auto kind = static_cast<NodeID>(in.node_id)) {
        case NodeID::EnemyPropertyNodeViewModel:
            return unit([&](int32_t smid) {
                return GetPropertyEnemy(smid, static_cast<TriggerPropertyEnemy>(port), start.game_mode);
            });
        case NodeID::HeroPropertyNodeViewModel:
            return unit([&](int32_t smid) {
                return GetPropertyHero(smid, static_cast<TriggerPropertyHero>(port), start.session_id,
                                       start.kind == PipelineStart::Kind::Preview);
            });
        case NodeID::PlayerPropertyNodeViewModel:
            return unit([&](int32_t session_id) {
                return GetPropertyPlayer(session_id, static_cast<TriggerPropertyPlayer>(port));
            });
        case NodeID::SummonPropertyNodeViewModel:
            return unit([&](int32_t smid) {
                return GetPropertySummon(smid, static_cast<TriggerPropertySummon>(port));
            });
        default: {
            // An event brings its values, and behind the last one the pipeline itself.
            const std::vector<TriggerValue>& values = *start.source_data;
            // With 3 values, ports 0 to 2 give them, port 3 gives the id of this pipeline and port
            // 4 nothing. The kind of the event node is not compared with the event that runs: the
            // values are whatever source_data holds now.
            const auto count = static_cast<int32_t>(values.size());
            if (!IsEvent(kind) || port < 0 || port > count) return {};
            return port == count ? TriggerValue(start.smid) : values[static_cast<size_t>(port)];
        }
    }
}

int32_t TriggerValueReader::Calculate(NodeID operation, const MathInt& math) {
    // a before b, each in its own statement: as arguments of one call their order would be up to
    // the compiler, and random operands could differ between clients.
    const int32_t a = Int(math.in_point_a, math.value_a);
    const int32_t b = Int(math.in_point_b, math.value_b);
    switch (operation) {
        case NodeID::IntSumNodeViewModel:
            return a + b;
        case NodeID::IntSubtractionNodeViewModel:
            return a - b;
        case NodeID::IntProductNodeViewModel:
            return a * b;
        case NodeID::IntDivisionNodeViewModel:
            return Divide(a, b);
        case NodeID::IntRemainderNodeViewModel:
            return Remainder(a, b);
        case NodeID::IntMaxNodeViewModel:
            return std::max(a, b);
        case NodeID::IntMinNodeViewModel:
            return std::min(a, b);
        default:
            // Of the kinds that ReadInt sends here, only the random one is left. A preview gets a
            // and draws nothing, so that a screen takes no random numbers from the battle.
            return start.kind == PipelineStart::Kind::Preview ? a : tolvi::FakeRandom::Range(a, b);
    }
}

Fixed TriggerValueReader::Calculate(NodeID operation, const MathFP& math) {
    const Fixed a = FP(math.in_point_a, math.value_a);
    const Fixed b = FP(math.in_point_b, math.value_b);
    switch (operation) {
        case NodeID::FPSumNodeViewModel:
            return a + b;
        case NodeID::FPSubtractionNodeViewModel:
            return a - b;
        case NodeID::FPProductNodeViewModel:
            return a * b;
        case NodeID::FPMaxNodeViewModel:
            return std::max(a, b);
        case NodeID::FPMinNodeViewModel:
            return std::min(a, b);
        default:
            // What is left here is the division; a divisor of 0 counts as 1, as in Divide.
            return b == 0 ? a : a / b;
    }
}

BigInt TriggerValueReader::Calculate(NodeID operation, const MathLong& math) {
    const BigInt a = Long(math.in_point_a, math.value_a);
    const BigInt b = Long(math.in_point_b, math.value_b);
    switch (operation) {
        case NodeID::LongSumNodeViewModel:
            return a + b;
        case NodeID::LongSubtractionNodeViewModel:
            return a - b;
        case NodeID::LongProductNodeViewModel:
            return a * b;
        case NodeID::LongRemainderNodeViewModel:
            // Fits the division below, where 0 counts as 1: for a = 7 and b = 0 the quotient is 7
            // and the rest 0.
            return b == 0 ? 0 : a % b;
        case NodeID::LongMaxNodeViewModel:
            return std::max(a, b);
        case NodeID::LongMinNodeViewModel:
            return std::min(a, b);
        default:
            return b == 0 ? a : a / b;
    }
}

bool TriggerValueReader::CompareBits(NodeID operation, const CompareLR& compare) {
    const int32_t left = Int(compare.in_left);
    const int32_t right = Int(compare.in_right);
    const bool are_ids = operation == NodeID::EnemyTypeCompareNode || operation == NodeID::SMIDCompareNode;
    // Ids must be equal. The others are sets of flags, for which one common bit is enough: 6 and 3
    // share the bit 2 and match, 4 and 3 do not, and 0 matches nothing, not even 0.
    return are_ids ? left == right : (left & right) != 0;
}

bool TriggerValueReader::IsFetterActive(const CompareFetter& compare) {
    const std::string bond = Text(compare.in_right);
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(start.session_id);
    // Symbol 0 asks whether the bond is in the list, any other symbol whether it is not. Without a
    // player both questions are answered with false.
    return player && player->all_ready_fetter_list.Get()->contains(bond) == (compare.symbol == 0);
}

int32_t TriggerValueReader::PackAttackType(const PropertyAttackTypePackage& parts) {
    const int32_t damage_type = Int(parts.in_damage_type);
    const int32_t attack_type = Int(parts.in_attack_type);
    const int32_t attack_mode = Int(parts.in_attack_mode);
    // The parts are put together without a shift, so each has to come with its bits in place
    // already.
    int32_t word = damage_type | attack_type | attack_mode;
    AttackCommondUtils::SetCritical(word, Bool(parts.in_critical));
    return word;
}

// Unlike the variables of CustomIntLiteralNode, these go by the owner alone: two nodes with the
// same owner share one value, whatever their rows. It lies in the memory that the player's
// pipelines have in common, so they see it too.
int32_t TriggerValueReader::GlobalInt(const LiteralCacheInt& variable, int32_t port) {
    const int32_t owner = Int(variable.in_smid);
    int32_t value = 0;
    // For a port other than 0 the value is still 0 here, and neither the memory nor the initial
    // input is touched.
    if (port != 0 || start.memory->TryGetGlobalMemoryStorage(owner, value)) return value;
    value = Int(variable.in_point, variable.value);
    start.memory->SetGlobalMemoryStorage(owner, value);
    return value;
}

// What a step has left behind for those who read its port.
int32_t TriggerValueReader::Slot(const SourceInPoint& in, int32_t port) const {
    // The key is made of kind and row without the port, so the port is compared below. A node
    // whose step has left nothing reads as 0.
    const int32_t* value =
        start.caches->int_parameter.Find(TriggerPipelineCache::GetKey(in.node_id, in.node_index));
    return value && in.out_port_id == port ? *value : 0;
}

int64_t TriggerValueReader::VariableKey(const In& owner, int32_t index) {
    // The owner fills the upper 32 bits and the row the lower ones: owner 3 and row 5 give 3 *
    // 4294967296 + 5 = 12884901893. The unsigned cast keeps a negative row from filling the upper
    // half with ones. An open owner is 0, which makes the key equal to the row.
    return int64_t{Int(owner)} << 32 | static_cast<uint32_t>(index);
}

int32_t TriggerValueReader::NewId() const {
    // A preview gets -1 and takes no id, so a screen leaves the ids of the battle as they are.
    return start.kind == PipelineStart::Kind::Preview ? -1 : tolvi::LazyStateMachineGuidUtils::GetGUID(0);
}

}  // namespace game
