#include <algorithm>
#include <limits>
#include <map>
#include <set>
#include <utility>

#include "base/published.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/ballot.h"
#include "battle/raid/challenge_vote.h"
#include "battle/raid/level_2/symbol_puzzle.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_waves.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"

// The second phase of level 2: the rooms look for a map. A vote of all players calls up riddles and their
// guards; each room fills one gap of an equation, and when it's right, the cannon brings a piece of the map.
namespace game {

namespace {

using engine::BigInt;

constexpr int32_t none = -1;

// Arguments of the phase.
enum Argument : int32_t {
    pause = 0,        // frames until the first vote, and after a riddle
    short_pause = 1,  // and after a vote that has failed
    vote_length = 2,
    answer_length = 3,
};

// ---- in a room

class RaidLevel2Phase2VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidBasicVO::Construct(room);
        PlaceCrystals(Crystals::Owners);
    }
    std::vector<std::set<int32_t>> GetCurrentChooses() const override { return ballot.All(); }
    void AddTo(StateDigest& digest) const override {
        RaidBasicVO::AddTo(digest);
        digest.AddList(target_chooses);
        ballot.AddTo(digest);
    }

    std::vector<int32_t> target_chooses;  // values that the room may put into its gap
    Ballot ballot;                        // who is for which

  private:
    void OnRegister() override;
};

class RaidLevel2StateP2 : public RaidStateOf<RaidLevel2Phase2VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
        voters_ = static_cast<int32_t>(sites.size() - std::ranges::count(sites, 0));
        using namespace EVENT_DEFINE;
        Hear(ADD_RANNON_BOSS, engine::Bind<&RaidLevel2StateP2::AddCannonBoss>(this));
        Hear(KILL_CANNON_READY_BOSS, engine::Bind<&RaidLevel2StateP2::KillCannonReadyBoss>(this));
        Hear(RAID_SET_SYMBOL_TARGET_CHOOSE, engine::Bind<&RaidLevel2StateP2::SetSymbolChoose>(this));
        Hear(RAID_UPDATE_CHOOSE_SYMBOL, engine::Bind<&RaidLevel2StateP2::UpdateChooseSymbol>(this));
        Hear(CANNON_FIRING_FAIL, engine::Bind<&RaidLevel2StateP2::CannonFiringFail>(this));
    }
    void OnExit() override {
        guards_.clear();
        next_report_ = none;
        SetSymbolChoose({});
    }
    void Update() override {
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        if (now >= RaidMakeEnemyManager::Instance().final_boss_time_index()) {
            RaidGameDataInBattleManager::Instance().SetTimeUp();
            return raid_in_game_vo.GameOver(false);
        }
        ReportGuards(now);
        if (std::exchange(has_new_vote_, false)) CountVotes();
    }

    // A player who comes back after his guard has fallen may answer all the same.
    void Show() const override {
        const int32_t own = BattleUserDBManager::Instance().current_session_id;
        const bool is_guarded =
            std::ranges::any_of(guards_, [&](const auto& guard) { return guard.second == own; });
        if (!is_guarded) LetAnswer(own);
    }

    // Without a riddle there is nothing to answer: guards may outlive theirs.
    static void LetAnswer(int32_t session_id) {
        const bool has_riddle = RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex() != none;
        if (has_riddle) game::Show(EVENT_DEFINE::RAID_BALLOT_SYMBOL(session_id));
    }

    // A player who has left no longer counts, nor does his vote. What the room has answered stays.
    void QuitGame(int32_t session_id) override {
        if (!Has(BattleUserDBManager::Instance().userDB.sites, session_id)) return;
        const bool has_answered = raid_in_game_vo.ballot.GetTotalVoteCount() >= voters_;
        --voters_;
        raid_in_game_vo.ballot.Vote(session_id, none);
        if (!has_answered) has_new_vote_ = true;
    }

    // ---- guards, one for each player

    void AddCannonBoss(int32_t smid, int32_t owner, const BigInt& hp) {
        if (next_report_ == none) next_report_ = TimeUtils::GetCurrentTimeIndex() + report_interval;
        guards_[smid] = owner;
        SendRaidSync(SyncMeaasgeType::Update_CannonReadyBossHP, {smid, hp, hp});
    }
    void ReportGuards(int32_t now) {
        if (next_report_ == none || now < next_report_) return;
        next_report_ = now + report_interval;
        for (const auto& [smid, owner] : guards_) {
            const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
            if (!health) continue;
            SendRaidSync(SyncMeaasgeType::Update_CannonReadyBossHP,
                         {smid, health->hp.Get(), health->total_hp.Get()});
        }
    }
    void KillCannonReadyBoss(int32_t smid) {
        const auto gone = guards_.extract(smid);
        if (!gone) return;
        LetAnswer(gone.mapped());
        SendRaidSync(SyncMeaasgeType::KillCannonReadyBoss, {smid});
    }
    void CannonFiringFail(int32_t) {
        for (const auto& [smid, owner] : std::exchange(guards_, {}))
            EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    }

    // ---- the room's answer

    void SetSymbolChoose(const std::vector<int32_t>& values) {
        raid_in_game_vo.target_chooses = values;
        raid_in_game_vo.ballot.Start(static_cast<int32_t>(values.size()));
        has_new_vote_ = false;
    }
    void UpdateChooseSymbol(int32_t session_id, int32_t option) {
        raid_in_game_vo.ballot.Vote(session_id, option);
        has_new_vote_ = true;
        game::Show(EVENT_DEFINE::RAID_UPDATE_BALLOT_SYMBOL_QUESTION);
    }
    void CountVotes() {
        constexpr int32_t undecided = -999;
        const Ballot& ballot = raid_in_game_vo.ballot;
        if (ballot.GetTotalVoteCount() == 0 || ballot.GetTotalVoteCount() < voters_) return;
        const std::optional<int32_t> option = ballot.GetVoteResult();
        SendRaidSync(SyncMeaasgeType::Level_2_Phase_2_Choose_Symbol,
                     {option ? ItemAt(raid_in_game_vo.target_chooses, *option) : undecided});
    }

    void AddTo(StateDigest& digest) const override {
        digest.AddAll(next_report_, voters_, has_new_vote_);
        for (const auto& [smid, owner] : guards_) digest.AddAll(smid, owner);
    }

    static constexpr int32_t report_interval = 10;  // frames

    std::map<int32_t, int32_t> guards_;  // session ids of their owners by unit
    int32_t next_report_ = none;         // frame
    int32_t voters_ = 0;
    bool has_new_vote_ = false;
};

void RaidLevel2Phase2VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidLevel2StateP2>(STATE_RAID_L_2_P_2);
}

// ---- in all rooms

class RaidSyncL2P2VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room);
    void AddTo(StateDigest& digest) const override;

    std::vector<int32_t> GetCurrentCannonReadySuccessList() const override { return vote.Agreed(); }
    std::vector<int32_t> GetCurrentCannonReadyFailList() const override { return vote.Refused(); }
    int32_t GetCurrentMakeCannonReadyFailTimeIndex() const override { return vote.fail_time_index(); }
    int32_t GetNextCannonReadyIndex() const override { return vote.next_index(); }
    // The end of the answers.
    int32_t GetRemainedTimeIndex() const override { return current_cannon_ready_fail_time_index; }
    std::map<int32_t, CannonReadyBoss> GetCannonReadyBossByRoomIndex(int32_t room) const override {
        const auto rooms = guards.Get();
        const auto found = rooms->find(room);
        return found == rooms->end() ? std::map<int32_t, CannonReadyBoss>() : found->second;
    }
    std::vector<int32_t> GetCurrentSymbolTarget() const override { return puzzle.Get()->symbols; }
    std::vector<int32_t> GetCurrentSymbolValues() const override { return *current_symbol_values.Get(); }
    std::vector<std::vector<int32_t>> GetCurrentSymbolChoose() const override {
        return puzzle.Get()->choices;
    }

    int32_t total_hp = 10, current_hp = 10;  // pieces of the map
    ChallengeBallot vote{*this,
                         {.length_arg = vote_length, .pause_arg = short_pause, .can_begin_again = true}};
    tolvi::Cell<int32_t> current_cannon_ready_fail_time_index = none;  // frame; none without a riddle
    tolvi::Published<SymbolPuzzle> puzzle;
    tolvi::Published<std::vector<int32_t>> current_symbol_values;  // the riddle with what was answered
    using Guards = std::map<int32_t, std::map<int32_t, CannonReadyBoss>>;  // by room and unit
    tolvi::Published<Guards> guards;
    bool mistake = false;

  private:
    void OnRegister() override;
};

class RaidSyncStateL2P2 : public RaidStateOf<RaidSyncL2P2VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        ForgetRiddle();
        raid_in_game_vo.vote.Open(raid_in_game_vo.IntArg(pause));
        ChallengeBallot& vote = raid_in_game_vo.vote;
        using namespace EVENT_DEFINE;
        Hear(START_MAKE_CANNON_READY_ENEMY, engine::Bind<&ChallengeBallot::Start>(&vote));
        Hear(AGREE_MAKE_CANNON_READY_ENEMY, engine::Bind<&ChallengeBallot::Agree>(&vote));
        Hear(L2_P2_KILL_CANNON_READY_BOSS, engine::Bind<&RaidSyncStateL2P2::KillCannonReadyBoss>(this));
        Hear(RAID_UPDATE_CANNON_READY_BOSS_HP,
             engine::Bind<&RaidSyncStateL2P2::UpdateCannonReadyBossHp>(this));
        Hear(RAID_LEVEL_2_PHASE_2_CHOOSE_SYMBOL, engine::Bind<&RaidSyncStateL2P2::ChooseSymbol>(this));
    }
    void OnExit() override {
        ForgetRiddle();
        raid_in_game_vo.vote.Close();
    }
    void Show() const override;
    void Update() override;
    void AddTo(StateDigest& digest) const override {
        digest.AddAll(make_symbol_time_index_, has_new_answer_);
        for (const auto& [room, smid] : outlived_) digest.AddAll(room, smid);
    }

    // ---- the riddle

    void MakeSymbol(int32_t now);
    void ChooseSymbol(int32_t room, int32_t value);
    bool IsAnswered() const;
    void FiringSuccess(int32_t now);
    void FiringFail(int32_t now);
    void RaidBossUnderCannonAttack();
    void ForgetRiddle();

    // ---- its guards

    void KillCannonReadyBoss(int32_t room, int32_t smid);
    void UpdateCannonReadyBossHp(int32_t room, int32_t smid, const BigInt& hp, const BigInt& total_hp);
    bool HasRiddle() const;
    void ShowKilled() const;
    void ShowGuards() const;

    int32_t make_symbol_time_index_ = none;
    bool has_new_answer_ = false;
    std::map<int32_t, std::set<int32_t>> killed_;  // units by room
    // Room and unit: guards of riddles that are solved. They live on, and don't count for this one.
    std::set<std::pair<int32_t, int32_t>> outlived_;
    bool has_new_kill_ = false, has_new_hp_ = false;
};

void RaidSyncL2P2VO::Construct(const RaidRoom& room) {
    RaidSyncBasicVO::Construct(room);
    if (ItemAt(phaseBattleVO().phase_state, phase_3_index()) == 5) SetState(STATE_RAID_L_2_P_2);
    for (int32_t i = 0; i < room.RoomCount(); ++i) {
        if (!room.IsLive(i)) continue;
        const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom(
            {.phase = room.phase, .difficulty = room.difficulty, .room_id = i, .level = room.level});
        const BattleConfigVO* battle =
            RaidBattleConfigManager::Instance().GetBattleConfigVO(FieldOf(row, &RaidPhaseRoom::battle_level));
        total_hp = current_hp = FieldOf(battle, &BattleConfigVO::hp);
    }
}

void RaidSyncL2P2VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateL2P2>(STATE_RAID_L_2_P_2);
}

void RaidSyncL2P2VO::AddTo(StateDigest& digest) const {
    RaidSyncBasicVO::AddTo(digest);
    vote.AddTo(digest);
    digest.AddAll(current_hp, current_cannon_ready_fail_time_index, mistake);
    digest.AddList(puzzle.Get()->gaps);
    digest.AddList(*current_symbol_values.Get());
    const auto rooms = guards.Get();
    for (const auto& [room, units] : *rooms) {
        for (const auto& [smid, guard] : units) digest.AddAll(room, smid, guard.current_hp);
    }
}

void RaidSyncStateL2P2::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const int32_t end = raid_in_game_vo.current_cannon_ready_fail_time_index;
    if (end != none && now >= end) FiringFail(now);
    if (std::exchange(has_new_answer_, false) && HasRiddle() && IsAnswered()) {
        SymbolPuzzle::CheckSymbol(*raid_in_game_vo.current_symbol_values.Get()) ? FiringSuccess(now)
                                                                                : FiringFail(now);
    }
    constexpr int32_t calling = 30;  // frames
    if (raid_in_game_vo.vote.Update() && make_symbol_time_index_ == none) {
        make_symbol_time_index_ = now + calling;
    }
    if (now == make_symbol_time_index_) MakeSymbol(now);
    if (std::exchange(has_new_kill_, false)) ShowKilled();
    if (std::exchange(has_new_hp_, false)) ShowGuards();
}

void RaidSyncStateL2P2::MakeSymbol(int32_t now) {
    constexpr int32_t one_for_each = -1, hard = 2;
    RaidSyncL2P2VO& all = raid_in_game_vo;
    EVENT_DEFINE::RAID_MAKE_CANNON_READY_ENEMY.Raise(one_for_each);
    const auto rooms = all.guards.Get();
    for (const auto& [room, units] : *rooms) {
        for (const auto& [smid, guard] : units) outlived_.emplace(room, smid);
    }
    all.guards.Set({});
    killed_.clear();  // those who fell since the last one
    all.current_cannon_ready_fail_time_index = now + all.IntArg(answer_length);
    const SymbolPuzzle puzzle = SymbolPuzzle::GenerateSymbol(all.fakeRandom(), all.Room().difficulty == hard);
    all.current_symbol_values.Set(puzzle.symbols);
    all.puzzle.Set(puzzle);
    game::Show(EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX,
               all.current_cannon_ready_fail_time_index.Get());
    for (int32_t room = 0; room < all.Room().RoomCount(); ++room) {
        if (all.Room().IsLive(room)) game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_START, room);
    }
    EVENT_DEFINE::RAID_SET_SYMBOL_TARGET_CHOOSE.Raise(ItemAt(puzzle.choices, all.room_index()));
}

void RaidSyncStateL2P2::ChooseSymbol(int32_t room, int32_t value) {
    const auto puzzle = raid_in_game_vo.puzzle.Get();
    if (room < 0 || static_cast<size_t>(room) >= puzzle->gaps.size()) return;
    const auto gap = static_cast<size_t>(puzzle->gaps[static_cast<size_t>(room)]);
    raid_in_game_vo.current_symbol_values.Change([&](auto& values) { values[gap] = value; });
    has_new_answer_ = true;
    game::Show(EVENT_DEFINE::RAID_UPDATE_BALLOT_SYMBOL_ANSWER);
}

bool RaidSyncStateL2P2::IsAnswered() const {
    const auto puzzle = raid_in_game_vo.puzzle.Get();
    const auto values = raid_in_game_vo.current_symbol_values.Get();
    return !puzzle->gaps.empty() &&
           std::ranges::none_of(puzzle->gaps, [&](int32_t gap) { return ItemAt(*values, gap) == 0; });
}

void RaidSyncStateL2P2::ForgetRiddle() {
    make_symbol_time_index_ = none;
    raid_in_game_vo.current_cannon_ready_fail_time_index = none;
    raid_in_game_vo.guards.Set({});
    killed_.clear();
    outlived_.clear();
    has_new_answer_ = has_new_kill_ = has_new_hp_ = false;
}

void RaidSyncStateL2P2::FiringSuccess(int32_t now) {
    constexpr int32_t flight = 150, last_flight = 210;  // frames
    ForgetRiddle();
    game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 0);
    game::Show(EVENT_DEFINE::RAID_BALLOT_SYMBOL_RESULT, true);
    const bool is_last = raid_in_game_vo.current_hp == 1;
    if (is_last) {
        DelayFrameManager::Instance().AddAction(now + flight,
                                                [] { game::Show(EVENT_DEFINE::RAID_SHOW_GET_MAP_UI, 0); });
    }
    DelayFrameManager::Instance().AddAction(
        now + (is_last ? last_flight : flight),
        engine::Bind<&RaidSyncStateL2P2::RaidBossUnderCannonAttack>(this));
}

void RaidSyncStateL2P2::RaidBossUnderCannonAttack() {
    RaidSyncL2P2VO& all = raid_in_game_vo;
    all.vote.Open(TimeUtils::GetCurrentTimeIndex() + all.IntArg(pause));
    all.current_hp = std::max(all.current_hp - 1, 0);
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites)
        StatisticsManager::Instance().SetPlayerHP(session_id, true, all.current_hp, all.total_hp);
    for (int32_t room = 0; room < all.Room().RoomCount(); ++room)
        game::Show(EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP, room, all.current_hp);
    game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, all.current_hp);
    if (all.current_hp == 0) RaidGameDataInBattleManager::Instance().Gameover(true);
    game::Show(EVENT_DEFINE::RAID_CANNON_RESET_CANNON);
    game::Show(EVENT_DEFINE::RAID_SHOW_GET_MAP_UI, all.current_hp);
}

void RaidSyncStateL2P2::FiringFail(int32_t now) {
    ForgetRiddle();
    raid_in_game_vo.vote.Open(now + raid_in_game_vo.IntArg(pause));
    EVENT_DEFINE::CANNON_FIRING_FAIL.Raise(now);
    game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 0);
    game::Show(EVENT_DEFINE::RAID_BALLOT_SYMBOL_RESULT, false);
    if (!std::exchange(raid_in_game_vo.mistake, true)) EVENT_DEFINE::STATISTICS_RAID_PHASE_2_MISTAKE.Raise();
}

void RaidSyncStateL2P2::KillCannonReadyBoss(int32_t room, int32_t smid) {
    if (outlived_.contains({room, smid})) return;
    killed_[room].insert(smid);
    UpdateCannonReadyBossHp(room, smid, 0, 0);
    has_new_kill_ = true;
}

// Health only falls: a report may be late.
void RaidSyncStateL2P2::UpdateCannonReadyBossHp(int32_t room, int32_t smid, const BigInt& hp,
                                                const BigInt& total_hp) {
    if (outlived_.contains({room, smid})) return;
    const auto known = raid_in_game_vo.GetCannonReadyBossByRoomIndex(room);
    const auto guard = known.find(smid);
    if (guard != known.end() && hp >= guard->second.current_hp) return;
    const BigInt total = guard == known.end() ? total_hp : guard->second.total_hp;
    raid_in_game_vo.guards.Change([&](RaidSyncL2P2VO::Guards& rooms) {
        rooms[room][smid] = {.boss_smid = smid, .current_hp = hp, .total_hp = total};
    });
    has_new_hp_ = true;
}

// Between riddles only those guards report who have outlived one.
bool RaidSyncStateL2P2::HasRiddle() const {
    return raid_in_game_vo.current_cannon_ready_fail_time_index != none;
}

void RaidSyncStateL2P2::ShowKilled() const {
    if (!HasRiddle()) return;
    for (const auto& [room, units] : killed_)
        game::Show(EVENT_DEFINE::L2_P2_CANNON_FINISH, room, static_cast<int32_t>(units.size()));
}

void RaidSyncStateL2P2::ShowGuards() const {
    if (!HasRiddle()) return;
    const auto rooms = raid_in_game_vo.guards.Get();
    for (const auto& [room, units] : *rooms) {
        for (const auto& [smid, guard] : units) {
            game::Show(EVENT_DEFINE::L2_P2_UPDATE_CANNON_BOSS_HP, room, smid, guard.current_hp,
                       guard.total_hp);
        }
    }
}

void RaidSyncStateL2P2::Show() const {
    game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, raid_in_game_vo.current_hp);
    game::Show(EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX,
               raid_in_game_vo.current_cannon_ready_fail_time_index.Get());
    ShowGuards();
    ShowKilled();
}

constexpr RaidRoute RaidL2P2SyncManager[] = {
    {SyncMeaasgeType::KillCannonReadyBoss, room_tells<EVENT_DEFINE::L2_P2_KILL_CANNON_READY_BOSS>},
    {SyncMeaasgeType::Update_CannonReadyBossHP, room_tells<EVENT_DEFINE::RAID_UPDATE_CANNON_READY_BOSS_HP>},
    {SyncMeaasgeType::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting,
     player_tells<EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY>},
    {SyncMeaasgeType::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy,
     player_tells<EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY>},
    {SyncMeaasgeType::Level_2_Phase_2_Choose_Symbol,
     room_tells<EVENT_DEFINE::RAID_LEVEL_2_PHASE_2_CHOOSE_SYMBOL>}};

// ---- robots

using Votes = std::vector<std::set<int32_t>>;

// What the people in the room are for; none while they think.
int32_t OptionOfPeople(const std::vector<int32_t>& people, const Votes& votes) {
    for (size_t option = 0; option < votes.size(); ++option) {
        if (std::ranges::any_of(votes[option], [&](int32_t id) { return Has(people, id); }))
            return static_cast<int32_t>(option);
    }
    return none;
}

// They wait for the people in their room, and do the same. Among themselves they solve it, one room after the
// other, with what others have answered.
void AnswerRiddle(RaidRobots& robots, const RaidSyncL2P2VO& all) {
    constexpr int32_t thinking = 120;  // frames
    const int32_t end = all.current_cannon_ready_fail_time_index;
    const int32_t begin = end - all.IntArg(answer_length);
    if (end == none || robots.frame < begin + thinking * robots.room_index) return;
    const Votes votes = RaidGameDataInBattleManager::Instance().GetCurrentChooses();
    const auto puzzle = all.puzzle.Get();
    const std::vector<int32_t>& options = ItemAt(puzzle->choices, robots.room_index);

    const std::vector<int32_t> people = robots.People();
    int32_t option = OptionOfPeople(people, votes);
    if (people.empty()) {
        const auto solution = puzzle->Solve(all.GetCurrentSymbolValues());
        const auto right = std::ranges::find(options, solution[static_cast<size_t>(robots.room_index)]);
        option = right == options.end() ? none : static_cast<int32_t>(right - options.begin());
    }
    if (option == none || static_cast<size_t>(option) >= votes.size()) return;
    for (const int32_t robot : robots.session_ids) {
        const bool has_voted = std::ranges::any_of(
            votes, [&](const std::set<int32_t>& voters) { return voters.contains(robot); });
        if (!has_voted)
            robots.Do(robot, command::raid_update_choose_symbol(option), all.IntArg(answer_length));
    }
}

void AnswerSymbols(RaidRobots& robots) {
    const auto decisions = RaidSyncMeaasgeManager::Instance().Now();
    const auto* all = dynamic_cast<const RaidSyncL2P2VO*>(decisions.get());
    if (!all) return;
    AnswerChallenge(robots, vote_length, 1);
    if (ItemAt(all->puzzle.Get()->choices, robots.room_index).empty()) return;
    AnswerRiddle(robots, *all);
}

constexpr RaidPhase symbol_rows[] = {{.level = 2,
                                      .phase = 1,
                                      .routes = RaidL2P2SyncManager,
                                      .battle = make_raid_vo<RaidLevel2Phase2VO>,
                                      .sync = make_raid_sync_vo<RaidSyncL2P2VO>,
                                      .answer = AnswerSymbols}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows symbol = symbol_rows;
}

}  // namespace game
