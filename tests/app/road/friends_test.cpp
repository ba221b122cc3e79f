// Who wants to be a friend is answered once, whatever happens to the connection.
#include "app/stores/people/friends.h"

#include "app/stores/store.h"
#include "net/messages/friends.h"
#include "tests/app/road/troubled_test.h"

namespace game {
namespace {

TEST_F(TroubledTest, WhoIsTakenAsAFriendIsOneOnce) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int32_t request = C2S_MESSAGE_TYPE::ADD_FRIEND_CONFIRM.id;
    const Friends& friends = Store<Friends>();
    int32_t other = 90003;  // one of those who are always there
    for (const Trouble trouble : {Trouble::RequestLost, Trouble::AnswerLost, Trouble::AskedTwice}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        const size_t before = friends.GetFriends().size();
        Servers().Game().Send(
            Say(S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, {.session_id = ++other, .name = "白露"}));
        const FriendApplyTipUI& tip = *MainSceneCanvasUI::Instance()->friendApplyTipUI;
        ASSERT_TRUE(Await([&] { return tip.Visible(); }));
        const auto asked = Spoil(request, trouble);
        tip.btn_agree->clicked.Raise();
        ASSERT_TRUE(Await([&] { return asked->Has(request); }));
        EXPECT_FALSE(tip.Visible());
        if (trouble != Trouble::AskedTwice) LoseConnection();
        EXPECT_TRUE(Await([&] { return friends.IsHasFriend(other); }));
        EXPECT_EQ(friends.GetFriends().size(), before + 1);
        EXPECT_TRUE(friends.friendApplyList.empty());
        ASSERT_TRUE(Settle());
    }
}

}  // namespace
}  // namespace game
