#include "ui/rooms/invitation_ui.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "app/feature.h"
#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/states/current_state.h"
#include "app/stores/people/people_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/trials/hear.h"
#include "net/messages/endless.h"
#include "net/messages/mgve_records.h"
#include "net/messages/pvp.h"
#include "net/messages/raid_room.h"
#include "net/messages/rooms.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace features {
extern const Feature raid_rooms;
}  // namespace features

namespace {

using testing::Contains;
using testing::ElementsAre;

constexpr int32_t level = 4;

class InvitationUITest : public ScreenTest {
  protected:
    InvitationUITest() {
        LoadScene("main");
        Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b11111};
        UserDBManager::Instance().is_init_main_ui_control = true;  // no tutorial runs
        sent.clear();
    }
    void Invite(int32_t player, int32_t room_level = level, bool is_there = true) {
        S2C_InviteFriendJoinRoom invitation{.invite_session_id = player};
        invitation.room_info = {.room_id = player, .level = room_level};
        if (is_there)
            invitation.room_info.player_state_list = {{.session_id = player, .name = std::to_string(player)}};
        invitations.UpdateInviteGveList(invitation);
        runtime.Frame();
    }
    void Pass(int64_t time) {
        now += time;
        runtime.Frame();
    }
    InvitationAllUI& Inbox() {
        EXPECT_TRUE(Wait([] { return HallScreens::Held<InvitationAllUI>().Active(); }));
        return *HallScreens::Held<InvitationAllUI>();
    }
    static bool IsOpen() { return HallScreens::Held<InvitationAllUI>().Active(); }

    Invitations& invitations = Store<Invitations>();
};

TEST_F(InvitationUITest, IsAnsweredWithOneTouch) {
    Invite(5);
    InvitationAllUI& inbox = Inbox();
    EXPECT_EQ(inbox.friend_name->Value(), "5");
    EXPECT_EQ(inbox.count->Value(), "1/4");
    EXPECT_FALSE(inbox.listbg_gob.Active());
    Press(inbox.ok_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::JOIN_ROOM.id));
    EXPECT_FALSE(IsOpen());
    Invite(6);
    Press(Inbox().refuse_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::REFUSE_INVITE_JOINROOM.id));
    EXPECT_FALSE(IsOpen());
}

TEST_F(InvitationUITest, ReachesNobodyOnTheStartScreenBeforeHeIsInTheHall) {
    CurrentState::Set("GAME_STATE_LOGO");
    Invite(5);
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    EXPECT_FALSE(IsOpen());
    CurrentState::Set("GAME_STATE_MAIN");
    MainSceneCanvasUI::Instance()->mainUI->Open();
    EXPECT_EQ(Inbox().friend_name->Value(), "5");
    CurrentState::Set("");
}

TEST_F(InvitationUITest, IsNotHeardOnceItHasRunOutElsewhere) {
    CurrentState::Set("GAME_STATE_LOGO");
    Invite(5);
    now += 10'000;
    CurrentState::Set("GAME_STATE_MAIN");
    MainSceneCanvasUI::Instance()->mainUI->Open();
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::REFUSE_INVITE_JOINROOM.id));
    EXPECT_FALSE(Wait([] { return static_cast<bool>(HallScreens::Held<InvitationAllUI>()); }))
        << "for a moment";
    CurrentState::Set("");
}

TEST_F(InvitationUITest, TwoTapsAnswerOneOfThem) {
    Invite(5);
    InvitationAllUI& inbox = Inbox();
    now += 1000;
    Invite(6);
    WaitForNextTap();
    const engine::Vec2 refuse = engine::Area::Of(inbox.refuse_button->Object())->ScreenRect().Center();
    Tap(refuse);
    Tap(refuse);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::REFUSE_INVITE_JOINROOM.id));
    EXPECT_EQ(inbox.friend_name->Value(), "6");
}

// It has come over what he is doing.
TEST_F(InvitationUITest, IsNotRefusedByEscape) {
    Invite(5);
    Inbox();
    Strike(engine::Key::Escape);
    EXPECT_TRUE(IsOpen());
}

// Another one, or one that ends, doesn't change what the player is about to answer.
TEST_F(InvitationUITest, KeepsTheOneThatThePlayerHasChosen) {
    Invite(5);
    InvitationAllUI& inbox = Inbox();
    now += 4000;
    Invite(6);
    const std::vector<InviteListItem*> rows = RowsIn<InviteListItem>(inbox.Object());
    ASSERT_EQ(rows.size(), 2u);
    Press(rows[1]->choose_button);
    EXPECT_EQ(inbox.friend_name->Value(), "6");
    Invite(7);
    EXPECT_EQ(inbox.friend_name->Value(), "6");
    Pass(6000);  // the first one is over
    EXPECT_EQ(inbox.friend_name->Value(), "6");
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::REFUSE_INVITE_JOINROOM.id));
    Pass(10'000);
    EXPECT_FALSE(IsOpen());
}

TEST_F(InvitationUITest, NeverShowsTheRoomOfAnother) {
    Invite(5);
    InvitationAllUI& inbox = Inbox();
    Press(inbox.refuse_button);
    Invite(6, 3, false);  // who has left it since
    EXPECT_EQ(Inbox().friend_name->Value(), "");
    EXPECT_EQ(inbox.count->Value(), "0/2");
}

TEST_F(InvitationUITest, TellsWhyThePlayerCannotCome) {
    Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b11};
    Invite(5);
    Press(Inbox().ok_button);
    EXPECT_TRUE(MainSceneCanvasUI::Instance()->error_ui.Active());
    EXPECT_TRUE(sent.empty());
    EXPECT_TRUE(IsOpen()) << "he can still refuse";
}

// The password that an invitation brings decides, and not how far he is.
TEST_F(InvitationUITest, LeadsIntoAnAbyssThatIsStillClosedForThePlayer) {
    invitations.UpdateInviteEndlessList({.room_info = {.room_id = 1, .level = 2}, .invite_session_id = 5});
    Press(Inbox().ok_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::ENDLESS_GVE_JOIN_ROOM.id));
}

TEST_F(InvitationUITest, LeadsIntoATeamUnlessTheRunOfTheWeekIsOver) {
    const struct {
        S2C_PVP2V2Info run;
        size_t joins;
    } cases[] = {{{.joined = true}, 1}, {{.joined = false}, 1}, {{.joined = true, .lose_times = 3}, 0}};
    for (const auto& c : cases) {
        invitations.UpdateInvitePvpList(
            {.room_id = 1, .invate_session_id = 5, .mode = static_cast<int32_t>(GameMode::pvp_nvn)});
        Press(Inbox().ok_button);
        EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::PVP_2V2_INFO.id));
        sent.clear();
        game::Hear(S2C_MESSAGE_TYPE::PVP_2V2_INFO, c.run);
        EXPECT_EQ(sent.size(), c.joins);
        sent.clear();
    }
}

// Scripts may ask him for his heroes first, so that it waits until he is in the room, or doesn't come.
TEST_F(InvitationUITest, LeadsToARaidThatIsStillClosedForThePlayer) {
    constexpr int32_t comes = S2C_MESSAGE_TYPE::RAID_JOIN_ROOM.id,
                      is_refused = S2C_MESSAGE_TYPE::RAID_JOIN_ROOM_ERROR.id;
    for (const int32_t answer : {comes, is_refused}) {
        invitations.UpdateInviteRaidList(
            {.room_info = {.room_id = 1, .phase = 2, .level = 1, .difficulty = 1}, .invite_session_id = 5});
        EXPECT_EQ(Inbox().room_name->Value(), "双龙之怒");
        Press(Inbox().ok_button);
        EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::RAID_JOIN_ROOM.id));
        EXPECT_TRUE(IsOpen());
        sent.clear();
        S2C_MessageVO told;
        told.data = S2C_Lobby_Error();
        Handle(*std::ranges::find(features::raid_rooms.handlers, answer, &MessageHandler::type), told);
        EXPECT_EQ(sent.size(), answer == is_refused ? 1u : 0u);
        EXPECT_TRUE(Wait([] { return !IsOpen(); }));
        sent.clear();
    }
}

TEST_F(InvitationUITest, WaitsBehindAButtonInARoom) {
    invitations.isJoinAnyRoom = true;
    Store<Rooms>().room.members.resize(1);
    Invite(5);
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    EXPECT_FALSE(IsOpen());
    InvitationUI::OpenTips();
    EXPECT_EQ(Inbox().friend_name->Value(), "5");

    InvitationUI::Close();
    Store<Rooms>().room = {};
    Invite(7);
    EXPECT_TRUE(Wait([] { return IsOpen(); })) << "he has come without a room, and there is no button";
    invitations.isJoinAnyRoom = false;
}

// Each kind has messages of its own.
TEST_F(InvitationUITest, LeadsIntoRoomsOfAllModes) {
    invitations.UpdateInviteGveList({.room_info = {.room_id = 1, .level = level}, .invite_session_id = 5});
    invitations.UpdateInviteMGveList({.room_info = {.room_id = 1, .level = 1}, .invite_session_id = 5});
    invitations.UpdateInvitePvpList({.room_id = 1, .invate_session_id = 5, .mode = 3});
    invitations.UpdateInviteTowerTeamList({.room_info = {.room_id = 1, .difficulty = 2}, .session_id = 5});
    invitations.UpdateInviteTowerBattleList({.room_info = {.room_id = 1}, .session_id = 5});
    invitations.UpdateInviteEndlessList(
        {.room_info = {.room_id = 1, .level = 1}, .invite_session_id = 5, .agree_flag = true});
    invitations.UpdateInviteBSYZList({.room_info = {.room_id = 1, .level = 1}, .invite_session_id = 5});
    invitations.UpdateInviteRaidList({.room_info = {.room_id = 1}, .invite_session_id = 5});
    invitations.UpdateInviteYLQYList({.room_info = {.room_id = 1}, .invite_session_id = 5});
    const struct {
        const char* room;
        int32_t join, refuse;
    } kinds[] = {
        {"第一章　雾岭 四方关", 112, 128},
        {nullptr, 1632, 1629},
        {"好友切磋", 189, 183},
        {"双人登塔-困难", 1830, 128},
        {"双人登塔", 1869, 128},
        {nullptr, 1890, 2367},
        {nullptr, 1924, 128},
        {nullptr, 0, 128},
        {nullptr, 1993, 128},
    };
    const std::vector<InviteJoinRoomData> all = invitations.inviteAllList;
    ASSERT_EQ(all.size(), std::size(kinds));
    for (size_t kind = 0; kind < all.size(); ++kind) {
        SCOPED_TRACE(kind);
        const std::optional<InvitationView> view = InvitationView::Of(all[kind]);
        ASSERT_TRUE(view);
        if (kinds[kind].room) {
            EXPECT_EQ(view->room, kinds[kind].room);
        }
        sent.clear();
        Join(all[kind]);
        Refuse(all[kind]);
        if (kinds[kind].join != 0) {
            EXPECT_THAT(sent, ElementsAre(kinds[kind].join, kinds[kind].refuse));
        }
    }
}

}  // namespace
}  // namespace game
