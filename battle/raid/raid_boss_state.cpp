#include "battle/raid/raid_boss_state.h"

#include <algorithm>

#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_message.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

using engine::BigInt;

namespace {

constexpr int32_t check_interval = 5;  // frames

// What a unit has lost; nothing once it is gone.
BigInt DamageTo(int32_t smid) {
    const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
    return health ? std::max<BigInt>(health->total_hp.Get() - health->hp.Get(), 0) : BigInt(0);
}

}  // namespace

void RaidBossState::OnEnter() {
    next_check_ = -1;
    is_dead_ = false;
    Hear(EVENT_DEFINE::ADD_PHASE_3_BOSS, engine::Bind<&RaidBossState::AddBoss>(this));
    MakeBoss();
    exit_time_index_ = time_limit == never ? never : TimeUtils::GetCurrentTimeIndex() + time_limit;
}

void RaidBossState::AddBoss(int32_t smid, int32_t, const BigInt&, int32_t) {
    phase_3_boss_.push_back(smid);
    if (next_check_ == -1) next_check_ = TimeUtils::GetCurrentTimeIndex() + check_interval;
}

void RaidBossState::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const bool is_over = now >= exit_time_index_;
    if (next_check_ != -1 && (is_over || now >= next_check_)) CheckHealth();
    if (!is_over) return;
    exit_time_index_ = never;
    if (!is_dead_) TimeIsOver();
}

void RaidBossState::CheckHealth() {
    if (is_dead_) return;
    next_check_ = TimeUtils::GetCurrentTimeIndex() + check_interval;
    BigInt damage = 0;
    for (const int32_t smid : phase_3_boss_) damage += DamageTo(smid);
    const BigInt left = std::max<BigInt>(boss_hp - damage, 0);
    is_dead_ = left == 0;
    if (!is_dead_ || TellsLastHealth()) SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_HP, {left});
    if (is_dead_) BossDead();
}

void RaidBossState::BossDead() {
    SendRaidSync(SyncMeaasgeType::Phase_3_Boss_Dead, {0});
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

void RaidBossState::TimeIsOver() {
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

void RaidBossState::OnExit() {
    for (const int32_t smid : phase_3_boss_) EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    phase_3_boss_.clear();
    time_limit = exit_time_index_ = never;
}

void RaidBossState::AddTo(StateDigest& digest) const {
    digest.AddAll(boss_hp, next_check_, exit_time_index_, is_dead_);
    digest.AddList(phase_3_boss_);
}

}  // namespace game
