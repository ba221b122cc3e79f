#include <algorithm>

#include "app/rooms/rooms.h"
#include "app/stores/progress/campaign_progress.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless.h"
#include "net/messages/rooms.h"
#include "tests/app/road/together_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_room_player_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using EndlessRoadTest = TogetherTest;

// One opens a room, another one finds it; they go down together, and both are back in it.
TEST_F(EndlessRoadTest, TwoMeetFightAndComeBackIntoTheirRoom) {
    constexpr std::string_view room_state = "GAME_STATE_ENDLESS_PREPARE";
    ASSERT_NO_FATAL_FAILURE(Enter());
    Server::Send(ask::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
    ASSERT_TRUE(Await([&] { return IsThere(room_state); }));

    Guest ben(Servers(), "ben");
    const int32_t id = Rooms::Present().room_id;
    const auto listed = ben.Ask(ask::ENDLESS_GVE_FIND_ROOM, answer::ENDLESS_GVE_FIND_ROOM, {.room_id = id});
    ASSERT_EQ(listed.room_list.size(), 1u);
    const BasicRoomUI& room = *HallScreens::Held<EndlessRoomPlayerUI>()->roomUI;
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = id});
    ASSERT_TRUE(Await([&] { return !room.start_game_button->Interactable(); }));
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return room.start_game_button->Interactable(); }));

    ASSERT_NO_FATAL_FAILURE(WinTogether(ben, room.start_game_button, GameMode::endless,
                                        answer::ENDLESS_START_BATTLE_INFO, ask::ENDLESS_READY_FINISH));
    ben.AskById(ask::ENDLESS_GVE_BATTLE_RESULT, C2S_SendEndlessGVEBattleResult{.wave_index = 7});
    ben.Ask(ask::OBTAIN_ROOM_INFO);

    ASSERT_TRUE(GoOn(room_state));
    EXPECT_EQ(Rooms::Present().room_id, id);
    EXPECT_NE(Rooms::Present().Find(ben.id), nullptr);
    EXPECT_EQ(Store<CampaignProgress>().current_endless_level, 1);
    // Who leaves it stands where one looks for another.
    ASSERT_TRUE(Await([] { return HallScreens::Held<EndlessRoomPlayerUI>().Active(); }));
    Touch(HallScreens::Held<EndlessRoomPlayerUI>()->roomUI->quit_button);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_ENDLESS_MAIN"); }));
    EXPECT_EQ(Rooms::Current(), nullptr);
    ben.Ask(ask::ENDLESS_GVE_QUIT_ROOM);
}

}  // namespace
}  // namespace game
