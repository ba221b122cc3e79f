/*
 * Runs single raid states and both kinds of ballot on their own, to pin down when they begin,
 * report and end. The fixture keeps a whole TestRaid and adds a second state machine to its room
 * 0, so whatever touches that machine goes through Do. In each step the machine is updated first
 * and the raid plays its frame after it. The tests then read the messages left in the room's net
 * and the unit numbers collected from events. The board and the plain ballot are tested by direct
 * calls; the challenge vote needs a raid for its clock.
 */
#include <gmock/gmock.h>

#include "base/make.h"
#include "battle/loop/battle_events.h"
#include "battle/raid/ballot.h"
#include "battle/raid/challenge_vote.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/raid_boss_state.h"
#include "battle/raid/raid_clone_state.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "net/messages/battle.h"
#include "tests/battle/raid/test_raid.h"

// What the phases of several levels share, each in a machine of its own beside that of the battle.
namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Type = SyncMeaasgeType;

class Dragon : public RaidBossState {
    using RaidBossState::RaidBossState;

    // SetState's data arrives here by position: {BigInt(500), 20} becomes a health of 500 and a
    // time limit of 20.
    void InitWith(const tolvi::StateData& data) override {
        boss_hp = data.Get<engine::BigInt>(0);
        time_limit = data.Get<int32_t>(1);
    }
    void MakeBoss() override { RaidMakeEnemyManager::Instance().MakePhase_3_Boss(1, {1, 0, 0, 0}); }
};
class Clones : public RaidCloneState {
    using RaidCloneState::RaidCloneState;
};
class Machine : public RaidBasicVO {
    void OnRegister() override {
        // The base has to register its own states too: IsIdle asks for STATE_RAID_IDLE, which
        // isn't registered here.
        RaidBasicVO::OnRegister();
        Register<Dragon>("DRAGON");
        Register<Clones>("CLONES");
    }
};

// The last phase of level 1 has a dragon and clones.
class RaidStates : public ::testing::Test {
  protected:
    static constexpr int32_t players = 2;

    template <class Call>
    auto Do(const Call& call) {
        return raid_.Room(0).Do(call);
    }
    void SetState(const char* name, const tolvi::StateData& data) {
        Do([&] {
            // Built from the same options as the battle, so that the machine and its room agree on
            // level, phase and players.
            machine_ = tolvi::Make<Machine>(TestRaid::RoomOf(options_, 0).raid);
            machine_->SetState(name, data);
            // Listening starts once the state is set. Units announced by later updates get into
            // units_; one announced during SetState itself would be missed.
            EVENT_DEFINE::ADD_PHASE_3_BOSS.Listen(add_boss_);
            EVENT_DEFINE::ADD_PHASE_3_BOSS_CLONE.Listen(add_clone_);
        });
    }
    void Play(int32_t frames) {
        for (; frames > 0; --frames) {
            // The machine goes first, so that what it tells in this step is already there when the
            // raid passes on the room's commands.
            Do([&] { machine_->Update(); });
            raid_.Play(1);
        }
    }
    void Hurt(int32_t smid, int32_t damage) {
        Do([&] {
            HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
            // The assertion leaves only the lambda. The test goes on, but the missing record isn't
            // touched.
            ASSERT_TRUE(health);
            // Written straight into the health record, so no attack, armor or other rule of combat
            // changes the number.
            health->hp = health->hp.Get() - damage;
        });
    }
    // The first number of each message of this kind, since the last call.
    std::vector<int32_t> Told(Type type) {
        std::vector<int32_t> values;
        for (const TestNet::Sent& sent : raid_.Room(0).Net().sent) {
            if (sent.type != C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION) continue;
            const std::vector<int32_t> args = sent.data.Get<C2S_SyncAction>().action.cmds.args;
            // The kind stands at index 1. A message of up to four numbers gives -1 and so still
            // counts in the size of the result.
            if (args[1] == static_cast<int32_t>(type)) values.push_back(args.size() > 4 ? args.back() : -1);
        }
        return values;
    }
    bool IsIdle() {
        return Do([&] { return machine_->IsState(RaidBasicVO::STATE_RAID_IDLE); });
    }
    ~RaidStates() override {
        // The body runs while raid_ still exists, and the machine has to be cleared and let go
        // inside its room. It is null if a test never set a state.
        Do([&] {
            if (machine_) machine_->Clear();
            machine_.Reset();
        });
    }

    std::vector<int32_t> units_;  // in their order

  private:
    void AddBoss(int32_t smid, int32_t, const engine::BigInt&, int32_t) { units_.push_back(smid); }
    void AddClone(int32_t smid, const engine::BigInt&, int32_t, int32_t) { units_.push_back(smid); }

    const engine::Callback<void(int32_t, int32_t, const engine::BigInt&, int32_t)> add_boss_ =
        engine::Bind<&RaidStates::AddBoss>(this);
    const engine::Callback<void(int32_t, const engine::BigInt&, int32_t, int32_t)> add_clone_ =
        engine::Bind<&RaidStates::AddClone>(this);
    const TestRaid::Options options_{.phase = 2, .players = players};
    // Declared after options_, which it is built from, and after the callbacks, so that it is
    // destroyed before them.
    TestRaid raid_{options_};
    engine::Shared<Machine> machine_;
};

TEST_F(RaidStates, ABossFallsWithItsBudget) {
    SetState("DRAGON", {engine::BigInt(500), RaidMakeEnemyManager::never});
    Play(4);
    ASSERT_EQ(units_.size(), 1u);
    // 500 - 200 leaves the 300 that the messages report; the next 300 bring it to 0, which the
    // message of its death carries.
    Hurt(units_[0], 200);
    Play(8);
    EXPECT_THAT(Told(Type::Update_Phase_3_Boss_HP), testing::Each(300));
    EXPECT_FALSE(IsIdle());
    Hurt(units_[0], 300);
    Play(8);
    EXPECT_THAT(Told(Type::Phase_3_Boss_Dead), ElementsAre(0));
    EXPECT_TRUE(IsIdle());
    EXPECT_FALSE(Do([&] { return ECSDataManager::Instance().soliderHpDataDict.ContainsKey(units_[0]); }));
}

TEST_F(RaidStates, ABossLeavesWhenItsTimeIsUp) {
    SetState("DRAGON", {engine::BigInt(500), 20});
    Play(18);
    EXPECT_FALSE(IsIdle());
    // 18 frames are short of the limit of 20, 26 are past it. Running out of time isn't a death:
    // none is told, and the health stays at 500.
    Play(8);
    EXPECT_TRUE(IsIdle());
    EXPECT_THAT(Told(Type::Phase_3_Boss_Dead), IsEmpty());
    EXPECT_THAT(Told(Type::Update_Phase_3_Boss_HP), testing::Each(500));
}

TEST_F(RaidStates, ClonesAreToldOfUntilTheLastFalls) {
    SetState("CLONES", {1, players});
    Play(6);
    ASSERT_EQ(units_.size(), 2u);
    EXPECT_EQ(Told(Type::Add_Phase_3_Boss_Clone_HP).size(), 2u);
    // Goes through a copy, because AddClone would append to units_ if a clone came during the
    // loop.
    for (const int32_t smid : std::vector(units_)) {
        EXPECT_FALSE(IsIdle());
        Do([&] { EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid); });
        Play(4);
    }
    // Equality means one message for each clone, in the order in which they fell, and no clone
    // added since.
    EXPECT_EQ(Told(Type::Clone_Boss_Dead), units_);
    EXPECT_TRUE(IsIdle());
}

TEST(CloneBoard, KnowsTheLowestHealthOfEachRoomsClones) {
    CloneBoard board;
    for (const int32_t room : {0, 1}) {
        board.Add({.smid = 7, .room_index = room, .current_hp = 100, .total_hp = 100});
    }
    board.Lower(0, 7, 40);
    // Health only goes down here: 60 comes after 40 and is ignored.
    board.Lower(0, 7, 60);
    // Room 2 has no clone, and lowering one there doesn't create it: the board still holds two.
    board.Lower(2, 7, 1);
    EXPECT_EQ(board.Find(0, 7)->current_hp, 40);
    EXPECT_EQ(board.Find(1, 7)->current_hp, 100);
    EXPECT_EQ(board.All().size(), 2u);
    // Taking the change also clears it, so the second call finds none.
    EXPECT_TRUE(board.TakeChange());
    EXPECT_FALSE(board.TakeChange());
    board.Lower(0, 7, 0);
    EXPECT_TRUE(board.AnyLives());
    board.Lower(1, 7, 0);
    EXPECT_FALSE(board.AnyLives());
}

TEST(Ballot, HasAWinnerUnlessSeveralLead) {
    Ballot ballot;
    ballot.Start(3);
    EXPECT_FALSE(ballot.GetVoteResult());
    ballot.Vote(1, 0);
    // A second vote of the same player replaces the first: one vote in all, and it is for 2.
    ballot.Vote(1, 2);
    EXPECT_EQ(ballot.GetTotalVoteCount(), 1);
    EXPECT_EQ(ballot.GetVoteResult(), 2);
    ballot.Vote(2, 0);
    EXPECT_FALSE(ballot.GetVoteResult());
    // With one vote each for 2 and 0 nobody led. -1 takes back the vote of player 1, which leaves
    // 0 alone in front.
    ballot.Vote(1, -1);
    EXPECT_EQ(ballot.GetVoteResult(), 0);
}

// Four players in two rooms; the third argument of the phase is 24000 frames, the sixth 2700.
TEST(ChallengeBallot, PassesWithMoreThanHalfOfAllPlayers) {
    const TestRaid::Options options{.phase = 1, .players = 4};
    // Two of four are exactly half and fail; three pass.
    for (const int32_t agreeing : {2, 3}) {
        TestRaid raid(options);
        const auto in_room = [&](const auto& call) { return raid.Room(0).Do(call); };
        engine::Shared<RaidSyncBasicVO> all;
        std::unique_ptr<ChallengeBallot> vote;
        in_room([&] {
            all = tolvi::Make<RaidSyncBasicVO>(TestRaid::RoomOf(options, 0).raid);
            vote = std::make_unique<ChallengeBallot>(
                *all, ChallengeBallot::Rules{.length_arg = 1, .pause_arg = 0, .can_begin_again = false});
            vote->Start(1);
            EXPECT_EQ(vote->fail_time_index(), -1) << "it isn't open";
            vote->Open(0);
            vote->Start(1);
            vote->Start(2);
            for (int32_t id = 1; id <= agreeing; ++id) vote->Agree(id, true);
            // Nobody in this raid has the id 99. If it counted, the run with two would reach three
            // and pass.
            vote->Agree(99, true);
            vote->Agree(4, false);
        });
        const int32_t end = vote->fail_time_index();
        // Stops one frame before the end, where even three of four don't decide the vote yet.
        raid.Play(end - 1);
        EXPECT_FALSE(in_room([&] { return vote->Update(); }));
        raid.Play(1);
        EXPECT_EQ(in_room([&] { return vote->Update(); }), agreeing == 3);
        // A failed vote can be repeated 600 frames after its end. A passed one can't, as
        // can_begin_again is false.
        EXPECT_EQ(vote->next_index(), agreeing == 3 ? ChallengeBallot::never : end + 600);
        in_room([&] { all->Clear(); });
    }
}

}  // namespace
}  // namespace game
