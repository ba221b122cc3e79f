#include <algorithm>
#include <utility>

#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/level_1/dragon_hunt.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"

// Two dragons are in all rooms but one, where their clones are; that one changes by the clock. What players
// have bought against the dragons stays with them if the clones have fallen by then.
namespace game {

using engine::BigInt;
using engine::Bind;

namespace {

constexpr int32_t set = 2;  // of clones and bosses

}  // namespace

void RaidSyncStateP33::OnEnter() {
    RaidSyncCloneState::OnEnter();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    raid_in_game_vo.dragons.fill(raid_in_game_vo.Arg(TWIN_HP));
    raid_in_game_vo.game_over_time_index = now + raid_in_game_vo.IntArg(TWINS_TIME);
    next_change_boss_room_index_time_index_ = now + raid_in_game_vo.IntArg(TURN);
    phase_3_boss_buff_list_.clear();
    MakeEnemies();
    Hear(EVENT_DEFINE::L1_P3_CLONE_BOSS_DEAD, Bind<&RaidSyncStateP33::AllBossCloneDead>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP, Bind<&RaidSyncStateP33::UpdateBossHP>(this));
    Hear(EVENT_DEFINE::RAID_PHASE_3_2_BOSS_DEAD, Bind<&RaidSyncStateP33::RaidPhase_3_3_BossDead>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_BUFF, Bind<&RaidSyncStateP33::UpdateBuff>(this));
    Hear(EVENT_DEFINE::RAID_CHANGE_PHASE_3_3_BOSS_ROOM_INDEX,
         Bind<&RaidSyncStateP33::ChangePhase_3_3_BossRoomIndex>(this));
}

void RaidSyncStateP33::OnExit() {
    RaidSyncCloneState::OnExit();
    raid_in_game_vo.are_twins_here = false;
    next_change_boss_room_index_time_index_ = RaidSyncP3VO::never;
    phase_3_boss_buff_list_.clear();
}

void RaidSyncStateP33::AddTo(StateDigest& digest) const {
    digest.Add(next_change_boss_room_index_time_index_);
    for (const auto& [type, value] : phase_3_boss_buff_list_) digest.AddAll(type, value);
}

void RaidSyncStateP33::MakeEnemies() const {
    raid_in_game_vo.are_twins_here = !raid_in_game_vo.IsOwnTurn();
    if (raid_in_game_vo.IsOwnTurn()) return RaidSyncP3VO::MakeBossClone(set);
    RaidGameDataInBattleManager::Instance().MakePhase_3_3_Boss(
        {.phase_3_index = set,
         .debuff = phase_3_boss_buff_list_,
         .boss_hp_0 = raid_in_game_vo.dragons[0],
         .boss_hp_1 = raid_in_game_vo.dragons[1],
         .next_change_boss_room_index_time_index = next_change_boss_room_index_time_index_});
}

// ---- What is seen

void RaidSyncStateP33::Show() const {
    RaidSyncCloneState::Show();
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_3_CREATE_BOSS, BigInt(raid_in_game_vo.Arg(TWIN_HP)));
    ShowHealth(0);
    ShowHealth(1);
    ShowTurn();
    ShowClones();
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_DRAGON_ENTRY, raid_in_game_vo.IsOwnTurn() ? 1 : 0);
    ShowDragons();
    game::Show(EVENT_DEFINE::RAID_PHASE_UPDATE_DEBUFF, phase_3_boss_buff_list_);
}

void RaidSyncStateP33::ShowTurn() const {
    game::Show(EVENT_DEFINE::RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX,
               next_change_boss_room_index_time_index_);
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_3_INDEX_CHANGE, raid_in_game_vo.make_enemy_room_index);
}

void RaidSyncStateP33::ShowHealth(size_t dragon) const {
    const BigInt total = raid_in_game_vo.Arg(TWIN_HP);
    if (dragon == 0) {
        game::Show(EVENT_DEFINE::L1_P3_UPDATE_DRAGON_BOSS_HP, raid_in_game_vo.dragons[0], total);
    } else {
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_UPDATE_BOSS_2_HP, raid_in_game_vo.dragons[1], total);
    }
}

// Dragons that have fallen don't come.
void RaidSyncStateP33::ShowDragons() const {
    constexpr int32_t comes = 0, falls = 1;
    for (int32_t i = 0; i < 2; ++i) {
        const bool is_dead = raid_in_game_vo.dragons[static_cast<size_t>(i)] <= 0;
        if (is_dead || !raid_in_game_vo.IsOwnTurn())
            game::Show(EVENT_DEFINE::RAID_PHASE_THREE_3_DRAGON_CHAGNE_STATE, i, is_dead ? falls : comes);
    }
}

// ---- What happens

void RaidSyncStateP33::Update() {
    if (raid_in_game_vo.LoseByTime() && raid_in_game_vo.IsOwnTurn())
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT);
    RaidSyncCloneState::Update();
}

void RaidSyncStateP33::UpdateBossHP(int32_t dragon, const BigInt& hp) {
    const auto place = static_cast<size_t>(dragon);
    if (place >= raid_in_game_vo.dragons.size() || hp >= raid_in_game_vo.dragons[place]) return;
    raid_in_game_vo.dragons[place] = hp;
    ShowHealth(place);
}

void RaidSyncStateP33::RaidPhase_3_3_BossDead(int32_t dragon) {
    constexpr int32_t falls = 1;
    UpdateBossHP(dragon, 0);
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_3_DRAGON_CHAGNE_STATE, dragon == 0 ? 0 : 1, falls);
    if (!std::ranges::all_of(raid_in_game_vo.dragons, [](const BigInt& hp) { return hp <= 0; })) return;
    raid_in_game_vo.SetState(RaidSyncP3VO::STATE_RAID_P_3_IDLE);
    raid_in_game_vo.ChangeNextPhase(raid_in_game_vo.make_enemy_room_index);
}

void RaidSyncStateP33::AllBossCloneDead() {
    for (const P3EnemyVO& clone : raid_in_game_vo.clones.All())
        raid_in_game_vo.clones.Lower(clone.room_index, clone.smid, 0);
}

void RaidSyncStateP33::UpdateBuff(int32_t type_0, int32_t value_0, int32_t type_1, int32_t value_1) {
    phase_3_boss_buff_list_[type_0] += value_0;
    phase_3_boss_buff_list_[type_1] += value_1;
    game::Show(EVENT_DEFINE::RAID_PHASE_UPDATE_DEBUFF, phase_3_boss_buff_list_);
}

void RaidSyncStateP33::ChangePhase_3_3_BossRoomIndex(const BigInt& hp_0, const BigInt& hp_1) {
    next_change_boss_room_index_time_index_ = TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(TURN);
    if (raid_in_game_vo.clones.AnyLives()) {
        phase_3_boss_buff_list_.clear();
        game::Show(EVENT_DEFINE::RAID_PHASE_UPDATE_DEBUFF, phase_3_boss_buff_list_);
    }
    raid_in_game_vo.clones.Clear();
    raid_in_game_vo.dragons = {hp_0, hp_1};
    raid_in_game_vo.PassTurn();
    MakeEnemies();
    constexpr int32_t is_here = 1;
    if (raid_in_game_vo.IsOwnTurn()) game::Show(EVENT_DEFINE::RAID_PHASE_THREE_DRAGON_ENTRY, is_here);
    ShowDragons();
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_CHANGE_MAKE_BOSS);
    ShowTurn();
}

}  // namespace game
