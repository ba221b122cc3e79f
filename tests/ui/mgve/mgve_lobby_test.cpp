#include "app/trials/hear.h"
#include "net/messages/mgve.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/mgve/mgve_lobby_ui.h"
#include "ui/mgve/mgve_match_success_ui.h"

namespace game {
namespace {

struct MgveLobbyTest : ScreenTest {};

TEST_F(MgveLobbyTest, WhoLooksForARoomIsStillLedToOthersWhoWait) {
    constexpr auto list = S2C_MESSAGE_TYPE::MGVE_GET_ROOM_LIST;
    LoadScene("main");
    HallScreens::Open<MGVECreateRoomUI>([](MGVECreateRoomUI& screen) { screen.Open(); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<MGVECreateRoomUI>().Active(); }));
    const MGVECreateRoomUI& lobby = *HallScreens::Held<MGVECreateRoomUI>();
    const auto is_led_to_others = [&] { return lobby.btn_join_room->CurrentStyle() == Button::Style::Main; };
    Press(lobby.btn_room_list);
    game::Hear(list, {.room_list = {{.room_id = 12, .level = 2}}});
    EXPECT_TRUE(is_led_to_others());

    lobby.roomListUI->room_id_input->SetValue("13");
    Press(lobby.roomListUI->find_button);
    game::Hear(list, {.room_list = {{.room_id = 13, .has_password = true, .level = 2}}});
    EXPECT_TRUE(is_led_to_others()) << "in another room than the one he has found";

    Press(lobby.btn_call_up);
    game::Hear(list, {});
    EXPECT_FALSE(is_led_to_others());
}

TEST_F(MgveLobbyTest, AMatchCanBeConfirmedUntilItsPlayersHaveMet) {
    constexpr int32_t self = 812, other = 5, friend_in_room = 6;
    LoadScene("main");
    MGVEMatchSuccessUI::Offer(
        {.players = {{.session_id = self}, {.session_id = other}}, .match_end_time = now + 10'000});
    const auto offer = [] { return HallScreens::Held<MGVEMatchSuccessUI>(); };
    ASSERT_TRUE(Wait([&] { return offer().Active(); }));
    constexpr auto room = S2C_MESSAGE_TYPE::MGVE_ROOM_INFO;
    game::Hear(room, {.player_state_list = {{.session_id = self}, {.session_id = friend_in_room}}});
    EXPECT_TRUE(offer().Active()) << "somebody else has come into the room in which he waits";
    game::Hear(room, {.player_state_list = {{.session_id = other}, {.session_id = self}}});
    EXPECT_FALSE(offer().Active());
}

}  // namespace
}  // namespace game
