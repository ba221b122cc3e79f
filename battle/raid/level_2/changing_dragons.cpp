#include <algorithm>
#include <utility>

#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_2/dragons.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_waves.h"

namespace game {

using engine::BigInt;

// ---- what both steps have

void DragonFight::EnterRoom() const {
    const auto room = static_cast<size_t>(raid_in_game_vo.room_index());
    if (room >= current_phase_3_boss_hp_.size() || current_phase_3_boss_hp_[room] <= 0) return;
    const int32_t color = raid_in_game_vo.OwnDragon(changes_);
    MakeBoss(color, current_phase_3_boss_hp_[room]);
    game::Show(EVENT_DEFINE::RAID_L2_P3_DRAGON_CHAGNE_STATE, color, static_cast<int32_t>(DragonState::ENTRY));
}

void DragonFight::ChangeDragonIn(int32_t frames) {
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + frames,
                                            engine::Bind<&DragonFight::ChangeDragon>(this));
}

// The step may be over by then.
void DragonFight::ChangeDragon() {
    if (current_phase_3_boss_hp_.size() < 2) return;
    std::swap(current_phase_3_boss_hp_[0], current_phase_3_boss_hp_[1]);
    ++changes_;
    EnterRoom();
    ShowDragons();
}

bool DragonFight::AllDead() const {
    return std::ranges::all_of(current_phase_3_boss_hp_, [](const BigInt& hp) { return hp <= 0; });
}

bool DragonFight::IsTooLate(int32_t now) {
    if (game_over_time_index_ == no_frame || game_over_time_index_ >= now) return false;
    game_over_time_index_ = no_frame;
    return true;
}

void DragonFight::OnExit() {
    changes_ = game_over_time_index_ = change_dragon_time_index_ = no_frame;
    current_phase_3_boss_hp_.clear();
}

void DragonFight::AddTo(StateDigest& digest) const {
    digest.AddAll(changes_, game_over_time_index_, change_dragon_time_index_);
    for (const BigInt& hp : current_phase_3_boss_hp_) digest.Add(hp);
}

// ---- clones, and dragons who change rooms

void RaidSyncStateL2P32::OnEnter() {
    constexpr int32_t clone_set = 1;
    RaidSyncL2P3VO& all = raid_in_game_vo;
    all.PrepareColors(changes_);
    all.clones.Clear();
    game_over_time_index_ = TimeUtils::GetCurrentTimeIndex() + all.IntArg(DragonArguments::clones_length);
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    RaidGameDataInBattleManager::Instance().MakeBossClone(clone_set,
                                                          players ? players->GetInGamePlayerCount() : 0);
    using namespace EVENT_DEFINE;
    Hear(RAID_ADD_PHASE_3_BOSS_CLONE_HP, engine::Bind<&RaidSyncStateL2P32::AddCloneBoss>(this));
    Hear(RAID_UPDATE_PHASE_3_BOSS_CLONE_HP, engine::Bind<&RaidSyncStateL2P32::UpdateCloneBossHP>(this));
    Hear(CLONE_BOSS_DEAD, engine::Bind<&RaidSyncStateL2P32::CloneBossDead>(this));
    Hear(RAID_UPDATE_PHASE_3_BOSS_HP, engine::Bind<&RaidSyncStateL2P32::Update_3_2_BossHP>(this));
    Hear(RAID_PHASE_3_2_BOSS_DEAD, engine::Bind<&RaidSyncStateL2P32::RaidPhase_3_2_BossDead>(this));
}

void RaidSyncStateL2P32::OnExit() {
    DragonFight::OnExit();
    raid_in_game_vo.clones.Clear();
    kill_clone_boss_smids_.clear();
    change_state_time_index_ = no_frame;
}

void RaidSyncStateL2P32::AddTo(StateDigest& digest) const {
    DragonFight::AddTo(digest);
    digest.Add(change_state_time_index_);
    for (const auto& [room, smid] : kill_clone_boss_smids_) digest.AddAll(room, smid);
}

void RaidSyncStateL2P32::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (change_state_time_index_ != no_frame && now >= change_state_time_index_) EndStep(now);
    if (IsTooLate(now)) {
        RaidGameDataInBattleManager::Instance().SetTimeUp();
        RaidGameDataInBattleManager::Instance().Gameover(false);
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_GAME_OVER);
    }
    if (current_phase_3_boss_hp_.empty() && HaveClonesFallen()) MakeDragons(now);
    if (change_dragon_time_index_ != no_frame && change_dragon_time_index_ < now) {
        constexpr int32_t flight = 30;  // frames
        change_dragon_time_index_ = now + raid_in_game_vo.IntArg(DragonArguments::change_interval) + flight;
        ChangeDragonIn(flight);
    }
    if (raid_in_game_vo.clones.TakeChange()) ShowClones();
}

void RaidSyncStateL2P32::AddCloneBoss(int32_t, const P3EnemyVO& clone) {
    raid_in_game_vo.clones.Add(clone);
}
void RaidSyncStateL2P32::UpdateCloneBossHP(int32_t room, int32_t smid, const BigInt& hp) {
    raid_in_game_vo.clones.Lower(room, smid, hp);
}
void RaidSyncStateL2P32::CloneBossDead(int32_t room, int32_t smid) {
    raid_in_game_vo.clones.Lower(room, smid, 0);
    kill_clone_boss_smids_.emplace(room, smid);
    raid_in_game_vo.GiveColor(room, smid);
}

// Each player has one, of which his room may be slow to tell. Whoever left before it came has none.
bool RaidSyncStateL2P32::HaveClonesFallen() const {
    if (kill_clone_boss_smids_.empty()) return false;
    const std::vector<P3EnemyVO> known = raid_in_game_vo.clones.All();
    const auto has_one = [&](int32_t session_id) {
        return std::ranges::count(known, session_id, &P3EnemyVO::session_id) > 0;
    };
    return kill_clone_boss_smids_.size() >= known.size() &&
           std::ranges::all_of(raid_in_game_vo.players.GetReadOnlyArray(), has_one);
}

void RaidSyncStateL2P32::MakeDragons(int32_t now) {
    const RaidRoom& room = raid_in_game_vo.Room();
    const BigInt hp = raid_in_game_vo.Arg(DragonArguments::hp);
    kill_clone_boss_smids_.clear();
    raid_in_game_vo.clones.Clear();
    for (int32_t i = 0; i < room.RoomCount(); ++i)
        current_phase_3_boss_hp_.push_back(room.IsLive(i) ? hp : 0);
    game_over_time_index_ = now + raid_in_game_vo.IntArg(DragonArguments::fight_length);
    change_dragon_time_index_ = now + raid_in_game_vo.IntArg(DragonArguments::change_interval);
    EnterRoom();
    Show();
}

void RaidSyncStateL2P32::MakeBoss(int32_t color, const BigInt& hp) const {
    RaidGameDataInBattleManager::Instance().MakeL2P32Boss(color, hp);
}

void RaidSyncStateL2P32::Update_3_2_BossHP(int32_t room, const BigInt& hp) {
    const auto place = static_cast<size_t>(room);
    if (place >= current_phase_3_boss_hp_.size() || hp >= current_phase_3_boss_hp_[place]) return;
    current_phase_3_boss_hp_[place] = std::max<BigInt>(hp, 0);
    game::Show(EVENT_DEFINE::L2_P3_UPDATE_DRAGON_BOSS_HP, room, current_phase_3_boss_hp_[place],
               BigInt(raid_in_game_vo.Arg(DragonArguments::hp)));
}

void RaidSyncStateL2P32::RaidPhase_3_2_BossDead(int32_t room) {
    constexpr int32_t falling = 30;  // frames
    Update_3_2_BossHP(room, 0);
    if (!current_phase_3_boss_hp_.empty() && AllDead())
        change_state_time_index_ = TimeUtils::GetCurrentTimeIndex() + falling;
}

// After a while the next one begins. The dragons count their changes from the end of this one.
void RaidSyncStateL2P32::EndStep(int32_t now) {
    const int32_t changes = std::exchange(change_state_time_index_, no_frame);
    const int32_t next = now + raid_in_game_vo.IntArg(DragonArguments::pause);
    game::Show(EVENT_DEFINE::RAID_L2_P3_DRAGON_CHAGNE_STATE, raid_in_game_vo.OwnDragon(changes_),
               static_cast<int32_t>(DragonState::LEAVE));
    raid_in_game_vo.SetState(RaidSyncBasicVO::STATE_RAID_P_3_IDLE, {next});
    DelayFrameManager::Instance().AddAction(
        next, [all = engine::Ref(raid_in_game_vo), changes] { all->ChangeNextPhase(changes); });
}

void RaidSyncStateL2P32::Show() const {
    game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, raid_in_game_vo.phase_3_index());
    game::Show(EVENT_DEFINE::RAID_UPDATE_TIME_OVER_TIME_INDEX, game_over_time_index_);
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE);
    ShowClones();
    if (current_phase_3_boss_hp_.empty()) return;
    for (int32_t room = 0; room < raid_in_game_vo.Room().RoomCount(); ++room) {
        game::Show(EVENT_DEFINE::L2_P3_CREATE_BOSS, room, BigInt(raid_in_game_vo.Arg(DragonArguments::hp)));
    }
    ShowDragons();
}

void RaidSyncStateL2P32::ShowClones() const {
    for (const P3EnemyVO& clone : raid_in_game_vo.clones.All()) {
        game::Show(EVENT_DEFINE::RAID_UPDATE_ELITE_ENEMY_HP, clone.room_index, clone.smid, clone.current_hp,
                   clone.total_hp);
    }
}

void RaidSyncStateL2P32::ShowDragons() const {
    game::Show(EVENT_DEFINE::RAID_L2_P3_SET_DRAGON_ICON_STATE, raid_in_game_vo.OwnDragon(changes_));
    int32_t room = 0;
    for (const BigInt& hp : current_phase_3_boss_hp_) {
        game::Show(EVENT_DEFINE::L2_P3_UPDATE_DRAGON_BOSS_HP, room++, hp,
                   BigInt(raid_in_game_vo.Arg(DragonArguments::hp)));
    }
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_MAKE_BOSS, changes_);
    game::Show(EVENT_DEFINE::RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX, change_dragon_time_index_);
}

// ---- in a room

void RaidStateL2P32Boss::InitWith(const tolvi::StateData& data) {
    color_ = data.Get<int32_t>(0);
    boss_hp = data.Get<BigInt>(1);
    time_limit = raid_in_game_vo.IntArg(DragonArguments::change_interval);
}

void RaidStateL2P32Boss::MakeBoss() {
    RaidMakeEnemyManager::Instance().MakePhase_3_Boss(color_, {1});
}

void RaidStateL2P32Boss::OnExit() {
    RaidBossState::OnExit();
    game::Show(EVENT_DEFINE::RAID_L2_P3_DRAGON_CHAGNE_STATE, color_,
               static_cast<int32_t>(DragonState::LEAVE));
}

}  // namespace game
