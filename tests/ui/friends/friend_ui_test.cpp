#include "ui/friends/friend_ui.h"

#include <gmock/gmock.h>

#include "app/services/player_actions.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

S2C_FriendVO Known(int32_t id, const std::string& name, int32_t state = 1) {
    return {.pannel = {.session_id = id, .name = name, .level = 9, .like_count = id % 100}, .state = state};
}

class FriendUITest : public ScreenTest {
  protected:
    FriendUITest() {
        LoadScene("main");
        Store<Friends>().SetFriends(
            {.friend_list = {Known(12, "Cabin"), Known(34, "霜语 12", 0), Known(123, "AB", 2)}});
        Store<Friends>().friendApplyList = {{.session_id = 56, .name = "赤焰"}, {.session_id = 78}};
        HallScreens::Open<FriendUI>([](FriendUI& screen) { screen.Open(FriendUI::friends, 0); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<FriendUI>().Active(); }));
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }

    FriendUI& Window() { return *HallScreens::Held<FriendUI>(); }
    template <class Row>
    std::vector<std::string> Names(const engine::SceneObject& page) {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> names;
        for (const Row* row : RowsIn<Row>(page)) names.push_back(row->name_text->Value());
        return names;
    }
    std::vector<std::string> Friends_() { return Names<FriendItem>(Window().friendListUI->Object()); }
    void Search(const std::string& text) {
        Window().friendListUI->inputField->SetValue(text);
        WaitForNextTap();
        Press(Window().friendListUI->find_button);
    }
};

TEST_F(FriendUITest, ShowsFriendsAndWhoeverIsTouched) {
    EXPECT_THAT(Friends_(), ElementsAre("AB", "Cabin", "霜语 12")) << "who is away comes last";
    for (const FriendItem* row : RowsIn<FriendItem>(Window().friendListUI->Object()))
        EXPECT_EQ(engine::Area::Of(row->Object())->Opacity() < 1, row->name_text->Value() == "霜语 12");
    EXPECT_EQ(Window().friend_count->Value(), "3/100");
    EXPECT_EQ(Window().online_count->Value(), "2 人在线");
    EXPECT_EQ(Window().friendInfoUI->player_name->Value(), "AB");
    Press(RowIn<FriendItem>(Window().friendListUI->Object(), [](const FriendItem& row) {
              return row.name_text->Value() == "霜语 12";
          })->row_button);
    EXPECT_EQ(Window().friendInfoUI->player_name->Value(), "霜语 12");
    EXPECT_EQ(Window().friendInfoUI->like_text->Value(), "34");
    game::Hear(S2C_MESSAGE_TYPE::USER_LIKE, {.num = 35});
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GET_FRIEND_LIST.id)) << "he is known with what he had";
    Store<Friends>().AddBlackList({.friend_list = {Known(34, "霜语 12")}});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_THAT(Friends_(), ElementsAre("AB", "Cabin"));
    // He is no friend any more.
    Store<Friends>().SetFriends({.friend_list = {Known(12, "Cabin")}});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_EQ(Window().friendInfoUI->player_name->Value(), "Cabin");
    Store<Friends>().SetFriends({});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_FALSE(Window().friendInfoUI.Active());
    EXPECT_TRUE(Window().friendListUI->no_friend_gob.Active());
}

TEST_F(FriendUITest, WhatIsChosenAboutOneIsNotForTheNext) {
    const FriendInfoUI& info = *Window().friendInfoUI;
    Press(info.more_button);
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_TRUE(info.button_list_gob.Active()) << "it's about the same one";
    Store<Friends>().SetFriends({.friend_list = {Known(12, "Cabin")}});  // the other one has ended it
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_EQ(info.player_name->Value(), "Cabin");
    EXPECT_FALSE(info.button_list_gob.Active());
    WaitForNextTap();
    Press(info.more_button);
    Press(Window().friendListUI->next_apply_item->row_button);
    EXPECT_FALSE(info.button_list_gob.Active()) << "who waits is another one, too";
}

TEST_F(FriendUITest, WhoWaitsIsSeenUntilAnotherOneIsTouched) {
    const FriendInfoUI& info = *Window().friendInfoUI;
    Press(Window().friendListUI->next_apply_item->row_button);
    game::Hear(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, Known(56, "赤焰").pannel);
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_EQ(info.player_name->Value(), "赤焰");
    // He becomes a friend, and ends it.
    for (const char* name : {"赤焰", "Cabin"}) {
        S2C_FriendList friends{.friend_list = {Known(12, "Cabin")}};
        if (name != friends.friend_list[0].pannel.name) friends.friend_list.push_back(Known(56, name));
        Store<Friends>().SetFriends(friends);
        EVENT_DEFINE::UPDATE_RRIEND.Raise();
        EXPECT_EQ(info.player_name->Value(), name);
    }
}

TEST_F(FriendUITest, FindsFriendsByNameOrNumber) {
    const std::pair<const char*, std::vector<std::string>> searches[] = {
        {" 12\u3000", {"Cabin", "霜语 12"}}, {"ab", {"AB", "Cabin"}}, {"霜", {"霜语 12"}}};
    for (const auto& [text, found] : searches) {
        Search(text);
        EXPECT_EQ(Friends_(), found) << text;
    }
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_THAT(Friends_(), ElementsAre("霜语 12")) << "a new list is searched, too";
    for (const char* text : {"nobody", " "}) {
        Search("霜");
        Search(text);
        EXPECT_THAT(Friends_(), ElementsAre("霜语 12")) << "as it was";
        EVENT_DEFINE::UPDATE_RRIEND.Raise();
        EXPECT_EQ(Friends_().size(), 3u) << "the search is over";
    }
    Search("霜");
    Store<Friends>().SetFriends({.friend_list = {Known(123, "AB")}});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_THAT(Friends_(), IsEmpty());
    EXPECT_FALSE(Window().friendListUI->no_friend_gob.Active()) << "the player has friends";
    Press(Window().friendListUI->reset_button);
    EXPECT_THAT(Friends_(), ElementsAre("AB"));
}

TEST_F(FriendUITest, WhoWaitsIsAnsweredInPlace) {
    const Widget<NextApplyItem> next = Window().friendListUI->next_apply_item;
    EXPECT_EQ(next->name_text->Value(), "赤焰");
    EXPECT_EQ(next->others_text->Value(), "还有 1 份申请");
    Press(next->agree_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::ADD_FRIEND_CONFIRM.id));
    EXPECT_EQ(next->others_text->Value(), "");
    WaitForNextTap();
    Press(next->refuse_button);
    EXPECT_FALSE(next.Active());
}

TEST_F(FriendUITest, ApplicationsComeInPagesAndGoWhenTheyAreAnswered) {
    Press(Window().apply_button);
    const engine::SceneObject& page = Window().friendApplyUI->Object();
    S2C_FriendList first{.all_page = 2};
    for (int32_t id = 201; id <= 220; ++id) first.friend_list.push_back(Known(id, engine::Concat(id)));
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, first);
    EXPECT_EQ(Names<FriendApplyItem>(page).front(), "201");
    WaitForNextTap();
    Press(RowIn<FriendApplyItem>(page)->refuse_button);
    EXPECT_EQ(Names<FriendApplyItem>(page).front(), "202");
    // One of the first page again: the others have moved up.
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST,
               {.friend_list = {Known(220, "220"), Known(221, "221")}, .all_page = 2});
    EXPECT_FALSE(Window().friendApplyUI->no_friend_gob.Active());
}

// Whoever is answered leaves the server's pages: the next one may only have players who are listed already.
TEST_F(FriendUITest, ApplicationsGoOnBehindAPageThatBringsNobody) {
    Press(Window().apply_button);
    const FriendApplyUI& page = *Window().friendApplyUI;
    const auto answer = [&](int32_t first) {
        S2C_FriendList list{.all_page = 3};
        for (int32_t id = first; id < first + 20; ++id)
            list.friend_list.push_back(Known(id, engine::Concat(id)));
        sent.clear();
        game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, list);
        Names<FriendApplyItem>(page.Object());
        page.gridAdapter->SetNormalizedPosition(0);
        Names<FriendApplyItem>(page.Object());
        return std::ranges::count(sent, C2S_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST.id);
    };
    Names<FriendApplyItem>(page.Object());
    PlayerActions::Instance().Answer(201, false);
    EXPECT_EQ(answer(201), 1);
    EXPECT_EQ(answer(201), 1);
    EXPECT_EQ(answer(221), 1);
}

TEST_F(FriendUITest, WhoAsksMeanwhileIsListedToo) {
    Press(Window().apply_button);
    const FriendApplyUI& page = *Window().friendApplyUI;
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, {.all_page = 1});
    EXPECT_TRUE(page.no_friend_gob.Active());
    sent.clear();
    game::Hear(S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, {.session_id = 201, .name = "晚舟"});
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST.id));
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, {.friend_list = {Known(201, "晚舟")}, .all_page = 1});
    EXPECT_THAT(Names<FriendApplyItem>(page.Object()), ElementsAre("晚舟"));
    game::Hear(S2C_MESSAGE_TYPE::BAN_USER_FRIEND, {.friend_list = {Known(201, "晚舟")}});
    EXPECT_THAT(Names<FriendApplyItem>(page.Object()), IsEmpty());
}

// As when the player has asked him, too.
TEST_F(FriendUITest, WhoIsAFriendByNowAsksNoMore) {
    Press(Window().apply_button);
    const FriendApplyUI& page = *Window().friendApplyUI;
    const auto list = [](int32_t first, int32_t count) {
        S2C_FriendList players{.all_page = 1};
        for (int32_t id = first; id < first + count; ++id)
            players.friend_list.push_back(Known(id, engine::Concat(id)));
        return players;
    };
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, list(201, 2));
    Store<Friends>().SetFriends(list(201, 1));
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_THAT(Names<FriendApplyItem>(page.Object()), ElementsAre("202"));

    game::Hear(S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, {.session_id = 203});
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, list(202, 30));
    sent.clear();
    game::Hear(S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, {.session_id = 240});
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST.id))
        << "no other page would bring him";
}

TEST_F(FriendUITest, WhoWasBlockedCanBeForgiven) {
    Press(Window().black_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND.id));
    const Widget<FriendBlackUI> page = Window().friendBlackUI;
    game::Hear(S2C_MESSAGE_TYPE::BAN_USER_FRIEND, {.friend_list = {Known(301, "赤焰"), Known(302, "夜鸦")}});
    EXPECT_THAT(Names<FriendBlackItem>(page->Object()), ElementsAre("赤焰", "夜鸦"));
    EXPECT_EQ(page->black_count->Value(), "2/100");
    WaitForNextTap();
    Press(RowIn<FriendBlackItem>(page->Object())->delete_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND.id));
    game::Hear(S2C_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND, {});
    EXPECT_TRUE(page->no_friend_gob.Active());
}

TEST_F(FriendUITest, ComesBackToThePageThatWasLeft) {
    Window().SetPage(FriendUI::applications, 0);
    game::Hear(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, {.all_page = 1});
    Window().is_init = false;
    Window().Close();
    sent.clear();
    Window().Open(FriendUI::friends, 0);
    EXPECT_EQ(Window().GetCurrentPage(), FriendUI::applications);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST.id));
    sent.clear();
    Window().is_init = true;
    Window().Open(FriendUI::applications, 0);
    EXPECT_THAT(sent, IsEmpty()) << "it's there";
    Window().Open(FriendUI::friends, 0);
    EXPECT_EQ(Window().GetCurrentPage(), FriendUI::friends);

    Window().SetPage(FriendUI::relations, static_cast<int32_t>(Relation::Fans));
    Window().SetPage(FriendUI::find, FindFriendUI::interest);
    Window().is_init = false;
    Window().Close();
    Window().Open(FriendUI::friends, 0);
    EXPECT_TRUE(Window().friendAddUI->interestFriendUI.Active());
}

TEST_F(FriendUITest, AmongStrangersNoFriendIsSeen) {
    EXPECT_TRUE(Window().friendInfoUI.Active());
    Window().SetPage(FriendUI::find, FindFriendUI::interest);
    game::Hear(S2C_MESSAGE_TYPE::RECOMMOND_FRIENTS, {.players = {{.session_id = 90, .name = "晚舟"}}});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_FALSE(Window().friendInfoUI.Active());
    Press(Window().list_button);
    EXPECT_TRUE(Window().friendInfoUI.Active());
}

class FriendRowsTest : public RowTest {
  protected:
    static std::vector<S2C_FriendVO> Players() {
        S2C_FriendVO known = Known(12, "霜语", 2);
        known.pannel.guild_name = "长夜灯";
        known.pannel.guild_icon = "guild/flag";
        known.pannel.rank_level_info.rank_level_info.rank_level = 5;
        return {known, Known(13, "赤焰"), {.state = 9}};
    }
};

TEST_F(FriendRowsTest, OfFriendsKeepNothing) {
    ExpectNothingLeft<FriendItem>(Players());
}
TEST_F(FriendRowsTest, OfThoseBlockedKeepNothing) {
    ExpectNothingLeft<FriendBlackItem>(Players());
}
TEST_F(FriendRowsTest, OfApplicationsKeepNothing) {
    ExpectNothingLeft<FriendApplyItem>(Players());
}

}  // namespace
}  // namespace game
