/*
 * Chooses how an enemy is seen to leave, by its type, by whether it has arrived at the base and by
 * whether this is a duel. It changes no health and removes no unit; it sends events for the
 * display and may plan a fall for a later frame.
 */
#include "battle/combat/soldiers/soldier_farewell.h"

#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"

namespace game {

namespace {

using Animation = SoliderData::Animation;

constexpr int32_t strike_frames = 30;  // at the base

}  // namespace

void ShowAnimation(int32_t smid, Animation animation, float speed) {
    Show(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, smid, static_cast<int32_t>(animation), speed);
}

void ShowFarewell(const EnemyConfigComponent& enemy, engine::FixedVec3 position, bool has_arrived,
                  bool is_duel) {
    const int32_t smid = enemy.smid;
    const int32_t type = enemy.enemy_type();
    // Outside a duel these two types fall at once even when they have arrived; in a duel they
    // strike first.
    const bool only_falls =
        !is_duel && (type == EnemyType::GOLD_BOSS || type == EnemyType::FINAL_DAMAGE_ENEMY);
    Show(EVENT_DEFINE::REMOVE_ENEMY_HP, smid);
    if (type == EnemyType::PVP_CHARGE_BOSS_BASE) {
        ShowAnimation(smid, Animation::DEAD, -1);
        Show(EVENT_DEFINE::DELETE_SOUL_PET_NOW(smid));
        Show(EVENT_DEFINE::PET_RESET_LOCALSCALE(enemy.owner_smid));
    } else if (type == EnemyType::PVP_CHARGE_BOSS_ATTAKC && !has_arrived) {
        // For this type no fall is played here; the event about its soul pet takes that place.
        Show(EVENT_DEFINE::DIE_ACTION_DELETE_SOUL_PET(smid));
    } else if (!has_arrived || only_falls) {
        ShowAnimation(smid, Animation::DEAD);
    } else {
        // Strikes first and falls later: arrived in frame 200, it falls in 230.
        ShowAnimation(smid, Animation::ATTACK);
        // Also when nothing is shown: what waits for a later frame is a part of the battle's state.
        DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + strike_frames,
                                                [smid] { ShowAnimation(smid, Animation::DEAD); });
        ShowLive(EVENT_DEFINE::PVP_SOLDIER_ATTACK_CRYSTAL, enemy.owner_smid, position);
        if (type == EnemyType::PVP_CHARGE_BOSS_ATTAKC) Show(EVENT_DEFINE::DELETE_SOUL_PET(smid));
    }
}

}  // namespace game
