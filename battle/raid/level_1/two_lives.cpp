#include <algorithm>
#include <utility>

#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/level_1/dragon_hunt.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"

// Clones in one room, and once they have fallen the dragon in the next one. Whoever has taken his first life
// has new clones, and the room behind it his second.
namespace game {

using engine::BigInt;
using engine::Bind;

namespace {

constexpr int32_t clone_set = 1;

}  // namespace

void RaidSyncStateP32::OnEnter() {
    RaidSyncCloneState::OnEnter();
    is_first_life_ = true;
    need_update_make_boss_ = is_boss_there_ = false;
    raid_in_game_vo.dragons[0] = phase_3_2_boss_hp_ = raid_in_game_vo.Arg(TWO_LIVES_HP);
    raid_in_game_vo.game_over_time_index =
        TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(TWO_LIVES_TIME);
    if (raid_in_game_vo.IsOwnTurn()) RaidSyncP3VO::MakeBossClone(clone_set);
    Hear(EVENT_DEFINE::L1_P3_CLONE_BOSS_DEAD, Bind<&RaidSyncStateP32::MakeBoss>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP, Bind<&RaidSyncStateP32::Update_3_2_BossHP>(this));
    Hear(EVENT_DEFINE::RAID_PHASE_3_2_BOSS_DEAD, Bind<&RaidSyncStateP32::RaidPhase_3_2_BossDead>(this));
}

void RaidSyncStateP32::Show() const {
    const int32_t room = raid_in_game_vo.make_enemy_room_index;
    RaidSyncCloneState::Show();
    game::Show(EVENT_DEFINE::RAID_UPDATE_DAMAGE_BOSS_SHOW, raid_in_game_vo.damage_boss_dict);
    game::Show(EVENT_DEFINE::L1_P3_CREATE_BOSS, phase_3_2_boss_hp_);
    ShowHealth();
    if (is_boss_there_) {
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_MAKE_BOSS, room);
        return;
    }
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_2_INDEX_CHANGE, room);
    ShowClones();
    if (is_first_life_) game::Show(EVENT_DEFINE::RAID_PHASE_THREE_DAMGE_RESULT, room);
}

void RaidSyncStateP32::ShowHealth() const {
    game::Show(EVENT_DEFINE::L1_P3_UPDATE_DRAGON_BOSS_HP, raid_in_game_vo.dragons[0], phase_3_2_boss_hp_);
}

void RaidSyncStateP32::Update() {
    if (raid_in_game_vo.LoseByTime()) game::Show(EVENT_DEFINE::RAID_PHASE_THREE_GAME_OVER);
    if (std::exchange(need_update_make_boss_, false)) {
        raid_in_game_vo.PassTurn();
        raid_in_game_vo.clones.Clear();
        is_boss_there_ = true;
        if (raid_in_game_vo.IsOwnTurn())
            RaidGameDataInBattleManager::Instance().MakePhase_3_2_Boss(clone_set);
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_MAKE_BOSS, raid_in_game_vo.make_enemy_room_index);
    }
    RaidSyncCloneState::Update();
}

// What the room reports is left of this life. Without a boss it's a late copy.
void RaidSyncStateP32::Update_3_2_BossHP(int32_t, const BigInt& reported) {
    if (is_boss_there_) LowerHealth(is_first_life_ ? reported + phase_3_2_boss_hp_ / 2 : reported);
}

void RaidSyncStateP32::LowerHealth(const BigInt& left) {
    BigInt& hp = raid_in_game_vo.dragons[0];
    if (left >= hp) return;
    hp = left;
    ShowHealth();
}

void RaidSyncStateP32::RaidPhase_3_2_BossDead(int32_t) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    is_boss_there_ = false;
    if (std::exchange(is_first_life_, false)) {
        EndFirstLife(now);
    } else {
        EndSecondLife(now);
    }
}

void RaidSyncStateP32::EndFirstLife(int32_t now) {
    constexpr int32_t recovers = 90;  // frames
    raid_in_game_vo.game_over_time_index = now + recovers + raid_in_game_vo.IntArg(TWO_LIVES_TIME);
    LowerHealth(phase_3_2_boss_hp_ / 2);
    DelayFrameManager::Instance().AddAction(now + recovers, [&raid = raid_in_game_vo] {
        if (raid.IsOwnTurn()) RaidSyncP3VO::MakeBossClone(clone_set);
    });
    game::Show(EVENT_DEFINE::RAID_UPDATE_TIME_OVER_TIME_INDEX, raid_in_game_vo.game_over_time_index.Get());
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_2_INDEX_CHANGE, raid_in_game_vo.make_enemy_room_index);
}

void RaidSyncStateP32::EndSecondLife(int32_t now) {
    constexpr int32_t leaves = 60;  // frames
    LowerHealth(0);
    const int32_t next = raid_in_game_vo.make_enemy_room_index, begins = now + raid_in_game_vo.IntArg(REST);
    DelayFrameManager::Instance().AddAction(
        now + leaves, [next] { game::Show(EVENT_DEFINE::RAID_PHASE_THREE_3_INDEX_CHANGE_TIP, next); });
    raid_in_game_vo.SetState(RaidSyncP3VO::STATE_RAID_P_3_IDLE, {begins});
    DelayFrameManager::Instance().AddAction(begins,
                                            [&raid = raid_in_game_vo, next] { raid.ChangeNextPhase(next); });
}

}  // namespace game
