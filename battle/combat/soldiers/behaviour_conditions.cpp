/*
 * Answers the condition nodes of the trees, along with some actions on their memory. Each row of
 * condition_rows ties a node command to a function that reads the turn and returns SUCCEED,
 * FAILURE or, from Wait alone, RUNNING. What must last between turns sits in turn.memory: the hurt
 * count, the end of a wait, and the tree's own keys, which ChangeKeys writes and CompareKeys
 * reads.
 */
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/soldiers/soldier_behaviours.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"

// What the trees of enemies ask, and what they remember.
namespace game {

using engine::BigInt;

namespace behaviour_rows {

namespace {

Result Test(bool is_true) {
    return is_true ? Result::SUCCEED : Result::FAILURE;
}

// Multiplies before dividing, since hp / total_hp alone would be 0 for a wounded unit. The
// percentage is a whole number: 299 of 1000 gives 29 and is below 30, 309 gives 30 and isn't. A
// total of 0 counts as 0 percent.
bool IsHpBelow(const Turn& turn, int32_t percent) {
    const BigInt total_hp = turn.health.total_hp;
    return (total_hp == 0 ? BigInt(0) : turn.health.hp * BigInt(100) / total_hp) < percent;
}

// A unit without an entry gets -1, which the rows below read as having no opponent.
int32_t Opponent(const Turn& turn) {
    const tolvi::Cell<int32_t>* opponent =
        ECSDataManager::Instance().soldier_look_summon.TryGetRefValue(turn.data.smid);
    return opponent ? opponent->Get() : -1;
}

// The tree's own numbers. The first one is always the frame.
std::span<int32_t> Keys(Turn& turn) {
    // Must come first: a tree without keys has no slot to put the frame in.
    if (turn.tree->key_count == 0) return {};
    // With an offset of 8 and 3 keys, the tree owns slots 8 to 10 and the frame goes into slot 8.
    // It is written anew on each call, so a value that an operation puts into key 0 lasts only
    // until the next one.
    const std::span<int32_t> keys =
        turn.memory.subspan(turn.bb_bucket_offset, static_cast<size_t>(turn.tree->key_count));
    keys[0] = Now();
    return keys;
}

int32_t Operand(std::span<const int32_t> keys, const PBehaveOperationData& data) {
    // The same field is an index or a plain number: 2 means the content of key 2 or the number 2.
    // Indexes aren't checked, so the tree's data must keep them below key_count.
    return data.value_type == key_operand ? keys[static_cast<size_t>(data.value)] : data.value;
}

Result ChangeKeys(Turn& turn, Parameters) {
    enum { SET = 0, ADD = 1, SUB = 2, MULTIPLY = 3, DIVIDED = 4 };
    const std::span<int32_t> keys = Keys(turn);
    // Operations run in order and see each other's results. In frame 100, setting key 1 to key 0
    // and then adding 30 stores 130; a later CompareKeys of key 0 EGT key 1 holds from frame 130
    // on.
    for (const PBehaveOperationData& data : turn.node->operations) {
        int32_t& key = keys[static_cast<size_t>(data.key_id)];
        const int32_t operand = Operand(keys, data);
        switch (data.operator_key) {
            case SET:
                key = operand;
                break;
            case ADD:
                key += operand;
                break;
            case SUB:
                key -= operand;
                break;
            case MULTIPLY:
                key *= operand;
                break;
            case DIVIDED:  // as 64 bits: the lowest number by -1 has no place in 32
                // Dividing by 0 gives 0 instead of a trap. The lowest number by -1 gives
                // 2147483648, which the cast wraps back to -2147483648.
                key = operand == 0 ? 0 : static_cast<int32_t>(int64_t{key} / operand);
                break;
            // An unknown operator leaves the key alone and the node still succeeds, whereas in
            // CompareKeys it fails the node.
            default:
                break;
        }
    }
    return Result::SUCCEED;
}

Result CompareKeys(Turn& turn, Parameters) {
    enum { EQUAL = 0, GT = 1, LT = 2, EGT = 3, ELT = 4, NOT_EQUAL = 5 };
    const std::span<const int32_t> keys = Keys(turn);
    const auto holds = [&](const PBehaveOperationData& data) {
        const int32_t key = keys[static_cast<size_t>(data.key_id)];
        const int32_t operand = Operand(keys, data);
        switch (data.operator_key) {
            case EQUAL:
                return key == operand;
            case GT:
                return key > operand;
            case LT:
                return key < operand;
            case EGT:
                return key >= operand;
            case ELT:
                return key <= operand;
            case NOT_EQUAL:
                return key != operand;
            default:
                return false;
        }
    };
    // All comparisons must hold, and the first that doesn't ends the check; a node without any
    // succeeds.
    for (const PBehaveOperationData& data : turn.node->operations) {
        if (!holds(data)) return Result::FAILURE;
    }
    return Result::SUCCEED;
}

Result Wait(Turn& turn, Parameters p) {
    int32_t& end = turn.memory[SoldierMemory::blackboard_wait_id];
    // An end of 0 means that no wait is running. Begun in frame 200 with p[0] = 15, it stores 215,
    // answers RUNNING up to frame 214 and succeeds in 215. One slot serves all waits over the same
    // memory, so two of them can't keep separate ends.
    if (end == 0) end = Now() + p[0];
    if (Now() < end) return Result::RUNNING;
    // Without this the next wait would find the old end, already past, and succeed at once.
    end = 0;
    return Result::SUCCEED;
}

Result IsSummonFrame(Turn& turn, Parameters) {
    const SoulStateBehaviorData& bosses = SoulStateBehaviorData::Instance();
    if (!bosses.IsSummonAction(Now())) return Result::FAILURE;
    const std::optional<int32_t> time = bosses.GetSummonStateTime(Now());
    // Only the display depends on whose session this is. The result is the same for every player,
    // and also when there is no time to show.
    if (time && turn.config.owner_smid == BattleUserDBManager::Instance().current_session_id) {
        Show(EVENT_DEFINE::PVP_STATE_SET_TIME, Now() + *time);
    }
    return Result::SUCCEED;
}

// Whether a boss charges in this wave: each p[0]th, beginning with p[1].
Result IsChargeWave(Turn&, Parameters p) {
    const std::optional<int32_t> wave = SoulStateBehaviorData::Instance().GetWaveStateTime(Now());
    // With p[0] = 5 and p[1] = 2 the waves 2, 7 and 12 match. p[1] must lie between 1 and p[0] -
    // 1, as a remainder never reaches p[0] and a 0 in either switches the test off. Testing p[0]
    // first also keeps the division from a zero divisor.
    return Test(p[0] != 0 && p[1] != 0 && wave && *wave % p[0] == p[1]);
}

// Fails like Never, but leaves a line in the log with the node's name, so a tree that uses such a
// node can be found.
Result Undefined(Turn& turn, Parameters) {
    engine::LogInfo("怪物没有定义行为: ", NameOf(turn.node->command));
    return Result::FAILURE;
}
Result Never(Turn&, Parameters) {
    return Result::FAILURE;
}

// The number in each row is how many parameters its function reads, so change both together. The
// two birth rows differ by a frame: for a unit made in frame 100 and p[0] = 20,
// CONDITION_BIRTH_FRAME holds from 120 on, CONDITION_BIRTH_EQUAL_FRAME in 121 alone.
constexpr BehaviourRow condition_rows[] = {
    {Node::CONDITION_DEATH, 0, [](Turn& turn, Parameters) { return Test(turn.data.is_will_remove_dead); }},
    {Node::CONDITION_HP_LESS_THAN_PERCENT, 1,
     [](Turn& turn, Parameters p) { return Test(IsHpBelow(turn, p[0])); }},
    {Node::CONDITION_HURT_TIMES, 1,
     [](Turn& turn, Parameters p) { return Test(turn.memory[SoldierMemory::blackboard_hurt_num] >= p[0]); }},
    {Node::CONDITION_BIRTH_FRAME, 1,
     [](Turn& turn, Parameters p) { return Test(Now() >= turn.config.init_frame + p[0]); }},
    {Node::CONDITION_BIRTH_EQUAL_FRAME, 1,
     [](Turn& turn, Parameters p) { return Test(Now() == turn.config.init_frame + p[0] + 1); }},
    {Node::CONDITION_MOVE_DIST, 1, [](Turn& turn, Parameters p) { return Test(turn.data.dist >= p[0]); }},
    {Node::CONDITION_CAN_MOVE, 0,
     [](Turn& turn, Parameters) { return Test(turn.data.is_can_move && !turn.data.is_will_remove_dead); }},
    {Node::CONDITION_MOVE_PATH_END, 0,
     [](Turn& turn, Parameters) {
         return Test(turn.data.is_loop_move && turn.config.loop_paths_config_id == -1);
     }},
    {Node::CONDITION_HP_ZERO, 0, [](Turn& turn, Parameters) { return Test(turn.health.hp <= 0); }},
    {Node::CONDITION_DIZZY, 0, [](Turn& turn, Parameters) { return Test(turn.data.is_dizzy); }},
    {Node::CONDITION_SLOW_SPEED, 0,
     [](Turn& turn, Parameters) { return Test(turn.data.slow_speed_value > 0); }},
    {Node::CONDITION_SUMMON_LOCK, 0, [](Turn& turn, Parameters) { return Test(Opponent(turn) != -1); }},
    {Node::CONDITION_LOCK_SUMMON_DEAD, 0,
     [](Turn& turn, Parameters) {
         const int32_t opponent = Opponent(turn);
         // Having no opponent is not the same as a dead one: the id must be set and its summon
         // data gone.
         return Test(opponent != -1 &&
                     !ECSDataManager::Instance().summonSoliderDataDict.TryGetRefValue(opponent));
     }},
    {Node::CONDITION_SOUL_BOSS_SUMMON_ACTION_FRAME, 0, IsSummonFrame},
    {Node::CONDITION_SOUL_BOSS_TO_BATTLE_POS_FRAME, 0,
     [](Turn&, Parameters) { return Test(SoulStateBehaviorData::Instance().IsToBattlePosFrame(Now())); }},
    {Node::CONDTION_FIRST_CHARGE_BOSS_JUMP, 0,
     [](Turn& turn, Parameters) { return Test(turn.data.charge_jump_index == 0); }},
    {Node::CONDTION_FIRST_CHARGE_BOSS_ATTACK, 0,
     [](Turn& turn, Parameters) { return Test(turn.data.atk_charge_index == 0); }},
    {Node::CONDTION_CHARGE_BOSS_WAVE, 2, IsChargeWave},
    // This action changes nothing.
    {Node::ACTION_SET_CAN_MOVE, 1, [](Turn&, Parameters p) { return Test(p[0] == 1); }},

    {Node::CONDITION_KEY_VALUE_OPERATION, 0, CompareKeys},
    {Node::ACTION_KEY_VALUE_OPERATION, 0, ChangeKeys},
    {Node::ACTION_WAIT_FRAME, 1, Wait},
    {Node::ACTION_RESET_HURT_TIMES, 0,
     [](Turn& turn, Parameters) {
         // Starts the count that CONDITION_HURT_TIMES reads over again.
         turn.memory[SoldierMemory::blackboard_hurt_num] = 0;
         return Result::SUCCEED;
     }},

    {Node::CONDITION_SOUL_BOSS_START_BATTLE_MOVE, 0, Never},
    {Node::CONDITION_SOUL_BOSS_JUMP_END_PATH, 0, Never},
    {Node::CONDITION_SOUL_SKILL_PAUSE, 0, Never},
    {Node::CONDTION_LAST_CHARGE_BOSS_JUMP, 0, Never},
    {Node::CONDITION_SUMMON_LIFE_TIME, 0, Undefined},
    {Node::CONDITION_SUMMON_BE_TARGET, 0, Undefined},
    {Node::CONDITION_SUMMON_ATTACK_IN_RANGE, 0, Undefined},
    {Node::ACTION_SUMMON_CLEAR_TARGET, 0, Undefined},
    {Node::ACTION_SUMMON_ATTACK_TARGET, 0, Undefined},
    {Node::CONDITION_SUMMON_TARGET_LIFE_RANGE, 0, Undefined},
    {Node::ACTION_SUMMON_READY_ATTTACK, 0, Undefined},
    {Node::ACTION_SUMMON_WAIT_ATTTACK, 0, Undefined},
};

}  // namespace

// A const at namespace scope is private to its source file unless declared extern; the table
// itself stays private and is reached through this.
extern const BehaviourRows conditions = condition_rows;

}  // namespace behaviour_rows

}  // namespace game
