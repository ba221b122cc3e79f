#include <algorithm>
#include <gmock/gmock.h>
#include <set>
#include <vector>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_1/cannon_volley.h"
#include "battle/raid/level_1/dragon_hunt.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/battle/raid/local_raid.h"
#include "tests/battle/raid/test_raid.h"

namespace game {
namespace {

using Type = SyncMeaasgeType;

std::vector<int32_t> Command(FrameSyncActionType code, std::vector<int32_t> values = {}) {
    values.insert(values.begin(), static_cast<int32_t>(code));
    return values;
}
std::vector<int32_t> Ask() {
    return Command(FrameSyncActionType::raid_make_cannon_ready_enemy);
}
std::vector<int32_t> Answer(bool agrees) {
    return Command(FrameSyncActionType::agree_raid_make_cannon_ready_enemy, {agrees ? 1 : 0});
}

// ---- The cannon

class Cannon : public ::testing::Test {
  protected:
    static constexpr int32_t after_refusal = 240, vote = 360;  // frames, of content/

    engine::Shared<const RaidLevel1Phase2VO> Room() {
        return raid_.Room(0).Do(
            [] { return RaidGameDataInBattleManager::Instance().GetVo<RaidLevel1Phase2VO>(); });
    }
    int32_t Health() { return Room()->current_blue_hp; }
    void Strike() {
        raid_.Room(0).Do([] { EVENT_DEFINE::KILL_ALL_ENEMY.Raise(); });
    }
    void UntilReady() {
        while (raid_.Frame() < Room()->GetNextCannonReadyIndex() && raid_.Frame() < longest_phase) {
            raid_.Play(10);
            if (raid_.Frame() % 60 < 10) Strike();
        }
    }
    bool IsLoading() { return Room()->GetNextCannonReadyIndex() == RaidLevel1Phase2VO::never; }

    TestRaid raid_{{.phase = 1, .players = 2, .clients = 2}};
};

TEST_F(Cannon, FiresWhenAllAgreeAndTheGuardFalls) {
    raid_.Command(1, Ask());
    raid_.Play(2);
    EXPECT_EQ(Room()->GetCurrentCannonReadyFailTimeIndex(), -1) << "it still loads";
    for (int32_t left = 4; left > 0; --left) {
        ASSERT_EQ(Health(), left);
        UntilReady();
        raid_.Command(1, Ask());
        raid_.Play(2);
        EXPECT_TRUE(Room()->IsCannonReady(1));
        EXPECT_FALSE(IsLoading());
        raid_.Command(2, Answer(true));
        raid_.Play(20);
        EXPECT_TRUE(IsLoading());
        Strike();
        raid_.Play(120);
    }
    ASSERT_TRUE(raid_.Result(0));
    EXPECT_TRUE(raid_.Result(0)->is_win);
    EXPECT_FALSE(raid_.Result(0)->mistake);
}

TEST_F(Cannon, WaitsWhenSomebodyRefusesOrSaysNothing) {
    UntilReady();
    for (const bool answers : {true, false}) {
        raid_.Command(1, Ask());
        raid_.Play(2);
        const int32_t end = Room()->GetCurrentCannonReadyFailTimeIndex();
        EXPECT_EQ(end, raid_.Frame() - 1 + vote);
        if (answers) {
            raid_.Command(2, Answer(false));
            raid_.Play(1);
        } else {
            raid_.Play(end - raid_.Frame());
        }
        EXPECT_EQ(Room()->GetCurrentCannonReadyFailTimeIndex(), -1);
        EXPECT_EQ(Room()->GetNextCannonReadyIndex(), raid_.Frame() + after_refusal);
        UntilReady();
    }
}

TEST_F(Cannon, DoesntWaitForWhoHasLeft) {
    UntilReady();
    raid_.Command(1, Ask());
    raid_.Play(2);
    raid_.Command(2, Command(FrameSyncActionType::quit_game));
    raid_.Play(3);
    EXPECT_TRUE(IsLoading());
}

// Where people are, those call for it.
TEST_F(Cannon, IsCalledByRobotsWhenThePeopleHaveLeft) {
    UntilReady();
    const auto calls = [&] {
        RaidRobots robots(0, raid_.Frame(), {2});
        raid_.Room(0).Do([&] { FindRaidPhase(1, 1).answer(robots); });
        return robots.TakeActions().size();
    };
    EXPECT_EQ(calls(), 0u);
    raid_.Command(1, Command(FrameSyncActionType::quit_game));
    raid_.Play(3);
    EXPECT_EQ(calls(), 1u);
}

TEST_F(Cannon, IsTooLateForTheWarlord) {
    while (!raid_.Result(0) && raid_.Frame() < longest_phase) {
        raid_.Play(30);
        Strike();
    }
    ASSERT_TRUE(raid_.Result(0));
    EXPECT_FALSE(raid_.Result(0)->is_win);
    EXPECT_TRUE(raid_.Room(0).Do([] { return RaidGameDataInBattleManager::Instance().IsTimeUp(); }));
}

// Three rooms, of which the middle one takes no part.
TEST(CannonWindow, OpensWithTheFirstAndNeedsAll) {
    constexpr int32_t window = 1200;
    TestRaid raid({.phase = 1});
    std::vector<std::pair<int32_t, bool>> shots;  // frame, whether it succeeded
    const engine::Callback<void(int32_t)> fires([&](int32_t frame) { shots.emplace_back(frame, true); }),
        fails([&](int32_t frame) { shots.emplace_back(frame, false); });
    const auto in_room = [&](const auto& call) { return raid.Room(0).Do(call); };
    engine::Shared<RaidSyncBasicVO> all;
    in_room([&] {
        RaidRoom rooms = TestRaid::RoomOf({.phase = 1}, 0).raid;
        rooms.room_states = {1, 0, 1};
        all = FindRaidPhase(1, 1).sync(rooms);
        all->Update();
        EVENT_DEFINE::CANNON_FIRING_SUCCESS.Listen(fires);
        EVENT_DEFINE::CANNON_FIRING_FAIL.Listen(fails);
    });
    // The raid's own machine hears it, too, and would fire.
    const auto load = [&](int32_t room) {
        in_room([&] { EVENT_DEFINE::L1_P2_KILL_CANNON_READY_BOSS.Raise(room); });
    };
    const auto play = [&](int32_t frames) {
        for (; frames > 0; --frames) {
            raid.Play(1);
            in_room([&] { all->Update(); });
        }
    };
    play(10);
    load(2);
    play(window - 1);
    EXPECT_TRUE(shots.empty());
    load(0);
    play(1);
    ASSERT_FALSE(shots.empty());
    EXPECT_TRUE(shots.back().second) << "in the last frame";
    shots.clear();
    load(2);
    play(window + 1);
    ASSERT_FALSE(shots.empty());
    EXPECT_FALSE(shots.back().second);
    EXPECT_TRUE(in_room([] { return StatisticsManager::Instance().raid_phase_2_mistake(); }));
    in_room([&] {
        all->Clear();
        all.Reset();
    });
}

// ---- The dragons

class Hunt {
  public:
    explicit Hunt(int32_t clients = 1) : raid({.phase = 2, .players = 2, .clients = clients}) {}

    // Everybody does so much to each boss every second; clones fall at once.
    void Play(int32_t frames, int32_t damage) {
        for (; frames > 0; frames -= 30) {
            raid.Play(30);
            for (int32_t room = 0; room < 2; ++room) Fight(room, damage);
        }
    }
    bool PlayUntil(const std::function<bool()>& is_there, int32_t damage) {
        while (!is_there() && !raid.Result(0) && raid.Frame() < longest_phase) Play(30, damage);
        return is_there();
    }
    std::shared_ptr<const RaidSyncP3VO> All(int32_t room) {
        return raid.Room(room).Do([] {
            return std::dynamic_pointer_cast<const RaidSyncP3VO>(RaidSyncMeaasgeManager::Instance().Now());
        });
    }
    int32_t Step() { return All(0)->phase_3_index(); }

    TestRaid raid;

  private:
    void Fight(int32_t room, int32_t damage) {
        raid.Room(room).Do([&] {
            ECSDataManager& units = ECSDataManager::Instance();
            std::vector<int32_t> clones;
            for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
                const EnemyConfigComponent* enemy = units.soliderConfigDataDict.TryGetRefValue(smid);
                HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
                if (!enemy || !health) continue;
                if (enemy->enemy_type() == EnemyType::PHASE_3_BOSS) {
                    health->hp = health->hp.Get() - damage;
                } else if (enemy->enemy_type() != EnemyType::FINAL_DAMAGE_ENEMY) {
                    clones.push_back(smid);
                }
            }
            if (damage > 0) {
                for (const int32_t smid : clones) EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
            }
        });
    }
};

TEST(Hunt, GoesFromRoomToRoomUntilBothDragonsFall) {
    Hunt hunt;
    ASSERT_TRUE(hunt.PlayUntil([&] { return hunt.Step() == 1; }, 800));
    EXPECT_EQ(hunt.All(0)->make_enemy_room_index, 0) << "of equals the first one begins";
    std::set<int32_t> turns;
    ASSERT_TRUE(hunt.PlayUntil(
        [&] {
            turns.insert(hunt.All(1)->make_enemy_room_index);
            return hunt.Step() == 2;
        },
        800));
    EXPECT_TRUE(turns.contains(0) && turns.contains(1));
    EXPECT_NE(hunt.All(0)->are_twins_here, hunt.All(1)->are_twins_here);
    ASSERT_TRUE(hunt.PlayUntil([&] { return hunt.raid.Result(1).has_value(); }, 800));
    EXPECT_TRUE(hunt.raid.Result(0)->is_win);
    EXPECT_TRUE(hunt.raid.Result(1)->is_win);
}

// All rooms see both lives as one bar, which never stands still while he is hurt.
TEST(Hunt, HalfOfTheDragonIsLeftForHisSecondLife) {
    Hunt hunt;
    const engine::BigInt whole = hunt.All(0)->Arg(TWO_LIVES_HP), half = whole / 2;
    const auto left = [&] { return hunt.All(1)->dragons[0]; };
    ASSERT_TRUE(hunt.PlayUntil([&] { return hunt.Step() == 1 && left() < whole; }, 800));
    EXPECT_GT(left(), half);
    ASSERT_TRUE(hunt.PlayUntil([&] { return left() <= half; }, 800));
    EXPECT_EQ(left(), half);
    ASSERT_TRUE(hunt.PlayUntil([&] { return left() < half; }, 800));
    EXPECT_GT(left(), 0);
}

// Clones that are left when the turn passes take away what players have paid for.
TEST(Hunt, AllRoomsSeeThatTheTwinsAreNoLongerWeakened) {
    std::map<int32_t, int32_t> seen[2];
    Hunt hunt;
    ASSERT_TRUE(hunt.PlayUntil([&] { return hunt.Step() == 2; }, 800));
    for (int32_t room = 0; room < 2; ++room) {
        hunt.raid.Room(room).Do([&] {
            EVENT_DEFINE::RAID_PHASE_UPDATE_DEBUFF.Listen(engine::Callback<void(std::map<int32_t, int32_t>)>(
                [&told = seen[room]](const std::map<int32_t, int32_t>& added) { told = added; }));
        });
    }
    const auto pass_turn = [&] {
        const int32_t turn = hunt.All(0)->make_enemy_room_index;
        return hunt.PlayUntil([&] { return hunt.All(0)->make_enemy_room_index != turn; }, 0);
    };
    ASSERT_TRUE(pass_turn());
    hunt.raid.Say(1, Type::Update_Phase_3_Boss_Buff, 0, {42, 20, 61, -10});
    hunt.Play(60, 0);
    for (const auto& added : seen) EXPECT_EQ(added, (std::map<int32_t, int32_t>{{42, 20}, {61, -10}}));
    ASSERT_TRUE(pass_turn());
    for (const auto& added : seen) EXPECT_TRUE(added.empty());
}

TEST(Hunt, IsLostWhenNobodyFights) {
    Hunt hunt;
    hunt.PlayUntil([] { return false; }, 0);
    ASSERT_TRUE(hunt.raid.Result(0));
    EXPECT_FALSE(hunt.raid.Result(0)->is_win);
}

// Each room has the same boards, whether one client of a room tells or all do.
TEST(Hunt, IsTheSameInAllRooms) {
    Hunt one(1), all(2);
    while (!one.raid.Result(0) && one.raid.Frame() < longest_phase) {
        one.Play(150, 700);
        all.Play(150, 700);
        for (int32_t room = 0; room < 2; ++room) {
            ASSERT_EQ(one.raid.Room(room).Digest(), all.raid.Room(room).Digest()) << one.raid.Frame();
            StateDigest here, there;
            one.All(0)->AddTo(here);
            one.All(room)->AddTo(there);
            ASSERT_EQ(here.Value(), there.Value()) << one.raid.Frame();
        }
    }
    EXPECT_TRUE(one.raid.Result(0) && all.raid.Result(0));
}

// ---- As it's played: by one person and robots

class Level1 : public ::testing::TestWithParam<int32_t> {};

TEST_P(Level1, IsWonInMinutesByWhoTakesPart) {
    const LocalRaid::Result result = LocalRaid{.phase = GetParam()}.Play();
    EXPECT_TRUE(result.won);
    EXPECT_GT(result.seconds, 80);
    EXPECT_LT(result.seconds, 200);
}
TEST_P(Level1, IsLostByWhoOnlyWatches) {
    const LocalRaid::Result result =
        LocalRaid{.phase = GetParam(), .answers = false, .style = {.most_actions = 0}}.Play();
    EXPECT_FALSE(result.won);
    EXPECT_LT(result.seconds, 240);
}
INSTANTIATE_TEST_SUITE_P(Raid, Level1, ::testing::Values(1, 2));

// On the pads of a robot, who finds others.
TEST(RaidLevel1, IsWonByWhoStandsWhereSomebodyElseWantedTo) {
    EXPECT_TRUE((LocalRaid{.phase = 2, .pads = {6, 11, 16, 7, 12, 17, 5, 10, 15}}.Play().won));
}

}  // namespace
}  // namespace game
