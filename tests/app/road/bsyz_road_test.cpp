#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "net/messages/battle_records.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tests/app/road/together_test.h"
#include "ui/bsyz/bsyz_lobby_ui.h"
#include "ui/bsyz/bsyz_room_player_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using BsyzRoadTest = TogetherTest;

// One opens a room, another one finds it; they hold out together, and both are back in the hall.
TEST_F(BsyzRoadTest, TwoMeetAndFight) {
    constexpr std::string_view room_state = "GAME_STATE_BSYZ_PREPARE";
    ASSERT_NO_FATAL_FAILURE(Enter());
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_BSYZ_CREATEROOM");
    ASSERT_TRUE(Await([] { return HallScreens::Held<BSYZCreateRoomUI>().Active(); }));
    HallScreens::Held<BSYZCreateRoomUI>()->difficultUI->OnClickHero();
    ASSERT_TRUE(GoOn(room_state));

    Guest ben(Servers(), "ben");
    EXPECT_EQ(Rooms::Present().level, 2);
    // Who presses again before the server has answered has the second room in the end. On a busy machine it's
    // full of company by then, and in no list.
    ASSERT_TRUE(Await([&] {
        const C2S_FindRoom own{.room_id = Rooms::Present().room_id};
        return !ben.Ask(ask::BSYZ_FIND_ROOM, answer::BSYZ_FIND_ROOM, own).room_infos.empty();
    }));
    const int32_t id = Rooms::Present().room_id;
    const BasicRoomUI& room = *HallScreens::Held<BSYZRoomPlayerUI>()->roomUI;
    ben.Ask(ask::BSYZ_JOIN_ROOM, {.room_id = id});
    ASSERT_TRUE(Await([&] { return !room.start_game_button->Interactable(); }));
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return room.start_game_button->Interactable(); }));

    Store<Friends>().friendApplyList = {{.session_id = ben.id, .name = "ben"}};
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    const MainSceneCanvasUI& hall = *MainSceneCanvasUI::Instance();
    EXPECT_FALSE(hall.friendApplyTipUI.Active() || hall.friendApplyTipUI_alone.Active()) << "that waits";

    ASSERT_NO_FATAL_FAILURE(WinTogether(ben, room.start_game_button, GameMode::bsyz,
                                        answer::WIN_OR_DIE_START_BATTLE, ask::WIN_OR_DIE_READY_FINISH_DATA));
    ben.Ask(ask::WIN_OR_DIE_BATTLE_RESULT, {.is_win = true});

    ASSERT_TRUE(GoOn("GAME_STATE_MAIN"));
    EXPECT_EQ(Rooms::Present().room_id, 0) << "it was for one siege";
    EXPECT_TRUE(Await([] { return MainSceneCanvasUI::Instance()->friendApplyTipUI.Active(); }));
}

}  // namespace
}  // namespace game
