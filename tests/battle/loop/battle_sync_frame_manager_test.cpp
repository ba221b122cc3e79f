#include "battle/loop/battle_sync_frame_manager.h"

#include <gmock/gmock.h>
#include <thread>

#include "base/fake_random.h"
#include "base/game_event_manager.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::Pair;
using State = SyncFrameState;

D2D_SyncFrameAction Frame(int32_t index, std::vector<int32_t> command = {}) {
    D2D_SyncFrameAction frame{.frame_index = index};
    if (!command.empty()) frame.actions.push_back({.session_id = 5, .cmds = {std::move(command)}});
    return frame;
}

// A battle that only writes down what it is told.
class SynchroniserTest : public ::testing::Test {
  protected:
    void SetUp() override {
        tolvi::FakeRandom::SetRandomSeed(1);
        EVENT_DEFINE::SYNC_CHASE_FRAME.Listen(
            engine::Callback<void(float)>([this](float part) { progress.push_back(part); }));
    }
    void TearDown() override { battle.Stop(); }

    void Start(bool is_local_server = false,
               BattleSyncFrameManager::Runs runs = BattleSyncFrameManager::Runs::ByHand) {
        battle.InitData(is_local_server, net, 5,
                        {.init = {},
                         .message_progress =
                             [this](int32_t frame, const std::vector<D2D_PlayerActionsVO>& actions) {
                                 for (const auto& action : actions)
                                     commands.emplace_back(frame, action.cmds.args[0]);
                             },
                         .update = [this] { ticks.push_back(TimeUtils::GetCurrentTimeIndex()); },
                         .clear = [this] { ++cleared; }},
                        runs);
    }
    void StartAt(int32_t server_frame, bool is_local_server = false) {
        battle.Init();
        battle.AddChaseFrame({}, server_frame);
        Start(is_local_server);
        while (battle.state() != State::NORMAL) Pass();
        ticks.clear();
    }
    void Pass(int64_t ms = 33) {
        battle.ProgressFrame(now += ms);
        battle.MainThreadSync();
        tolvi::GameEventManager::Instance().MainThreadUpdate();
    }

    const engine::LogCapture log;
    const engine::WorldScope world{std::make_shared<engine::World>()};
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    TestNet net;
    int64_t now = 0;
    std::vector<int32_t> ticks;
    std::vector<std::pair<int32_t, int32_t>> commands;  // frame and code
    std::vector<float> progress;
    int cleared = 0;
};

TEST_F(SynchroniserTest, CatchesUpInStepsAndTellsHowFarItIs) {
    battle.Init();
    battle.AddChaseFrame({Frame(250, {4}), Frame(7, {3})}, 250);  // the others had no commands
    Start();
    EXPECT_TRUE(battle.IsChaseFrame());
    for (int pass = 0; pass < 3; ++pass) Pass();
    EXPECT_EQ(ticks.size(), 250u);
    EXPECT_EQ(ticks.back(), 250);
    EXPECT_TRUE(battle.IsChaseFrame());
    Pass();
    EXPECT_FALSE(battle.IsChaseFrame());
    EXPECT_THAT(progress, ElementsAre(0.0F, 0.4F, 0.8F, 1.0F));
    EXPECT_THAT(commands, ElementsAre(Pair(7, 3), Pair(250, 4)));
    // No numbers to compare of frames that were caught up.
    battle.AddBattleFrame(Frame(251));
    Pass();
    EXPECT_THAT(net.Last<C2S_FrameVerifys>(C2S_MESSAGE_TYPE::FRAME_VERIFY).verify_infos,
                ::testing::SizeIs(1));
}

TEST_F(SynchroniserTest, AsksForMissingFramesUntilTheyCome) {
    StartAt(0);
    EXPECT_THAT(progress, ElementsAre(1.0F));
    for (const int32_t frame : {1, 2, 2, 4, 5}) battle.AddBattleFrame(Frame(frame));
    Pass();
    EXPECT_THAT(ticks, ElementsAre(1, 2));
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "frame error =============================2  :4"), 1);

    const auto questions = [&] { return net.Count(C2S_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT); };
    Pass();
    EXPECT_EQ(questions(), 1);
    EXPECT_EQ(net.Last<C2S_FrameSupplement>(C2S_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT).start_frame, 2);
    Pass(2000);
    EXPECT_EQ(questions(), 1);
    Pass(1);
    EXPECT_EQ(questions(), 2);

    // What leads nowhere changes nothing: an old answer, and one that cannot be read.
    net.SendSupplement({.frames = {Frame(1), Frame(2)}, .current_frame = 2});
    net.SendSupplement({});
    Pass();
    EXPECT_EQ(battle.state(), State::WAIT_CHASE_FRAME_DATA);
    Pass(2001);
    EXPECT_EQ(questions(), 3);

    net.SendSupplement({.frames = {Frame(3, {7}), Frame(4), Frame(5)}, .current_frame = 5});
    net.SendSupplement({.frames = {Frame(3, {7}), Frame(4), Frame(5)}, .current_frame = 5});
    for (int pass = 0; pass < 3; ++pass) Pass();
    battle.AddBattleFrame(Frame(6));
    Pass();
    EXPECT_THAT(ticks, ElementsAre(1, 2, 3, 4, 5, 6));
    EXPECT_THAT(commands, ElementsAre(Pair(3, 7)));
}

TEST_F(SynchroniserTest, SendsCommandsWithTheNumbersToCompare) {
    battle.SendPlayerAction({{1}});  // no battle yet
    StartAt(0);
    tolvi::FakeRandom::Range(0, 10);
    tolvi::LazyStateMachineGuidUtils::GetGUID(9);
    battle.AddBattleFrame(Frame(1));
    Pass();
    battle.SendPlayerAction({{4, 600100, 0}});
    Pass();
    ASSERT_EQ(net.Count(C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION), 1);
    const auto sent = net.Last<C2S_SyncAction>(C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION);
    EXPECT_EQ(sent.action.session_id, 5);
    EXPECT_THAT(sent.action.cmds.args, ElementsAre(4, 600100, 0));
    ASSERT_EQ(sent.verifys.verify_infos.size(), 1u);
    EXPECT_EQ(sent.verifys.verify_infos[0].frame, 1);
    EXPECT_THAT(sent.verifys.verify_infos[0].values, ElementsAre(1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1));

    // The others go together.
    for (int32_t frame = 2; frame <= 62; ++frame) battle.AddBattleFrame(Frame(frame));
    Pass();
    EXPECT_EQ(net.Count(C2S_MESSAGE_TYPE::FRAME_VERIFY), 2);
    EXPECT_EQ(net.Last<C2S_FrameVerifys>(C2S_MESSAGE_TYPE::FRAME_VERIFY).verify_infos.size(), 31u);
}

// They were for that moment.
TEST_F(SynchroniserTest, DoesntRepeatWhatThePlayerWantedBeforeABreak) {
    constexpr int32_t buy = 1, tell_rooms = 10000, call = 14;
    StartAt(0);
    battle.SendPlayerAction({{buy}});
    battle.SendPlayerAction({{tell_rooms, call}});
    Pass();
    EXPECT_EQ(net.NewCommands().size(), 2u);
    battle.AddBattleFrame(Frame(1));
    Pass();
    battle.Reconnected();
    EXPECT_EQ(net.Last<C2S_FrameSupplement>(C2S_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT).start_frame, 1);
    battle.AddBattleFrame(Frame(2));
    Pass();
    EXPECT_TRUE(net.NewCommands().empty()) << "a vote that is called twice begins anew";
}

TEST_F(SynchroniserTest, TheLocalServerMayBeginWithCommandsForTheFirstFrame) {
    battle.Init();
    battle.AddChaseFrame({Frame(1, {100})}, 0);
    Start(true);
    Pass();
    EXPECT_TRUE(ticks.empty());
    battle.AddBattleFrame(Frame(1, {200}));
    Pass();
    EXPECT_THAT(commands, ElementsAre(Pair(1, 100), Pair(1, 200)));
    for (int32_t frame = 2; frame < 100; ++frame) battle.AddBattleFrame(Frame(frame));
    Pass();
    EXPECT_EQ(net.Count(C2S_MESSAGE_TYPE::FRAME_VERIFY), 0);
    // Nor are they kept: a battle may be long.
    battle.SendPlayerAction({{4}});
    Pass();
    EXPECT_TRUE(net.Last<C2S_SyncAction>(C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION).verifys.verify_infos.empty());
}

TEST_F(SynchroniserTest, StopsFromEveryState) {
    // Never entered: its first frames would otherwise begin the next battle.
    battle.Init();
    battle.AddChaseFrame({Frame(1, {66})}, 1);
    battle.Stop();

    StartAt(0);
    battle.AddBattleFrame(Frame(1));
    battle.AddBattleFrame(Frame(3));
    Pass();
    EXPECT_EQ(battle.state(), State::WAIT_CHASE_FRAME_DATA);
    battle.Stop();
    EXPECT_EQ(cleared, 1);
    EXPECT_FALSE(net.HasHandler());
    EXPECT_EQ(TimeUtils::GetCurrentTimeIndex(), 0);
    EXPECT_FALSE(battle.ProgressFrame(now));
    EXPECT_TRUE(battle.IsChaseFrame());

    StartAt(3);
    battle.AddBattleFrame(Frame(4));
    Pass();
    EXPECT_THAT(ticks, ElementsAre(4));
    EXPECT_TRUE(commands.empty());
    battle.Stop();
    EXPECT_EQ(cleared, 2);
}

TEST_F(SynchroniserTest, AnErrorCostsOneStepAndNotTheBattle) {
    battle.Init();
    battle.AddChaseFrame({}, 0);
    battle.InitData(
        true, net, 5,
        {.init = {},
         .message_progress = [](int32_t, const auto&) { throw std::runtime_error("bad command"); },
         .update = [this] { ticks.push_back(TimeUtils::GetCurrentTimeIndex()); },
         .clear = [] { throw std::runtime_error("bad end"); }},
        BattleSyncFrameManager::Runs::ByHand);
    Pass();
    battle.AddBattleFrame(Frame(1, {1}));
    battle.AddBattleFrame(Frame(2));
    Pass();
    EXPECT_THAT(ticks, ElementsAre(1, 2));
    battle.Stop();
    EXPECT_EQ(battle.state(), State::INIT);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
}

// The main thread feeds a battle that runs on its own, calls into it and stops it, also in the middle of a
// catch-up.
TEST(SynchroniserThreads, RunsBattlesOneAfterAnother) {
    const engine::LogCapture log;
    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    TestNet net;
    for (int round = 0; round < 20; ++round) {
        int64_t sum = 0;  // the battle's alone
        int calls = 0, cleared = 0;
        battle.Stop();
        tolvi::FakeRandom::SetRandomSeed(round);
        battle.Init();
        battle.AddChaseFrame({}, round % 2 ? 1 << 30 : 150);
        battle.InitData(true, net, 1,
                        {.init = {},
                         .message_progress = {},
                         .update =
                             [&] {
                                 sum += TimeUtils::GetCurrentTimeIndex();
                                 tolvi::FakeRandom::Range(0, 10);
                             },
                         .clear = [&] { ++cleared; }});
        for (int32_t frame = 151; frame <= 160; ++frame) battle.AddBattleFrame(Frame(frame));
        RunInBattle([&] { ++calls; });
        if (round % 2 == 0) {
            while (TimeUtils::GetCurrentTimeIndex() < 160) {
                battle.MainThreadSync();
                std::this_thread::yield();
            }
            // Nobody but the battle draws while it runs.
            EXPECT_THROW(tolvi::FakeRandom::Range(0, 10), engine::Error);
        }
        battle.Stop();
        EXPECT_EQ(cleared, 1);
        if (round % 2 == 0) {
            EXPECT_EQ(sum, 160 * 161 / 2);
            EXPECT_EQ(calls, 1);
        }
        RunInBattle([&] { ++calls; });
        EXPECT_GE(calls, 1);
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(SynchroniserThreads, ABattleThatIsLateStillHearsTheMainThread) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    TestNet net;
    battle.Init();
    battle.AddChaseFrame({}, 0);
    // The next frame is always there before this one is over.
    battle.InitData(true, net, 1,
                    {.init = {},
                     .message_progress = {},
                     .update = [&] { battle.AddBattleFrame(Frame(TimeUtils::GetCurrentTimeIndex() + 1)); },
                     .clear = {}});
    battle.AddBattleFrame(Frame(1));
    while (TimeUtils::GetCurrentTimeIndex() < 2) std::this_thread::yield();
    for (int32_t call = 1; call <= 20; ++call) {
        int32_t frame = -1;
        ASSERT_TRUE(RunInPause([&] { frame = TimeUtils::GetCurrentTimeIndex(); }));
        EXPECT_GT(frame, 0);
    }
    battle.Stop();
}

}  // namespace
}  // namespace game
