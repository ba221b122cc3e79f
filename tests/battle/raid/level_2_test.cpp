#include <gmock/gmock.h>
#include <map>
#include <set>

#include "battle/commands/raid_choices_commands.h"
#include "battle/players/raid_players.h"
#include "battle/raid/level_2/symbol_puzzle.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_sync.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/lookup.h"
#include "tests/battle/level_trial.h"
#include "tests/battle/raid/local_raid.h"
#include "tests/battle/raid/test_raid.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using Type = SyncMeaasgeType;

// ---- the riddle

TEST(SymbolPuzzle, CountsTimesAndDivideFirst) {
    using P = SymbolPuzzle;
    struct Case {
        int32_t x, op1, y, op2, z, result;
    };
    for (const Case& one : {Case{2, P::plus, 3, P::times, 4, 14}, Case{8, P::divide, 4, P::minus, 1, 1},
                            Case{5, P::minus, 5, P::times, 1, 0}, Case{2, P::times, 3, P::plus, 4, 10},
                            Case{9, P::minus, 7, P::divide, 2, 6}, Case{9, P::divide, 0, P::plus, 2, 2},
                            Case{5, P::plus, 5, -999, 1, 0}}) {
        EXPECT_EQ(P::SymbolCalculateWithPrecedence(one.x, one.op1, one.y, one.op2, one.z), one.result)
            << one.x << ' ' << one.op1 << ' ' << one.y << ' ' << one.op2 << ' ' << one.z;
    }
}

TEST(SymbolPuzzle, CanBeSolvedWhateverIsDrawn) {
    for (const bool is_hard : {false, true}) {
        std::set<int32_t> operators;
        engine::SeededRandom random(5), same(5);
        for (int32_t i = 0; i < 500; ++i) {
            const SymbolPuzzle puzzle = SymbolPuzzle::GenerateSymbol(random, is_hard);
            EXPECT_EQ(puzzle.symbols, SymbolPuzzle::GenerateSymbol(same, is_hard).symbols);
            ASSERT_EQ(puzzle.gaps.size(), 3u);
            const auto answers = puzzle.Solve(puzzle.symbols);
            std::vector<int32_t> whole = puzzle.symbols;
            for (size_t room = 0; room < 3; ++room) {
                EXPECT_EQ(std::set<int32_t>(puzzle.choices[room].begin(), puzzle.choices[room].end()).size(),
                          3u);
                whole[static_cast<size_t>(puzzle.gaps[room])] = answers[room];
            }
            EXPECT_TRUE(SymbolPuzzle::CheckSymbol(whole)) << testing::PrintToString(whole);
            EXPECT_GE(whole[6], 0);
            operators.insert({whole[1], whole[3]});
            if (is_hard) continue;
            EXPECT_THAT(puzzle.gaps, ElementsAre(0, 2, 4));
        }
        EXPECT_EQ(operators.size(), is_hard ? 4u : 2u);
    }
}

// ---- all rooms of a phase

// Players who answer as robots do; they have no heroes.
class RaidLevel2 : public ::testing::Test {
  protected:
    static TestRaid::Options Phase(int32_t phase, int32_t players = 2, int32_t clients = 1) {
        return {.level = 2, .phase = phase, .players = players, .clients = clients};
    }

    // Who doesn't sleep says his part once a second.
    static void Play(TestRaid& raid, int32_t players, int32_t frames, const std::set<int32_t>& asleep = {}) {
        for (; frames > 0; --frames) {
            if (raid.Frame() % second == 0) Answer(raid, players, asleep);
            raid.Play(1);
        }
    }
    static void Answer(TestRaid& raid, int32_t players, const std::set<int32_t>& asleep) {
        for (int32_t room = 0; room < raid.RoomCount(); ++room) {
            std::vector<int32_t> ids;
            for (int32_t seat = 1; seat <= players; ++seat) {
                const int32_t id = room * players + seat;
                if (!asleep.contains(id)) ids.push_back(id);
            }
            RaidRobots robots(room, raid.Frame(), ids);
            raid.Room(room).Do(
                [&] { FindRaidPhase(2, RaidGameDataInBattleManager::Instance().phase()).answer(robots); });
            for (const D2D_PlayerActionsVO& action : robots.TakeActions()) {
                const std::vector<int32_t>& args = action.cmds.args;
                if (args[0] != static_cast<int32_t>(FrameSyncActionType::sync_message)) {
                    raid.Command(action.session_id, args);
                } else {
                    raid.Say(action.session_id, static_cast<Type>(args[1]), args[3],
                             {args.begin() + 4, args.end()});
                }
            }
        }
    }
    static std::shared_ptr<const RaidSyncQueries> Decisions(TestRaid& raid, int32_t room) {
        return raid.Room(room).Do([] { return RaidSyncMeaasgeManager::Instance().Now(); });
    }
    static uint64_t DecisionsDigest(TestRaid& raid, int32_t room) {
        return raid.Room(room).Do([] {
            StateDigest digest;
            RaidSyncMeaasgeManager::Instance().AddTo(digest);
            return digest.Value();
        });
    }
};

TEST_F(RaidLevel2, TheMapIsFoundByRoomsThatSolveTogether) {
    constexpr int32_t players = 2;
    TestRaid raid(Phase(1, players));
    while (!raid.Result(0) && raid.Frame() < longest_phase) {
        Play(raid, players, 5);
        ASSERT_EQ(DecisionsDigest(raid, 0), DecisionsDigest(raid, 1)) << raid.Frame();
        ASSERT_EQ(DecisionsDigest(raid, 0), DecisionsDigest(raid, 2)) << raid.Frame();
    }
    for (int32_t room = 0; room < 3; ++room) {
        ASSERT_TRUE(raid.Result(room));
        EXPECT_TRUE(raid.Result(room)->is_win);
        EXPECT_FALSE(raid.Result(room)->mistake);
    }
    EXPECT_GT(raid.Frame(), 60 * second);
    EXPECT_LT(raid.Frame(), 180 * second);
}

// The others can't do without any room.
TEST_F(RaidLevel2, TheMapIsLostWhenARoomSleeps) {
    TestRaid raid(Phase(1));
    while (!raid.Result(0) && raid.Frame() < longest_phase) Play(raid, 2, 30, {1, 2});
    ASSERT_TRUE(raid.Result(2));
    EXPECT_FALSE(raid.Result(2)->is_win);
    EXPECT_TRUE(raid.Result(2)->mistake);
}

// Until the riddle is there.
void WaitForRiddle(TestRaid& raid, const std::function<void(int32_t frames)>& play) {
    const auto is_there = [&] {
        return raid.Room(0).Do(
            [] { return RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex() != -1; });
    };
    while (!is_there() && raid.Frame() < longest_phase) play(1);
    ASSERT_TRUE(is_there());
}

TEST_F(RaidLevel2, GuardsWhoFellBeforeARiddleDoNotCountForIt) {
    int32_t fallen = 0;
    const engine::Callback<void(int32_t, int32_t)> count = [&](int32_t, int32_t kills) { fallen = kills; };
    TestRaid raid(Phase(1));
    raid.Room(0).Do([&] { EVENT_DEFINE::L2_P2_CANNON_FINISH.Listen(count); });
    raid.Play(2);  // the first frame hears no messages yet
    raid.Say(1, Type::KillCannonReadyBoss, 0, {900});
    raid.Play(2);
    raid.Room(0).Do([] { RaidSyncMeaasgeManager::Instance().ShowState(); });  // for who comes back
    raid.Play(2);
    EXPECT_EQ(fallen, 0) << "they would be counted for the next riddle";
    WaitForRiddle(raid, [&](int32_t frames) { Play(raid, 2, frames); });
    raid.Say(1, Type::KillCannonReadyBoss, 0, {901});
    raid.Play(2);
    EXPECT_EQ(fallen, 1);
}

TEST_F(RaidLevel2, ARoomAnswersForThoseWhoAreStillThere) {
    constexpr int32_t players = 3;
    const auto symbol = [](TestRaid& raid, int32_t gap) {
        return ItemAt(Decisions(raid, 1)->GetCurrentSymbolValues(), gap);
    };
    TestRaid raid(Phase(1, players));
    const std::set<int32_t> asleep = {1, 2, 3};
    WaitForRiddle(raid, [&](int32_t frames) { Play(raid, players, frames, asleep); });
    const auto vote = [&](int32_t player, int32_t option) {
        raid.Command(player, {static_cast<int32_t>(FrameSyncActionType::raid_update_choose_symbol), option});
        raid.Play(5);
    };
    vote(1, 0);
    vote(1, 1);  // has changed his mind
    vote(2, 1);
    const auto quit = [&](int32_t player) {
        raid.Command(player, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
        raid.Play(5);
    };
    EXPECT_EQ(symbol(raid, 0), 0);
    quit(3);
    EXPECT_EQ(symbol(raid, 0), Decisions(raid, 0)->GetCurrentSymbolChoose()[0][1]);

    // What the second room has answered stays, though the others are of two minds now.
    for (const auto& [player, option] : {std::pair(4, 0), {5, 0}, {6, 1}}) vote(player, option);
    quit(4);
    EXPECT_EQ(symbol(raid, 2), Decisions(raid, 0)->GetCurrentSymbolChoose()[1][0]);
}

// All rooms have to hear of a vote: one that only a single room knows of would part them.
TEST_F(RaidLevel2, VotesAreCalledInAllRoomsOrInNone) {
    TestRaid raid(Phase(1));
    raid.Play(20 * second);
    raid.Command(1, {static_cast<int32_t>(FrameSyncActionType::raid_make_cannon_ready_enemy)});
    raid.Play(3);
    EXPECT_EQ(Decisions(raid, 0)->GetCurrentMakeCannonReadyFailTimeIndex(), -1);
    raid.Say(1, Type::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting, 0, {});
    raid.Play(3);
    const int32_t end = Decisions(raid, 0)->GetCurrentMakeCannonReadyFailTimeIndex();
    EXPECT_GT(end, raid.Frame());
    EXPECT_EQ(Decisions(raid, 2)->GetCurrentMakeCannonReadyFailTimeIndex(), end);
}

TEST_F(RaidLevel2, GoesTheSameWayHoweverOftenItIsTold) {
    constexpr int32_t players = 2;
    for (const int32_t phase : {1, 2}) {
        TestRaid one(Phase(phase, players, 1)), all(Phase(phase, players, players));
        for (int32_t i = 0; i < 60; ++i) {
            Play(one, players, 60);
            Play(all, players, 60);
            ASSERT_EQ(one.Room(0).Digest(), all.Room(0).Digest()) << phase << ", frame " << one.Frame();
        }
    }
}

// Two rooms on their way to the dragons, who come when all clones have fallen.
class RaidDragonsTest : public RaidLevel2 {
  protected:
    static constexpr int32_t clones_come = 40;  // frame

    RaidDragonsTest() {
        raid_.Room(0).Do([&] {
            EVENT_DEFINE::RAID_GET_PLAYER_COLOR.Listen(get_color_);
            EVENT_DEFINE::RAID_PHASE_THREE_MAKE_BOSS.Listen(make_boss_);
        });
        raid_.Play(5);
        raid_.Say(1, Type::RAID_SET_CHANGE_STATE_TIME_INDEX, 0, {clones_come});
        raid_.Play(clones_come - 3 - raid_.Frame());
    }
    // One after the other.
    void FellClones() {
        for (int32_t i = 0; i < 30; ++i) {
            for (int32_t room = 0; room < raid_.RoomCount(); ++room)
                raid_.Room(room).Do([] { EVENT_DEFINE::KILL_ALL_ENEMY.Raise(); });
            raid_.Play(5);
        }
    }
    int32_t ColorOf(int32_t session_id) {
        return raid_.Room((session_id - 1) / 2).Do([&] {
            const auto* player =
                dynamic_cast<const RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
            return player ? static_cast<int32_t>(player->player_color.Get()) : -1;
        });
    }

    std::map<int32_t, int32_t> colors_;  // by session id
    int32_t dragons_came_ = 0;
    TestRaid raid_{Phase(2)};

  private:
    const engine::Callback<void(int32_t, int32_t)> get_color_ =
        engine::Callback<void(int32_t, int32_t)>([this](int32_t id, int32_t color) { colors_[id] = color; });
    const engine::Callback<void(int32_t)> make_boss_ =
        engine::Callback<void(int32_t)>([this](int32_t) { ++dragons_came_; });
};

TEST_F(RaidDragonsTest, EverybodyGetsAColorWhichHeMayChange) {
    constexpr int32_t black = 1, white = 2;
    FellClones();
    EXPECT_EQ(dragons_came_, 1);
    ASSERT_EQ(colors_.size(), 4u);
    std::vector<int32_t> blacks, whites;
    for (const auto& [player, color] : colors_) {
        EXPECT_EQ(ColorOf(player), color);
        (color == black ? blacks : whites).push_back(player);
    }
    ASSERT_EQ(blacks.size(), 2u);
    const auto offer = [&](int32_t player, int32_t what) {
        raid_.Say(player, Type::RAID_NEED_CHANGE_DRAGON_COLOR, 0, {what});
        raid_.Play(2);
        return Decisions(raid_, 1)->GetNeedChangeDragonColorPlayers();
    };
    EXPECT_THAT(offer(blacks[0], black), ElementsAre(blacks[0], -1));
    EXPECT_THAT(offer(blacks[1], black), ElementsAre(blacks[0], -1)) << "one at a time";
    EXPECT_THAT(offer(blacks[0], -1), ElementsAre(-1, -1));
    offer(blacks[1], black);
    EXPECT_THAT(offer(whites[0], white), ElementsAre(-1, -1));
    EXPECT_EQ(ColorOf(blacks[1]), white);
    EXPECT_EQ(ColorOf(whites[0]), black);
    EXPECT_EQ(ColorOf(blacks[0]), black);
}

// He has no clone, and nobody waits for it to fall.
TEST_F(RaidDragonsTest, ComeAlsoWhenSomebodyHasJustLeft) {
    raid_.Command(2, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
    FellClones();
    EXPECT_EQ(colors_.size(), 3u);
    EXPECT_EQ(dragons_came_, 1);
}

TEST_F(RaidDragonsTest, ComeAlsoWhenACloneFallsBeforeItsRoomTellsOfIt) {
    std::vector<int32_t> just_come;
    const engine::Callback<void(int32_t, engine::BigInt, int32_t, int32_t)> add =
        [&](int32_t smid, engine::BigInt, int32_t, int32_t) { just_come.push_back(smid); };
    raid_.Room(0).Do([&] { EVENT_DEFINE::ADD_PHASE_3_BOSS_CLONE.Listen(add); });
    while (just_come.empty()) raid_.Play(1);
    raid_.Room(0).Do([&] { EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(just_come.front()); });
    FellClones();
    EXPECT_EQ(colors_.size(), 4u);
    EXPECT_EQ(dragons_came_, 1);
}

// What the own room says is heard here only when the test repeats it.
TEST(RaidDragons, WaitForARoomThatIsSlowToTellOfItsClones) {
    for (const bool leaves : {false, true}) {
        int dragons_came = 0;
        const engine::Callback<void(int32_t)> make_boss = [&](int32_t) { ++dragons_came; };
        TestBattle room(TestRaid::RoomOf({.level = 2, .phase = 2}, 0));
        room.Do([&] { EVENT_DEFINE::RAID_PHASE_THREE_MAKE_BOSS.Listen(make_boss); });
        const auto hear = [&](Type type, int32_t of_room, std::vector<int32_t> values) {
            room.Command(room.Frame() + 1, 1,
                         command::sync_message(static_cast<int32_t>(type), room.Frame(), of_room, values));
            room.Play(2);
        };
        const auto clone_falls = [&](int32_t of_room, int32_t owner) {
            constexpr int32_t clone = 7, seat = 0, hp = 100;
            hear(Type::Add_Phase_3_Boss_Clone_HP, of_room, {clone, owner, seat, 1, hp});
            hear(Type::Clone_Boss_Dead, of_room, {clone});
        };
        room.Play(5);
        hear(Type::RAID_SET_CHANGE_STATE_TIME_INDEX, 1, {1});
        room.Play(5 * second);
        clone_falls(0, 1);
        EXPECT_EQ(dragons_came, 0);
        leaves ? hear(Type::Player_Quit, 1, {2}) : clone_falls(1, 2);
        EXPECT_EQ(dragons_came, 1) << (leaves ? "he will never tell" : "");
    }
}

TEST_F(RaidDragonsTest, WhoLeavesOffersNothingAnyMore) {
    FellClones();
    ASSERT_FALSE(colors_.empty());
    const auto [player, color] = *colors_.begin();
    raid_.Say(player, Type::RAID_NEED_CHANGE_DRAGON_COLOR, 0, {color});
    raid_.Play(2);
    EXPECT_THAT(Decisions(raid_, 1)->GetNeedChangeDragonColorPlayers(), testing::Contains(player));
    raid_.Command(player, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
    raid_.Play(5);
    for (int32_t room = 0; room < raid_.RoomCount(); ++room)
        EXPECT_THAT(Decisions(raid_, room)->GetNeedChangeDragonColorPlayers(), ElementsAre(-1, -1)) << room;
}

TEST_F(RaidDragonsTest, WhoComesBackInThePauseSeesThatTheyHaveLeft) {
    int left = 0, step = -1;
    const engine::Callback<void()> leave = [&] { ++left; };
    const engine::Callback<void(int32_t)> take_step = [&](int32_t index) { step = index; };
    raid_.Room(0).Do([&] {
        EVENT_DEFINE::RAID_PHASE_THREE_DRAGON_LEAVE.Listen(leave);
        EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX.Listen(take_step);
    });
    FellClones();
    for (int32_t room = 0; room < raid_.RoomCount(); ++room) raid_.Say(1, Type::Phase_3_Boss_Dead, room, {0});
    raid_.Play(40);
    ASSERT_EQ(left, 1);
    step = -1;
    raid_.Room(0).Do([] { RaidSyncMeaasgeManager::Instance().ShowState(); });
    raid_.Play(1);
    EXPECT_EQ(left, 2);
    EXPECT_EQ(step, 1);
}

// ---- on one machine

TEST(RaidLevel2Alone, IsWonByWhoTakesPart) {
    for (const int32_t phase : {1, 2}) {
        for (const ScriptedPlayer::Style& style : {players::good, players::beginner, players::clumsy}) {
            const LocalRaid::Result result = LocalRaid{.level = 2, .phase = phase, .style = style}.Play();
            EXPECT_TRUE(result.won) << phase;
            EXPECT_GT(result.seconds, 90) << phase;
            EXPECT_LT(result.seconds, 210) << phase;
        }
    }
}

TEST(RaidLevel2Alone, IsLostByWhoSleeps) {
    for (const int32_t phase : {1, 2}) {
        const LocalRaid::Result result =
            LocalRaid{.level = 2, .phase = phase, .answers = false, .style = {.most_actions = 0}}.Play();
        EXPECT_FALSE(result.won) << phase;
        EXPECT_LT(result.seconds, 270) << phase;
    }
}

}  // namespace
}  // namespace game
