#include <gmock/gmock.h>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/players/raid_players.h"
#include "battle/raid/level_3/compass.h"
#include "battle/raid/level_3/dragon_duel.h"
#include "battle/raid/level_3/shields_room.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/battle/raid/local_raid.h"
#include "tests/battle/raid/test_raid.h"

namespace game {
namespace {

using engine::BigInt;
using ::testing::ElementsAre;
using Type = SyncMeaasgeType;

// ---- the compass

TEST(Compass, ArcHoldsBothOfItsEnds) {
    struct Case {
        int32_t start, length;
        std::vector<int32_t> inside, outside;
    };
    for (const Case& one : {Case{1, 3, {0, 30, 300, 359}, {31, 299}}, Case{5, 2, {90, 150}, {89, 151, 0}},
                            Case{3, 3, {0, 90}, {91, 359}}, Case{4, 0, {120}, {119, 121}},
                            Case{7, 12, {0, 210, 211, 359}, {}}, Case{0, 3, {0, 270}, {1, 269}}}) {
        const CompassArc arc{one.start, one.length};
        for (const int32_t degrees : one.inside)
            EXPECT_TRUE(arc.Holds(degrees)) << one.start << ' ' << one.length << ' ' << degrees;
        for (const int32_t degrees : one.outside)
            EXPECT_FALSE(arc.Holds(degrees)) << one.start << ' ' << one.length << ' ' << degrees;
    }
    EXPECT_EQ((CompassArc{1, 3}.From(15)), -30);
    EXPECT_EQ((CompassArc{1, 3}.From(195)), 150);
}

TEST(Compass, RoundsMakeTheArcSmallerAndTurnItBack) {
    CompassArc arc{.length = 8};
    arc.Shrink(3 * 150, 150);
    EXPECT_EQ(arc.length, 5);
    arc.Shrink(10'000, 150);
    EXPECT_EQ(arc.length, 0);
    for (const auto& [frames, start] :
         {std::pair{0, 0}, std::pair{149, 0}, std::pair{150, 11}, std::pair{299, 11}, std::pair{1800, 0}}) {
        arc.Turn(frames, 150);
        EXPECT_EQ(arc.start, start) << frames;
    }
}

TEST(Compass, RoomsTurnThePointerAgainstEachOther) {
    BigInt huge;
    ASSERT_TRUE(BigInt::Parse("216000000000000000000000600", huge));
    EXPECT_EQ(TurnedPointer(15, 600, 0, 600), 14);
    EXPECT_EQ(TurnedPointer(15, 0, 1199, 600), 16);
    EXPECT_EQ(TurnedPointer(15, 77'000, 77'000, 600), 15);
    EXPECT_EQ(TurnedPointer(15, 20 * 600, 0, 600), 355);
    EXPECT_EQ(TurnedPointer(15, huge, 0, 600), 14);
}

// ---- the two dragons

TEST(DragonDuel, ShieldsAreThreeAndHoldWhatTheyCan) {
    DragonDuel duel;
    duel.Start(2, 5, 2);
    for (int32_t i = 0; i < 2; ++i) EXPECT_TRUE(duel.AddShield(0));
    EXPECT_TRUE(duel.AddShield(2));
    EXPECT_FALSE(duel.AddShield(1)) << "a fourth one";
    EXPECT_TRUE(duel.MoveShield(0, 1));
    EXPECT_FALSE(duel.MoveShield(1, 1));
    EXPECT_FALSE(duel.MoveShield(1, 3)) << "no such room";
    EXPECT_TRUE(duel.Strike(1, 1));
    EXPECT_EQ(duel.blue_current_hp(), 5);
    EXPECT_FALSE(duel.MoveShield(1, 0)) << "it's gone";
    EXPECT_FALSE(duel.Strike(0, 3));
    EXPECT_EQ(duel.blue_current_hp(), 3);
    EXPECT_FALSE(duel.Strike(0, 9));
    EXPECT_EQ(duel.blue_current_hp(), 0) << "never below";
    EXPECT_EQ(duel.ShieldsOf(2), 1);

    EXPECT_FALSE(duel.Charge());
    EXPECT_TRUE(duel.Charge());
    EXPECT_EQ(duel.black_current_hp(), 1);
    EXPECT_EQ(duel.current_charge(), 0);
}

TEST(DragonDuel, FrameDecidesWhomItStrikesAndWhoFightsWhom) {
    const DragonStrike strike = DragonStrike::At(4321, 10'001, 3);
    EXPECT_EQ(strike.room, 0);
    EXPECT_EQ(strike.strength, 1);
    EXPECT_EQ(DragonStrike::At(4321, 2'147'483'647, 0).strength, 1);
    EXPECT_THAT(RolesAt(12'345), ElementsAre(0, 1, 2));
    EXPECT_THAT(RolesAt(10'700), ElementsAre(1, 0, 2));
}

TEST(DragonDuel, OwnRoomIsPreferredForItsShield) {
    EXPECT_EQ(RoomForShield({{1, 0}, {2, 0}, {3, 1}}, 1), 0);
    EXPECT_EQ(RoomForShield({{1, 0}, {2, 1}}, 1), 1);
    EXPECT_EQ(RoomForShield({{1, 2}, {2, 0}}, 1), 0) << "the first of several";
    EXPECT_EQ(RoomForShield({}, 1), 1);
}

// ---- all rooms of a phase

// Players without heroes: what falls, falls by the test.
class RaidLevel3 : public ::testing::Test {
  protected:
    static constexpr int32_t players = 2;

    static TestRaid::Options Phase(int32_t phase, int32_t clients = 1) {
        return {.level = 3, .phase = phase, .players = players, .clients = clients};
    }
    static std::shared_ptr<const RaidSyncQueries> Decisions(TestRaid& raid, int32_t room = 0) {
        return raid.Room(room).Do([] { return RaidSyncMeaasgeManager::Instance().Now(); });
    }
    static int32_t Step(TestRaid& raid) {
        return dynamic_cast<const RaidSyncBasicVO&>(*Decisions(raid)).phase_3_index();
    }
    static uint64_t DecisionsDigest(TestRaid& raid, int32_t room) {
        return raid.Room(room).Do([] {
            StateDigest digest;
            RaidSyncMeaasgeManager::Instance().AddTo(digest);
            return digest.Value();
        });
    }
    static void ExpectSameDecisions(TestRaid& raid) {
        for (int32_t room = 1; room < raid.RoomCount(); ++room)
            ASSERT_EQ(DecisionsDigest(raid, room), DecisionsDigest(raid, 0)) << raid.Frame();
    }
    // All enemies of a room fall, but for its bosses, whose own health is endless.
    static void Fight(TestRaid& raid, int32_t room, int32_t damage_to_bosses = 0) {
        raid.Room(room).Do([&] {
            for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
                HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
                if (!health) continue;
                if (health->total_hp.Get() >= 1'000'000'000) {
                    health->hp = health->hp.Get() - damage_to_bosses;
                } else {
                    EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
                }
            }
        });
    }
    static void VoteForChallenge(TestRaid& raid) {
        raid.Say(1, Type::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting, 0, {});
        raid.Play(2);
        for (const int32_t id : {2, 3})
            raid.Say(id, Type::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy, 0, {1});
    }
    // The pointer is led into the arc.
    static void PlayCompass(TestRaid& raid) {
        raid.Play(5);
        const auto decisions = Decisions(raid);
        if (Step(raid) == 0 && decisions->GetCurrentMakeCannonReadyFailTimeIndex() == -1)
            VoteForChallenge(raid);
        const int32_t pointer = decisions->GetCurrentPointerForward();
        const CompassArc arc{decisions->GetLuckyWheelStart(), decisions->GetLuckyWheelLength()};
        const int32_t way = pointer == -1 || std::abs(arc.From(pointer)) < 20 ? 0 : arc.From(pointer);
        Fight(raid, 0, way < 0 ? 100 : 0);
        Fight(raid, 1, way > 0 ? 100 : 0);
    }
    static void PlayShields(TestRaid& raid) {
        raid.Play(5);
        for (int32_t room = 0; room < 3; ++room) Fight(raid, room, 2000);
    }
    template <class Play>
    static void ExpectEnd(int32_t phase, bool is_won, const Play& play) {
        std::vector<uint64_t> ends;
        for (const int32_t clients : {1, players}) {
            TestRaid raid(Phase(phase, clients));
            while (!raid.Result(0) && raid.Frame() < longest_phase) {
                play(raid);
                ExpectSameDecisions(raid);
            }
            for (int32_t room = 0; room < raid.RoomCount(); ++room) {
                ASSERT_TRUE(raid.Result(room));
                EXPECT_EQ(raid.Result(room)->is_win, is_won);
            }
            ends.push_back(DecisionsDigest(raid, 0));
            EXPECT_EQ(ends.back(), ends.front()) << "each client tells the same";
        }
    }
};

TEST_F(RaidLevel3, CompassIsWonTogether) {
    ExpectEnd(1, true, PlayCompass);
}
TEST_F(RaidLevel3, DragonIsBeatenTogether) {
    ExpectEnd(2, true, PlayShields);
}
// Nobody fights the bosses, and the white dragon falls.
TEST_F(RaidLevel3, WhiteDragonCannotHoldOutAlone) {
    ExpectEnd(2, false, [](TestRaid& raid) {
        raid.Play(5);
        for (int32_t room = 0; room < 3; ++room) Fight(raid, room);
    });
}

// Clones that nobody beats, and a pointer that nobody turns, lead back to the vote.
TEST_F(RaidLevel3, CompassBeginsAnewWhenItFails) {
    TestRaid raid(Phase(1));
    const auto until = [&](int32_t step, bool fights) {
        while (Step(raid) != step && raid.Frame() < longest_phase) {
            raid.Play(5);
            if (fights) {
                for (int32_t room = 0; room < 2; ++room) Fight(raid, room);
            }
        }
        ASSERT_EQ(Step(raid), step) << raid.Frame();
    };
    for (const bool has_clones : {true, false}) {
        raid.Play(5);
        VoteForChallenge(raid);
        until(1, false);
        if (!has_clones) until(2, true);
        until(0, false);
        ExpectSameDecisions(raid);
        raid.Play(5);
        EXPECT_EQ(Decisions(raid)->GetCurrentPointerForward(), -1);
        EXPECT_EQ(Decisions(raid)->GetRemainedTimeIndex(), -1);
    }
    EXPECT_FALSE(raid.Result(0));
}

// Each client of a room tells of its clones, some of them late.
TEST_F(RaidLevel3, ClonesFallOnceWhateverSlowClientsTell) {
    TestRaid raid(Phase(1));
    raid.Play(5);
    VoteForChallenge(raid);
    raid.Play(340);
    const auto clones = [&](int32_t room) {
        const std::vector<P3EnemyVO> all = Decisions(raid)->GetCurrentPhase3EnemyCloneHp();
        EXPECT_EQ(all.size(), players);
        for (const P3EnemyVO& clone : all) EXPECT_EQ(clone.room_index, room);
        return all;
    };
    const std::vector<P3EnemyVO> first = clones(0);
    ASSERT_EQ(first.size(), players);
    raid.Say(1, Type::Clone_Boss_Dead, 0, {first[0].smid});
    raid.Play(2);
    raid.Say(2, Type::Add_Phase_3_Boss_Clone_HP, 0, {first[0].smid, 1, 0, 1, 5000});
    raid.Play(2);
    raid.Say(1, Type::Clone_Boss_Dead, 0, {first[1].smid});
    raid.Play(20);

    const std::vector<P3EnemyVO> second = clones(1);
    ASSERT_EQ(second.size(), players);
    for (const P3EnemyVO& clone : second)
        raid.Say(3, Type::Update_Phase_3_Boss_Clone_HP, 1, {clone.smid, 1, 0});
    raid.Play(2);
    for (const P3EnemyVO& clone : second) raid.Say(3, Type::Clone_Boss_Dead, 1, {clone.smid});
    raid.Play(2);
    EXPECT_EQ(Step(raid), 2);
    ExpectSameDecisions(raid);
}

TEST_F(RaidLevel3, CloneThatFallsAtOnceLeavesTheOthersToFight) {
    TestRaid raid(Phase(1));
    raid.Play(5);
    VoteForChallenge(raid);
    std::vector<int32_t> just_come;
    const engine::Callback<void(int32_t, BigInt, int32_t, int32_t)> add =
        [&](int32_t smid, BigInt, int32_t, int32_t) { just_come.push_back(smid); };
    raid.Room(0).Do([&] { EVENT_DEFINE::ADD_PHASE_3_BOSS_CLONE.Listen(add); });
    while (just_come.empty()) raid.Play(1);
    raid.Room(0).Do([&] { EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(just_come.front()); });
    raid.Play(20);
    const std::vector<P3EnemyVO> clones = Decisions(raid)->GetCurrentPhase3EnemyCloneHp();
    ASSERT_EQ(clones.size(), players);
    for (const P3EnemyVO& clone : clones) EXPECT_EQ(clone.room_index, 0) << "the round isn't over";
}

TEST_F(RaidLevel3, CloneThatFallsWhenTheTimeIsJustOverOpensNoWayToThePointer) {
    TestRaid raid(Phase(1));
    raid.Play(5);
    VoteForChallenge(raid);
    raid.Play(340);
    const auto all_fall = [&](int32_t room) {
        for (const P3EnemyVO& clone : Decisions(raid)->GetCurrentPhase3EnemyCloneHp())
            raid.Say(1, Type::Clone_Boss_Dead, room, {clone.smid});
    };
    all_fall(0);
    raid.Play(20);
    raid.Play(Decisions(raid)->GetRemainedTimeIndex() - raid.Frame());
    all_fall(1);
    raid.Play(5);
    EXPECT_EQ(Step(raid), 0);
}

// Half of four are no majority; of three, who are left, two are.
TEST_F(RaidLevel3, WhoHasLeftIsNotWaitedFor) {
    TestRaid raid(Phase(1));
    const auto vote = [&] {
        raid.Say(1, Type::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting, 0, {});
        raid.Play(2);
        raid.Say(2, Type::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy, 0, {1});
        raid.Play(310);
    };
    raid.Play(2);
    vote();
    EXPECT_EQ(Step(raid), 0);
    raid.Command(4, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
    raid.Play(250);
    vote();
    EXPECT_EQ(Step(raid), 1);
    ExpectSameDecisions(raid);
}

TEST_F(RaidLevel3, BossesAreHandedOutInTheOrderOfThosePresent) {
    TestRaid raid({.level = 3, .phase = 1, .players = 3});
    raid.Play(2);
    raid.Command(2, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
    raid.Play(5);
    std::vector<int32_t> owners;
    const auto add = engine::Callback<void(int32_t, int32_t, const BigInt&, int32_t)>(
        [&](int32_t, int32_t owner, const BigInt&, int32_t) { owners.push_back(owner); });
    raid.Room(0).Do([&] {
        EVENT_DEFINE::ADD_PHASE_3_BOSS.Listen(add);
        RaidGameDataInBattleManager::Instance().MakeL3P23Boss();
    });
    raid.Play(3);
    raid.Room(0).Do([&] { EVENT_DEFINE::ADD_PHASE_3_BOSS.Ignore(add); });
    EXPECT_THAT(owners, ElementsAre(1, 1)) << "of the first and the third seat";
}

// From clients of other rooms anything may come.
TEST_F(RaidLevel3, BrokenMessagesChangeNothing) {
    for (const int32_t phase : {1, 2}) {
        TestRaid raid(Phase(phase)), calm(Phase(phase));
        for (TestRaid* one : {&raid, &calm}) {
            one->Play(5);
            if (phase == 1) VoteForChallenge(*one);
            one->Play(320);
            ASSERT_EQ(Step(*one), 1);
        }
        const int32_t wild[] = {-1, 0, 1, 2, 3, 99, 2'147'483'647};
        for (int32_t type = 2; type < 40; ++type) {
            if (type == 13 || type == 14 || type == 15 || type == 22) continue;  // those are meant so
            for (const int32_t room : wild) raid.Say(1, static_cast<Type>(type), room, {});
            raid.Say(1, static_cast<Type>(type), 99, {1, 2, 3, 4, 5, 6});
            raid.Say(1, static_cast<Type>(type), 0, {7, 1, 0, 1'000'000, 5});
        }
        raid.Play(60);
        calm.Play(60);
        for (int32_t room = 0; room < raid.RoomCount(); ++room)
            EXPECT_EQ(DecisionsDigest(raid, room), DecisionsDigest(calm, room)) << phase;
    }
}

// What a player chooses stays his, whatever he says.
TEST_F(RaidLevel3, ShieldGoesToTheRoomThatIsWanted) {
    TestRaid raid(Phase(2));
    const auto own = [&] {
        return raid.Room(0).Do(
            [] { return RaidGameDataInBattleManager::Instance().GetVo<RaidLevel3Phase3VO>(); });
    };
    constexpr auto start = static_cast<int32_t>(FrameSyncActionType::raid_start_change_shield);
    constexpr auto change = static_cast<int32_t>(FrameSyncActionType::raid_change_shield);
    raid.Command(1, {change, 1});
    raid.Play(2);
    EXPECT_TRUE(own()->change_shield_list().empty()) << "nobody has asked";
    raid.Command(1, {start});
    raid.Play(2);
    for (const int32_t room : {2, 1, 77, -1}) raid.Command(1, {change, room});
    raid.Play(2);
    EXPECT_THAT(own()->change_shield_list(), ElementsAre(testing::Pair(1, 1)));
    raid.Play(250);
    EXPECT_TRUE(own()->change_shield_list().empty());
    EXPECT_GT(own()->can_change_shield_time_index(), raid.Frame());
}

// ---- one person, beside robots

class RaidLevel3Alone : public ::testing::TestWithParam<int32_t> {};

TEST_P(RaidLevel3Alone, IsWonByWhoTakesPartAndLostByWhoSleeps) {
    const LocalRaid::Result fights = LocalRaid{.level = 3, .phase = GetParam()}.Play();
    EXPECT_TRUE(fights.won);
    EXPECT_LT(fights.seconds, 200);
    const LocalRaid::Result sleeps =
        LocalRaid{.level = 3, .phase = GetParam(), .answers = false, .style = {.most_actions = 0}}.Play();
    EXPECT_FALSE(sleeps.won);
    EXPECT_LT(sleeps.seconds, 250);
}
INSTANTIATE_TEST_SUITE_P(Phases, RaidLevel3Alone, ::testing::Values(1, 2));

}  // namespace
}  // namespace game
