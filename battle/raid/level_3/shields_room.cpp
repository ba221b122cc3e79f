/*
 * Takes a room through its boss fights and lets its players vote on giving a shield away. SetState
 * passes data by position and the InitWith of the next state reads it back in the same order, so
 * both ends must change together. The first boss hands over to the voting state, which reports a
 * victory's result by raid sync and then goes idle. Beside the states, RaidLevel3Phase3VO runs the
 * shield vote: events open it and collect choices, and Update closes it when its time is up. Two
 * frame fields, with -1 for unset, hold how far that vote has come.
 */
#include "battle/raid/level_3/shields_room.h"

#include <array>
#include <set>

#include "base/fake_random.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_3/compass_room.h"
#include "battle/raid/level_3/dragon_duel.h"
#include "battle/raid/raid_boss_state.h"
#include "battle/raid/raid_clone_state.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_waves.h"
#include "engine/core/log.h"

namespace game {

using engine::BigInt;

namespace {

// There are none any more while the battle ends.
int32_t PlayerCount() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players ? players->GetInGamePlayerCount() : 0;
}

// The kill and the timeout both lead to the voting state and differ only in the first value
// passed. The fight itself makes no use of has_shield_ but carries it along for the vote.
class RaidStateL3P32Boss : public RaidBossState {
    using RaidBossState::RaidBossState;

    void InitWith(const tolvi::StateData& data) override {
        boss_hp = data.Get<BigInt>(0);
        has_shield_ = data.Get<bool>(1);
    }
    void MakeBoss() override {
        RaidMakeEnemyManager::Instance().MakePhase_3_Boss(1, TakenSeats());
        time_limit = raid_in_game_vo.IntArg(phase_3_2_kill_boss_limit_time);
    }
    void BossDead() override { Vote(true); }
    void TimeIsOver() override { Vote(false); }
    bool TellsLastHealth() const override { return true; }
    void Vote(bool can_voting) {
        raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_L_3_P_3_2_VOTING, {can_voting, has_shield_});
    }

    void AddTo(StateDigest& digest) const override {
        RaidBossState::AddTo(digest);
        digest.Add(has_shield_);
    }

    bool has_shield_ = false;  // all of them are taken
};

// Whether the boss that has fallen is a shield for the room, or a charge. Without a victory it only waits.
class RaidStateL3P32Voting : public RaidStateOf<RaidLevel3Phase3VO> {
    using RaidStateOf::RaidStateOf;

    void InitWith(const tolvi::StateData& data) override {
        can_voting_ = data.Get<bool>(0);
        has_shield_ = data.Get<bool>(1);
    }
    void OnEnter() override {
        exit_time_ = TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(phase_3_2_choose_limit_time);
        // The list belongs to the room and outlives this state, so names left from an earlier vote
        // would count again and Choose would turn those players away.
        raid_in_game_vo.shield_player_list.Set({});
        raid_in_game_vo.has_shield_vote = can_voting_ && !has_shield_;
        Hear(EVENT_DEFINE::RAID_CHOOSE_SHIELD, engine::Bind<&RaidStateL3P32Voting::Choose>(this));
    }
    // Tells the whole vote anew: its start with the end frame, then one update for each player who
    // has chosen so far.
    void Show() const override {
        if (!can_voting_) return;
        game::Show(EVENT_DEFINE::RAID_L3_P3_VOTE_START, exit_time_, !has_shield_);
        const auto choosers = raid_in_game_vo.shield_player_list.Get();
        for (const int32_t session_id : *choosers)
            game::Show(EVENT_DEFINE::RAID_L3_P3_VOTE_UPDATE, session_id);
    }
    void Choose(int32_t session_id) {
        auto& choosers = raid_in_game_vo.shield_player_list;
        // A choice counts once and can't be taken back. The flag is false after a lost fight or
        // when no shield is left, so choices are dropped then.
        if (!raid_in_game_vo.has_shield_vote || choosers.Get()->contains(session_id)) return;
        choosers.Change([&](std::set<int32_t>& players) { players.insert(session_id); });
        game::Show(EVENT_DEFINE::RAID_L3_P3_VOTE_UPDATE, session_id);
    }
    void Update() override {
        // The state lasts its full time, even if everybody has chosen or nobody may.
        if (TimeUtils::GetCurrentTimeIndex() < exit_time_) return;
        const auto choosers = static_cast<int32_t>(raid_in_game_vo.shield_player_list.Get()->size());
        // More than half of the present players must want the shield. Of 4 players 2 aren't
        // enough, since 4 > 4 fails, while 3 give 6 > 4 and so 1. With no players 0 > 0 fails as
        // well.
        const int32_t result = 2 * choosers > PlayerCount() ? 1 : 0;
        if (can_voting_) SendRaidSync(SyncMeaasgeType::Phase_3_Boss_Dead, {result});
        raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
    }
    void OnExit() override { raid_in_game_vo.has_shield_vote = false; }

    void AddTo(StateDigest& digest) const override { digest.AddAll(can_voting_, exit_time_); }

    bool can_voting_ = false, has_shield_ = false;
    int32_t exit_time_ = 0;  // frame
};

class RaidStateL3P33Boss : public RaidBossState {
    using RaidBossState::RaidBossState;

    // The health comes second here, but first in RaidStateL3P32Boss.
    void InitWith(const tolvi::StateData& data) override {
        phase_3_index_ = data.Get<int32_t>(0);
        boss_hp = data.Get<BigInt>(1);
    }
    void MakeBoss() override {
        // Goes up by three with each round: 2 in round 0, 5 in round 1, 8 in round 2.
        RaidMakeEnemyManager::Instance().MakePhase_3_Boss(3 * phase_3_index_ + 2);
        time_limit = raid_in_game_vo.IntArg(phase_3_3_kill_boss_limit_time);
    }
    bool TellsLastHealth() const override { return true; }
    void Show() const override { ShowDragon(DragonState::ENTRY); }
    void OnExit() override {
        RaidBossState::OnExit();
        ShowDragon(DragonState::LEAVE);
    }
    void ShowDragon(DragonState state) const {
        game::Show(EVENT_DEFINE::RAID_L3_P3_DRAGON_STATE, raid_in_game_vo.room_index(),
                   static_cast<int32_t>(state));
    }

    int32_t phase_3_index_ = 0;  // round
};

// The summoner or the brewer, whose fall brings the colour that hurts the dragon, and clones beside it. When
// some are left in the end, a fresh wave follows them, which counts for nothing.
class RaidStateL3P33BossClone : public RaidCloneState {
    using RaidCloneState::RaidCloneState;

    void InitWith(const tolvi::StateData& data) override {
        phase_3_index = data.Get<int32_t>(0);
        boss_clone_index_ = data.Get<int32_t>(1);
    }
    // Two sets for each round: indexes 1 and 2 give sets 1 and 2 in round 0, 3 and 4 in round 1,
    // so rounds don't share a set.
    int32_t CloneSet() const override { return boss_clone_index_ + 2 * phase_3_index; }
    void MakeClones() override {
        exit_time_index_ =
            TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(phase_3_3_kill_boss_limit_time);
        // The step is three here but two in CloneSet, so the numbers part after round 0: the
        // summoner of round 1 is 1 + 3 = 4, while its clones are set 3.
        RaidMakeEnemyManager::Instance().MakeL3P33Boss(1, boss_clone_index_ + 3 * phase_3_index);
        player_count = tolvi::FakeRandom::Range(0, PlayerCount()) + 1;
        RaidCloneState::MakeClones();
    }
    void Update() override {
        if (TimeUtils::GetCurrentTimeIndex() >= exit_time_index_)
            raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
        RaidCloneState::Update();
    }
    void OnExit() override {
        // The old clones go before the new wave is made. That wave uses the same set, but the
        // present number of players instead of the drawn player_count.
        const bool has_left_some = KillClones();
        if (has_left_some) RaidMakeEnemyManager::Instance().MakeBossClone(CloneSet(), PlayerCount());
        RaidCloneState::OnExit();
    }

    void AddTo(StateDigest& digest) const override {
        RaidCloneState::AddTo(digest);
        digest.AddAll(boss_clone_index_, exit_time_index_);
    }

    int32_t boss_clone_index_ = 1;  // 1 with the summoner, 2 with the brewer
    int32_t exit_time_index_ = 0;   // frame
};

}  // namespace

void RaidLevel3Phase3VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateL3P32Voting>(STATE_RAID_L_3_P_3_2_VOTING);
    Register<RaidStateL3P32Boss>(STATE_RAID_L_3_P_3_2_BOSS);
    Register<RaidStateL3P33Boss>(STATE_RAID_L_3_P_3_3_BOSS);
    Register<RaidStateL3P33BossClone>(STATE_RAID_BOSS_CLONE);
}

void RaidLevel3Phase3VO::Construct(const RaidRoom& room) {
    RaidBasicVO::Construct(room);
    PlaceCrystals(Crystals::Owners);
    // Clear has to undo each Listen with the same binding, so a new listener needs a line in both
    // places.
    EVENT_DEFINE::RAID_CHANGE_SHIELD.Listen(engine::Bind<&RaidLevel3Phase3VO::ChangeShield>(this));
    EVENT_DEFINE::RAID_START_CHANGE_SHIELD.Listen(engine::Bind<&RaidLevel3Phase3VO::StartChangeShield>(this));
}

void RaidLevel3Phase3VO::Clear() {
    EVENT_DEFINE::RAID_CHANGE_SHIELD.Ignore(engine::Bind<&RaidLevel3Phase3VO::ChangeShield>(this));
    EVENT_DEFINE::RAID_START_CHANGE_SHIELD.Ignore(engine::Bind<&RaidLevel3Phase3VO::StartChangeShield>(this));
    RaidBasicVO::Clear();
    change_shield_list_.Set({});
    // With both at -1 no vote can be opened, and Update finds none to close.
    can_change_shield_time_index_ = change_shield_over_time_index_ = -1;
}

void RaidLevel3Phase3VO::Update() {
    RaidBasicVO::Update();
    const int32_t end = change_shield_over_time_index_;
    // Without the test for -1 any frame would count as past the end. A vote that ends in frame
    // 1300 takes choices up to 1299 and is sent from 1301 on.
    if (end != -1 && TimeUtils::GetCurrentTimeIndex() > end) SendShield();
}

// Sending a shield.

void RaidLevel3Phase3VO::StartChangeShield() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // -1 means that a vote is running or the room has been cleared; a later frame means that the
    // pause after the last vote isn't over.
    if (can_change_shield_time_index_ == -1 || now < can_change_shield_time_index_) return;
    can_change_shield_time_index_ = -1;
    change_shield_over_time_index_ = now + IntArg(phase_3_3_change_shield_choose_time);
    ShowShieldMove();
}

// A new choice replaces the player's former one. The range is checked here because RoomForShield
// uses the room as an array index unchecked. While no vote runs the end is -1, so the choice isn't
// stored.
void RaidLevel3Phase3VO::ChangeShield(int32_t session_id, int32_t room_index) {
    const bool is_room = room_index >= 0 && room_index < DragonDuel::rooms;
    if (is_room && TimeUtils::GetCurrentTimeIndex() < change_shield_over_time_index_)
        change_shield_list_.Change([&](Choices& choices) { choices[session_id] = room_index; });
    game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_SHIELD_VOTE, change_shield_list());
}

void RaidLevel3Phase3VO::SendShield() {
    // The target has to be worked out before the list is emptied below. Without choices it is the
    // own room, and no sync goes out.
    const int32_t target = RoomForShield(change_shield_list(), room_index());
    if (target != room_index()) SendRaidSync(SyncMeaasgeType::Level_3_Phase_3_Change_Chield, {target});
    engine::LogInfo("发送 Level_3_Phase_3_Change_Chield");
    change_shield_list_.Set({});
    change_shield_over_time_index_ = -1;
    // The pause counts from the closing of the vote: closed in frame 1301 with a pause of 600, the
    // next can start in 1901.
    can_change_shield_time_index_ = TimeUtils::GetCurrentTimeIndex() + IntArg(phase_3_3_change_shield_cd);
    ShowShieldMove();
}

void RaidLevel3Phase3VO::ShowShieldMove() const {
    if (change_shield_over_time_index_ != -1) {
        game::Show(EVENT_DEFINE::RAID_L3_P3_START_SHIELD_VOTE, change_shield_over_time_index_.Get());
        game::Show(EVENT_DEFINE::RAID_L3_P3_UPDATE_SHIELD_VOTE, change_shield_list());
    } else if (can_change_shield_time_index_ > 0) {
        game::Show(EVENT_DEFINE::RAID_L3_P3_SHIELD_VOTE_RESULT, can_change_shield_time_index_.Get());
    }
}

// One player who keeps the shield (3) is outvoted by two for the same other room (4). Two against
// three is a tie at 6, and the lower room index wins, even over the own room.
int32_t RoomForShield(const RaidLevel3Phase3VO::Choices& choices, int32_t own_room) {
    std::array<int32_t, DragonDuel::rooms> weights{};
    for (const auto& [session_id, room] : choices) {
        weights[static_cast<size_t>(room)] += room == own_room ? 3 : 2;
    }
    int32_t best = 0, target = own_room;
    for (int32_t room = 0; room < DragonDuel::rooms; ++room) {
        const int32_t weight = weights[static_cast<size_t>(room)];
        // Skipping equal weights keeps the first of a tie, and skipping 0 leaves own_room as the
        // target when nobody has chosen.
        if (weight <= best) continue;
        best = weight;
        target = room;
    }
    return target;
}

void RaidLevel3Phase3VO::AddTo(StateDigest& digest) const {
    RaidBasicVO::AddTo(digest);
    digest.AddAll(can_change_shield_time_index_, change_shield_over_time_index_, has_shield_vote);
    digest.AddList(*shield_player_list.Get());
    for (const auto& [session_id, room] : change_shield_list()) digest.AddAll(session_id, room);
}

}  // namespace game
