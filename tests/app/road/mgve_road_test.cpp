#include <algorithm>

#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/text/text_of.h"
#include "net/messages/battle_records.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "tests/app/road/together_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/mgve/mgve_lobby_ui.h"
#include "ui/mgve/mgve_room_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using MgveRoadTest = TogetherTest;

// One opens a room for the boss of the week, another one finds it; they fight, and both are back in it.
TEST_F(MgveRoadTest, TwoMeetFightAndComeBackIntoTheirRoom) {
    constexpr std::string_view room_state = "GAME_STATE_MGVE_PREPAER";
    ASSERT_NO_FATAL_FAILURE(Enter());
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MGVE_CREATROOM");
    ASSERT_TRUE(Await([] { return HallScreens::Held<MGVECreateRoomUI>().Active(); }));
    ASSERT_TRUE(GoOn(room_state));

    Guest ben(Servers(), "ben");
    const S2C_MGVEInfo info = ben.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info;
    EXPECT_EQ(Rooms::Present().level, info.current_boss);
    const int32_t id = Rooms::Present().room_id;
    const auto rooms = ben.Ask(ask::MGVE_GET_ROOM_LIST, answer::MGVE_GET_ROOM_LIST, {.level = 1}).room_list;
    EXPECT_TRUE(std::ranges::count(rooms, id, &S2C_LobbyRoomInfo::room_id));
    const MGveRoomPlayerUI& screen = *HallScreens::Held<MGveRoomPlayerUI>();
    ASSERT_TRUE(Await([&] { return screen.boss_note->Value() == TextOf("MGVE_BOSS"); }));
    const auto choose = [](int32_t boss) { Rooms::Current()->modify.send({.level = boss}); };
    choose(info.current_boss == 2 ? 3 : 2);
    EXPECT_TRUE(Await([&] { return screen.boss_note->Value() == TextOf("MGVE_PRACTICE"); }));
    choose(info.current_boss);
    ASSERT_TRUE(Await([&] { return screen.boss_note->Value() == TextOf("MGVE_BOSS"); }));

    const BasicRoomUI& room = *screen.roomUI;
    EXPECT_FALSE(room.start_game_button->Interactable()) << "nobody begins alone";
    ben.Ask(ask::MGVE_JOIN_ROOM, {.room_id = id});
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return room.start_game_button->Interactable(); }));

    ASSERT_NO_FATAL_FAILURE(WinTogether(ben, room.start_game_button, GameMode::mgve,
                                        answer::MGVE_START_BATTLE_INFO, ask::MGVE_READY_FINISH));
    ben.AskById(ask::MGVE_BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 7});
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_EQ(ben.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.max_wave, 7);

    ASSERT_TRUE(GoOn(room_state));
    EXPECT_EQ(Rooms::Present().room_id, id);
    EXPECT_NE(Rooms::Present().Find(ben.id), nullptr);
}

}  // namespace
}  // namespace game
