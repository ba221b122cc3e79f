#include "tools/local_server/rooms/battle_relay.h"

#include <gtest/gtest.h>

#include "config/constants/frame_sync_action_type.h"

namespace game {
namespace {

TEST(BattleRelay, OnlyTheServerSaysWhatIsPaidFor) {
    constexpr int32_t room = 1, player = 10001, card = 2, other_card = 6;
    constexpr auto buy_vip = static_cast<int32_t>(FrameSyncActionType::buy_vip);
    BattleRelay relay([](int, const Said&) {});
    relay.speed = 100;
    relay.Join(room, player, 1);
    relay.Take(player, {.args = {buy_vip, other_card}});
    relay.TakeOwn(player, {.args = {buy_vip, card}});
    S2C_FrameSupplement played;
    for (int attempt = 0; attempt < 5000 && played.frames.empty(); ++attempt) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        played = relay.PlayedSince(player, 0);
    }
    ASSERT_EQ(played.frames.size(), 1u);
    ASSERT_EQ(played.frames[0].actions.size(), 1u);
    EXPECT_EQ(played.frames[0].actions[0].cmds.args, (std::vector<int32_t>{buy_vip, card}));
}

}  // namespace
}  // namespace game
