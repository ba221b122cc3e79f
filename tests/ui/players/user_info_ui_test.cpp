#include "ui/players/user_info_ui.h"

#include <gmock/gmock.h>

#include "app/rooms/rooms.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "net/messages/rooms.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/hall_events.h"

namespace game {
namespace {

using testing::Contains;

class UserInfoTest : public ScreenTest {
  protected:
    UserInfoUI& OpenAt(int32_t session_id) {
        LoadScene("main");  // as after a battle: the hall itself has never been opened
        EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(session_id);
        EXPECT_TRUE(Wait([] { return HallScreens::Held<UserInfoUI>().Active(); }));
        return *HallScreens::Held<UserInfoUI>();
    }
    ~UserInfoTest() override { Store<Friends>().SetFriends({}); }
};

TEST_F(UserInfoTest, TellsOfThePlayerWhoWasTouched) {
    UserInfoUI& screen = OpenAt(90001);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL));
    screen.Show({.session_id = 90001, .name = "霜语", .introduction = "empty", .age = 17});
    screen.Show({.session_id = 90002, .name = "赤焰"});  // came late
    EXPECT_EQ(screen.player_name->Value(), "霜语");
    EXPECT_EQ(screen.message_text->Value(), "还没有写签名。");
    EXPECT_EQ(screen.age_text->Value(), "未成年");
    screen.Show({.session_id = 90001, .age = 18});
    EXPECT_EQ(screen.age_text->Value(), "18 岁");
}

TEST_F(UserInfoTest, OffersWhatCanBeDoneAboutHim) {
    UserInfoUI& screen = OpenAt(Store<UserCurrentDBVO>().session_id);
    EXPECT_FALSE(screen.btn_add_friend->Interactable()) << "himself";
    Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = 90001}}}});
    screen.Open(90001);
    EXPECT_FALSE(screen.btn_add_friend.Active());
    Press(screen.btn_remove_friend);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::DELETE_FRIEND));
    EXPECT_FALSE(screen.Visible());
    screen.Open(0);
    EXPECT_FALSE(screen.Visible());
}

// Nobody is asked twice at once, and nobody who is there.
TEST_F(UserInfoTest, CanBeAskedIntoTheRoom) {
    UserInfoUI& screen = OpenAt(90001);
    EXPECT_FALSE(screen.btn_gve_invite.Active()) << "there is no room";
    Store<Rooms>().current = Rooms::RulesOf(GameMode::gve);
    Store<Rooms>().room = ViewOf(S2C_RoomInfo{
        .room_id = 7, .level = 4, .player_state_list = {{.session_id = 812}, {.session_id = 5}}});
    screen.Open(5);
    EXPECT_FALSE(screen.btn_gve_invite.Active()) << "he is there";
    screen.Open(90001);
    sent.clear();
    Press(screen.btn_gve_invite);
    Press(screen.btn_gve_invite);
    EXPECT_THAT(sent, testing::ElementsAre(C2S_MESSAGE_TYPE::INVITE_FRIEND_JOINROOM));
    Store<Rooms>().current = Rooms::RulesOf(GameMode::raid);
    screen.Open(90001);
    EXPECT_FALSE(screen.btn_gve_invite.Active()) << "only the room has a list for that";
}

}  // namespace
}  // namespace game
