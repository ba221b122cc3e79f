/*
 * Runs a fight shared by all rooms in which the king and waves of clones take turns. The VO for
 * all rooms holds the common health, the clones and a round counter, while the VO of one's own
 * room only makes the enemies of a round. Reports come in through the routes at the end as events;
 * their handlers lower the shared numbers and raise flags, and the next Update acts on these. The
 * counter's parity decides which reports count, so whatever starts a round has to raise it by one.
 */
#include <algorithm>
#include <set>
#include <utility>

#include "base/cell.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/raid_boss_state.h"
#include "battle/raid/raid_clone_state.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_waves.h"
#include "engine/core/log.h"

// The first phase of level 4. The king of dragons comes to all rooms at once, with several lives. What the
// room furthest ahead has left of one is his health everywhere; once it's gone, everybody's clone has to fall
// before he comes back.
namespace game {

namespace {

using engine::BigInt;
using engine::Bind;

// ---- the room's own fight

class RaidLevel4Phase1VO : public RaidBasicVO {
    void OnRegister() override;
};

class RaidStateL4P1Boss : public RaidBossState {
    using RaidBossState::RaidBossState;

    void InitWith(const tolvi::StateData& data) override {
        phase_3_index_ = data.Get<int32_t>(0);
        boss_hp = data.Get<BigInt>(1);
    }
    // Rounds of the king are odd, so halving counts his lives from 0: round 1 gives 0, round 3
    // gives 1, round 5 gives 2.
    void MakeBoss() override { RaidMakeEnemyManager::Instance().MakeL4P1Boss(phase_3_index_ / 2); }

    int32_t phase_3_index_ = 0;
};

class RaidStateL4P1BossClone : public RaidCloneState {
    using RaidCloneState::RaidCloneState;

    // Clone rounds are even, so the first wave, round 2, takes set 1 and round 4 takes set 2.
    int32_t CloneSet() const override { return phase_3_index / 2; }
};

void RaidLevel4Phase1VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateL4P1BossClone>(STATE_RAID_BOSS_CLONE);
    Register<RaidStateL4P1Boss>(STATE_RAID_L_4_P_1_BOSS);
}

// ---- all rooms

class RaidSyncL4P1VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidSyncBasicVO::Construct(room);
        SetState(STATE_RAID_L_4_P_1);
    }
    // A frame number, not the number of frames left; -1 while no limit is set.
    int32_t GetRemainedTimeIndex() const override { return game_over_time_index; }
    void AddTo(StateDigest& digest) const override {
        RaidSyncBasicVO::AddTo(digest);
        digest.AddAll(game_over_time_index, phase_index, current_boss_hp, expected_clone_count,
                      are_clones_there);
        // The set is walked by room and unit, whatever order the deaths were told in, so equal
        // kills add equal numbers.
        for (const auto& [room, smid] : kill_clone_boss_smids) digest.AddAll(room, smid);
        clones.AddTo(digest);
    }

    // Odd while a life of the king is fought, even while the clones behind it are; 0 before he comes.
    int32_t phase_index = 0;
    BigInt current_boss_hp = 0;                      // of all lives
    tolvi::Cell<int32_t> game_over_time_index = -1;  // frame
    CloneBoard clones;
    // A death that is told twice counts once. The room belongs to the key: unit 7 of room 0 and
    // unit 7 of room 1 are two kills.
    std::set<std::pair<int32_t, int32_t>> kill_clone_boss_smids;  // room, unit: of this wave
    // Kills that end the wave: the raid's player count, less those who quit without a clone.
    int32_t expected_clone_count = 0;
    bool are_clones_there = false;

  private:
    void OnRegister() override;
};

class RaidSyncStateL4P1 : public RaidStateOf<RaidSyncL4P1VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override;
    void Update() override;
    void Show() const override;
    void AddTo(StateDigest& digest) const override {
        // need_update_boss_hp_ is left out, as it only decides whether the health is shown again.
        digest.AddAll(make_boss_time_index_, need_update_make_boss_, need_update_make_boss_clone_);
    }

    void CheckTimeOver(int32_t now);
    void MakeBoss();
    void MakeClones();

    // What the rooms tell.
    void Update_3_2_BossHP(const BigInt& new_hp);
    void OnBossDead();
    void AddCloneBoss(int32_t, const P3EnemyVO& clone) { raid_in_game_vo.clones.Add(clone); }
    void UpdateCloneBossHP(int32_t room_index, int32_t smid, const BigInt& hp) {
        raid_in_game_vo.clones.Lower(room_index, smid, hp);
    }
    void CloneBossDead(int32_t room_index, int32_t smid);
    void PlayerQuit(int32_t session_id);
    void CheckClones();

    bool IsBossThere() const { return raid_in_game_vo.phase_index % 2 == 1; }
    void ShowKills() const;
    void ShowClones() const;

    BigInt BOSS_HP = 0;  // of one life
    int32_t MAX_PHASE = 0;
    int32_t make_boss_time_index_ = -1;  // frame; -1 once he has come
    // Handlers raise these three and Update takes them back, so several reports within a frame
    // lead to one action.
    bool need_update_boss_hp_ = false;
    bool need_update_make_boss_ = false;
    bool need_update_make_boss_clone_ = false;
};

void RaidSyncL4P1VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateL4P1>(STATE_RAID_L_4_P_1);
}

void RaidSyncStateL4P1::OnEnter() {
    // Taken as a frame number as it stands, whereas argument 1 is a length that Update adds to the
    // current frame.
    make_boss_time_index_ = raid_in_game_vo.IntArg(0);
    BOSS_HP = raid_in_game_vo.Arg(2);
    MAX_PHASE = raid_in_game_vo.IntArg(3);
    raid_in_game_vo.current_boss_hp = BOSS_HP * MAX_PHASE;
    Hear(EVENT_DEFINE::CLONE_BOSS_DEAD, Bind<&RaidSyncStateL4P1::CloneBossDead>(this));
    Hear(EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncStateL4P1::AddCloneBoss>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncStateL4P1::UpdateCloneBossHP>(this));
    Hear(EVENT_DEFINE::L4_P1_UPDATE_BOSS_HP, Bind<&RaidSyncStateL4P1::Update_3_2_BossHP>(this));
    Hear(EVENT_DEFINE::L4_BOSS_DEAD, Bind<&RaidSyncStateL4P1::OnBossDead>(this));
    Hear(EVENT_DEFINE::RAID_QUIT_GAME, Bind<&RaidSyncStateL4P1::PlayerQuit>(this));
}

void RaidSyncStateL4P1::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    CheckTimeOver(now);
    if (make_boss_time_index_ != -1 && now >= make_boss_time_index_) {
        make_boss_time_index_ = -1;
        need_update_make_boss_ = true;
        // Set once, with the first life. Later lives come through the flag alone, so the limit
        // covers the whole phase: if the king comes in frame 300 and argument 1 is 9000, time ends
        // at 9300.
        raid_in_game_vo.game_over_time_index = now + raid_in_game_vo.IntArg(1);
        // The namespace has to be spelled out, because the member Show hides the free function.
        game::Show(EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP, raid_in_game_vo.current_boss_hp);
        game::Show(EVENT_DEFINE::RAID_L4_P1_UPDATE_BOSS_STATE, true);
    }
    // CheckClones raises the first flag in an even round and OnBossDead the second in an odd one,
    // so a frame starts one round at most.
    if (std::exchange(need_update_make_boss_, false)) MakeBoss();
    if (std::exchange(need_update_make_boss_clone_, false)) MakeClones();
    if (std::exchange(need_update_boss_hp_, false))
        game::Show(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP, raid_in_game_vo.current_boss_hp);
    if (raid_in_game_vo.clones.TakeChange()) ShowClones();
}

void RaidSyncStateL4P1::CheckTimeOver(int32_t now) {
    tolvi::Cell<int32_t>& end = raid_in_game_vo.game_over_time_index;
    // The end frame still counts: with an end of 9300, frame 9300 passes and 9301 loses. Resetting
    // the end below keeps this from firing again in later frames.
    if (end == -1 || now <= end) return;
    engine::LogInfo("[L4P1] CheckTimeOver fired: game_over_time_index=", end.Get(), ", current=", now,
                    " -> Gameover(false)");
    end = -1;
    RaidGameDataInBattleManager::Instance().SetTimeUp();
    RaidGameDataInBattleManager::Instance().Gameover(false);
}

void RaidSyncStateL4P1::MakeBoss() {
    ++raid_in_game_vo.phase_index;
    RaidGameDataInBattleManager::Instance().MakeL4P1Boss(raid_in_game_vo.phase_index, BOSS_HP);
}

void RaidSyncStateL4P1::MakeClones() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    ++raid_in_game_vo.phase_index;
    raid_in_game_vo.expected_clone_count = raid_in_game_vo.players.Count();
    raid_in_game_vo.are_clones_there = true;
    // The kills are counted against the raid's own player list, while the number handed over here
    // comes from the player manager, or is 0 without one.
    RaidGameDataInBattleManager::Instance().MakeBossClone(raid_in_game_vo.phase_index,
                                                          players ? players->GetInGamePlayerCount() : 0);
    game::Show(EVENT_DEFINE::RAID_L4_P1_BOSS_STATE, true);
    ShowKills();
}

// The lives behind this one are untouched.
void RaidSyncStateL4P1::Update_3_2_BossHP(const BigInt& new_hp) {
    if (!IsBossThere()) return;
    // Full lives behind this one plus the rest of it: with 3 lives of 100 and 40 left, round 1
    // gives 100 * 2 + 40 = 240 and round 3 gives 140. A higher result than the known one comes
    // from a room that lags behind and is dropped.
    const BigInt left = BOSS_HP * (MAX_PHASE - 1 - raid_in_game_vo.phase_index / 2) + new_hp;
    if (left >= raid_in_game_vo.current_boss_hp) return;
    raid_in_game_vo.current_boss_hp = left;
    need_update_boss_hp_ = true;
}

// The first room that tells ends this life for all.
void RaidSyncStateL4P1::OnBossDead() {
    // Until the next Update the round is still odd, so the flag has to drop the same death told by
    // other rooms. After that the parity does it.
    if (!IsBossThere() || need_update_make_boss_clone_) return;
    // This empties the current life only: with 3 lives of 100, round 1 leaves 200 and clones
    // follow, while round 5 leaves 0 and the raid is won.
    Update_3_2_BossHP(0);
    if (raid_in_game_vo.current_boss_hp > 0) {
        need_update_make_boss_clone_ = true;
        return;
    }
    engine::LogInfo("[L4P1] OnBossDead: ALL BOSS HP ZERO -> Gameover(true)");
    RaidGameDataInBattleManager::Instance().Gameover(true);
    // The round turns even although no clones follow. IsBossThere is false from here on, so late
    // reports can't win the raid again.
    ++raid_in_game_vo.phase_index;
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPDATE_BOSS_STATE, false);
}

void RaidSyncStateL4P1::CloneBossDead(int32_t room_index, int32_t smid) {
    raid_in_game_vo.clones.Lower(room_index, smid, 0);
    raid_in_game_vo.kill_clone_boss_smids.emplace(room_index, smid);
    CheckClones();
    ShowKills();
}

// Whoever has left before his clone came has none, but was counted if the others heard of it later.
void RaidSyncStateL4P1::PlayerQuit(int32_t session_id) {
    const auto clones = raid_in_game_vo.clones.All();
    // A clone on the board still has to fall after its player has left. Without one, a kill fewer
    // is needed, which may end the wave at once: 2 of 3 becomes 2 of 2.
    if (!raid_in_game_vo.are_clones_there ||
        std::ranges::count(clones, session_id, &P3EnemyVO::session_id) > 0)
        return;
    --raid_in_game_vo.expected_clone_count;
    CheckClones();
    ShowKills();
}

void RaidSyncStateL4P1::CheckClones() {
    const auto killed = static_cast<int32_t>(raid_in_game_vo.kill_clone_boss_smids.size());
    // Without the first test, a call before the first wave would find 0 kills of 0 expected and
    // bring the king.
    if (!raid_in_game_vo.are_clones_there || killed < raid_in_game_vo.expected_clone_count) return;
    engine::LogInfo("[L4P1] All clones dead! Setting need_update_make_boss=true");
    raid_in_game_vo.kill_clone_boss_smids.clear();
    raid_in_game_vo.clones.Clear();
    raid_in_game_vo.are_clones_there = false;
    need_update_make_boss_ = true;
    game::Show(EVENT_DEFINE::RAID_L4_P1_BOSS_STATE, false);
}

void RaidSyncStateL4P1::ShowKills() const {
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPDATE_KILL_BOSS,
               static_cast<int32_t>(raid_in_game_vo.kill_clone_boss_smids.size()),
               raid_in_game_vo.expected_clone_count);
}

void RaidSyncStateL4P1::ShowClones() const {
    for (const P3EnemyVO& clone : raid_in_game_vo.clones.All()) {
        game::Show(EVENT_DEFINE::RAID_UPDATE_ELITE_ENEMY_HP, clone.room_index, clone.smid, clone.current_hp,
                   clone.total_hp);
    }
}

void RaidSyncStateL4P1::Show() const {
    if (raid_in_game_vo.phase_index == 0) return;
    // The bar is made with the full health of all lives and then brought down to what is left, so
    // these two keep their order.
    game::Show(EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP, BOSS_HP * MAX_PHASE);
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP, raid_in_game_vo.current_boss_hp);
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPDATE_BOSS_STATE, raid_in_game_vo.current_boss_hp > 0);
    game::Show(EVENT_DEFINE::RAID_L4_P1_BOSS_STATE, raid_in_game_vo.are_clones_there);
    ShowKills();
    ShowClones();
}

// Clone reports carry their room, since board and kills are kept by room and unit. The king's go
// through tells, and their handlers don't learn which room spoke, as his health is common to all.
constexpr RaidRoute RaidL4P1SyncManager[] = {
    {SyncMeaasgeType::Clone_Boss_Dead, room_tells<EVENT_DEFINE::CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, room_tells<EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Phase_3_Boss_Dead, tells<EVENT_DEFINE::L4_BOSS_DEAD>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_HP, tells<EVENT_DEFINE::L4_P1_UPDATE_BOSS_HP>}};

constexpr RaidPhase king_rows[] = {{.level = 4,
                                    .phase = 0,
                                    .routes = RaidL4P1SyncManager,
                                    .battle = make_raid_vo<RaidLevel4Phase1VO>,
                                    .sync = make_raid_sync_vo<RaidSyncL4P1VO>}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows king = king_rows;
}

}  // namespace game
