#include "battle/raid/raid_clone_state.h"

#include <utility>

#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_waves.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

namespace {

constexpr int32_t report_interval = 5;  // frames

}  // namespace

void RaidCloneState::InitWith(const tolvi::StateData& data) {
    phase_3_index = data.Get<int32_t>(0);
    player_count = data.Get<int32_t>(1);
}

void RaidCloneState::OnEnter() {
    Hear(EVENT_DEFINE::ADD_PHASE_3_BOSS_CLONE, engine::Bind<&RaidCloneState::AddClone>(this));
    Hear(EVENT_DEFINE::RAID_CLONE_BOSS_DEAD, engine::Bind<&RaidCloneState::CloneBossDead>(this));
    MakeClones();
}

void RaidCloneState::MakeClones() {
    RaidMakeEnemyManager::Instance().MakeBossClone(CloneSet(), player_count);
}

void RaidCloneState::AddClone(int32_t smid, const engine::BigInt& total_hp, int32_t owner, int32_t seat) {
    const engine::BigInt shield = ShieldOfNew();
    phase_3_boss_clone_hp_[smid] = {.smid = smid,
                                    .session_id = owner,
                                    .room_index = raid_in_game_vo.room_index(),
                                    .current_hp = total_hp,
                                    .total_hp = total_hp,
                                    .pos_index = seat,
                                    .init_shield = shield,
                                    .current_shield = shield};
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (next_announcement_ == -1) next_announcement_ = now + 1;
    if (next_report_ == -1) next_report_ = now + report_interval;
}

void RaidCloneState::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (now >= next_announcement_) AnnounceNew();
    if (next_report_ == -1 || now < next_report_) return;
    next_report_ = now + report_interval;
    for (const auto& [smid, clone] : phase_3_boss_clone_hp_) {
        const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
        if (health) TellHealth(smid, *health);
    }
}

void RaidCloneState::AnnounceNew() {
    if (std::exchange(next_announcement_, -1) == -1) return;
    for (const auto& [smid, clone] : phase_3_boss_clone_hp_) Announce(clone);
}

void RaidCloneState::Announce(const P3EnemyVO& clone) const {
    SendRaidSync(SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP,
                 {clone.smid, clone.session_id, clone.pos_index, clone.total_hp});
}

void RaidCloneState::TellHealth(int32_t smid, const HpComponentData& health) const {
    SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP, {smid, health.hp.Get()});
}

void RaidCloneState::CloneBossDead(int32_t smid) {
    if (!phase_3_boss_clone_hp_.contains(smid)) return;  // of an earlier wave
    // The others count the deaths of those that they know, and go on when all of these have fallen.
    AnnounceNew();
    const auto gone = phase_3_boss_clone_hp_.extract(smid);
    CloneDead(gone.mapped());
    if (phase_3_boss_clone_hp_.empty()) AllDead();
}

void RaidCloneState::CloneDead(const P3EnemyVO& clone) {
    SendRaidSync(SyncMeaasgeType::Clone_Boss_Dead, {clone.smid});
}

void RaidCloneState::AllDead() {
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

bool RaidCloneState::KillClones() {
    const Clones living = phase_3_boss_clone_hp_;
    for (const auto& [smid, clone] : living) EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    return !living.empty();
}

void RaidCloneState::OnExit() {
    phase_3_boss_clone_hp_.clear();
    next_announcement_ = next_report_ = -1;
    player_count = 0;
}

void RaidCloneState::AddTo(StateDigest& digest) const {
    digest.AddAll(phase_3_index, player_count, next_announcement_, next_report_);
    for (const auto& [smid, clone] : phase_3_boss_clone_hp_) {
        digest.AddAll(smid, clone.session_id, clone.pos_index, clone.total_hp, clone.init_shield);
    }
}

}  // namespace game
