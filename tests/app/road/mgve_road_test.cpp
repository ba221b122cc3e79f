#include <algorithm>

#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/battle_data.h"
#include "net/messages/battle.h"
#include "net/messages/mgve.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "ui/battle/battle_stage.h"
#include "ui/canvases/hall_screens.h"
#include "ui/mgve/mgve_lobby_ui.h"
#include "ui/mgve/mgve_room_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

class MgveRoadTest : public ClientTest {
  protected:
    ~MgveRoadTest() override { BattleSyncFrameManager::Instance().Stop(); }
    bool GoOn(std::string_view state) {
        int frame = 0;
        return Await([&] {
            if (IsThere(state)) return true;
            if (frame++ % 4 == 0 && UDPNetManager::Instance().IsConnected()) MakeMove(state);
            return false;
        });
    }
};

// One opens a room for the boss of the week, another one finds it; they fight, and both are back in it.
TEST_F(MgveRoadTest, TwoMeetFightAndComeBackIntoTheirRoom) {
    constexpr std::string_view room_state = "GAME_STATE_MGVE_PREPAER";
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MGVE_CREATROOM");
    ASSERT_TRUE(Await([] { return HallScreens::Held<MGVECreateRoomUI>().Active(); }));
    ASSERT_TRUE(GoOn(room_state));

    Guest ben(Servers(), "ben");
    const S2C_MGVEInfo info = ben.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info;
    EXPECT_EQ(Rooms::Present().level, info.current_boss);
    const int32_t id = Rooms::Present().room_id;
    const auto rooms = ben.Ask(ask::MGVE_GET_ROOM_LIST, answer::MGVE_GET_ROOM_LIST, {.level = 1}).room_list;
    EXPECT_TRUE(std::ranges::count(rooms, id, &S2C_LobbyRoomInfo::room_id));
    const BasicRoomUI& room = *HallScreens::Held<MGveRoomPlayerUI>()->roomUI;
    EXPECT_FALSE(room.start_game_button->Interactable()) << "nobody begins alone";
    ben.Ask(ask::MGVE_JOIN_ROOM, {.room_id = id});
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return room.start_game_button->Interactable(); }));

    Servers().Service().rooms.relay.speed = 60;
    Touch(room.start_game_button);
    bool has_begun = false;
    ASSERT_TRUE(Await([&] {
        const std::vector<int32_t> told = ben.Listen();
        return has_begun |= std::ranges::count(told, answer::MGVE_START_BATTLE_INFO.id) > 0;
    }));
    ben.Ask(ask::MGVE_READY_FINISH);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PLAYING"); }));
    BattleStage::Instance().Clear();
    RunInBattle([] { BattleData::Of(GameMode::mgve)->Gameover(true); });
    ben.AskById(ask::MGVE_BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 7});
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_EQ(ben.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.max_wave, 7);

    ASSERT_TRUE(GoOn(room_state));
    EXPECT_EQ(Rooms::Present().room_id, id);
    EXPECT_NE(Rooms::Present().Find(ben.id), nullptr);
}

}  // namespace
}  // namespace game
