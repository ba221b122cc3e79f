#include <algorithm>
#include <functional>
#include <gmock/gmock.h>
#include <map>

#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/raid/level_4/finale.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/battle/raid/test_raid.h"

// The king of dragons, his clones, and what players have to do besides fighting.
namespace game {
namespace {

using engine::BigInt;
using Type = SyncMeaasgeType;

constexpr int32_t longest_finale = 240 * second;

class RaidLevel4 {
  public:
    explicit RaidLevel4(int32_t phase, int32_t players = 2, int32_t clients = 1)
        : phase_(phase),
          players_(players),
          raid({.level = 4, .phase = phase, .players = players, .clients = clients}) {
        for (int32_t room = 0; room < raid.RoomCount(); ++room) {
            raid.Room(room).Do([&] {
                EVENT_DEFINE::ADD_PHASE_3_BOSS.Listen(
                    engine::Callback<void(int32_t, int32_t, const BigInt&, int32_t)>(
                        [this, room](int32_t smid, int32_t, const BigInt&, int32_t) {
                            kings[room].push_back(smid);
                        }));
                EVENT_DEFINE::ADD_PHASE_3_BOSS_CLONE.Listen(
                    engine::Callback<void(int32_t, const BigInt&, int32_t, int32_t)>(
                        [this, room](int32_t smid, const BigInt&, int32_t, int32_t) {
                            clones[room].push_back(smid);
                        }));
            });
        }
    }

    // Nobody gets through, and whoever has a boss before him hurts it.
    void Fight(int32_t damage = 4000) {
        for (int32_t room = 0; room < raid.RoomCount(); ++room) {
            raid.Room(room).Do([&] {
                for (const int32_t smid : std::exchange(clones[room], {}))
                    EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
                for (const int32_t smid : kings[room]) {
                    auto* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
                    if (health) health->hp = BigInt(health->hp.Get() - damage);
                }
            });
        }
    }
    // All do what robots would.
    void Answer() {
        const RaidPhase& rules = FindRaidPhase(4, phase_);
        if (!rules.answer) return;
        for (int32_t room = 0; room < raid.RoomCount(); ++room) {
            std::vector<int32_t> everybody;
            for (int32_t seat = 0; seat < players_; ++seat) everybody.push_back(room * players_ + seat + 1);
            const auto actions = raid.Room(room).Do([&] {
                RaidRobots robots(room, raid.Frame(), everybody);
                rules.answer(robots);
                return robots.TakeActions();
            });
            for (const D2D_PlayerActionsVO& action : actions) {
                const std::vector<int32_t>& args = action.cmds.args;
                if (args[0] == static_cast<int32_t>(FrameSyncActionType::sync_message)) {
                    raid.Say(action.session_id, static_cast<Type>(args[1]), args[3],
                             {args.begin() + 4, args.end()});
                } else {
                    raid.Command(action.session_id, args);
                }
            }
        }
    }
    // Until it's decided: answers whether it's won.
    bool PlayOn(const std::function<void()>& each_second) {
        while (!raid.Result(0) && raid.Frame() < longest_finale) {
            each_second();
            raid.Play(second);
        }
        EXPECT_TRUE(raid.Result(0)) << "it has no end";
        for (int32_t room = 1; room < raid.RoomCount(); ++room)
            EXPECT_EQ(raid.Result(room)->is_win, raid.Result(0)->is_win);
        return raid.Result(0) && raid.Result(0)->is_win;
    }
    template <class Call>
    auto Ask(int32_t room, const Call& call) {
        return raid.Room(room).Do([&] { return call(*RaidSyncMeaasgeManager::Instance().Now()); });
    }

  private:
    const int32_t phase_, players_;

  public:
    std::map<int32_t, std::vector<int32_t>> kings, clones;  // units by room
    TestRaid raid;
};

TEST(RaidKing, FallsWithHisLastLife) {
    RaidLevel4 level(0);
    std::vector<BigInt> healths;
    level.raid.Room(0).Do([&] {
        EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP.Listen(
            engine::Callback<void(const BigInt&)>([&](const BigInt& hp) { healths.push_back(hp); }));
    });
    EXPECT_TRUE(level.PlayOn([&] { level.Fight(); }));
    EXPECT_TRUE(std::ranges::is_sorted(healths, std::greater()));
    ASSERT_FALSE(healths.empty());
    EXPECT_EQ(healths.back(), 0);
    EXPECT_EQ(level.kings[0].size(), 6u) << "three lives, and one of him for each player";
}

TEST(RaidKing, WinsWithTheTime) {
    RaidLevel4 level(0);
    EXPECT_FALSE(level.PlayOn([] {}));
    EXPECT_GT(level.raid.Frame(), 120 * second);
}

TEST(RaidKing, ComesBackWhenAllClonesHaveFallen) {
    RaidLevel4 level(0, 3, 3);
    while (level.clones[0].empty() && level.raid.Frame() < longest_finale) {
        level.Fight(0);
        for (const int32_t king : level.kings[0]) {
            level.raid.Room(0).Do([&] {
                if (auto* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(king))
                    health->hp = BigInt(health->hp.Get() - 6000);
            });
        }
        level.raid.Play(5);
    }
    ASSERT_EQ(level.clones[0].size(), 3u);
    EXPECT_EQ(level.kings[0].size(), 3u);
    const std::vector<int32_t> clones = level.clones[0];
    for (const int32_t clone : clones) {
        EXPECT_EQ(level.kings[0].size(), 3u);
        level.raid.Room(0).Do([&] { EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(clone); });
        level.raid.Play(10);
    }
    EXPECT_EQ(level.kings[0].size(), 6u);
}

// The others hear of it only when the clones have been counted.
TEST(RaidKing, DoesntWaitForClonesOfWhoHasLeft) {
    constexpr int32_t nobody_tells = 0;
    RaidLevel4 level(0, 3, nobody_tells);
    level.raid.Play(460);
    level.raid.Command(3, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
    level.raid.Say(1, Type::Phase_3_Boss_Dead, 0, {0});
    level.raid.Play(5);
    ASSERT_EQ(level.clones[0].size(), 2u);
    level.raid.Say(3, Type::Player_Quit, 0, {3});
    for (const int32_t clone : level.clones[0]) level.raid.Say(1, Type::Clone_Boss_Dead, 0, {clone});
    const size_t before = level.kings[0].size();
    level.raid.Play(5);
    EXPECT_EQ(level.kings[0].size(), before + 2);
}

TEST(RaidHunt, IsWonWithEveryMap) {
    RaidLevel4 level(1, 4);
    EXPECT_TRUE(level.PlayOn([&] {
        level.Answer();
        level.Fight();
    }));
}

// Who doesn't beat his clone never sees his tile.
TEST(RaidHunt, IsLostWhenNobodyFights) {
    RaidLevel4 level(1, 4);
    EXPECT_FALSE(level.PlayOn([&] { level.Answer(); }));
}

TEST(RaidHunt, BeginsWhenMoreThanHalfOfAllPlayersAgree) {
    for (const int32_t agreeing : {1, 2}) {
        RaidLevel4 level(1, 4);
        const auto call = [&] {
            level.raid.Say(1, Type::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting, 0, {});
        };
        call();
        level.raid.Play(5);
        EXPECT_EQ(level.Ask(0, [](auto& raid) { return raid.GetCurrentMakeCannonReadyFailTimeIndex(); }), -1)
            << "too early";
        level.raid.Play(300);
        call();
        for (int32_t id = 2; id <= 1 + agreeing; ++id)
            level.raid.Say(id, Type::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy, 0, {1});
        level.raid.Play(250);
        EXPECT_EQ(level.Ask(0, [](auto& raid) { return raid.GetTreasureRoute().empty(); }), agreeing == 1);
    }
}

TEST(RaidFinale, IsWonByTasksVotesAndFighting) {
    RaidLevel4 level(2, 4);
    EXPECT_TRUE(level.PlayOn([&] {
        level.Answer();
        // Most tasks take no time here.
        for (int32_t id = 1; id <= 8; ++id) {
            level.raid.Room((id - 1) / 4).Do([&] {
                const auto done = StatisticsManager::Instance().GetPlayerStaisVO(id);
                done->kill_monster_num += 10;
                done->total_spend_gold += 50;
                done->gold += 50;
            });
        }
        level.Fight();
    }));
}

TEST(RaidFinale, SendsTheKingAlsoWhenTheVoteIsToldLate) {
    constexpr int32_t nobody_tells = 0, vote_and_more = 600;
    RaidLevel4 level(2, 1, nobody_tells);
    level.raid.Play(160);
    for (const int32_t player : {1, 2})
        level.raid.Say(player, Type::Clone_Boss_Dead, player - 1, {7, player});
    level.raid.Play(vote_and_more);
    EXPECT_TRUE(level.kings[1].empty());
    level.raid.Say(1, Type::L4_P3_Vote_Enemy_Result, 0, {9});
    level.raid.Play(5);
    level.raid.Say(1, Type::L4_P3_Vote_Enemy_Result, 0, {1});
    level.raid.Play(5);
    EXPECT_TRUE(level.kings[0].empty());
    EXPECT_EQ(level.kings[1].size(), 1u);
}

TEST(RaidFinale, IsLostWithoutTasks) {
    RaidLevel4 level(2, 2);
    EXPECT_FALSE(level.PlayOn([&] { level.Fight(); }));
}

// All rooms hold the same board, with one copy of each message and with all; also when somebody leaves.
TEST(RaidLevel4, GoesTheSameWayHoweverOftenItIsTold) {
    for (int32_t phase = 0; phase < 3; ++phase) {
        RaidLevel4 one(phase, 3, 1), all(phase, 3, 3);
        for (int32_t i = 0; i < 100; ++i) {
            for (RaidLevel4* level : {&one, &all}) {
                if (i == 30) level->raid.Command(3, {static_cast<int32_t>(FrameSyncActionType::quit_game)});
                level->Answer();
                level->Fight(1500);
                level->raid.Play(second);
            }
            for (int32_t room = 0; room < one.raid.RoomCount(); ++room) {
                ASSERT_EQ(one.raid.Room(room).Digest(), all.raid.Room(room).Digest())
                    << "phase " << phase << ", second " << i;
            }
            if (one.raid.Result(0)) break;
        }
    }
}

}  // namespace
}  // namespace game
