/*
 * Alternates between two states, a vote and a timed hunt, until no map is left to solve. The hunt
 * draws a map, has the clones made and hears the rooms: a fallen clone puts its player on the list
 * of those who see their tiles, and an accepted tile changes the published map. Won or lost, a
 * hunt leads back to the vote through ChangeNextPhase, but the last map wins the raid. Ballot, map
 * and count sit in the VO, since both states or the robots need them.
 */
#include <algorithm>
#include <utility>

#include "base/cell.h"
#include "base/published.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/challenge_vote.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/crystal_board.h"
#include "battle/raid/level_4/treasure_map.h"
#include "battle/raid/raid_clone_state.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

// The second phase of level 4. Players vote for a hunt; then each has to beat his clone to see his tiles of a
// treasure map, and together they lay the way. Each map that is done in time brings them nearer to the end.
namespace game {

namespace {

using engine::BigInt;
using engine::Bind;

// ---- the room's own fight

class RaidLevel4Phase2VO : public RaidBasicVO {
    void OnRegister() override;
};

class RaidStateL4P2BossClone : public RaidCloneState {
    using RaidCloneState::RaidCloneState;

    // Round 0 takes set 1, round 1 takes set 2. A round passes with each hunt that ends in a new
    // vote, even a lost one.
    int32_t CloneSet() const override { return phase_3_index + 1; }
    void CloneDead(const P3EnemyVO& clone) override {
        // The player goes along with the unit, because the hunt counts these deaths by player: one
        // who has beaten his clone may see his tiles.
        SendRaidSync(SyncMeaasgeType::Clone_Boss_Dead, {clone.smid, clone.session_id});
    }
};

void RaidLevel4Phase2VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateL4P2BossClone>(STATE_RAID_BOSS_CLONE);
}

// ---- all rooms

class RaidSyncL4P2VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidSyncBasicVO::Construct(room);
        // Health is a number of maps in this phase. It's set ahead of the first state, whose Show
        // sends it.
        current_hp = HpOfRoom(room, room.room_index);
        SetState(STATE_RAID_L_4_P_2_1, {IntArg(treasure::FIRST_VOTE)});
    }
    void AddTo(StateDigest& digest) const override;

    // How a hunt has ended.
    void Success(int32_t hp);
    void Fail();

    std::vector<int32_t> GetCurrentCannonReadySuccessList() const override { return vote.Agreed(); }
    std::vector<int32_t> GetCurrentCannonReadyFailList() const override { return vote.Refused(); }
    int32_t GetCurrentMakeCannonReadyFailTimeIndex() const override { return vote.fail_time_index(); }
    int32_t GetNextCannonReadyIndex() const override { return vote.next_index(); }
    int32_t GetRemainedTimeIndex() const override { return remained_time_index; }
    std::optional<TreasureFragment> TryGetPlayerTreasureFragment(int32_t session_id) const override;
    std::pair<int32_t, int32_t> GetTreasureStartEnd() const override;
    // These two return copies, so callers keep what they have read even when the hunt ends and the
    // map is replaced.
    std::vector<int32_t> GetTreasureRoute() const override { return treasure_map.Get()->route; }
    std::map<int32_t, int32_t> GetSubmittedFragments() const override {
        return treasure_map.Get()->submitted_fragments;
    }
    bool HasPlayerKilledCloneBoss(int32_t player_session_id) const override {
        return Has(*killed_clone_boss_players.Get(), player_session_id);
    }

    ChallengeBallot vote{*this,
                         {.length_arg = treasure::VOTE_LENGTH,
                          .pause_arg = treasure::PAUSE_AFTER_REFUSAL,
                          .can_begin_again = false}};
    int32_t current_hp = 0;                         // maps that are still to be solved
    // It's -1 outside a hunt and also once a hunt has been decided, which Update and Show of the
    // hunt rely on.
    tolvi::Cell<int32_t> remained_time_index = -1;  // frame in which the hunt fails
    tolvi::Published<TreasureMap> treasure_map;
    tolvi::Published<std::vector<int32_t>> killed_clone_boss_players;  // session ids: they see their tiles

  private:
    void OnRegister() override;
    void ChangeNextPhase();
};

// Waits, and votes.
class RaidSyncStateL4P21 : public RaidStateOf<RaidSyncL4P2VO> {
    using RaidStateOf::RaidStateOf;

    void InitWith(const tolvi::StateData& data) override { wait_ = data.Get<int32_t>(0); }
    void OnEnter() override {
        ChallengeBallot& vote = raid_in_game_vo.vote;
        // The wait is a length, while the ballot takes the frame in which it ends.
        vote.Open(TimeUtils::GetCurrentTimeIndex() + wait_);
        // Votes go straight to the ballot. It belongs to the VO and not to this state, so it's
        // still there when the state has been left.
        Hear(EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY, Bind<&ChallengeBallot::Start>(&vote));
        Hear(EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY, Bind<&ChallengeBallot::Agree>(&vote));
        RaidGameDataInBattleManager::Instance().ResetToIdle();
    }
    void Update() override {
        // The one way from the vote to the hunt. While the ballot's Update returns false, this
        // state goes on.
        if (raid_in_game_vo.vote.Update()) raid_in_game_vo.SetState(RaidSyncBasicVO::STATE_RAID_L_4_P_2_2);
    }
    void Show() const override {
        constexpr int32_t votes = 1;
        game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, raid_in_game_vo.current_hp);
        game::Show(EVENT_DEFINE::RAID_L4_P2_CHANGE_STATE, votes);
    }
    void OnExit() override { raid_in_game_vo.vote.Close(); }

    int32_t wait_ = 0;  // frames
};

// The hunt.
class RaidSyncStateL4P22 : public RaidStateOf<RaidSyncL4P2VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override;
    void OnExit() override;
    void Update() override;
    void Show() const override;
    // The clone board is left out, since it's only used to show a player the health of his own
    // clone.
    void AddTo(StateDigest& digest) const override { digest.Add(pending_success_); }

    void AddCloneBoss(int32_t, const P3EnemyVO& clone) { clones_.Add(clone); }
    void UpdateCloneBossHP(int32_t room_index, int32_t smid, const BigInt& hp) {
        clones_.Lower(room_index, smid, hp);
    }
    void CloneBossDead(int32_t room_index, int32_t smid, int32_t session_id);
    void OnPlayerSubmitFragment(int32_t session_id, int32_t cell, int32_t packed_fragment);
    void ShowOwnClone() const;

    CloneBoard clones_;
    // Raised when the last tile is laid and taken back by Update, so a hunt ends there and not in
    // the middle of a message.
    bool pending_success_ = false;
};

void RaidSyncL4P2VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateL4P21>(STATE_RAID_L_4_P_2_1);
    Register<RaidSyncStateL4P22>(STATE_RAID_L_4_P_2_2);
}

void RaidSyncL4P2VO::Success(int32_t hp) {
    constexpr int32_t celebrates = 120;  // frames
    current_hp -= hp;
    // Without an end, the hunt's time can't run out during the frames between the last map and the
    // end of the raid.
    remained_time_index = -1;
    game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, current_hp);
    if (current_hp > 0) return ChangeNextPhase();
    // Only reached with no maps left. The state isn't changed here, so the solved map stays
    // published meanwhile. The action captures nothing and so doesn't depend on this object.
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + celebrates, [] {
        RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(true, true);
    });
}

void RaidSyncL4P2VO::Fail() {
    engine::LogInfo("RaidSyncL4P2VO Fail called");
    // A lost hunt takes nothing off current_hp; the same number of maps remains, and only the
    // round moves on.
    ChangeNextPhase();
}

void RaidSyncL4P2VO::ChangeNextPhase() {
    // Raised before the next vote starts. The hunt after it passes this index on when it has
    // clones made, so they come from the next set.
    SetPhase3Index(phase_3_index() + 1);
    game::Show(EVENT_DEFINE::RAID_UPDATE_CANNON_NEXT_CD, 0);
    SetState(STATE_RAID_L_4_P_2_1, {IntArg(treasure::NEXT_VOTE)});
}

std::optional<RaidSyncQueries::TreasureFragment> RaidSyncL4P2VO::TryGetPlayerTreasureFragment(
    int32_t session_id) const {
    const auto map = treasure_map.Get();
    const auto pair =
        std::ranges::find(map->player_pairs, session_id, &TreasureMap::PlayerFragmentPair::session_id);
    // There is no value between hunts, when the map is empty, nor for a player who wasn't in the
    // raid when the map was drawn. Whether his clone has fallen isn't tested here: callers ask
    // HasPlayerKilledCloneBoss for that.
    if (pair == map->player_pairs.end()) return {};
    return TreasureFragment{.packed_correct = pair->correct, .decoy_packed = pair->decoy};
}

std::pair<int32_t, int32_t> RaidSyncL4P2VO::GetTreasureStartEnd() const {
    const auto map = treasure_map.Get();
    if (map->route.empty()) return {-1, -1};
    return {map->route.front(), map->route.back()};
}

void RaidSyncL4P2VO::AddTo(StateDigest& digest) const {
    RaidSyncBasicVO::AddTo(digest);
    vote.AddTo(digest);
    const auto map = treasure_map.Get();
    digest.AddAll(current_hp, remained_time_index);
    digest.AddList(map->route);
    for (const TreasureMap::PlayerFragmentPair& pair : map->player_pairs) {
        digest.AddAll(pair.session_id, pair.correct, pair.decoy);
    }
    // Walked by session id, so the order in which the tiles were laid doesn't matter here.
    for (const auto& [session_id, tile] : map->submitted_fragments) digest.AddAll(session_id, tile);
    digest.AddList(*killed_clone_boss_players.Get());
}

void RaidSyncStateL4P22::OnEnter() {
    constexpr int32_t until_lost = 60;  // frames
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const auto session_ids = raid_in_game_vo.players.GetReadOnlyArray();
    pending_success_ = false;
    // Tested anew for each hunt, as players may have left since the last one. The early return
    // sets no end, draws no map and hears no reports; the raid idles until it's lost 60 frames
    // later.
    if (session_ids.Count() < raid_in_game_vo.IntArg(treasure::FEWEST_PLAYERS)) {
        raid_in_game_vo.SetState(RaidSyncBasicVO::STATE_RAID_P_3_IDLE);
        DelayFrameManager::Instance().AddAction(now + until_lost, [] {
            RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(false, true);
        });
        return;
    }
    constexpr int32_t may_lack_decoys = 1;  // difficulty
    raid_in_game_vo.remained_time_index = now + raid_in_game_vo.IntArg(treasure::HUNT_LENGTH);
    // The generator and the player list have to be at the same point in all rooms, or their maps
    // differ. If no route fits the number of players, the map stays empty, no tile is ever
    // accepted, and the hunt runs until its time is up.
    raid_in_game_vo.treasure_map.Set(CreateTreasureMap({session_ids.begin(), session_ids.end()},
                                                       raid_in_game_vo.Room().difficulty == may_lack_decoys,
                                                       raid_in_game_vo.fakeRandom()));
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    RaidGameDataInBattleManager::Instance().MakeBossClone(raid_in_game_vo.phase_3_index(),
                                                          players ? players->GetInGamePlayerCount() : 0);
    Hear(EVENT_DEFINE::L4_CLONE_BOSS_DEAD, Bind<&RaidSyncStateL4P22::CloneBossDead>(this));
    Hear(EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncStateL4P22::AddCloneBoss>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncStateL4P22::UpdateCloneBossHP>(this));
    Hear(EVENT_DEFINE::RAID_TREASURE_MAP_SUBMIT_FRAGMENT,
         Bind<&RaidSyncStateL4P22::OnPlayerSubmitFragment>(this));
}

void RaidSyncStateL4P22::Show() const {
    constexpr int32_t hunts = 2;
    // No end means that the hunt is decided or never began for lack of players, so there's nothing
    // to show again.
    if (raid_in_game_vo.remained_time_index == -1) return;
    game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, raid_in_game_vo.current_hp);
    game::Show(EVENT_DEFINE::RAID_L4_P2_CHANGE_STATE, hunts);
    if (!raid_in_game_vo.treasure_map.Get()->route.empty())
        game::Show(EVENT_DEFINE::RAID_TREASURE_MAP_CREATED);
    ShowOwnClone();
}

void RaidSyncStateL4P22::ShowOwnClone() const {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    for (const P3EnemyVO& clone : clones_.All()) {
        // The board holds the clones that all rooms have told of, so the player's own is picked
        // out by session id.
        if (clone.session_id == own)
            game::Show(EVENT_DEFINE::RAID_L4_P2_UDPATE_BOSS_HP, clone.current_hp, clone.total_hp);
    }
}

// Several clients tell of the same clone, and only the first death counts.
void RaidSyncStateL4P22::CloneBossDead(int32_t room_index, int32_t smid, int32_t session_id) {
    clones_.Lower(room_index, smid, 0);
    const auto map = raid_in_game_vo.treasure_map.Get();
    // Only players who were given tiles can unlock them. The list is kept by player, so a second
    // report changes nothing, even with another room or unit in it.
    const bool hunts =
        std::ranges::count(map->player_pairs, session_id, &TreasureMap::PlayerFragmentPair::session_id) > 0;
    if (!hunts || raid_in_game_vo.HasPlayerKilledCloneBoss(session_id)) return;
    raid_in_game_vo.killed_clone_boss_players.Change(
        [&](std::vector<int32_t>& players) { players.push_back(session_id); });
    game::Show(EVENT_DEFINE::RAID_TREASURE_MAP_SEND_FRAGMENT, session_id);
}

void RaidSyncStateL4P22::OnPlayerSubmitFragment(int32_t session_id, int32_t cell, int32_t packed_fragment) {
    if (!raid_in_game_vo.players.Contains(session_id)) return;
    // Works on a copy and publishes it only after Submit has accepted the tile, so a refused one
    // leaves the shared map as it was.
    TreasureMap map = *raid_in_game_vo.treasure_map.Get();
    if (!map.Submit(session_id, cell, packed_fragment)) return;
    // A refused tile has returned above, so it can't clear a success that still waits for Update.
    // With 2 players, the second accepted tile sets this.
    pending_success_ = map.IsSolved();
    raid_in_game_vo.treasure_map.Set(std::move(map));
    game::Show(EVENT_DEFINE::RAID_TREASURE_MAP_CELL_OCCUPIED, cell);
    if (pending_success_) game::Show(EVENT_DEFINE::RAID_TREASURE_MAP_SUCCESS);
}

// A map that is done in the last frame is in time.
void RaidSyncStateL4P22::Update() {
    constexpr int32_t one_map = 1;
    if (clones_.TakeChange()) ShowOwnClone();
    if (std::exchange(pending_success_, false)) return raid_in_game_vo.Success(one_map);
    const int32_t end = raid_in_game_vo.remained_time_index;
    // Without a success, the end frame itself is already too late: a hunt of 1800 frames that
    // began in frame 100 fails in frame 1900.
    if (end == -1 || TimeUtils::GetCurrentTimeIndex() < end) return;
    // Reset ahead of Fail, so the same hunt can't be lost twice.
    raid_in_game_vo.remained_time_index = -1;
    raid_in_game_vo.Fail();
}

void RaidSyncStateL4P22::OnExit() {
    clones_.Clear();
    raid_in_game_vo.remained_time_index = -1;
    // The vote that follows finds an empty route, which also keeps the robots from laying tiles
    // then.
    raid_in_game_vo.treasure_map.Set({});
    raid_in_game_vo.killed_clone_boss_players.Set({});
}

// ---- robots

// Whoever sees the tile that is wanted next places it.
void PlaceTile(RaidRobots& robots, const RaidSyncQueries& raid) {
    const std::map<int32_t, int32_t> submitted = raid.GetSubmittedFragments();
    const std::vector<int32_t> route = raid.GetTreasureRoute();
    const auto step = static_cast<int32_t>(submitted.size()) + 1;
    // The same count as in TreasureMap::NextCell. It stops when only the end of the route is left,
    // and also when there's no route: then step is 1, and 2 is not below 0.
    if (step + 1 >= static_cast<int32_t>(route.size())) return;
    const int32_t wanted = PackTreasureFragment(GetTreasureFragmentAtStep(route, step));
    for (const int32_t robot : robots.session_ids) {
        const auto tiles = raid.TryGetPlayerTreasureFragment(robot);
        // Robots are matched by tile and not by cell, because two players may hold equal tiles.
        // Using up one of these leaves the other for the later cell. As in Submit, each robot
        // places one tile at most.
        if (!tiles || tiles->packed_correct != wanted || submitted.contains(robot) ||
            !raid.HasPlayerKilledCloneBoss(robot)) {
            continue;
        }
        const int32_t cell = route[static_cast<size_t>(step)];
        // One tile per call. If the same one is told again before the first message has taken
        // effect, Submit refuses the second, as this robot has placed his by then.
        return robots.Tell(robot, SyncMeaasgeType::Treasure_Map_Submit_Fragment,
                           {cell * TreasureMap::cells + wanted});
    }
}

void AnswerTreasure(RaidRobots& robots) {
    AnswerChallenge(robots, treasure::VOTE_LENGTH);
    // Both are tried on each call, whatever the state. Now is dereferenced without a test, so
    // robots may only be asked while a phase for all rooms exists.
    PlaceTile(robots, *RaidSyncMeaasgeManager::Instance().Now());
}

// ----

void SubmitFragment(RaidMsg& message) {
    // A handler of its own is needed to split the number: 93 becomes cell 5 and tile 13. It
    // doesn't check ranges; Submit compares both parts with the one cell and tile that are wanted
    // and refuses the rest.
    const int32_t value = message.Int();
    if (message.IsBroken()) return;
    EVENT_DEFINE::RAID_TREASURE_MAP_SUBMIT_FRAGMENT.Raise(message.session_id, value / TreasureMap::cells,
                                                          value % TreasureMap::cells);
}

// Clone_Boss_Dead raises another event here than in the king's phase, because its handler takes
// the player as a third value. The sender above and that handler have to agree on the order: unit,
// then player, with the room in front.
constexpr RaidRoute RaidL4P2SyncManager[] = {
    {SyncMeaasgeType::Clone_Boss_Dead, room_tells<EVENT_DEFINE::L4_CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, room_tells<EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting,
     player_tells<EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY>},
    {SyncMeaasgeType::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy,
     player_tells<EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY>},
    {SyncMeaasgeType::Treasure_Map_Submit_Fragment, SubmitFragment}};

// Rows count phases from 0, so this is the one after the king's. Unlike his, it names an answer
// function for the robots.
constexpr RaidPhase treasure_rows[] = {{.level = 4,
                                        .phase = 1,
                                        .routes = RaidL4P2SyncManager,
                                        .battle = make_raid_vo<RaidLevel4Phase2VO>,
                                        .sync = make_raid_sync_vo<RaidSyncL4P2VO>,
                                        .answer = AnswerTreasure}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows treasure = treasure_rows;
}

}  // namespace game
