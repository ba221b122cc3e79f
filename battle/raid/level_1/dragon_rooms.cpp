/*
 * Fights the own room's part of the steps: the clones, one life of the first dragon, and the
 * twins. For the twins, OnEnter takes their health from p3SwitchStateVO_ and asks for their units,
 * which AddSync_3_Boss records. Update then reads the units at intervals, sums their losses by
 * dragon, and sends health and deaths to the other rooms. When the turn is over, it sends the
 * health that is left and goes idle, and OnExit removes the units.
 */
#include "battle/raid/level_1/dragon_rooms.h"

#include <algorithm>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/level_1/dragon_hunt.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"

namespace game {

using engine::BigInt;
using engine::Bind;

namespace {

constexpr int32_t report_interval = 5;  // frames

}  // namespace

// ---- Clones

// All of them together count.
void RaidStateP3BossClone::CloneDead(const P3EnemyVO& clone) {
    engine::LogInfo("CloneBossDead === ", clone.smid);
}

void RaidStateP3BossClone::AllDead() {
    SendRaidSync(SyncMeaasgeType::Clone_Boss_Dead);
    RaidCloneState::AllDead();
}

// ---- One life

void RaidStateP32Boss::MakeBoss() {
    // The argument is for both lives, so 9000 gives this one 4500.
    boss_hp = raid_in_game_vo.Arg(TWO_LIVES_HP) / 2;
    RaidMakeEnemyManager::Instance().MakePhase_3_Boss(phase_3_index_);
}

// ---- Two dragons

BigInt RaidStateP33Boss::P3DragonVO::current_hp() const {
    // Several units can share one dragon's health, and their losses together can exceed it: with
    // 1000, losses of 600 and 700 give 0, not -300.
    return std::max<BigInt>(total_hp - under_attack_damage, 0);
}

void RaidStateP33Boss::OnEnter() {
    dragons_ = {};
    dragons_[0].total_hp = p3SwitchStateVO_.boss_hp_0;
    dragons_[1].total_hp = p3SwitchStateVO_.boss_hp_1;
    // A dragon who comes with 0 has died before. Marked here, he isn't passed to Kill, and his
    // death isn't sent again.
    for (P3DragonVO& dragon : dragons_) dragon.is_dead = dragon.total_hp == 0;
    // Each is 1 for a living dragon and 0 for a dead one, and fills two places: with dragon 0
    // dead, the list is {0, 0, 1, 1}.
    const int32_t first = dragons_[0].is_dead ? 0 : 1, second = dragons_[1].is_dead ? 0 : 1;
    RaidMakeEnemyManager::Instance().MakePhase_3_Boss(
        p3SwitchStateVO_.phase_3_index, {first, first, second, second}, p3SwitchStateVO_.debuff);
    Hear(EVENT_DEFINE::ADD_PHASE_3_BOSS, Bind<&RaidStateP33Boss::AddSync_3_Boss>(this));
    Hear(EVENT_DEFINE::ADD_DEBUFF, Bind<&RaidStateP33Boss::AddDebuffToBoss>(this));
}

void RaidStateP33Boss::OnExit() {
    for (const auto& [smid, unit] : phase_3_boss_hp_) EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    phase_3_boss_hp_.clear();
    next_sync_phase_3_boss_hp_time_ = -1;
}

void RaidStateP33Boss::AddTo(StateDigest& digest) const {
    digest.AddAll(next_sync_phase_3_boss_hp_time_, p3SwitchStateVO_.next_change_boss_room_index_time_index);
    for (const P3DragonVO& dragon : dragons_) {
        digest.AddAll(dragon.total_hp, dragon.under_attack_damage, dragon.is_dead);
    }
    for (const auto& [smid, unit] : phase_3_boss_hp_) {
        digest.AddAll(smid, unit.pos_index, unit.current_hp, unit.total_hp, unit.is_dead);
    }
}

void RaidStateP33Boss::AddSync_3_Boss(int32_t smid, int32_t owner, const BigInt& total_hp, int32_t group) {
    phase_3_boss_hp_[smid] = {.smid = smid,
                              .session_id = owner,
                              .room_index = raid_in_game_vo.room_index(),
                              .current_hp = total_hp,
                              .total_hp = total_hp,
                              .pos_index = group};
    // The first unit starts the clock: if it comes at frame 100, health is first read at 105.
    // Until then nothing is reported, and later units don't move the time.
    if (next_sync_phase_3_boss_hp_time_ == -1)
        next_sync_phase_3_boss_hp_time_ = TimeUtils::GetCurrentTimeIndex() + report_interval;
}

void RaidStateP33Boss::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // Health comes before the turn: if both are due in one frame, the values handed on are the
    // ones just read.
    CheckPhase_3_BossHP(now);
    CheckChangePhase_3_3_BossRoomIndex(now);
}

void RaidStateP33Boss::CheckPhase_3_BossHP(int32_t now) {
    if (next_sync_phase_3_boss_hp_time_ == -1 || now < next_sync_phase_3_boss_hp_time_) return;
    next_sync_phase_3_boss_hp_time_ = now + report_interval;
    // Losses are counted anew from total_hp at each reading. Without this, a unit read at 900 and
    // then at 850 of 1000 would count as 250 lost instead of 150.
    for (P3DragonVO& dragon : dragons_) dragon.under_attack_damage = 0;
    for (auto& [smid, unit] : phase_3_boss_hp_) {
        // One that is gone has lost what it had lost.
        if (const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid))
            unit.current_hp = health->hp.Get();
        dragons_[DragonOf(unit)].under_attack_damage += std::max<BigInt>(unit.total_hp - unit.current_hp, 0);
    }
    for (size_t i = 0; i < dragons_.size(); ++i) {
        if (dragons_[i].current_hp() == 0 && !dragons_[i].is_dead) Kill(i);
    }
    const BigInt left[] = {dragons_[0].current_hp(), dragons_[1].current_hp()};
    if (left[0] == 0 && left[1] == 0) raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
    SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_HP, {left[0], left[1]});
}

// The dragon's other units may still have health of their own, so they have to fall with him. The
// flags keep a unit from being killed here twice.
void RaidStateP33Boss::Kill(size_t dragon) {
    dragons_[dragon].is_dead = true;
    for (auto& [smid, unit] : phase_3_boss_hp_) {
        if (DragonOf(unit) != dragon || unit.is_dead) continue;
        unit.is_dead = true;
        EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    }
    SendRaidSync(SyncMeaasgeType::Phase_3_Boss_Dead, {static_cast<int32_t>(dragon)});
}

void RaidStateP33Boss::CheckChangePhase_3_3_BossRoomIndex(int32_t now) {
    int32_t& next = p3SwitchStateVO_.next_change_boss_room_index_time_index;
    if (now < next) return;
    // The time is used up, so the turn is passed on once.
    next = RaidSyncP3VO::never;
    // A dead dragon goes as 0, the value by which OnEnter knows a dead one.
    SendRaidSync(SyncMeaasgeType::Change_Phase_3_3_Boss_Room_Index,
                 {dragons_[0].current_hp(), dragons_[1].current_hp()});
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

void RaidStateP33Boss::AddDebuffToBoss(int32_t type_0, int32_t value_0, int32_t type_1, int32_t value_1) {
    for (const auto& [smid, unit] : phase_3_boss_hp_) {
        for (const auto& [type, value] : {std::pair(type_0, value_0), std::pair(type_1, value_1)}) {
            BuffManagerV2::Instance().AddBuff({.source = smid,
                                               .target = smid,
                                               .ppline_id = -1,
                                               .type = static_cast<TriggerBuffType>(type),
                                               .BuffValue = value});
        }
    }
    // The buffs sit on units that OnExit kills, so the other rooms have to learn of them by
    // message. It is sent once, not for each unit.
    SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_Buff, {type_0, value_0, type_1, value_1});
}

}  // namespace game
