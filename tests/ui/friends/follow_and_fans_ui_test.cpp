#include "ui/friends/follow_and_fans_ui.h"

#include <gmock/gmock.h>

#include "app/stores/people/friends.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/friends.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/friends/friend_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

S2C_Relation Relation(int32_t id, bool is_special = false) {
    return {.session_id = id, .name = std::to_string(id), .special_follow = is_special};
}

class FollowAndFansUITest : public ScreenTest {
  protected:
    FollowAndFansUITest() { LoadScene("main"); }

    void OpenWindow() {
        HallScreens::Open<FriendUI>([](FriendUI& screen) { screen.Open(FriendUI::relations, 0); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<FriendUI>().Active(); }));
    }
    FriendFollowAndFansUI& Page() { return *HallScreens::Held<FriendUI>()->follow_fansUI; }
    std::vector<int32_t> Seen(const BasicUIScreen& page) {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<int32_t> ids;
        for (const auto* row : RowsIn<FollowAndFansItem>(page.Object())) ids.push_back(row->Id());
        return ids;
    }
    // What the page has asked for since the last answer.
    int64_t Asked() {
        const auto count = std::ranges::count(sent, C2S_MESSAGE_TYPE::RELATIONSHIP.id);
        sent.clear();
        return count;
    }
    void Answer(std::vector<S2C_Relation> players, int32_t count) {
        game::Hear(S2C_MESSAGE_TYPE::RELATIONSHIP, {.relations = std::move(players), .count = count});
    }
};

TEST_F(FollowAndFansUITest, TurnsPagesOnceTheyAreThere) {
    OpenWindow();
    Answer({Relation(1), Relation(2, true)}, 39);
    EXPECT_THAT(Seen(Page()), ElementsAre(1, 2)) << "as the server has them";
    EXPECT_EQ(Page().page_text->Value(), "1/2") << "also the last nineteen can be reached";
    EXPECT_EQ(Page().follow_button->Label(), "关注 39");
    Asked();
    Press(Page().right_btn);
    EXPECT_EQ(Asked(), 1);
    EXPECT_EQ(Page().page_text->Value(), "1/2");
    Answer({Relation(3)}, 21);
    EXPECT_EQ(Page().page_text->Value(), "2/2");
    EXPECT_FALSE(Page().right_btn->Interactable());
    // He was the last one there.
    S2C_MessageVO changed;
    changed.type = S2C_MESSAGE_TYPE::SPECIAL_FOLLOW;
    UDPNetManager::Instance().LocalServerMessageInvoke(changed);
    Answer({}, 20);
    EXPECT_EQ(Asked(), 2);
    Answer({Relation(1)}, 20);
    EXPECT_THAT(Seen(Page()), ElementsAre(1));
}

// What he has done before changes the list, which is asked for again.
TEST_F(FollowAndFansUITest, ATurnedPageComesAlsoAfterAChange) {
    OpenWindow();
    Answer({Relation(1)}, 39);
    Press(Page().right_btn);
    game::Hear(S2C_MESSAGE_TYPE::SPECIAL_FOLLOW);
    for (int answer = 0; answer < 2; ++answer) Answer({Relation(2)}, 39);
    EXPECT_EQ(Page().page_text->Value(), "2/2");
}

TEST_F(FollowAndFansUITest, EachPressTurnsAPageAlsoBeforeTheAnswer) {
    OpenWindow();
    Answer({Relation(1)}, 79);
    for (int press = 0; press < 2; ++press) Press(Page().right_btn);
    for (int answer = 0; answer < 2; ++answer) Answer({Relation(2)}, 79);
    EXPECT_EQ(Page().page_text->Value(), "3/4");
}

TEST_F(FollowAndFansUITest, CountsAreOfWhoIsLookedAt) {
    const auto open = [this](int32_t player) -> FollowAndFansUI& {
        HallScreens::Open<FollowAndFansUI>(
            [player](FollowAndFansUI& screen) { screen.Open(Relation::Follows, player); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<FollowAndFansUI>().Active(); }));
        return *HallScreens::Held<FollowAndFansUI>();
    };
    FollowAndFansUI& window = open(1);
    Answer({Relation(3)}, 39);
    window.follow_toggle->SetOn(true);
    Answer({Relation(3)}, 12);
    EXPECT_EQ(window.follow_button->Label(), "关注 12") << "of those who are listed";
    Press(window.fans_button);
    Answer({Relation(4)}, 21);
    EXPECT_EQ(window.fans_button->Label(), "粉丝 21");
    window.Close();
    open(2);
    EXPECT_EQ(window.follow_button->Label(), "关注");
    EXPECT_EQ(window.fans_button->Label(), "粉丝");
    window.ShowCount(Relation::Fans, 12);
    EXPECT_EQ(window.fans_button->Label(), "粉丝 12");
}

TEST_F(FollowAndFansUITest, MarksNewFansOnceAndOnlyThere) {
    Store<Friends>().fan_session_ids = {7};
    OpenWindow();
    Answer({Relation(7)}, 1);
    EXPECT_THAT(Seen(Page()), ElementsAre(7));
    EXPECT_FALSE(RowIn<FollowAndFansItem>(Page().Object())->new_gob.Active());
    Press(Page().fans_button);
    Answer({Relation(6), Relation(7)}, 2);
    Seen(Page());
    const auto is_new = [](const FollowAndFansItem& row) { return row.new_gob.Active(); };
    ASSERT_TRUE(RowIn<FollowAndFansItem>(Page().Object(), is_new));
    EXPECT_EQ(RowIn<FollowAndFansItem>(Page().Object(), is_new)->Id(), 7);
    EXPECT_TRUE(Store<Friends>().fan_session_ids.Empty());
}

TEST_F(FollowAndFansUITest, AnAnswerForTheOtherTabIsNotShown) {
    OpenWindow();
    Press(Page().fans_button);
    Answer({Relation(1)}, 1);  // whom he follows
    EXPECT_THAT(Seen(Page()), IsEmpty());
    Answer({Relation(2)}, 1);
    EXPECT_THAT(Seen(Page()), ElementsAre(2));
}

TEST_F(FollowAndFansUITest, ASlowAnswerIsShown) {
    OpenWindow();
    for (int tick = 0; tick < 80; ++tick) runtime.Frame(0.1);
    Answer({Relation(1)}, 1);
    EXPECT_THAT(Seen(Page()), ElementsAre(1));
}

TEST_F(FollowAndFansUITest, WhatCanBeDoneStandsOverTheRow) {
    OpenWindow();
    Answer({Relation(1), Relation(2, true)}, 2);
    Seen(Page());
    const auto is_special = [](const FollowAndFansItem& row) { return row.Id() == 2; };
    const auto* row = RowIn<FollowAndFansItem>(Page().Object(), is_special);
    ASSERT_TRUE(row->special_gob.Active());
    Press(row->more_button);
    runtime.Frame();
    EXPECT_NEAR(engine::Area::Of(*Page().list_gob)->ScreenRect().Center().y,
                engine::Area::Of(row->Object())->ScreenRect().Center().y, 1);
    EXPECT_EQ(Page().special_follow_button->Label(), "取消特别关注");
    WaitForNextTap();
    Press(Page().special_follow_button);
    EXPECT_THAT(sent, testing::Contains(C2S_MESSAGE_TYPE::CANCEL_SPECIAL_FOLLOW.id));
    EXPECT_FALSE(Page().follow_list_gob.Active());
}

// On somebody's own page.
TEST_F(FollowAndFansUITest, ShowsThoseOfOthersTheClosestFirst) {
    HallScreens::Open<FollowAndFansUI>(
        [](FollowAndFansUI& screen) { screen.Open(Relation::Follows, 90001); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<FollowAndFansUI>().Active(); }));
    const auto page = HallScreens::Held<FollowAndFansUI>();
    Answer({Relation(1), Relation(2, true), Relation(3), Relation(4, true)}, 4);
    EXPECT_THAT(Seen(*page), ElementsAre(2, 4, 1, 3));
    EXPECT_FALSE(RowIn<FollowAndFansItem>(page->Object())->more_button.Active());
}

class FollowAndFansRowsTest : public RowTest {};

TEST_F(FollowAndFansRowsTest, KeepNothing) {
    S2C_Relation known = Relation(12, true);
    known.guild_name = "长夜灯";
    known.online = 1;
    known.fans_count = 12345;
    ExpectNothingLeft<FollowAndFansItem>(
        std::vector<RelationRow>{{.player = known, .is_own = true},
                                 {.player = known, .kind = Relation::Fans, .is_new = true},
                                 {.player = {.online = 9}, .is_in_profile = true}});
}

}  // namespace
}  // namespace game
