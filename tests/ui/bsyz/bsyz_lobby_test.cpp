/*
 * Checks the lobby and the room screen of this mode without a server. Answers are handed straight
 * to the list or the room screen, buttons are pressed, and the requests collected in sent are
 * compared. Because sent keeps growing, it is cleared before a step whose requests are checked as
 * a whole.
 */
#include <gmock/gmock.h>

#include "app/rooms/rooms.h"
#include "net/messages/win_or_die.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/bsyz/bsyz_lobby_ui.h"
#include "ui/bsyz/bsyz_room_player_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rooms/room_password_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Session ids for the room test: the leader's buttons are offered when 812 leads and hidden when 5
// does.
constexpr int32_t self = 812, other = 5;

class BsyzLobbyTest : public ScreenTest {
  protected:
    BsyzLobbyTest() {
        LoadScene("main");
        HallScreens::Open<BSYZCreateRoomUI>([](BSYZCreateRoomUI& screen) { screen.Open(2); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<BSYZCreateRoomUI>().Active(); }));
        EXPECT_TRUE(lobby().difficultUI->choose_normal.Active()) << "whatever level is asked for";
        // Answers the question asked on opening and forgets it. Each test then starts with the
        // hero level chosen and exactly one list request sent, still unanswered.
        Tell({});
        sent.clear();
        lobby().difficultUI->OnClickHero();
    }
    static BSYZCreateRoomUI& lobby() { return *HallScreens::Held<BSYZCreateRoomUI>(); }
    // What the server answers to the last question.
    void Tell(std::vector<S2C_LobbyWinOrDieRoomInfo> rooms, bool ended = true) {
        lobby().roomListUI->GetRoomListFinish({.room_infos = std::move(rooms), .ended = ended});
    }
    std::vector<std::string> Listed() {
        // The list needs some frames to rebuild its rows; read at once, it could still show the
        // rooms from before.
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> rooms;
        for (const RoomListItem* row : RowsIn<RoomListItem>(lobby().roomListUI->Object()))
            rooms.push_back(row->room_id_text->Value());
        return rooms;
    }
};

TEST_F(BsyzLobbyTest, ShowsTheRoomsOfTheChosenLevelAlone) {
    EXPECT_EQ(std::ranges::count(sent, ask::BSYZ_ROOM_LIST.id), 1) << "one question for one list";
    EXPECT_TRUE(lobby().difficultUI->choose_hero.Active());
    Tell({{.room_id = 12, .level = 2}});
    EXPECT_THAT(Listed(), ElementsAre("房间 12"));

    // The answer for one level comes when another one is chosen already.
    Press(lobby().roomListUI->btn_refresh);
    Press(lobby().difficultUI->btn_tianshi);
    // Choosing another level empties the list at once, before its answer is there.
    EXPECT_THAT(Listed(), IsEmpty());
    // This answers the refresh made while level 2 was chosen. With level 3 chosen now it must show
    // nothing, and only room 30 appears afterwards.
    Tell({{.room_id = 12, .level = 2}});
    EXPECT_THAT(Listed(), IsEmpty());
    Tell({{.room_id = 30, .level = 3}});
    EXPECT_THAT(Listed(), ElementsAre("房间 30"));
    EXPECT_FALSE(lobby().roomListUI->no_has_gob.Active());

    sent.clear();
    Press(lobby().difficultUI->btn_tianshi);
    EXPECT_THAT(sent, IsEmpty()) << "it's chosen already";
}

TEST_F(BsyzLobbyTest, ARoomIsFoundByItsNumberWhateverItsLevel) {
    Tell({});
    EXPECT_TRUE(lobby().roomListUI->no_has_gob.Active());
    sent.clear();
    // Not a number, so no request may leave; "31" below sends one.
    lobby().roomListUI->room_search_field->SetValue("1x");
    Press(lobby().roomListUI->search_button);
    EXPECT_THAT(sent, IsEmpty());
    lobby().roomListUI->room_search_field->SetValue("31");
    Press(lobby().roomListUI->search_button);
    EXPECT_THAT(sent, ElementsAre(ask::BSYZ_FIND_ROOM.id));
    // The found room has level 1 while level 2 is chosen. A search result is listed all the same,
    // unlike the answer to a list request.
    lobby().roomListUI->GetedFindRoom({.room_infos = {{.room_id = 31, .has_password = true, .level = 1}}});
    ASSERT_THAT(Listed(), ElementsAre("房间 31"));

    // It has a password.
    sent.clear();
    // The assertion above guarantees one row, so the first one found is room 31. Joining only
    // opens the password screen, and the request waits for its button.
    Press(RowIn<RoomListItem>(lobby().roomListUI->Object())->join_button);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<RoomPasswordUI>().Active(); }));
    EXPECT_THAT(sent, IsEmpty());
    HallScreens::Held<RoomPasswordUI>()->password_input->SetValue("7");
    Press(HallScreens::Held<RoomPasswordUI>()->join_button);
    EXPECT_THAT(sent, ElementsAre(ask::BSYZ_JOIN_ROOM.id));
}

TEST_F(BsyzLobbyTest, NobodyOpensTwoRoomsByADoublePress) {
    Press(lobby().btn_create_room);
    BSYZCreateRoomPopUI& pop = *lobby().createRoomPopUI;
    // A name is filled in beforehand, so the room can be created without typing.
    EXPECT_NE(pop.room_name->Value(), "");
    sent.clear();
    Press(pop.creat_room_button);
    // Nothing has answered the first press yet, so the second one must be swallowed.
    Press(pop.creat_room_button);
    EXPECT_THAT(sent, ElementsAre(ask::BSYZ_CREATE_ROOM.id));
}

TEST_F(BsyzLobbyTest, ItsRoomCanBeginWithOneAndIsNamedByItsLeader) {
    HallScreens::Open<BSYZRoomPlayerUI>(
        [](BSYZRoomPlayerUI& screen) { screen.Open(*Rooms::RulesOf(GameMode::bsyz)); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<BSYZRoomPlayerUI>().Active(); }));
    BSYZRoomPlayerUI& screen = *HallScreens::Held<BSYZRoomPlayerUI>();
    // Builds a room from its seats, where 0 is an empty one: {812, 0, 0, 0} gives four sites but a
    // single player. The seats are moved into the room only after the loop has read them. Clearing
    // sent at the end leaves just what is pressed afterwards.
    const auto show = [&](int32_t leader, std::vector<int32_t> sites) {
        S2C_WinOrDieRoomInfo room{.room_id = 7, .level = 1, .room_leader_session_id = leader};
        for (const int32_t player : sites) {
            if (player != 0) room.players.push_back({.session_id = player, .is_ready = true});
        }
        room.sites = std::move(sites);
        Store<Rooms>().current = Rooms::RulesOf(GameMode::bsyz);
        screen.UpdatePlayerUI(ViewOf(room), false);
        runtime.Frame();
        sent.clear();
    };
    show(self, {self, 0, 0, 0});
    EXPECT_TRUE(screen.roomUI->seats[3].Active());
    Press(screen.btn_open_room_setting);
    Press(screen.GVE_Room_Setting_UI->btn_update);
    EXPECT_THAT(sent, ElementsAre(ask::BSYZ_MODIFY_ROOM_INFO.id));
    screen.GVE_Room_Setting_UI->Close();
    Press(screen.roomUI->start_game_button);
    // Only the last request is compared, since the changed settings are still in the list before
    // it.
    EXPECT_EQ(sent.back(), ask::WIN_OR_DIE_START_BATTLE.id);

    // The same screen is updated again, so the buttons shown to the former leader have to
    // disappear.
    show(other, {other, self, 0, 0});
    EXPECT_FALSE(screen.btn_open_room_setting.Active());
    EXPECT_FALSE(screen.roomUI->start_game_button.Active());
}

}  // namespace
}  // namespace game
