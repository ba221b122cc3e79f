#include "base/string_data.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/soldiers/soldier_behaviours.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/play_effect.h"
#include "battle/loop/show.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"

// What enemies tell the screens. Nothing here changes a battle, but for the animation that one remembers, and
// whether a portal is open; and what waits for a later frame waits on every client.
namespace game {

using engine::Fixed;

namespace behaviour_rows {

namespace {

constexpr int32_t CHARGE_TIP_TYPE_C = 0, CHARGE_TIP_TYPE_A = 1;

bool IsOwn(const Turn& turn) {
    return turn.config.owner_smid == BattleUserDBManager::Instance().current_session_id;
}

// Without a speed it is 1; -1 is that of the enemy.
float SpeedOf(const Turn& turn, Parameters p, size_t place) {
    if (p.size() <= place) return 1;
    return p[place] == -1 ? turn.data.speed_precent.Get().ToFloat() : static_cast<float>(p[place]);
}

Result PlayAnimation(Turn& turn, Parameters p) {
    int32_t& playing = turn.memory[SoldierMemory::blackboard_action_id];
    const bool is_again = p.size() > 2 && p[2] == 1;
    if (playing == p[0] + 1 && !is_again) return Result::SUCCEED;
    playing = p[0] + 1;
    Show(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, turn.data.smid, p[0], SpeedOf(turn, p, 1));
    return Result::SUCCEED;
}

// Unless it played that one when it was asked.
Result PlayAnimationLater(Turn& turn, Parameters p) {
    const int32_t animation = p[1];
    if (turn.memory[SoldierMemory::blackboard_action_id] == animation + 1) return Result::SUCCEED;
    DelayFrameManager::Instance().AddAction(
        Now() + p[0], [&soldiers = turn.soldiers, smid = turn.data.smid, bucket_id = turn.config.bucket_id,
                       animation, speed = SpeedOf(turn, p, 2)] {
            const PVPSoliderData* soldier = soldiers.soldier_data_list.TryGetRefValue(smid);
            if (!soldier || soldier->is_will_remove_dead) return;
            soldiers.GetBTreeBucket(bucket_id)[SoldierMemory::blackboard_action_id] = animation + 1;
            Show(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, smid, animation, speed);
        });
    return Result::SUCCEED;
}

// Something that stays on this enemy.
template <class Tell>
void ShowWhileThere(int32_t smid, const Tell& tell) {
    const auto place = [smid] {
        return ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid);
    };
    ShowWhile([place] { return place() != nullptr; },
              [place, tell] {
                  if (const UnitTransform* now = place()) tell(*now);
              });
}

Result PlayEffect(Turn& turn, Parameters) {
    const PBehaveEffectData& effect = turn.node->effect;
    const std::string& path = ParallelBehaviorConfigManager::Instance().TryGetEffectPath(effect.effect_id);
    if (path.empty()) return Result::SUCCEED;
    const bool lasts = effect.duration == -1;
    const auto tell = [path, target = effect.target, duration = effect.duration, smid = turn.data.smid,
                       follows = lasts || effect.follow](const UnitTransform& place) {
        EVENT_DEFINE::EFFECT_SOLDIER_ACTION_PLAY.Queue(
            PlayEffectStruct{path, target, duration, smid, follows, place});
    };
    if (lasts) {
        ShowWhileThere(turn.data.smid, tell);
    } else if (IsShownLive()) {
        tell(turn.transform);
    }
    return Result::SUCCEED;
}

// A boss speaks in the manner of its kind, unless the text is for all of them.
Result Speak(Turn& turn, Parameters p) {
    const int32_t dialog = turn.node->dialog;
    std::string key = ParallelBehaviorConfigManager::Instance().TryGetDialgId(dialog);
    if (key.empty()) return Result::SUCCEED;
    if (dialog >= 0) {
        key += std::to_string(SoulStateBehaviorData::Instance().GetBossType(turn.config.soul_boss_index) + 1);
    }
    DelayFrameManager::Instance().AddAction(Now() + p[0], [smid = turn.data.smid, key] {
        ShowLive(EVENT_DEFINE::PVP_SHOW_SOUL_MESSAGE(smid), tolvi::StringData::Instance().GetString(key));
    });
    return Result::SUCCEED;
}

Result ShakeCamera(Turn& turn, Parameters p) {
    constexpr float frames_a_second = 30;
    DelayFrameManager::Instance().AddAction(
        Now() + p[0] + 1, [is_own = IsOwn(turn), time = static_cast<float>(p[1]) / frames_a_second,
                           strength = static_cast<float>(p[2]) / frames_a_second] {
            if (is_own) Show(EVENT_DEFINE::CAMERA_SHAKE, time, strength);
        });
    return Result::SUCCEED;
}

Result ShowPortal(Turn& turn, Parameters p) {
    const int32_t path =
        turn.data.is_loop_move ? turn.config.loop_paths_config_id : turn.config.once_paths_config_id;
    const engine::FixedVec3 point = turn.soldiers.Paths().GetPathPoints(path, p[0]);
    const int32_t owner = turn.config.owner_smid;
    const bool opens = p[1] == 1;
    const auto charge = [&soldiers = turn.soldiers, owner] {
        return soldiers.charge_data.TryGetRefValue(owner);
    };
    if (charge()) charge()->has_portal = opens;
    if (opens) {
        ShowWhile([charge] { return charge() && charge()->has_portal; },
                  [owner, point] { EVENT_DEFINE::PVP_CHARGE_DOOR_EFFECT_SHOW.Queue(owner, point); });
    } else {
        Show(EVENT_DEFINE::PVP_CHARGE_DOOR_EFFECT_HIDE, owner, point);
    }
    return Result::SUCCEED;
}

// For the own player alone: the health of a boss that has stopped everybody.
Result ShowBoss(Turn& turn, Parameters) {
    if (!IsOwn(turn)) return Result::SUCCEED;
    ShowWhileThere(turn.data.smid, [total_hp = turn.health.total_hp.Get()](const UnitTransform&) {
        EVENT_DEFINE::PVP_SHOW_BOSS_HP.Queue(true, total_hp);
    });
    Show(EVENT_DEFINE::PVP_OPEN_BOSS_TIP_UI, false);
    return Result::SUCCEED;
}

Result ShowDoor(Turn& turn, Parameters) {
    constexpr int32_t opening = 45;  // frames
    if (const std::optional<int32_t> time = SoulStateBehaviorData::Instance().GetSummonStateTime(Now())) {
        const bool is_blue = turn.config.group == EnemyConfigComponent::BLUE_GROUP;
        ShowFor(*time - opening,
                [is_blue](int32_t left) { EVENT_DEFINE::PVP_DOOR_EFFECT_SHOW.Queue(is_blue, left); });
    }
    return Result::SUCCEED;
}

template <int32_t type>
Result ShowChargeTip(Turn& turn, Parameters p) {
    if (IsOwn(turn)) Show(EVENT_DEFINE::UI_PVP_CHARGE_UI_TIP, type, Now() + p[0]);
    return Result::SUCCEED;
}

Result Nothing(Turn&, Parameters) {
    return Result::SUCCEED;
}

constexpr BehaviourRow show_rows[] = {
    {Node::ACTION_PLAY_ANIMATION, 1, PlayAnimation},
    {Node::ACTION_DELAY_PLAY_ANIMATION, 3, PlayAnimationLater},
    {Node::ACTION_PLAY_EFFECTS, 0, PlayEffect},
    {Node::ACTION_PLAY_PET_ANIMATION, 1,
     [](Turn& turn, Parameters p) {
         Show(EVENT_DEFINE::PET_PLAY_ANIMATION(turn.data.smid), p[0]);
         return Result::SUCCEED;
     }},
    {Node::ACTION_CAMERA_SHAKE, 3, ShakeCamera},
    {Node::ACTION_DELAY_SOUL_DAILOG, 1, Speak},
    {Node::ACTION_DIALOG_INIT, 1,
     [](Turn& turn, Parameters p) {
         Show(EVENT_DEFINE::PVP_SOUL_CREATE_DIALLOG, turn.data.smid, turn.transform.Position.Get(),
              Fixed(p[0]));
         return Result::SUCCEED;
     }},
    {Node::ACTION_STOP_ENEMY_AND_HERO, 0, ShowBoss},
    {Node::ACTION_OPEN_DOOR_EFFECT, 0, ShowDoor},
    {Node::ACTION_BOSS_SET_STATE_TIME_BAR, 1,
     [](Turn& turn, Parameters p) {
         if (IsOwn(turn)) Show(EVENT_DEFINE::PVP_STATE_SET_TIME, Now() + p[0]);
         return Result::SUCCEED;
     }},
    {Node::ACTION_CHONGNENG_EFFECTS, 0,
     [](Turn& turn, Parameters) {
         ShowWhileThere(turn.data.smid,
                        [smid = turn.data.smid, owner = turn.config.owner_smid](const UnitTransform& place) {
                            EVENT_DEFINE::EFFECT_SOLDIER_CHONGNENG_ACTION_PLAY.Queue(
                                PlayChongnengEffect{smid, owner, place, false});
                        });
         return Result::SUCCEED;
     }},
    {Node::ACTION_CHARGIN_BOSS_START, 0,
     [](Turn&, Parameters) {
         Show(EVENT_DEFINE::SHOW_CHARGING_BAR, true);
         return Result::SUCCEED;
     }},
    {Node::ACTION_CHARGE_BOSS_START_TIP, 1, ShowChargeTip<CHARGE_TIP_TYPE_C>},
    {Node::ACTION_CHARGE_BOSS_ATTACK_TIP, 1, ShowChargeTip<CHARGE_TIP_TYPE_A>},
    {Node::ACTION_CHARGE_PORTAL_EFFECT, 2, ShowPortal},
    {Node::ACTION_BOSS_SOUL_EATER_START_MOVE, 0, Nothing},
    {Node::ACTION_CHARGIN_ENEMY_START, 0, Nothing},
};

}  // namespace

extern const BehaviourRows shows = show_rows;

}  // namespace behaviour_rows

}  // namespace game
