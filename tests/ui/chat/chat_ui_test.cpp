#include "ui/chat/chat_ui.h"

#include <gmock/gmock.h>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/chat/chat_sender.h"
#include "app/chat/chat_states.h"
#include "app/rooms/room_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "config/constants/define.h"
#include "engine/templates/view_template.h"
#include "net/messages/chat.h"
#include "net/messages/guild.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/chat/chat_battle_bg_ui.h"

namespace game {
namespace {

using enum ChatChannelType;
using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::Not;

constexpr int32_t self = 812, ben = 20, carl = 30, dora = 40;

ChatLine Line(int32_t sender, const std::string& text, int32_t time, const ChatVO& about = {}) {
    ChatLine line;
    ChatMessageVO& said = line.Create();
    said.message = text;
    said.session_id = sender;
    said.server_time = time;
    ChatVO& vo = said.chat_vo.Create();
    vo = about;
    vo.session_id = sender;
    vo.name = std::to_string(sender);
    return line;
}
ChatVO Call(int32_t level, RecordChatGameMode mode = RecordChatGameMode::gve) {
    ChatVO call{.chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::GAME_INVATE)};
    call.room_info.Create() = {.room_id = 7, .level = level, .game_mode = static_cast<int32_t>(mode)};
    return call;
}

class ChatUITest : public ScreenTest {
  protected:
    ChatUITest() {
        LoadScene("main");
        chats.Clear();
        Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b11111};
        UserDBManager::Instance().is_init_main_ui_control = true;  // no tutorial runs
        Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = ben, .name = "ben"}},
                                                     {.pannel = {.session_id = dora, .name = "dora"}}}});
        chats.AddTempPlayerList({.pannel = {.name = "carl", .session_id = carl}});
        chats.AddTempMessageData(ChatChannels::GetOtherChannelId(carl), Line(carl, "from carl", 1));
        chats.AddFriendMessageData(ChatChannels::GetOtherChannelId(ben), Line(ben, "from ben", 1));
    }
    ~ChatUITest() override { chats.Clear(); }

    void Open(ChatFromUI from, ChatChannelType page, int32_t session_id = -1) {
        ChatUI::OpenChatUIToPage(from, page, session_id);
        EXPECT_TRUE(Wait([] { return ChatUI::IsOpen(); }));
        Settle();
    }
    void Settle() {
        for (int frame = 0; frame < 4; ++frame) runtime.Frame();
    }
    ChatUI& Window() { return *HallScreens::Held<ChatUI>(); }
    void Say(int32_t sender, const std::string& text) {
        chats.AddCommonMessageData(ChatList::World, Line(sender, text, ++time));
        EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, Chat_Channel_World);
    }
    std::vector<std::string> Seen() {
        Settle();
        std::vector<std::string> lines;
        const auto* list = Window().pageUI->worldChatBasicGridAdapter->Object().Get<engine::ListView>();
        for (int i = 0; i < list->Count(); ++i) {
            const engine::SceneObject* row = list->RowOf(i);
            if (row) lines.push_back(row->Get<ChatTextItem>()->messageText->Value());
        }
        return lines;
    }
    std::vector<ChatChannelType> Tabs() {
        std::vector<ChatChannelType> pages;
        for (const ChatTab* tab : RowsIn<ChatTab>(Window().Object())) pages.push_back(tab->page);
        return pages;
    }
    const ChatTab& TabOf(ChatChannelType page) {
        return *RowIn<ChatTab>(Window().Object(), [page](const ChatTab& tab) { return tab.page == page; });
    }
    engine::Widget<Button> Tab(ChatChannelType page) { return TabOf(page).tab_button; }

    ChatDataManager& chats = ChatDataManager::Instance();
    int32_t time = 1'700'000'000;
};

TEST_F(ChatUITest, HasThePagesOfThePlaceFromWhichItIsOpened) {
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    EXPECT_THAT(Tabs(), ElementsAre(Chat_Channel_ALL_Call_UP, Chat_Channel_World, Chat_Channel_Guild,
                                    Chat_Channel_Friend, Chat_Channel_Temp, Chat_Channel_Raid_Common));
    Press(Tab(Chat_Channel_ALL_Call_UP));
    EXPECT_FALSE(Window().chat_send_group_obj.Active()) << "calls have buttons of their own";
    Open(ChatFromUI::BATTLE, Chat_Channel_Null);
    EXPECT_THAT(Tabs(), ElementsAre(Chat_Channel_Friend, Chat_Channel_System)) << "who fights alone";
    Open(ChatFromUI::RAID_BATTLE, Chat_Channel_Null);
    EXPECT_THAT(Tabs(), ElementsAre(Chat_Channel_System)) << "in a raid";
    BattleReadyManager::Instance().room_id = 7;
    Open(ChatFromUI::RAID_BATTLE, Chat_Channel_Null);
    EXPECT_THAT(Tabs(), ElementsAre(Chat_Channel_Team, Chat_Channel_Raid_Big_Team, Chat_Channel_System));
    Open(ChatFromUI::BATTLE, Chat_Channel_Team);
    EXPECT_THAT(Tabs(), ElementsAre(Chat_Channel_Team, Chat_Channel_Friend, Chat_Channel_System));
    BattleReadyManager::Instance().room_id = -1;
    Open(ChatFromUI::YLQY_ROOM, Chat_Channel_Team);
    EXPECT_THAT(Tabs(), ElementsAre(Chat_Channel_Ylqy_Common));
    EVENT_DEFINE::CHAT_UI_CLOSE.Raise();
    EXPECT_FALSE(ChatUI::IsOpen());
    EXPECT_EQ(chats.GetCurPageType(), Chat_Channel_Null);
}

TEST_F(ChatUITest, FacesLeadToPlayersButNotFromBattlesAndRoomsOfSmallTeams) {
    Say(ben, "hello");
    for (const auto& [from, leads] : {std::pair(ChatFromUI::ROOM, true),
                                      {ChatFromUI::YLQY_ROOM, false},
                                      {ChatFromUI::BATTLE, false},
                                      {ChatFromUI::SETTLEMENT, false}}) {
        Open(from, Chat_Channel_World);
        const std::vector<ChatSpeaker*> speakers = RowsIn<ChatSpeaker>(Window().Object());
        ASSERT_EQ(speakers.size(), 1u);
        EXPECT_EQ(speakers[0]->icon_item->click_btn.Active(), leads);
        Window().Close();
    }
}

// Whoever is asked for is shown, whomever the player talked to before.
TEST_F(ChatUITest, NeverTalksToTheWrongOne) {
    Open(ChatFromUI::MAIN, Chat_Channel_Null, ben);
    EXPECT_THAT(Seen(), ElementsAre("from ben"));
    EXPECT_EQ(Window().current_name->Value(), "ben");
    EVENT_DEFINE::SHOW_TEMP_CHAT.Raise(carl);
    EXPECT_THAT(Seen(), ElementsAre("from carl"));
    EXPECT_EQ(chats.CurrentChooseSessionId, carl);
    Open(ChatFromUI::MAIN, Chat_Channel_Null, dora);
    EXPECT_EQ(Window().current_name->Value(), "dora");
    EVENT_DEFINE::SHOW_FRIEND_CHAT.Raise(ben);

    // He is no friend any more.
    Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = dora, .name = "dora"}}}});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    Settle();
    EXPECT_FALSE(Window().chat_send_group_obj->send_button->Interactable());
    EXPECT_THAT(Seen(), testing::IsEmpty());
}

TEST_F(ChatUITest, AStrangerIsThereAsSoonAsTheServerAgrees) {
    constexpr int32_t eve = 50;
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    AskToChat({.session_id = eve, .name = "eve"});
    chats.SetTempChat(eve, self, ChatUI::IsOpen(), [] { FAIL() << "the window opens again"; });
    Settle();
    EXPECT_EQ(Window().current_name->Value(), "eve");
    EXPECT_EQ(chats.CurrentChooseSessionId, eve);
}

TEST_F(ChatUITest, WhatIsWrittenOutlivesThePageButNotTheWindow) {
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    const ChatSendGroup& input = *Window().chat_send_group_obj;
    input.inputField->SetValue("half a line");
    Window().SetChatPage(Chat_Channel_Friend, false);
    Window().SetChatPage(Chat_Channel_World, false);
    EXPECT_EQ(input.inputField->Value(), "half a line");
    Press(input.emoji_button);
    Press(input.world_laba_button);
    EXPECT_TRUE(input.emojiUI.Active() && Window().chatLabaPopUI.Active());
    Window().Close();
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    EXPECT_EQ(input.inputField->Value(), "");
    EXPECT_FALSE(input.emojiUI.Active() || Window().chatLabaPopUI.Active());
}

TEST_F(ChatUITest, WhoHasLostHisGuildNoLongerSeesIt) {
    Guild& guild = Store<Guild>();
    guild.guild_info.guild_id = 3;
    guild.guild_info.members = {UserGuildMemberVO({.session_id = ben, .name = "ben", .online = 1})};
    chats.AddCommonMessageData(ChatList::Guild, Line(ben, "in the guild", 1));
    Open(ChatFromUI::MAIN, Chat_Channel_Guild);
    EXPECT_THAT(Seen(), ElementsAre("in the guild"));
    const std::vector<ChatFriendItem*> members = RowsIn<ChatFriendItem>(Window().Object());
    ASSERT_EQ(members.size(), 1u);
    EXPECT_TRUE(members[0]->online.Active());
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GUILD_MEMBERS.id)) << "others may be online by now";

    chats.QuitGuildChannel();
    guild.QuitGuild();
    EVENT_DEFINE::GUILD_NONE.Raise();
    EXPECT_THAT(Seen(), testing::IsEmpty());
    EXPECT_EQ(RowsIn<ChatFriendItem>(Window().Object()).size(), 0u);
}

// Whatever page is open.
TEST_F(ChatUITest, TabsTellTheLastLineOfThoseWhoAreStillThere) {
    chats.AddFriendMessageData(ChatChannels::GetOtherChannelId(dora), Line(dora, "from dora", 2));
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    const auto last = [this](ChatChannelType page) {
        Settle();
        return TabOf(page).last_text->Value();
    };
    EXPECT_THAT(last(Chat_Channel_Friend), HasSubstr("from dora"));
    Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = ben, .name = "ben"}}}});
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    EXPECT_THAT(last(Chat_Channel_Friend), HasSubstr("from ben"));
    EXPECT_THAT(last(Chat_Channel_Temp), HasSubstr("from carl"));
    chats.RemoveTempPlayerAndRefresh(carl);
    EXPECT_EQ(last(Chat_Channel_Temp), "");

    // Whoever leaves a battle's result says so in nobody's name.
    ChatLine left =
        Line(0, "ben has left", 3, {.chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM)});
    chats.AddCommonMessageData(ChatList::World, left);
    EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, Chat_Channel_World);
    EXPECT_THAT(last(Chat_Channel_World), HasSubstr("系统："));
}

TEST_F(ChatUITest, AChatWithAStrangerCanBeDeleted) {
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    Press(Tab(Chat_Channel_Temp));
    EXPECT_THAT(Seen(), ElementsAre("from carl"));
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL.id));
    Press(Window().friendUI->remove_button);
    EXPECT_THAT(Seen(), testing::IsEmpty());
    EXPECT_THAT(chats.GetTempChatList(), testing::IsEmpty());
}

TEST_F(ChatUITest, WhoLooksForAnotherFriendIsNotDisturbed) {
    S2C_FriendList friends;
    for (int32_t id = 100; id < 130; ++id)
        friends.friend_list.push_back({.pannel = {.session_id = id, .name = std::to_string(id)}});
    Store<Friends>().SetFriends(friends);
    for (const bool has_scrolled : {false, true}) {
        Open(ChatFromUI::MAIN, Chat_Channel_Friend, 129);  // asks for the list anew
        auto& list = *Window().friendUI->friendChatIconBasicGridAdapter;
        if (has_scrolled) list.ScrollTo(0);
        Settle();
        EVENT_DEFINE::UPDATE_RRIEND.Raise();
        Settle();
        EXPECT_EQ(list.GetNormalizedPosition(), has_scrolled ? 1 : 0);
    }
}

TEST_F(ChatUITest, AListOfFriendsIsClosedByItsButton) {
    Open(ChatFromUI::MAIN, Chat_Channel_Friend, dora);
    const ChatFriendUI& friends = *Window().friendUI;
    Press(friends.friend_button);
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    Settle();
    EXPECT_EQ(RowsIn<ChatFriendItem>(friends.Object()).size(), 0u);
    EXPECT_EQ(friends.current_choose_friend_session_id, -1);
    WaitForNextTap();
    Press(friends.friend_button);
    Settle();
    EXPECT_EQ(RowsIn<ChatFriendItem>(friends.Object()).size(), 2u);
    EXPECT_EQ(friends.current_choose_friend_session_id, ben);
}

// Three lines at a time, each for its ten seconds.
TEST_F(ChatUITest, LinesPassOverTheBattle) {
    auto& passing = engine::MakeView<ChatBattleBGUI>(
        engine::SceneObject::Make("passing", MainSceneCanvasUI::Instance()->Object()));
    const auto seen = [&] {
        std::vector<std::string> lines;
        for (const ChatBattleItem* row : RowsIn<ChatBattleItem>(passing.Object()))
            lines.push_back(row->player_message->Value());
        return lines;
    };
    const auto say = [](const std::string& text) {
        EVENT_DEFINE::SEND_BATTLE_CHAT_TIPS.Raise(Line(ben, text, 1));
    };
    say("1");
    runtime.Frame(4);
    for (const char* text : {"2", "3"}) say(text);
    EVENT_DEFINE::SEND_BATTLE_CHAT_TIPS.Raise(Line(ben, "4", 1, {.parameter = std::string(DEFINE::SYSTEM)}));
    EXPECT_THAT(seen(), ElementsAre(HasSubstr("2"), HasSubstr("3"), "4"));
    runtime.Frame(9.9);
    EXPECT_EQ(seen().size(), 3u);
    for (int frame = 0; frame < 4; ++frame) runtime.Frame(0.1);
    EXPECT_THAT(seen(), testing::IsEmpty());
}

// Who reads what was said before isn't disturbed, and learns how much is new.
TEST_F(ChatUITest, FollowsWhoReadsTheNewestLine) {
    for (int i = 0; i < 45; ++i) Say(ben, std::to_string(i));
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    EXPECT_EQ(Seen().back(), "44");
    Say(ben, "45");
    EXPECT_EQ(Seen().back(), "45");
    ChatPage& page = *Window().pageUI;
    EXPECT_FALSE(page.unread_button.Active());

    page.worldChatBasicGridAdapter->ScrollTo(20);
    const std::vector<std::string> before = Seen();
    // The oldest ones go meanwhile.
    for (int i = 46; i < 56; ++i) Say(ben, std::to_string(i));
    EXPECT_EQ(Seen(), before);
    EXPECT_TRUE(page.unread_button.Active());
    EXPECT_EQ(page.unread_num_txt->Value(), "10 条新消息");
    Press(page.unread_button);
    EXPECT_TRUE(Wait([&] { return Seen().back() == "55"; }));
    EXPECT_FALSE(page.unread_button.Active());

    page.worldChatBasicGridAdapter->ScrollTo(0);
    Settle();
    Say(self, "mine");
    EXPECT_TRUE(Wait([&] { return Seen().back() == "mine"; }));
    EXPECT_FALSE(page.unread_button.Active());
}

TEST_F(ChatUITest, ManyLinesHaveFewRows) {
    ChatLines lines;
    for (int i = 0; i < 10'000; ++i) lines.push_back(Line(ben, std::to_string(i), i));
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    ChatPage& page = *Window().pageUI;
    page.Show(lines);
    EXPECT_EQ(Seen().back(), "9999");
    page.worldChatBasicGridAdapter->ScrollTo(5000);
    EXPECT_EQ(Seen().front(), "5000");
    EXPECT_LT(page.worldChatBasicGridAdapter->Object().ChildCount() +
                  page.worldChatBasicGridAdapter->Object().Child(0).ChildCount(),
              40);
}

TEST_F(ChatUITest, ACallLeadsIntoTheRoomOrSaysWhyNot) {
    chats.AddCommonMessageData(ChatList::CallUp, Line(ben, "come", 1, Call(4)));
    Open(ChatFromUI::MAIN, Chat_Channel_ALL_Call_UP);
    const auto room = [&] { return RowIn<ChatRoomItem>(Window().pageUI->Object()); };
    ASSERT_TRUE(room());
    RoomStates::Instance().OnGetRoomState(
        {.infos = {{.room_id = 7, .current_player_count = 3, .max_player_count = 4}}});
    EXPECT_EQ(room()->count->Value(), "(3/4)");
    Press(room()->enter_room_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::JOIN_ROOM.id));

    const auto follow = [&](const ChatVO& call) {
        sent.clear();
        chats.AddCommonMessageData(ChatList::CallUp, Line(ben, "come here", ++time, call));
        EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, Chat_Channel_ALL_Call_UP);
        Settle();
        WaitForNextTap();
        Press(RowsIn<ChatRoomItem>(Window().pageUI->Object()).back()->enter_room_button);
    };
    follow(Call(1, RecordChatGameMode::bsyz));
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::BSYZ_JOIN_ROOM.id)) << "only other clients call there";
    follow(Call(19));
    EXPECT_THAT(sent, Not(Contains(C2S_MESSAGE_TYPE::JOIN_ROOM.id)));
    EXPECT_TRUE(MainSceneCanvasUI::Instance()->error_ui.Active());

    RoomStates::Instance().OnGetRoomState({.infos = {{.room_id = 7, .state = 1}}});
    EXPECT_FALSE(room()->enter_room_button.Active());
    EXPECT_TRUE(room()->room_close.Active());
    RenewStores(false);
    EXPECT_FALSE(RoomStates::Instance().Find(7)) << "a server that has begun anew has other rooms";
}

TEST_F(ChatUITest, WhatCannotBeSentStays) {
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    ChatSendGroup& input = *Window().chat_send_group_obj;
    for (const auto& [typed, left] : {std::pair{"hello", "hello"}, {"  ", "  "}, {"\U0001F600", ""}}) {
        input.inputField->SetValue(typed);
        Press(input.send_button);
        EXPECT_EQ(input.inputField->Value(), left) << "there is no connection";
        WaitForNextTap();
    }
}

TEST_F(ChatUITest, EnterSends) {
    Open(ChatFromUI::MAIN, Chat_Channel_World);
    const Widget<engine::InputField> field = Window().chat_send_group_obj->inputField;
    const engine::SceneObject& tips = MainSceneCanvasUI::Instance()->tipUI->Object();
    Type(field, "hello");
    const int before = tips.ChildCount();
    Strike(engine::Key::Enter);
    EXPECT_EQ(tips.ChildCount(), before + 1) << "there is no connection";
    EXPECT_TRUE(field->Focused()) << "he may have more to say";
    Strike(engine::Key::Escape);
    EXPECT_EQ(tips.ChildCount(), before + 1);
    EXPECT_FALSE(field->Focused());
}

// Red packets for his guild mark its tab, though he may look at another one.
TEST_F(ChatUITest, TheBarKnowsOfRedPackets) {
    Store<Guild>().guild_info.guild_id = 3;
    ChatVO packet{.chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::REDPACK)};
    packet.redpack_info.Create().redpack_id = "a";
    chats.AddCommonMessageData(ChatList::Guild, Line(ben, "for you", 1, packet));
    auto& bar = engine::MakeView<ChatMainSmallUI>(
        engine::SceneObject::Make("bar", MainSceneCanvasUI::Instance()->Object()));
    bar.SetChatPage(Chat_Channel_World);
    EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, Chat_Channel_Guild);
    sent.clear();
    RedpackStates::Instance().Update();
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::RED_PACKET_STATE.id));
    Store<Guild>().QuitGuild();
}

TEST_F(ChatUITest, TheBarShowsWhatWasSaidWhileItWasHidden) {
    auto& bar = engine::MakeView<ChatMainSmallUI>(
        engine::SceneObject::Make("bar", MainSceneCanvasUI::Instance()->Object()));
    bar.SetChatPage(Chat_Channel_World);
    Settle();
    bar.Object().SetActive(false);
    chats.AddCommonMessageData(ChatList::World, Line(ben, "is anybody there?", 1));
    EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, Chat_Channel_World);
    bar.Object().SetActive(true);
    Settle();
    EXPECT_EQ(RowsIn<ChatMainUIItem>(bar.Object()).size(), 1u);
}

TEST_F(ChatUITest, NewLinesDontDisturbWhoReadsBackInTheBar) {
    for (int line = 0; line < 20; ++line) Say(ben, std::to_string(line));
    auto& bar = engine::MakeView<ChatMainSmallUI>(
        engine::SceneObject::Make("bar", MainSceneCanvasUI::Instance()->Object()));
    const auto& list = *bar.chatMainUIAdapter->Object().Get<engine::ListView>();
    const auto is_at_end = [&](int lines) {
        EXPECT_TRUE(Wait([&] { return list.Count() == lines; }));
        Settle();
        return list.RowOf(lines - 1) != nullptr;
    };
    bar.SetChatPage(Chat_Channel_World);
    EXPECT_TRUE(is_at_end(20));
    Say(ben, "he follows");
    EXPECT_TRUE(is_at_end(21));
    bar.chatMainUIAdapter->ScrollTo(0);
    Say(ben, "he reads something else");
    EXPECT_FALSE(is_at_end(22));
    bar.SetChatPage(Chat_Channel_World);
    EXPECT_TRUE(is_at_end(22));
}

// ---- rows

class ChatRowTest : public RowTest {};

TEST_F(ChatRowTest, LinesForgetTheOneBefore) {
    const int32_t friends = static_cast<int32_t>(Chat_Channel_Friend);
    ChatVO titled, colored{.chat_channel_type = friends};
    titled.ornament_map.Add(OrnamentKind::title, 401101);
    colored.ornament_map.Add(OrnamentKind::frame, 400501);
    colored.ornament_map.Add(OrnamentKind::bubble, 400802);
    ExpectNothingLeft<ChatTextItem>(std::vector<ChatRow>{
        {Line(ben, "short", 1)},
        {Line(self,
              "<color=#ff0000>mine</color>, and much longer than the one before: it takes three lines at "
              "least, "
              "if not four, because he has a lot to tell about what has happened to him in the last battle",
              2)},
        {Line(carl, "titled", 3, titled)},
        {Line(carl, "with a time above it", 3, colored)}});
}
TEST_F(ChatRowTest, CallsForgetTheOneBefore) {
    ExpectNothingLeft<ChatNormalRoomItem>(
        std::vector<ChatRow>{{Line(ben, "", 1, Call(4))}, {Line(self, "", 1, Call(5))}});
}
TEST_F(ChatRowTest, VoicesForgetTheOneBefore) {
    const auto voice = [](const std::string& file) {
        return ChatVO{.chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::RECORD_CHAT),
                      .parameter = file};
    };
    ExpectNothingLeft<ChatTalkItem>(std::vector<ChatRow>{{Line(ben, "6", 1, voice("20_1.silk|x"))},
                                                         {Line(carl, "3", 1, voice("20_1.silk|x"))},
                                                         {Line(self, "10", 1, voice("812_2.silk"))}});
}
TEST_F(ChatRowTest, HornsForgetTheOneBefore) {
    ExpectNothingLeft<ChatHornItem>(std::vector<ChatRow>{
        {Line(ben, "short", 1)},
        {Line(carl,
              "a very long line that goes on and on until there is no room for it left in the band, so "
              "that the band has to grow",
              1)}});
}

}  // namespace
}  // namespace game
