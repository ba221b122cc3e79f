#include "ui/players/user_info_ui.h"

#include <gmock/gmock.h>

#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"

namespace game {
namespace {

using testing::Contains;

class UserInfoTest : public ScreenTest {
  protected:
    UserInfoUI& OpenAt(int32_t session_id) {
        LoadScene("main");
        MainSceneCanvasUI::Instance()->mainUI->Open();
        MainSceneCanvasUI::Instance()->mainUI->Close();  // he is seen on another page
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
    EXPECT_EQ(screen.message_text->Value(), "这位玩家什么也没有写。");
    EXPECT_EQ(screen.age_text->Value(), "未成年");
    screen.Show({.session_id = 90001, .age = 18});
    EXPECT_EQ(screen.age_text->Value(), "18 岁");
    Press(screen.btn_like);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::USER_LIKE));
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

// Where he is asked to come depends on the room. Nobody is asked twice at once.
TEST_F(UserInfoTest, CanBeAskedIntoTheRoom) {
    const struct {
        ChatFromUI from;
        int32_t request;  // 0: he can't
    } cases[] = {
        {ChatFromUI::Null, 0},
        {ChatFromUI::ROOM, C2S_MESSAGE_TYPE::INVITE_FRIEND_JOINROOM},
        {ChatFromUI::ENDLESS_ROOM, C2S_MESSAGE_TYPE::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM},
        {ChatFromUI::MGVE_ROOM, C2S_MESSAGE_TYPE::MGVE_INVITE_FRIEND_JOIN_ROOM},
        {ChatFromUI::GUILD, 0},
    };
    BattleReadyManager::Instance().battle_level = 1;
    UserInfoUI& screen = OpenAt(90001);
    int32_t player = 90001;
    for (const auto& [from, request] : cases) {
        SCOPED_TRACE(static_cast<int>(from));
        screen.ChatOpen(++player, from);
        EXPECT_EQ(screen.btn_gve_invite.Active(), request != 0);
        if (request == 0) continue;
        sent.clear();
        Press(screen.btn_gve_invite);
        Press(screen.btn_gve_invite);
        EXPECT_THAT(sent, testing::ElementsAre(request));
    }
}

}  // namespace
}  // namespace game
