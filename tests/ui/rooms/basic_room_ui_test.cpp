#include "ui/rooms/basic_room_ui.h"

#include <algorithm>
#include <gmock/gmock.h>
#include <utility>

#include "app/feature.h"
#include "app/rooms/room_invites.h"
#include "app/rooms/rooms.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/text/text_of.h"
#include "net/messages/account.h"
#include "net/messages/rooms.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/base/message_dialogs.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/gve/room_player_ui.h"
#include "ui/rooms/room_password_ui.h"

namespace game {

namespace features {
extern const Feature trouble;
}

namespace {

using testing::ElementsAre;

constexpr int32_t self = 812, other = 5;
constexpr int32_t four_seats = 4;  // a level

class RoomTest : public ScreenTest {
  protected:
    RoomTest() { sent.clear(); }

    RoomPlayerUI& Open() {
        LoadScene("main");
        HallScreens::Open<RoomPlayerUI>(
            [](RoomPlayerUI& screen) { screen.Open(*Rooms::RulesOf(GameMode::gve)); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<RoomPlayerUI>().Active(); }));
        return *HallScreens::Held<RoomPlayerUI>();
    }
    void Show(int32_t leader, std::vector<std::pair<int32_t, bool>> members, int32_t level = four_seats,
              bool is_new_room = false) {
        S2C_RoomInfo info{.room_id = 7, .level = level, .room_leader_session_id = leader};
        info.is_new_room = is_new_room;
        info.sites.resize(four_seats);
        for (size_t seat = 0; seat < members.size(); ++seat) {
            const auto [player, is_ready] = members[seat];
            info.sites[seat] = player;
            info.player_state_list.push_back({.session_id = player,
                                              .name = std::to_string(player),
                                              .is_ready = is_ready,
                                              .is_allow_speed_up = true});
        }
        screen.UpdatePlayerUI(ViewOf(info), false);
        runtime.Frame();
        sent.clear();
    }

    RoomPlayerUI& screen = Open();
    const BasicRoomUI& room = *screen.roomUI;
};

TEST_F(RoomTest, EverybodyHasTheButtonThatIsForHim) {
    const struct {
        int32_t leader;
        bool self_ready, other_ready;
        bool can_ready, can_cancel, can_start, start_works;
    } cases[] = {
        {other, false, true, true, false, false, false},
        {other, true, true, false, true, false, false},
        {self, true, false, false, false, true, false},
        {self, true, true, false, false, true, true},
    };
    for (const auto& c : cases) {
        Show(c.leader, {{other, c.other_ready}, {self, c.self_ready}});
        EXPECT_EQ(room.ready_button.Active(), c.can_ready);
        EXPECT_EQ(room.cancel_ready_button.Active(), c.can_cancel);
        EXPECT_EQ(room.start_game_button.Active(), c.can_start);
        if (c.can_start) {
            EXPECT_EQ(room.start_game_button->Interactable(), c.start_works);
        }
        const bool leads = c.leader == self;
        for (const Widget<Button>& button :
             {room.seats[0]->kick_up_button, room.seats[0]->transfer_room_leader,
              room.seats[0]->btn_open_change})
            EXPECT_EQ(button.Active(), leads);
        EXPECT_TRUE(room.invitation_button.Active());
        EXPECT_EQ(room.invitation_button->Interactable(), leads);
        EXPECT_FALSE(room.seats[1]->kick_up_button.Active());
        EXPECT_FALSE(room.seats[1]->add_friend_button.Active());
        EXPECT_TRUE(room.seats[2]->no_body.Active());
    }
}

TEST_F(RoomTest, MembersReadWhomTheRoomWaitsFor) {
    const struct {
        bool leader_ready, self_ready;
        std::string_view note;
    } cases[] = {{true, false, "ROOM_WAITS_FOR_READY"},
                 {true, true, "ROOM_WAITS_FOR_LEADER"},
                 {false, false, "ROOM_WAITS_FOR_YOU"},  // he still reads the result of a battle
                 {false, true, "ROOM_WAITS_FOR_OTHERS"}};
    for (const auto& c : cases) {
        Show(other, {{other, c.leader_ready}, {self, c.self_ready}});
        EXPECT_EQ(room.start_note->Value(), TextOf(c.note));
    }
}

TEST_F(RoomTest, EachListOfPeopleToInviteHasItsOwn) {
    Show(self, {{self, true}});
    Store<Friends>().SetFriends(
        {.friend_list = {{.pannel = {.session_id = other, .name = "ben"}, .state = 1}}});
    room.inviteUI->Open();
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    const auto listed = [&] { return RowIn<RoomInviteItem>(room.inviteUI->Object()) != nullptr; };
    ASSERT_TRUE(Wait(listed));
    Press(room.inviteUI->playwith_button);
    EXPECT_TRUE(Wait([&] { return !listed(); }));
    EXPECT_TRUE(room.inviteUI->no_friend_text.Active());
}

TEST_F(RoomTest, FriendsCanStillBeInvitedWhereSamplePlayersKeepCompany) {
    Show(self, {{self, true}});
    room.inviteUI->Open();
    std::vector<std::pair<int32_t, bool>> all = {{self, true}, {other, true}, {6, true}, {7, true}};
    RoomView full{.room_id = 7, .level = four_seats};
    full.members.resize(all.size());
    static_cast<RoomsData&>(Store<Rooms>()) = {.current = Rooms::RulesOf(GameMode::gve), .room = full};
    Show(self, all);
    EXPECT_TRUE(room.inviteUI.Active());
}

TEST_F(RoomTest, NobodyCountsAsInvitedIntoAFullRoom) {
    RoomInvites& invites = RoomInvites::Instance();
    constexpr int32_t refusal = S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE.id, other_reason = 1, full = 1908;
    invites.friends_invite_time = {{6, now - 1}, {7, now}};
    for (const int32_t why : {other_reason, full}) {
        S2C_MessageVO told;
        told.data = S2C_Lobby_Error{.error_code = why};
        Handle(*std::ranges::find(features::trouble.handlers, refusal, &MessageHandler::type), told);
        EXPECT_EQ(invites.StateOf(7), why == full ? RoomInvites::State::Free : RoomInvites::State::Invited);
    }
    EXPECT_EQ(invites.StateOf(6), RoomInvites::State::Invited);
}

TEST_F(RoomTest, WhoHasNoEnergyReadsThatAVictoryBringsHimLess) {
    int32_t& energy = Store<CampaignProgress>().gveLevelInfo.energy;
    const int32_t before = std::exchange(energy, 180);
    Show(other, {{other, true}, {self, false}});
    const std::string usual = screen.cost_energy_text->Value();
    energy = 1;
    Show(other, {{other, true}, {self, false}});
    EXPECT_FALSE(usual.empty());
    EXPECT_NE(screen.cost_energy_text->Value(), usual);
    energy = before;
}

TEST_F(RoomTest, NobodyIsKickedWhoHasComeUnderTheFinger) {
    Show(self, {{self, true}, {other, true}, {6, true}});
    const engine::Vec2 place =
        engine::Area::Of(room.seats[1]->kick_up_button->Object())->ScreenRect().Center();
    for (const bool have_moved : {false, true}) {
        WaitForNextTap();
        sent.clear();
        Hold(place);
        RoomView next = room.Room();
        if (have_moved) std::swap(next.sites[1], next.sites[2]);
        screen.UpdatePlayerUI(next, false);
        Hold(place);
        Hover(place);
        EXPECT_EQ(std::ranges::count(sent, C2S_MESSAGE_TYPE::KICK_PLAYER.id), have_moved ? 0 : 1);
    }
}

TEST_F(RoomTest, ButtonsAskTheServer) {
    Show(other, {{other, true}, {self, false}});
    Press(room.ready_button);
    Show(self, {{self, true}, {other, true}});
    Press(room.seats[1]->kick_up_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::KICK_PLAYER.id));
    Show(self, {{self, true}, {other, true}});
    Press(room.seats[0]->btn_open_change);
    Strike(engine::Key::Escape);
    EXPECT_FALSE(room.seats[0]->obj_change.Active());
    EXPECT_THAT(sent, testing::IsEmpty()) << "he doesn't leave";
    Press(room.seats[0]->btn_open_change);
    Press(room.seats[0]->btn_change_index[2]);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::CHANGE_SITE.id));
    Show(self, {{self, true}, {other, true}});
    Press(room.start_game_button);
    // A second press does nothing until the server has told of the room again.
    EXPECT_FALSE(room.start_game_button->Interactable());
    Press(room.quit_button);
    EXPECT_FALSE(room.quit_button->Interactable());
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::START_BATTLE.id, C2S_MESSAGE_TYPE::QUIT_ROOM.id));
}

TEST_F(RoomTest, WhoHasLeftARoomCanLeaveTheNext) {
    Show(self, {{self, true}});
    Press(room.quit_button);
    screen.Close();
    screen.Open(*Rooms::RulesOf(GameMode::gve));
    Show(self, {{self, true}});
    Press(room.quit_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::QUIT_ROOM.id));
}

TEST_F(RoomTest, TitlesLeaveWithWhoWearsThem) {
    S2C_RoomInfo info{.room_id = 7, .level = four_seats, .room_leader_session_id = other};
    info.sites = {other, self, 0, 0};
    info.player_state_list = {{.session_id = other, .ornament_map = {{OrnamentKind::title, {.id = 401101}}}},
                              {.session_id = self}};
    screen.UpdatePlayerUI(ViewOf(info), false);
    EXPECT_TRUE(room.seats[0]->title_item.Active());
    screen.Close();
    screen.Open(*Rooms::RulesOf(GameMode::gve));
    Show(self, {{self, true}});
    EXPECT_FALSE(room.seats[0]->title_item.Active()) << "in the next room";
}

TEST_F(RoomTest, HardAndWeeklyLevelsHaveRulesOfTheirOwn) {
    constexpr int32_t hard = 11, weekly = 13;
    Show(self, {{self, true}}, hard);
    EXPECT_FALSE(room.invitation_button.Active());
    EXPECT_TRUE(screen.hall_list.Active());
    Show(self, {{self, true}}, weekly);
    EXPECT_TRUE(room.invitation_button.Active());
    EXPECT_TRUE(screen.week_challenge_gob.Active());

    // Who begins alone wastes an attempt.
    Press(room.start_game_button);
    const Widget<MainConfirmUI>& question = MainSceneCanvasUI::Instance()->confirmUI;
    ASSERT_TRUE(question.Active());
    EXPECT_THAT(sent, testing::IsEmpty());
    Press(question->btn_confirm);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::START_BATTLE.id));
}

TEST_F(RoomTest, HelpersReadWhatTheyGet) {
    Show(other, {{other, true}, {self, false}}, four_seats, true);
    EXPECT_TRUE(screen.newroomtips_bg.Active());
    EXPECT_THAT(screen.newroomtips_reward->Value(), testing::HasSubstr("5/10/13"));
    EXPECT_FALSE(HallScreens::Held<NewRoomTipUI>().Active());
    Show(self, {{other, true}, {self, true}});
    EXPECT_FALSE(screen.newroomtips_bg.Active());
    EXPECT_TRUE(Wait([] { return HallScreens::Held<NewRoomTipUI>().Active(); })) << "what has changed";
}

TEST_F(RoomTest, WhatTheModeTellsStaysInFrontAfterADialog) {
    Show(self, {{self, true}});
    Press(room.btn_open_monster_adjust);
    ASSERT_TRUE(room.monsterAdjustUI.Active());
    Press(room.monsterAdjustUI->close_button);
    EXPECT_LT(room.Object().SiblingIndex(), screen.level_name->Object().SiblingIndex());
}

TEST_F(RoomTest, WhoHasAGuildChoosesWhomHeCalls) {
    Show(self, {{self, true}});
    Store<Guild>().guild_info.guild_id = 3;
    Press(room.invitation_button);
    ASSERT_TRUE(room.object_channel.Active());
    EXPECT_THAT(sent, testing::IsEmpty());
    Press(room.btn_channel_guild);
    EXPECT_FALSE(room.object_channel.Active());
    EXPECT_THAT(sent, testing::IsEmpty()) << "without a chat nobody hears him, so that he may call again";

    Press(room.invitation_button);
    Strike(engine::Key::Escape);
    EXPECT_FALSE(room.object_channel.Active());
    EXPECT_THAT(sent, testing::IsEmpty()) << "he doesn't leave";
    Press(room.invitation_button);
    screen.Close();
    screen.Open(*Rooms::RulesOf(GameMode::gve));
    Show(self, {{self, true}});
    EXPECT_FALSE(room.object_channel.Active()) << "in the next room";
}

// Records that no server should send.
TEST_F(RoomTest, StrangeRoomsAreShownAsFarAsTheyMakeSense) {
    S2C_RoomInfo strange{.room_id = 7, .level = 999, .room_leader_session_id = 66};
    strange.sites = {66, other, 0, 0, 0, 0, 3};
    strange.player_state_list = {{.session_id = other}};
    screen.UpdatePlayerUI(ViewOf(strange), false);
    runtime.Frame();
    EXPECT_TRUE(room.seats[0]->no_body.Active());
    EXPECT_TRUE(room.seats[1]->has_body.Active());
    EXPECT_FALSE(room.GetPlayerItemBySessionId(3));
    EXPECT_FALSE(room.GetPlayerItemBySessionId(1234));
}

}  // namespace
}  // namespace game
