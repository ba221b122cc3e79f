#include <algorithm>

#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/soldiers/soldier_behaviours.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/show.h"
#include "battle/modes/soul_bosses.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"

// Where enemies go, and how it looks. What a screen shows as a jump has no length here: the enemy is there.
namespace game {

using engine::Fixed;
using engine::FixedVec3;

namespace behaviour_rows {

namespace {

Fixed Seconds(int32_t frames) {
    return Fixed(frames) / BATTLE_DEFINE::FRAME_RATE;
}

Result Walk(Turn& turn, Parameters) {
    turn.soldiers.Walk(turn.data, turn.config, turn.transform);
    return Result::SUCCEED;
}

// Some way further at once.
Result Flash(Turn& turn, Parameters p) {
    const MapPaths& paths = turn.soldiers.Paths();
    const int32_t once = turn.config.once_paths_config_id, loop = turn.config.loop_paths_config_id;
    const Fixed once_length = paths.GetWalkLength(once);
    const Fixed dist = turn.data.dist + p[0];
    if (turn.data.is_loop_move) {
        const Fixed length = paths.GetWalkLength(loop);
        if (length == 0) return Result::SUCCEED;
        turn.data.dist = (dist - once_length) % length;
        turn.transform.Position = paths.GetPathPoints(loop, turn.data.dist);
    } else {
        turn.data.is_loop_move = turn.data.dist >= once_length;
        turn.data.dist = std::min(dist, once_length);
        turn.transform.Position = paths.GetPathPoints(once, turn.data.dist);
    }
    Show(EVENT_DEFINE::ECS_TRANSFORM_ANIMATION, turn.data.smid, false);
    return Result::SUCCEED;
}

void ShowMotion(Turn& turn, int32_t graph_state, int32_t frames, FixedVec3 from, FixedVec3 to) {
    turn.data.graph_state = graph_state;
    turn.data.jump_time = Seconds(frames);
    turn.data.jump_start = from;
    turn.data.jump_end = to;
}

Result StartToMove(Turn& turn, Parameters p) {
    turn.data.dist = 0;
    ShowMotion(turn, ECSDataManager::SOLIDER_GRAPH_STATE_START_TO_END, p[0], turn.transform.Position,
               turn.soldiers.Paths().GetPathPoints(turn.config.once_paths_config_id, 0));
    return Result::SUCCEED;
}

void JumpOntoPath(Turn& turn, Parameters p) {
    const FixedVec3 point =
        turn.soldiers.Paths().GetPathPoints(turn.config.once_paths_config_id, turn.data.dist);
    turn.transform.Position = point;
    ShowMotion(turn, ECSDataManager::SOLIDER_GRAPH_STATE_JUMP, p[0], point, point);
    turn.data.jump_height = p[1];
}

Result ToBattlePlace(Turn& turn, Parameters p) {
    JumpOntoPath(turn, p);
    Show(EVENT_DEFINE::SET_PET_SOUL_TARGET(turn.data.smid), turn.data.jump_time.Get(),
         turn.data.jump_height.Get(), turn.data.jump_start.Get(), turn.data.jump_end.Get());
    return Result::SUCCEED;
}

Result ToPathEnd(Turn& turn, Parameters p) {
    turn.data.dist = turn.soldiers.Paths().GetWalkLength(turn.config.once_paths_config_id);
    JumpOntoPath(turn, p);
    if (turn.config.owner_smid == BattleUserDBManager::Instance().current_session_id) {
        Show(EVENT_DEFINE::PVP_SHOW_BOSS_HP, false, engine::BigInt(0));
    }
    return Result::SUCCEED;
}

// From now on it can be hit.
Result ActionSpecialBossAddCollider(Turn& turn, Parameters) {
    constexpr Fixed default_circle = Fixed::Of("0.75");
    for (const bool is_blue : {true, false}) {
        const uint8_t side = is_blue ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
        if ((turn.config.group & side) == 0) continue;
        MutltPhyicsManager::Instance().CreatorCircleBody(
            default_circle, turn.transform.Position2D(),
            {turn.data.smid, CustomUserData::TYPE_ENEMY_GROUP, is_blue}, true);
    }
    return Result::SUCCEED;
}

constexpr BehaviourRow move_rows[] = {
    {Node::ACTION_MOVE, 0, Walk},
    {Node::ACTION_FLASH, 1, Flash},
    {Node::ACTION_START_TO_MOVE_POS, 1, StartToMove},
    {Node::ACTION_SOUL_BOSS_TO_BATTLE_POS_FRAME, 2, ToBattlePlace},
    {Node::ACTION_SOUL_BOSS_JUMP_END_PATH, 2, ToPathEnd},
    {Node::ACTION_SPECIAL_BOSS_ADD_COLLIDER, 0, ActionSpecialBossAddCollider},
    {Node::ACTION_SOUL_BOSS_START_BATTLE_MOVE, 1,
     [](Turn& turn, Parameters p) {
         ShowFor(p[0], [](int32_t left) { EVENT_DEFINE::PVP_SET_SKILL_BOSS_TIME.Queue(Now() + left); });
         return ActionSpecialBossAddCollider(turn, p);
     }},
    {Node::ACTION_SOUL_BOSS_DROP, 1,
     [](Turn& turn, Parameters p) {
         const FixedVec3 place = turn.transform.Position;
         ShowMotion(turn, ECSDataManager::SOLIDER_GRAPH_STATE_DROP, p[0], place, place);
         turn.data.drop_dir = GetSoulBossDir(turn.config.owner_smid);
         return Result::SUCCEED;
     }},
    {Node::ACTION_MODLE_SCALE, 2,
     [](Turn& turn, Parameters p) {
         const FixedVec3 scale = turn.transform.Scale;
         ShowMotion(turn, ECSDataManager::SOLIDER_GRAPH_STATE_MONDLE, p[1], turn.transform.Position,
                    scale + scale * Fixed(p[0]) / 100);
         return Result::SUCCEED;
     }},
};

}  // namespace

extern const BehaviourRows moves = move_rows;

}  // namespace behaviour_rows

}  // namespace game
