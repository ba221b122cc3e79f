#include "tools/local_server/rooms/battle_relay.h"

#include <gmock/gmock.h>

#include "config/constants/frame_sync_action_type.h"
#include "tests/support/allocations.h"

namespace game {
namespace {

constexpr int32_t room = 1, player = 10001;

struct Relay : testing::Test {
    void Pass(int frames) {
        for (; frames > 0; --frames) relay.Tick(now += std::chrono::milliseconds(33));
    }

    BattleRelay relay{[](int32_t, const Said&) {}};
    BattleRelay::Clock::time_point now = BattleRelay::Clock::now();
};

TEST_F(Relay, OnlyTheServerSaysWhatIsPaidFor) {
    constexpr int32_t card = 2, other_card = 6;
    constexpr auto buy_vip = static_cast<int32_t>(FrameSyncActionType::buy_vip);
    relay.Join(room, player);
    relay.Take(player, {.args = {buy_vip, other_card}});
    relay.TakeOwn(player, {.args = {buy_vip, card}});
    Pass(1);
    const S2C_FrameSupplement played = relay.PlayedSince(player, 0);
    ASSERT_EQ(played.frames.size(), 1u);
    ASSERT_EQ(played.frames[0].actions.size(), 1u);
    EXPECT_THAT(played.frames[0].actions[0].cmds.args, testing::ElementsAre(buy_vip, card));
}

// Whoever comes back reads all commands in one message.
TEST_F(Relay, AFloodOfCommandsStaysShort) {
    constexpr int frames = 600;
    relay.Join(room, player);
    for (int frame = 0; frame < frames; ++frame) {
        for (int i = 0; i < 30; ++i) relay.Take(player, {.args = std::vector<int32_t>(400, frame)});
        Pass(1);
    }
    relay.Take(player, {.args = {7, 1}});
    Pass(1);
    const S2C_FrameSupplement played = relay.PlayedSince(player, 0);
    EXPECT_LT(played.bit_length(), frames * 100);
    EXPECT_GT(played.frames.back().frame_index, frames) << "and he still plays";
}

// Each opens something on the screens of others.
TEST_F(Relay, AFloodOfEmojisStaysShort) {
    constexpr auto emoji = static_cast<int32_t>(FrameSyncActionType::pet_emoji);
    relay.Join(room, player);
    for (int frame = 0; frame < 300; ++frame) {
        for (int i = 0; i < 30; ++i) relay.Take(player, {.args = {emoji, 1, -1}});
        Pass(1);
    }
    size_t seen = 0;
    for (const D2D_SyncFrameAction& frame : relay.PlayedSince(player, 0).frames) seen += frame.actions.size();
    EXPECT_GE(seen, 10u);
    EXPECT_LT(seen, 100u);
}

// In a raid somebody has to answer for him, at the beginning sooner than later on.
TEST_F(Relay, WhoOnlyTalksIsAsleep) {
    constexpr auto phrase = static_cast<int32_t>(FrameSyncActionType::quick_chat);
    relay.Join(room, player);
    for (const int patience : {30, 60}) {  // seconds
        for (int second = 0; second < patience; ++second) {
            EXPECT_FALSE(relay.Sleeps(player)) << second << " of " << patience;
            relay.TakeChecks(player, {});
            relay.Take(player, {.args = {phrase, 1}});
            Pass(30);
        }
        EXPECT_TRUE(relay.Sleeps(player));
        relay.Take(player, {.args = {1}});
    }
}

TEST_F(Relay, AFloodOfChecksStaysShort) {
    constexpr size_t most = 5'000'000;
    relay.Join(room, player);
    const size_t before = test::HeldMemory();
    for (int32_t frame = 0; frame < 5000; ++frame)
        relay.TakeChecks(player,
                         {.verify_infos = {{.frame = frame, .values = std::vector<int32_t>(25'000)}}});
    EXPECT_LT(test::HeldMemory(), before + most);
}

}  // namespace
}  // namespace game
