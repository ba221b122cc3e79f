#include "net/messages/raid_room.h"

#include <gmock/gmock.h>

#include "app/rooms/rooms.h"
#include "app/stores/store.h"
#include "net/messages/chat_records.h"
#include "net/messages/raid_alone_records.h"
#include "net/messages/rooms_records.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/raid/raid_room_player_ui.h"
#include "ui/rooms/room_password_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr int32_t self = 812, other = 5;

class RaidRoomTest : public ScreenTest {
  protected:
    RaidRoomTest() {
        LoadScene("main");
        HallScreens::Open<RaidRoomPlayerUI>(
            [](RaidRoomPlayerUI& screen) { screen.Open(*Rooms::RulesOf(GameMode::raid)); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<RaidRoomPlayerUI>().Active(); }));
    }
    void Show(std::vector<int32_t> sites) {
        S2C_RaidRoomInfo room{.room_id = 7, .battle_id = 1210, .room_leader_session_id = self};
        room.player_state_list = {{.session_id = self, .is_ready = true}, {.session_id = other}};
        room.sites = std::move(sites);
        screen().UpdatePlayerUI(ViewOf(room), false);
        runtime.Frame();
        sent.clear();
    }
    static RaidRoomPlayerUI& screen() { return *HallScreens::Held<RaidRoomPlayerUI>(); }
    static int32_t SeenOn(size_t seat) { return screen().roomUI->seats[seat]->player_session_id(); }
};

TEST_F(RaidRoomTest, ShowsThePartWhereThePlayerSits) {
    Show({other, 0, 0, 0, 0, self, 0, 0});
    EXPECT_EQ(SeenOn(1), self);
    EXPECT_EQ(screen().part_buttons[0]->Label(), "战场1 1/4");
    EXPECT_FALSE(screen().part_buttons[2].Active()) << "the phase has two";
    // He looks at the other one, also when something changes there.
    Press(screen().part_buttons[0]);
    EXPECT_EQ(SeenOn(0), other);
    Show({0, other, 0, 0, 0, self, 0, 0});
    EXPECT_EQ(SeenOn(1), other);
    Press(screen().roomUI->seats[0]->sit_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::RAID_TAKE_SEAT.id));
    Show({self, other, 0, 0, 0, 0, 0, 0});
    EXPECT_EQ(SeenOn(0), self);
}

// From the chat, as by an invitation: somebody who is further takes him along.
TEST_F(RaidRoomTest, ACallLeadsIntoAPhaseThatIsStillClosed) {
    sent.clear();
    AskToJoin({.mode = GameMode::raid, .room_id = 7, .level = 1210});
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::RAID_JOIN_ROOM.id));
}

TEST_F(RaidRoomTest, TellsWhoWouldFightThereForNothing) {
    const auto note = [&] {
        Show({self, 0, 0, 0, 0, 0, 0, 0});
        return screen().reward_note->Value();
    };
    Store<S2C_RaidProgress>() = {};
    EXPECT_THAT(note(), HasSubstr("巨炮轰龙")) << "what he has to win first";
    Store<S2C_RaidProgress>() = {.won = {1010, 1110}};
    EXPECT_EQ(note(), "");
}

TEST_F(RaidRoomTest, TellsWhoTalksInEachPart) {
    Show({self, 0, 0, 0, other, 0, 0, 0});
    screen().roomUI->OnSyncVoiceStates({.states = {{.session_id = other, .state = 1}}});
    const Widget<RoomSeat>& seat = screen().roomUI->seats[0];
    EXPECT_FALSE(seat->mic_gob.Active());
    Press(screen().part_buttons[1]);
    EXPECT_TRUE(seat->mic_gob.Active());
    Press(screen().part_buttons[0]);
    EXPECT_FALSE(seat->mic_gob.Active());
}

}  // namespace
}  // namespace game
