// What the player has decided reaches the server, whatever happens to the connection.
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/templates/view_template.h"
#include "net/messages/friends.h"
#include "net/messages/gve.h"
#include "tests/app/road/troubled_test.h"
#include "tests/support/guest.h"
#include "ui/payment/gift_custom_ui.h"

namespace game {
namespace {

class DecisionsTest : public TroubledTest {
  protected:
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
};

TEST_F(DecisionsTest, WhoIsTakenAsAFriendIsOneOnce) {
    const int32_t request = C2S_MESSAGE_TYPE::ADD_FRIEND_CONFIRM.id;
    const Friends& friends = Store<Friends>();
    for (const Trouble trouble : {Trouble::RequestLost, Trouble::AnswerLost, Trouble::AskedTwice}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        const size_t before = friends.GetFriends().size();
        Guest other(Servers(), engine::Concat("guest ", before));
        other.Ask(C2S_MESSAGE_TYPE::ADD_FRIEND, {.session_id = Store<UserCurrentDBVO>().session_id});
        const FriendApplyTipUI& tip = *MainSceneCanvasUI::Instance()->friendApplyTipUI;
        ASSERT_TRUE(Await([&] { return tip.Visible(); }));
        const auto asked = Spoil(request, trouble);
        tip.btn_agree->clicked.Raise();
        EXPECT_FALSE(tip.Visible());
        ASSERT_TRUE(Await([&] { return asked->Has(request); }));
        if (trouble != Trouble::AskedTwice) LoseConnection();
        EXPECT_TRUE(Await([&] { return friends.IsHasFriend(other.id); }));
        EXPECT_EQ(friends.GetFriends().size(), before + 1);
        EXPECT_TRUE(friends.friendApplyList.empty());
        ASSERT_TRUE(Settle());
    }
}

TEST_F(DecisionsTest, WhatAGiftIsToHoldIsToldUntilItIsHeard) {
    const int32_t request = C2S_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE.id;
    SceneObject& object = SceneObject::Make("gift", MainSceneCanvasUI::Instance()->Object());
    object.Add<engine::Area>(engine::AreaLayout::Fill());
    GiftCustomUI& screen = engine::MakeView<GiftCustomUI>(object);
    DailyPackVO gift;
    for (const int32_t id : {100002, 100003}) gift.item_pool1.Add() = {.id = id, .count = 1};
    for (const Trouble trouble : {Trouble::RequestLost, Trouble::AnswerLost, Trouble::Refused}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        const auto asked = Spoil(request, trouble);
        screen.Open(gift);
        screen.UpdateInfo(1);
        screen.btn_custom->clicked.Raise();
        ASSERT_TRUE(Await([&] { return asked->Has(request); }));
        if (trouble == Trouble::Refused) {
            EXPECT_TRUE(Await([] { return !Message().empty(); }));
        } else {
            LoseConnection();
            EXPECT_TRUE(Await([&] { return asked->Times(request) == 2; }));
            ASSERT_TRUE(Settle());
        }
    }
}

}  // namespace
}  // namespace game
