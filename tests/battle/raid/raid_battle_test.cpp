#include <algorithm>
#include <functional>
#include <gmock/gmock.h>
#include <string>
#include <utility>
#include <vector>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/raid/test_raid.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using Type = SyncMeaasgeType;

// All enemies of a room fall, now and then.
void StrikeDown(TestRaid& raid, int32_t room) {
    raid.Room(room).Do([] { EVENT_DEFINE::KILL_ALL_ENEMY.Raise(); });
}
void WinInRoom(TestRaid& raid, int32_t room, bool is_won = true) {
    raid.Room(room).Do([&] { RaidGameDataInBattleManager::Instance().Gameover(is_won); });
}

TEST(RaidBattle, TheCrystalIsSavedWhenTheLastBossFalls) {
    TestRaid raid({.players = 2, .clients = 2});
    while (!raid.Result(0) && raid.Frame() < longest_phase) {
        raid.Play(15);
        StrikeDown(raid, 0);
    }
    ASSERT_TRUE(raid.Result(0));
    EXPECT_TRUE(raid.Result(0)->is_win);
    EXPECT_TRUE(raid.Result(0)->full_hp);
    EXPECT_GT(raid.Frame(), 60 * BATTLE_DEFINE::FRAME_RATE);
}

TEST(RaidBattle, TheCrystalFallsWhenNobodyDefendsIt) {
    TestRaid raid({});
    std::vector<int32_t> healths;
    const auto listener = engine::Callback<void(int32_t, const int32_t&)>(
        [&](int32_t, int32_t health) { healths.push_back(health); });
    raid.Room(0).Do([&] { EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP.Listen(listener); });
    while (!raid.Result(0) && raid.Frame() < longest_phase) raid.Play(30);
    ASSERT_TRUE(raid.Result(0));
    EXPECT_FALSE(raid.Result(0)->is_win);
    EXPECT_FALSE(raid.Result(0)->full_hp);
    ASSERT_GE(healths.size(), 2u);
    EXPECT_TRUE(std::ranges::is_sorted(healths, std::greater()));
    EXPECT_FALSE(raid.Room(0).Do([] { return BattleUserDBManager::Instance().userDB.is_other_room_lose; }));
    EXPECT_FALSE(raid.Room(0).Do([] { return RaidGameDataInBattleManager::Instance().IsTimeUp(); }));
}

TEST(RaidBattle, WhoHasReachedTheCrystalShellsNoMore) {
    constexpr int32_t interval = 200, way = 300;  // frames
    TestBattle::Options options = TestRaid::RoomOf({}, 0);
    options.map = TestBattle::SampleMap();
    options.spawns = TestBattle::SampleSpawns();
    EnemyVO gunner = options.spawns.enemys["e1"];
    gunner.id = "gunner";
    gunner.type = EnemyType::LIMITED_TIME_BOSS;
    gunner.drop_args = interval;
    options.spawns.enemys.Add("gunner") = gunner;
    int32_t shots = 0;
    const auto count = engine::Callback<void(int32_t, int32_t)>([&](int32_t, int32_t) { ++shots; });
    TestBattle battle(options);
    battle.Do([&] { EVENT_DEFINE::RAID_CANNON_FIRE.Listen(count); });
    battle.MakeEnemy("gunner");
    battle.Play(way + 2 * interval);
    EXPECT_EQ(shots, 1);
}

// Level 1 ends in two rooms.
TEST(RaidBattle, AllRoomsWinTogetherAndLoseWithOne) {
    for (const bool second_wins : {true, false}) {
        TestRaid raid({.phase = 2});
        std::vector<bool> waits;
        const auto listener = engine::Callback<void(bool)>([&](bool is_shown) { waits.push_back(is_shown); });
        raid.Room(0).Do([&] { EVENT_DEFINE::RAID_WAIT_WIN.Listen(listener); });
        raid.Play(5);
        WinInRoom(raid, 0);
        raid.Play(5);
        EXPECT_THAT(waits, ElementsAre(true)) << "for the other room";
        EXPECT_FALSE(raid.Result(0));
        EXPECT_FALSE(raid.Result(1));
        WinInRoom(raid, 1, second_wins);
        raid.Play(5);
        EXPECT_THAT(waits, ElementsAre(true, false));
        for (int32_t room = 0; room < 2; ++room) {
            ASSERT_TRUE(raid.Result(room));
            EXPECT_EQ(raid.Result(room)->is_win, second_wins);
            const bool lost_elsewhere =
                raid.Room(room).Do([] { return BattleUserDBManager::Instance().userDB.is_other_room_lose; });
            EXPECT_EQ(lost_elsewhere, !second_wins && room == 0);
        }
    }
}

// His connection may be lost for so long that the server gives him up.
TEST(RaidBattle, WhoWaitsForOtherRoomsCanLeaveAllTheSame) {
    TestRaid raid({.phase = 2});
    raid.Play(5);
    WinInRoom(raid, 0);
    raid.Play(5);
    int32_t times = 0;
    raid.Room(0).Do([&] {
        const auto leave = engine::Callback<void()>([&] { ++times; });
        EVENT_DEFINE::FORCE_BATTLE_RESULT.Listen(leave);
        RaidGameDataInBattleManager::Instance().ForceGameOver();
        RaidGameDataInBattleManager::Instance().ForceGameOver();
        EVENT_DEFINE::FORCE_BATTLE_RESULT.Ignore(leave);
    });
    EXPECT_EQ(times, 1);
    WinInRoom(raid, 1);
    raid.Play(5);
    EXPECT_FALSE(raid.Result(0)) << "he has left before";
    EXPECT_TRUE(raid.Result(1));
}

// Everybody tells what his room does, or one does so for all.
TEST(RaidBattle, GoesTheSameWayHoweverOftenItIsTold) {
    TestRaid one({.players = 4, .clients = 1}), all({.players = 4, .clients = 4});
    for (int32_t i = 0; i < 40; ++i) {
        one.Play(60);
        all.Play(60);
        ASSERT_EQ(one.Room(0).Digest(), all.Room(0).Digest()) << "frame " << one.Frame();
    }
}

// He may be the only one in his room, and the others wait for what that has to say.
TEST(RaidBattle, WhoHasCaughtUpSaysWhatNobodyElseHas) {
    TestBattle::Options options = TestRaid::RoomOf({}, 0);
    const auto hit_on_crystal = [](TestBattle& battle, int32_t frames) {
        for (; frames > 0; --frames) {
            battle.Play(1);
            for (const D2D_CommondVO& command : battle.Net().NewCommands()) {
                if (command.args[1] == static_cast<int32_t>(Type::Update_Crystal_HP)) return command.args;
            }
        }
        return std::vector<int32_t>();
    };
    TestBattle there(options);
    const std::vector<int32_t> said = hit_on_crystal(there, longest_phase);
    ASSERT_FALSE(said.empty());
    const int32_t next = there.Frame() + 1;

    // The connection breaks, and has lost it, or the missed frames bring it.
    const auto after_break = [&](D2D_SyncFrameAction missed) {
        there.Do([&] {
            BattleSyncFrameManager::Instance().Reconnected();
            there.Net().SendSupplement({.frames = {missed}, .current_frame = missed.frame_index});
        });
        return hit_on_crystal(there, 2);
    };
    EXPECT_EQ(after_break({.frame_index = next}), said);
    // Frames that were asked for twice come twice: by then it's on its way.
    there.Do([&] { there.Net().SendSupplement({.current_frame = there.Frame() + 1}); });
    EXPECT_THAT(hit_on_crystal(there, 2), testing::IsEmpty());
    EXPECT_THAT(
        after_break({.frame_index = there.Frame() + 1, .actions = {{.session_id = 1, .cmds = {said}}}}),
        testing::IsEmpty());

    options.missed_frames = next;
    TestBattle alone(options);
    EXPECT_EQ(hit_on_crystal(alone, 3), said);

    std::string by_other = engine::Concat(next, " 2");
    for (const int32_t number : said) by_other += engine::Concat(' ', number);
    options.missed_script = by_other;
    TestBattle with_other(options);
    EXPECT_THAT(hit_on_crystal(with_other, 3), testing::IsEmpty());
}

TEST(RaidCopies, CountWhatOneClientSaysAndNotItsCopies) {
    RaidCopies copies;
    const auto is_first = [&](int32_t sender, int32_t frame, std::vector<int32_t> values) {
        return copies.IsFirst(RaidMsg(sender, Type::Clone_Boss_Dead, frame, 0, values));
    };
    EXPECT_TRUE(is_first(1, 100, {7}));
    EXPECT_FALSE(is_first(2, 100, {7}));
    EXPECT_TRUE(is_first(1, 100, {7})) << "two in the same frame";
    EXPECT_FALSE(is_first(2, 100, {7}));
    EXPECT_TRUE(is_first(2, 100, {8}));
    EXPECT_TRUE(is_first(2, 101, {7}));
}

TEST(RaidMsg, EndsWhereItsNumbersDo) {
    struct Case {
        std::vector<int32_t> values;
        bool is_broken;
    };
    // A player, and his damage.
    for (const Case& one :
         {Case{{4, 1, 500}, false}, Case{{}, true}, Case{{4}, true}, Case{{4, 2, 500}, true},
          Case{{4, 2'000'000'000, 500}, true}, Case{{4, -1, 500}, true}, Case{{4, 0}, true}}) {
        RaidMsg message(4, Type::Player_Damage, 1, 0, one.values);
        message.Int();
        const engine::BigInt damage = message.Big();
        EXPECT_EQ(message.IsBroken(), one.is_broken) << testing::PrintToString(one.values);
        EXPECT_EQ(damage, one.is_broken ? 0 : 500);
    }
}

// In each phase there is: they come from other people's clients.
TEST(RaidBattle, HearsNothingInBrokenMessages) {
    const engine::LogCapture log;
    constexpr int32_t kinds = 32;
    for (int32_t level = 1; level <= 4; ++level) {
        for (int32_t phase = 0; phase <= 2; ++phase) {
            TestRaid calm({.level = level, .phase = phase}), told({.level = level, .phase = phase});
            calm.Play(10);
            told.Play(10);
            for (int32_t kind = -1; kind < kinds; ++kind) {
                for (const int32_t room : {-1, 3, 32, 2'000'000'000}) {
                    told.Say(1, static_cast<Type>(kind), room, {1, 1, 1, 1});
                }
            }
            for (const Type type : {Type::Room_Result, Type::Player_Damage, Type::Update_Crystal_HP,
                                    Type::Player_Quit, Type::Update_Phase_3_Boss_HP}) {
                told.Say(1, type, 0, {});
            }
            calm.Play(30);
            told.Play(30);
            EXPECT_EQ(calm.Room(0).Digest(), told.Room(0).Digest()) << level << '.' << phase;
        }
    }
}

TEST(RaidBattle, PlayersWhoLeaveAreMissedInAllRooms) {
    TestRaid raid({.phase = 2, .players = 2});
    const auto limit = [&](int32_t room) {
        return raid.Room(room).Do([] { return RaidGameDataInBattleManager::Instance().GetEnemyLimit(); });
    };
    std::vector<int32_t> gone;
    const auto listener =
        engine::Callback<void(int32_t)>([&](int32_t session_id) { gone.push_back(session_id); });
    raid.Room(1).Do([&] { EVENT_DEFINE::RAID_QUIT_GAME.Listen(listener); });
    raid.Play(5);
    EXPECT_EQ(limit(0), 2 * RaidBasicVO::SINGLE_ENEMY_LIMIT);
    raid.Command(2, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
    raid.Play(5);
    EXPECT_EQ(limit(0), RaidBasicVO::SINGLE_ENEMY_LIMIT);
    EXPECT_EQ(limit(1), 2 * RaidBasicVO::SINGLE_ENEMY_LIMIT);
    EXPECT_THAT(gone, ElementsAre(2));
}

TEST(RaidTasks, AreTakenAndPaidWhenTheyEnd) {
    constexpr int32_t spend_40_gold = 2;
    TestRaid raid({});
    const auto in_room = [&](const auto& call) {
        return raid.Room(0).Do([&] { return call(RaidGameDataInBattleManager::Instance()); });
    };
    const auto accept = [&] {
        raid.Command(1, {static_cast<int32_t>(FrameSyncActionType::accept_available_task)});
        raid.Play(1);
        return in_room([](auto& rules) { return rules.Tasks().GetPlayerTasks(1).size(); });
    };
    const auto gold = [&] {
        return in_room([](auto&) { return PlayerInGameManager::GetPlayer(1)->gold(); });
    };
    raid.Play(5);
    EXPECT_EQ(accept(), 0u) << "nothing is on offer";
    in_room([&](auto& rules) {
        rules.Tasks().RegisterTaskPool({spend_40_gold});
        rules.Tasks().InitAvailableTask(1);
    });
    EXPECT_EQ(accept(), 1u);
    EXPECT_EQ(accept(), 1u) << "nobody can have a task twice";

    in_room([](auto&) { StatisticsManager::Instance().GetPlayerStaisVO(1)->total_spend_gold += 40; });
    const engine::Fixed before = gold();
    raid.Play(1);
    EXPECT_EQ(gold(), before + 30);
    EXPECT_EQ(accept(), 1u);
    raid.Play(40 * BATTLE_DEFINE::FRAME_RATE);
    in_room([&](auto& rules) {
        EXPECT_THAT(rules.GetTaskHistory(1),
                    ElementsAre(std::pair(spend_40_gold, true), std::pair(spend_40_gold, false)));
        EXPECT_TRUE(rules.Tasks().GetPlayerTasks(1).empty());
    });
}

}  // namespace
}  // namespace game
