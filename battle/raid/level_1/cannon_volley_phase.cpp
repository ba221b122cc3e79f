/*
 * Runs the phase in which the rooms load their cannons and fire them together. In a room,
 * RaidLevel1StateP2 holds a vote; when it passes, a guard comes, and his death is sent to the raid
 * as a loaded cannon. RaidSyncStateP2 gathers these messages into the bits of RaidSyncP2VO, whose
 * Update fires or gives up and raises an event that the room's state hears. That event, at once or
 * when the shot lands, sets the frame from which the next vote may be called, and the round begins
 * again.
 */
#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "battle/combat/effect_events.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/crystal_board.h"
#include "battle/raid/level_1/cannon_volley.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_waves.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/lookup.h"

// The second phase of level 1. Only the cannons of all rooms together hurt the dragons, each of which stands
// in its room: once the first cannon is loaded, the others have so long to follow.
namespace game {

using engine::BigInt;
using engine::Bind;

// ---- The room

void RaidLevel1Phase2VO::Construct(const RaidRoom& room) {
    RaidBasicVO::Construct(room);
    // Life is a number of hits here, as a shot that lands takes 1.
    total_blue_hp = current_blue_hp =
        FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
}

bool RaidLevel1Phase2VO::IsCannonReady(int32_t session_id) const {
    return Has(*current_cannon_ready_list.Get(), session_id);
}

void RaidLevel1Phase2VO::Clear() {
    RaidBasicVO::Clear();
    total_blue_hp = current_blue_hp = 0;
}

void RaidLevel1Phase2VO::AddTo(StateDigest& digest) const {
    RaidBasicVO::AddTo(digest);
    digest.AddAll(current_blue_hp, current_cannon_ready_fail_time_index, next_cannon_ready_index);
    digest.AddList(*current_cannon_ready_list.Get());
}

namespace {

// The state of one room. Its gate is next_cannon_ready_index: a passed vote puts it at never, and
// the volley, whether it hits or fails, sets a real frame again.
class RaidLevel1StateP2 : public RaidStateOf<RaidLevel1Phase2VO> {
    using RaidStateOf::RaidStateOf;
    using Room = RaidLevel1Phase2VO;

    void OnEnter() override {
        const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
        // Empty seats hold 0: sites of 11, 0, 12 make two players who have to agree.
        agree_cannon_ready_need_count_ =
            static_cast<int32_t>(std::ranges::count_if(sites, [](int32_t seat) { return seat != 0; }));
        EndVote(raid_in_game_vo.IntArg(Room::LOADING));
        Hear(EVENT_DEFINE::KILL_CANNON_READY_BOSS, Bind<&RaidLevel1StateP2::KillCannonReadyBoss>(this));
        Hear(EVENT_DEFINE::ADD_RANNON_BOSS, Bind<&RaidLevel1StateP2::AddCannonBoss>(this));
        Hear(EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY,
             Bind<&RaidLevel1StateP2::StartMakeCannonReadyEnemy>(this));
        Hear(EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY,
             Bind<&RaidLevel1StateP2::AgreeMakeCannonReadyEnemy>(this));
        Hear(EVENT_DEFINE::CANNON_FIRING_SUCCESS, Bind<&RaidLevel1StateP2::CannonFiring>(this));
        Hear(EVENT_DEFINE::CANNON_FIRING_FAIL, Bind<&RaidLevel1StateP2::CannonFiringFail>(this));
    }
    void OnExit() override {
        rannon_boss_smid_ = next_sync_boss_hp_time_ = agree_cannon_ready_need_count_ = -1;
        // With never as the next frame, the robots of AnswerVotes call for nothing more.
        EndVote(Room::never);
    }
    void Show() const override {
        game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, raid_in_game_vo.current_blue_hp);
        if (const HpComponentData* health = BossHealth())
            game::Show(EVENT_DEFINE::RAID_CREATE_CANNON_HP, rannon_boss_smid_, health->total_hp.Get());
        if (raid_in_game_vo.current_cannon_ready_fail_time_index == -1) return;
        const std::vector<int32_t> agreed = raid_in_game_vo.GetCurrentCannonReadyList();
        if (!agreed.empty()) game::Show(EVENT_DEFINE::RAID_START_CANNON_VITE, agreed.front());
    }
    void Update() override {
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        // The room's time ends when the final boss is due: if the dragon still stands by then, the
        // room has lost. Returning here leaves out the checks of the vote and the guard in that
        // tick.
        if (now >= RaidMakeEnemyManager::Instance().final_boss_time_index()) {
            RaidGameDataInBattleManager::Instance().SetTimeUp();
            return raid_in_game_vo.GameOver(false);
        }
        CheckCurrentCannonReady(now);
        CheckSyncCannonReadyBossHp(now);
    }

    // The vote.

    void EndVote(int32_t next) {
        // The three fields change together. The argument is the first frame in which a vote may be
        // called again, and never keeps votes closed until another frame is set.
        raid_in_game_vo.current_cannon_ready_list.Set({});
        raid_in_game_vo.current_cannon_ready_fail_time_index = -1;
        raid_in_game_vo.next_cannon_ready_index = next;
    }
    void FailVote() {
        EndVote(TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(Room::AFTER_REFUSAL));
        game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 1);
    }
    void AddAgreement(int32_t session_id) {
        raid_in_game_vo.current_cannon_ready_list.Change(
            [&](std::vector<int32_t>& agreed) { agreed.push_back(session_id); });
    }
    void StartMakeCannonReadyEnemy(int32_t session_id) {
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        if (now < raid_in_game_vo.next_cannon_ready_index) return;
        raid_in_game_vo.current_cannon_ready_fail_time_index = now + raid_in_game_vo.IntArg(Room::VOTE);
        AddAgreement(session_id);
        game::Show(EVENT_DEFINE::RAID_START_CANNON_VITE, session_id);
    }
    // To agree twice is to refuse.
    void AgreeMakeCannonReadyEnemy(int32_t session_id, bool is_agree) {
        // One refusal is enough to end the vote for the whole room, as all have to agree.
        if (is_agree && !raid_in_game_vo.IsCannonReady(session_id)) {
            AddAgreement(session_id);
        } else {
            FailVote();
        }
        game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_VITE, session_id, is_agree);
    }
    void CheckCurrentCannonReady(int32_t now) {
        const int32_t end = raid_in_game_vo.current_cannon_ready_fail_time_index;
        if (end == -1) return;
        // The time is looked at first, so the last agreement has to be in before the frame end
        // itself.
        if (now >= end) return FailVote();
        const auto agreed = static_cast<int32_t>(raid_in_game_vo.current_cannon_ready_list.Get()->size());
        // Compared in each tick and not on an answer, so that a vote can also pass because
        // somebody leaves: with 2 of 3 agreed and the third gone, QuitGame has lowered the need to
        // 2.
        if (agreed != agree_cannon_ready_need_count_) return;
        // The vote is closed before the guard is called for, so the next tick doesn't find it full
        // and call for another.
        EndVote(Room::never);
        EVENT_DEFINE::RAID_MAKE_CANNON_READY_ENEMY.Raise(1);
        SendRaidSync(SyncMeaasgeType::Make_Cannon_Ready_Boss);
    }
    void QuitGame(int32_t session_id) override {
        if (Has(BattleUserDBManager::Instance().userDB.sites, session_id)) --agree_cannon_ready_need_count_;
    }

    // The enemy who guards the cannon.

    const HpComponentData* BossHealth() const {
        return ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(rannon_boss_smid_);
    }
    void AddCannonBoss(int32_t smid, int32_t, const BigInt&) {
        rannon_boss_smid_ = smid;
        next_sync_boss_hp_time_ = TimeUtils::GetCurrentTimeIndex() + report_interval;
    }
    void CheckSyncCannonReadyBossHp(int32_t now) {
        // The timer runs on after the guard's death; BossHealth then finds nothing, and nothing is
        // sent.
        if (next_sync_boss_hp_time_ == -1 || now < next_sync_boss_hp_time_) return;
        next_sync_boss_hp_time_ = now + report_interval;
        if (const HpComponentData* health = BossHealth()) {
            SendRaidSync(SyncMeaasgeType::Update_CannonReadyBossHP,
                         {rannon_boss_smid_, health->hp.Get(), health->total_hp.Get()});
        }
    }
    void KillCannonReadyBoss(int32_t smid) {
        // The raid takes the message below for a loaded cannon, so the death of another unit must
        // not get past this test.
        if (smid != rannon_boss_smid_) return;
        rannon_boss_smid_ = -1;
        SendRaidSync(SyncMeaasgeType::KillCannonReadyBoss);
    }

    // The shot of all rooms.

    void CannonFiring(int32_t frame) {
        constexpr int32_t flies = 35, flies_last = 95;  // frames: the last one is watched
        // Judged before the hit, which takes 1: with 1 left this shot is the last.
        const bool is_last = raid_in_game_vo.current_blue_hp <= 1;
        if (is_last) {
            game::Show(EVENT_DEFINE::RAID_CANNON_LAST_ATTACK_EFFECT);
        } else {
            game::Show(EVENT_DEFINE::RAID_CANNON_ATTACK_EFFECT);
        }
        // Fired at frame 1000 the shot hits at 1035, or at 1095 if it is the last. Damage and the
        // new loading time wait for that frame.
        const int32_t hits = frame + (is_last ? flies_last : flies);
        DelayFrameManager::Instance().AddAction(hits, [this, hits] {
            // Loading counts from the hit, not from the shot: a hit at 1035 with LOADING at 600
            // allows a vote from 1635.
            raid_in_game_vo.next_cannon_ready_index = hits + raid_in_game_vo.IntArg(Room::LOADING);
            RaidBossUnderCannonAttack(1);
            game::Show(EVENT_DEFINE::RAID_CANNON_RESET_CANNON);
            game::Show(EVENT_DEFINE::RAID_CANNON_DRAGON_HIT_EFFECT, raid_in_game_vo.current_blue_hp < 1);
            game::Show(EVENT_DEFINE::CAMERA_SHAKE, 0.0f, 0.0f);
        });
    }
    void RaidBossUnderCannonAttack(int32_t damage) {
        int32_t& hp = raid_in_game_vo.current_blue_hp;
        hp -= damage;
        SendRaidSync(SyncMeaasgeType::Update_Crystal_HP, {hp});
        StatisticsManager::Instance().SetPlayerHP(BattleUserDBManager::Instance().current_session_id, true,
                                                  hp, raid_in_game_vo.total_blue_hp);
        game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, hp);
        if (hp < 1) raid_in_game_vo.GameOver(true);
    }
    void CannonFiringFail(int32_t frame) {
        // First, so that its death isn't taken for a loaded cannon.
        const int32_t guard = std::exchange(rannon_boss_smid_, -1);
        EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(guard);
        // Opens the gate that the passed vote had closed. The dragon keeps its health, and the
        // room starts over with a new vote.
        raid_in_game_vo.next_cannon_ready_index = frame + raid_in_game_vo.IntArg(Room::LOADING);
    }

    void AddTo(StateDigest& digest) const override {
        digest.AddAll(rannon_boss_smid_, next_sync_boss_hp_time_, agree_cannon_ready_need_count_);
    }

    static constexpr int32_t report_interval = 10;  // frames

    int32_t rannon_boss_smid_ = -1;
    int32_t next_sync_boss_hp_time_ = -1;  // frame
    // Players on the seats who are still there; the vote passes when as many have agreed.
    int32_t agree_cannon_ready_need_count_ = -1;
};

}  // namespace

void RaidLevel1Phase2VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidLevel1StateP2>(STATE_RAID_L_1_P_2);
}

namespace {

// ---- All rooms

uint32_t BitOf(int32_t room) {
    // Room 0 gives 1 and room 2 gives 4. Rooms have to lie in 0 to 31, as a shift by more than the
    // width is undefined.
    return 1u << room;
}

// What all rooms have done together. The first loaded cannon starts a clock, and CheckCannonFiring
// ends the round in one of two ways, after which the clock, the bits and the loading rooms are as
// they were before it.
class RaidSyncP2VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidSyncBasicVO::Construct(room);
        crystals.emplace(room);
        for (int32_t i = 0; i < room.RoomCount(); ++i) {
            // Live rooms 0, 1 and 3 give 1 + 2 + 8 = 11. Rooms that take no part must stay out, or
            // the volley would wait for them in vain.
            if (room.IsLive(i)) cannon_ready_finish_count |= BitOf(i);
        }
        // Comes last, because the state's Update and Show use crystals without a check.
        SetState(STATE_RAID_P_2);
    }
    void Update() override {
        RaidSyncBasicVO::Update();
        lose_time_index_ = RaidMakeEnemyManager::Instance().final_boss_time_index();
        CheckCannonFiring(TimeUtils::GetCurrentTimeIndex());
    }
    void AddTo(StateDigest& digest) const override {
        RaidSyncBasicVO::AddTo(digest);
        crystals->AddTo(digest);
        digest.AddAll(current_cannon_ready_fail_time_index, current_cannon_ready_count, mistake);
    }
    int32_t GetRemainedTimeIndex() const override { return lose_time_index_; }

    std::optional<CrystalBoard> crystals;               // of the dragons; never empty
    int32_t current_cannon_ready_fail_time_index = -1;  // frame; -1 until the first cannon is loaded
    uint32_t current_cannon_ready_count = 0;            // bits of rooms whose cannon is
    uint32_t cannon_ready_finish_count = 0;             // of all
    std::set<int32_t> loading;                          // rooms whose enemy has come since the last shot
    bool mistake = false;                               // not all have followed in time, once

  private:
    void OnRegister() override;
    void CheckCannonFiring(int32_t now) {
        if (current_cannon_ready_fail_time_index == -1) return;
        // The same bits are asked for, not a number of rooms. The test for 0 keeps a raid without
        // live rooms from firing.
        const bool are_all_loaded =
            current_cannon_ready_count != 0 && current_cannon_ready_count == cannon_ready_finish_count;
        // A full set fires at once, even if it is complete only in the frame in which the window
        // closes.
        if (!are_all_loaded && now < current_cannon_ready_fail_time_index) return;
        // Emptied before the events go out, so whoever hears them finds the old round already
        // cleared.
        current_cannon_ready_fail_time_index = -1;
        current_cannon_ready_count = 0;
        loading.clear();
        if (are_all_loaded) {
            EVENT_DEFINE::CANNON_FIRING_SUCCESS.Raise(now);
            game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 0);
            return;
        }
        EVENT_DEFINE::CANNON_FIRING_FAIL.Raise(now);
        game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 0);
        game::Show(EVENT_DEFINE::RAID_CANNON_RESET_CANNON);
        // The flag stays set, so the statistics hear of the first failure and of no later one.
        if (!std::exchange(mistake, true)) EVENT_DEFINE::STATISTICS_RAID_PHASE_2_MISTAKE.Raise();
    }

    tolvi::Cell<int32_t> lose_time_index_ = -1;
};

// Takes in the messages of the rooms and hands the news to the screens in its Update, once a tick.
// What decides the volley lies in raid_in_game_vo; the fields here serve the display, which is why
// OnExit may drop them.
class RaidSyncStateP2 : public RaidStateOf<RaidSyncP2VO> {
    using RaidStateOf::RaidStateOf;
    using Rooms = std::set<int32_t>;

    void OnEnter() override {
        Hear(EVENT_DEFINE::RAID_UPDATE_CRYSTAL_HP, Bind<&RaidSyncStateP2::UpdateCrystalHP>(this));
        Hear(EVENT_DEFINE::L1_P2_KILL_CANNON_READY_BOSS, Bind<&RaidSyncStateP2::KillCannonReadyBoss>(this));
        Hear(EVENT_DEFINE::RAID_UPDATE_CANNON_READY_BOSS_HP,
             Bind<&RaidSyncStateP2::UpdateCannonReadyBossHp>(this));
        Hear(EVENT_DEFINE::RAID_MAKE_CANNON_READY_BOSS, Bind<&RaidSyncStateP2::MakeCannonReadyBoss>(this));
    }
    void OnExit() override {
        kill_cannon_ready_boss_room_list_.clear();
        make_cannon_ready_boss_room_list_.clear();
        current_cannon_ready_boss_hp_.clear();
        need_update_cannon_ready_boss_hp_ = false;
    }
    // Tells everything again from what is kept, not from the lists of news, which Update empties.
    // A room whose guard has come but whose bit isn't set is shown as started and not as loaded.
    void Show() const override {
        raid_in_game_vo.crystals->Show();
        ShowStarts(raid_in_game_vo.loading);
        ShowHealth();
        Rooms loaded;
        for (const int32_t room : raid_in_game_vo.loading) {
            if (raid_in_game_vo.current_cannon_ready_count & BitOf(room)) loaded.insert(room);
        }
        if (!loaded.empty()) ShowLoaded(loaded);
    }
    void Update() override {
        raid_in_game_vo.crystals->Update();
        if (!kill_cannon_ready_boss_room_list_.empty())
            ShowLoaded(std::exchange(kill_cannon_ready_boss_room_list_, {}));
        if (std::exchange(need_update_cannon_ready_boss_hp_, false)) ShowHealth();
        ShowStarts(std::exchange(make_cannon_ready_boss_room_list_, {}));
    }

    void UpdateCrystalHP(int32_t room_index, int32_t hp) { raid_in_game_vo.crystals->Lower(room_index, hp); }
    void KillCannonReadyBoss(int32_t room_index) {
        int32_t& end = raid_in_game_vo.current_cannon_ready_fail_time_index;
        // The first cannon opens the window and later ones don't move it: loaded at 2000 with
        // WINDOW at 900, the rest have until 2900, even if another follows at 2500.
        if (end == -1) {
            end = TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(RaidLevel1Phase2VO::WINDOW);
        }
        raid_in_game_vo.current_cannon_ready_count |= BitOf(room_index);
        // Entered here as well, in case the guard's coming wasn't heard: Show finds loaded rooms
        // by walking through loading.
        raid_in_game_vo.loading.insert(room_index);
        kill_cannon_ready_boss_room_list_.insert(room_index);
    }
    void MakeCannonReadyBoss(int32_t room_index) {
        // A new guard brings new health. Left at 40 from the last one, the entry would make
        // UpdateCannonReadyBossHp drop his 500 as an old report.
        current_cannon_ready_boss_hp_.erase(room_index);
        raid_in_game_vo.loading.insert(room_index);
        make_cannon_ready_boss_room_list_.insert(room_index);
    }
    void UpdateCannonReadyBossHp(int32_t room_index, int32_t smid, const BigInt& hp, const BigInt& total_hp) {
        const auto known = current_cannon_ready_boss_hp_.find(room_index);
        if (known != current_cannon_ready_boss_hp_.end() && hp >= known->second.current_hp) return;
        current_cannon_ready_boss_hp_[room_index] = {smid, hp, total_hp};
        need_update_cannon_ready_boss_hp_ = true;
    }

    void ShowLoaded(const Rooms& rooms) const {
        // The bits themselves go out here, not a number of rooms: rooms 0 and 2 give 5.
        game::Show(EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_COUNT,
                   static_cast<int32_t>(raid_in_game_vo.current_cannon_ready_count));
        game::Show(EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX,
                   raid_in_game_vo.current_cannon_ready_fail_time_index);
        for (const int32_t room : rooms) game::Show(EVENT_DEFINE::L1_P2_CANNON_FINISH, room);
    }
    void ShowHealth() const {
        for (const auto& [room, boss] : current_cannon_ready_boss_hp_)
            game::Show(EVENT_DEFINE::L1_P2_UPDATE_CANNON_BOSS_HP, room, boss.current_hp, boss.total_hp);
    }
    static void ShowStarts(const Rooms& rooms) {
        for (const int32_t room : rooms) game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_START, room);
    }

    // Of which the screens haven't heard yet.
    Rooms kill_cannon_ready_boss_room_list_, make_cannon_ready_boss_room_list_;
    bool need_update_cannon_ready_boss_hp_ = false;
    std::map<int32_t, CannonReadyBoss> current_cannon_ready_boss_hp_;  // by room
};

void RaidSyncP2VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateP2>(STATE_RAID_P_2);
}

// These rows turn a room's messages into the events that RaidSyncStateP2 listens for; a message
// without a row would reach none of its methods.
constexpr RaidRoute RaidL1P2SyncManager[] = {
    {SyncMeaasgeType::Update_Crystal_HP, room_tells<EVENT_DEFINE::RAID_UPDATE_CRYSTAL_HP>},
    {SyncMeaasgeType::Make_Cannon_Ready_Boss, room_tells<EVENT_DEFINE::RAID_MAKE_CANNON_READY_BOSS>},
    {SyncMeaasgeType::KillCannonReadyBoss, room_tells<EVENT_DEFINE::L1_P2_KILL_CANNON_READY_BOSS>},
    {SyncMeaasgeType::Update_CannonReadyBossHP, room_tells<EVENT_DEFINE::RAID_UPDATE_CANNON_READY_BOSS_HP>}};

// Robots agree to each vote. Where people are, those call for it: of several who play by themselves, the
// first.
void AnswerVotes(RaidRobots& robots) {
    const auto room = RaidGameDataInBattleManager::Instance().GetVo<RaidLevel1Phase2VO>();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // The battle may lie behind the frame of the robots, and then an answer already given may not
    // show in the room yet. With FRAME_RATE at 30, they stay silent from a lag of 30 frames on.
    const bool has_heard_them =
        now + BATTLE_DEFINE::FRAME_RATE > robots.frame;  // else they would say it twice
    if (!room || robots.session_ids.empty() || !has_heard_them) return;
    if (room->GetCurrentCannonReadyFailTimeIndex() != -1) {
        const int32_t length = room->IntArg(RaidLevel1Phase2VO::VOTE);
        for (const int32_t robot : robots.session_ids) {
            if (!room->IsCannonReady(robot))
                robots.Do(robot, command::agree_raid_make_cannon_ready_enemy(true), length);
        }
        return;
    }
    const int32_t caller = robots.session_ids.front();
    const std::vector<int32_t> people = robots.People();
    // The lowest session id is the first: with people 5 and 9 a caller 3 may call, a caller 7 may
    // not.
    const bool is_first = !Has(robots.lost_players, caller) &&
                          std::ranges::all_of(people, [caller](int32_t other) { return caller < other; });
    // Without people it doesn't matter whether the caller is among lost_players, hence the
    // separate test for an empty list.
    if ((people.empty() || is_first) && now >= room->GetNextCannonReadyIndex())
        robots.Do(caller, command::raid_make_cannon_ready_enemy());
}

constexpr RaidPhase cannon_volley_rows[] = {{.level = 1,
                                             .phase = 1,
                                             .routes = RaidL1P2SyncManager,
                                             .battle = make_raid_vo<RaidLevel1Phase2VO>,
                                             .sync = make_raid_sync_vo<RaidSyncP2VO>,
                                             .answer = AnswerVotes}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows cannon_volley = cannon_volley_rows;
}

}  // namespace game
