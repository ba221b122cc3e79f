#include <gmock/gmock.h>

#include "battle/loop/battle_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "ui/battle/battle_stage.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using TogetherRoadTest = ClientTest;

// The client joins the room of somebody else, and fights beside him.
TEST_F(TogetherRoadTest, AClientFightsBesideAGuest) {
    constexpr int32_t four_seats = 4;  // a level
    int frame = 0;
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Guest ben(Servers(), "ben");
    ben.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    const int32_t room = ben.Told(answer::CREATOR_ROOM).room_id;
    Server::Send(ask::JOIN_ROOM, {.room_id = room});
    Server::Send(ask::PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] {
        const auto members = ben.Told(answer::ROOM_INFO).player_state_list;
        return members.size() == 2 && members[1].is_ready;
    }));

    ben.Ask(ask::START_BATTLE);
    ben.Ask(ask::READY_FINISH);
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    BattleStage::Instance().Clear();
    EXPECT_THAT(ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).sites,
                testing::ElementsAre(ben.id, self, -1, -2));

    // What he does there happens here.
    ben.Command({static_cast<int32_t>(FrameSyncActionType::quit_game)});
    EXPECT_TRUE(Await([&] { return !PlayerInGameManager::Instance()->player_session_ids.Contains(ben.id); }));
    EXPECT_TRUE(PlayerInGameManager::Instance()->player_session_ids.Contains(self));
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] {
        if (IsThere("GAME_STATE_MAIN")) return true;
        if (frame++ % 4 == 0 && UDPNetManager::Instance().IsConnected()) MakeMove();
        return false;
    }));
}

}  // namespace
}  // namespace game
