// Two players, from their first meeting on, through the friends' window and the local server.
#include "app/stores/people/friends.h"

#include <gmock/gmock.h>

#include "net/messages/friends.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "tests/ui/seen_rows.h"
#include "ui/chat/chat_ui.h"
#include "ui/friends/friend_ui.h"

namespace game {
namespace {

struct FriendsRoadTest : ClientTest {
    // As soon as it's there.
    template <class Row>
    void TouchOnRow(const engine::SceneObject& page, Widget<Button> Row::*button) {
        ASSERT_TRUE(Await([&] { return RowIn<Row>(page); }));
        Touch(RowIn<Row>(page)->*button);
    }
    static bool IsFriend(const Guest& player) { return Store<Friends>().IsHasFriend(player.id); }
    static bool IsBlocked(const Guest& player) { return Store<Friends>().IsHasBlackPlayer(player.id); }
};

TEST_F(FriendsRoadTest, MeetTalkPartAndForgive) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Guest ben(Servers(), "ben of the road");
    const int32_t self = Store<UserCurrentDBVO>().session_id;

    Touch(MainSceneCanvasUI::Instance()->mainUI->ButtonNamed("friend_button"));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_FRIEND"); }));
    const Widget<FriendUI> window = HallScreens::Held<FriendUI>();
    Touch(window->add_button);
    Type(window->friendAddUI->inputField, "BEN OF THE");
    Touch(window->friendAddUI->find_button);
    TouchOnRow(window->friendAddUI->findResultUI->Object(), &FriendAddItem::add_button);
    ASSERT_TRUE(Await([&] {
        const auto asking = ben.Ask(C2S_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST,
                                    S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, {.int_value = 1});
        return asking.friend_list.size() == 1;
    }));
    ben.Ask(C2S_MESSAGE_TYPE::ADD_FRIEND_CONFIRM, {.session_id = self, .is_agree = true});
    ASSERT_TRUE(Await([&] { return IsFriend(ben); }));

    Touch(window->list_button);
    TouchOnRow(window->friendListUI->Object(), &FriendItem::chat_button);
    ASSERT_TRUE(Await([] { return ChatUI::IsOpen(); }));
    EXPECT_EQ(HallScreens::Held<ChatUI>()->current_name->Value(), "ben of the road");
    Touch(HallScreens::Held<ChatUI>()->close_button);

    Touch(window->friendInfoUI->more_button);
    Touch(window->friendInfoUI->btn_add_blacklist);
    ASSERT_TRUE(Await([&] { return IsBlocked(ben) && !IsFriend(ben); }));
    Touch(window->black_button);
    TouchOnRow(window->friendBlackUI->Object(), &FriendBlackItem::delete_button);
    EXPECT_TRUE(Await([&] { return !IsBlocked(ben); }));
}

}  // namespace
}  // namespace game
