#include "app/chat/chat_data_manager.h"

#include <gmock/gmock.h>

#include "app/chat/chat_events.h"
#include "app/chat/chat_states.h"
#include "app/services/setting_manager.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "base/storage/json_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "net/chat_socket_manager.h"
#include "net/messages/chat.h"
#include "net/messages/chat_envelopes.h"
#include "net/messages/shared_records.h"
#include "tests/app/stores/store_test.h"
#include "tools/local_server/chat/chat_server.h"

namespace game {
namespace {

using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::Not, testing::SizeIs;

constexpr int32_t self = 812, ben = 20, carl = 30;

std::vector<std::string> TextsOf(const ChatLines& lines) {
    std::vector<std::string> texts;
    for (const ChatLine& line : lines) texts.push_back(line->message);
    return texts;
}

class ChatDataManagerTest : public StoreTest {
  protected:
    ChatDataManagerTest() {
        DEFINE::CHAT_PREFIX = "local";
        DEFINE::LOBBY_CHAT_CHANNEL = "_1";
        world = DEFINE::CHAT_LOBBY_CHANNLE_ID();
        chats.Clear();
        Begin();
        Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = ben, .name = "ben"}}}});
    }
    ~ChatDataManagerTest() override { chats.Clear(); }

    void Begin() {
        for (const auto known : {ChatDataManager::FRIENDS, ChatDataManager::GUILD, ChatDataManager::LEVELS})
            chats.TryInit(known);
    }
    S2C_SendMessageVO Line(const std::string& channel, const std::string& text, ChatVO sender) {
        return {.channel_id = channel,
                .message = text,
                .parameter = tolvi::JsonManager::JsonVoToString(sender),
                .server_time = ++time,
                .session_id = sender.session_id};
    }
    void Hear(const S2C_SendMessageVO& line) {
        chats.TakeMessage({.type = S2C_ChatMessageType::send_message, .data = line});
    }
    void HearAgain(std::vector<S2C_SendMessageVO> lines) {
        chats.TakeMessage({.type = S2C_ChatMessageType::join_channel,
                           .data = S2C_SendMessages{.messages = std::move(lines)}});
    }
    // Somebody talks to the player alone, or he to somebody.
    S2C_SendMessageVO From(int32_t sender, const std::string& text) {
        return Line(ChatChannels::GetSelfChannelId(), text,
                    {.name = std::to_string(sender), .session_id = sender, .channel_id = Chat(sender)});
    }
    S2C_SendMessageVO To(int32_t other, const std::string& text) {
        return Line(ChatChannels::GetSelfChannelId(), text, {.session_id = self, .channel_id = Chat(other)});
    }
    static std::string Chat(int32_t player) { return ChatChannels::GetOtherChannelId(player); }
    std::vector<std::string> World() const {
        return TextsOf(chats.GetChatListOfType(ChatChannelType::Chat_Channel_World));
    }

    ChatDataManager& chats = ChatDataManager::Instance();
    std::string world;
    int32_t time = 1'700'000'000;
};

TEST_F(ChatDataManagerTest, HearsTheWorldOnce) {
    const S2C_SendMessageVO first = Line(world, "first", {.session_id = ben});
    S2C_SendMessageVO second = Line(world, "second", {.session_id = carl});
    second.server_time = first.server_time;
    Hear(first);
    Hear(second);
    HearAgain({first, second, Line(world, "third", {.session_id = ben})});
    EXPECT_THAT(World(), ElementsAre("first", "second", "third"));
    Hear(Line(DEFINE::CHAT_LOBBY_HORN_CHANNLE_ID(), "a horn", {.session_id = ben}));
    EXPECT_EQ(World().back(), "a horn");
    Hear(Line(world, "a horn", {.session_id = ben}));
    Hear(Line("localelsewhere", "lost", {.session_id = ben}));
    Store<Friends>().SetFriendBlackList({.friend_list = {{.pannel = {.session_id = carl}}}});
    Hear(Line(world, "blocked", {.session_id = carl}));
    EXPECT_EQ(World().back(), "a horn");
    for (int i = 0; i < 60; ++i) Hear(Line(world, std::to_string(i), {.session_id = ben}));
    EXPECT_THAT(World(), SizeIs(50));
}

TEST_F(ChatDataManagerTest, WhoBecomesAFriendIsStillReadWhereHisChatIsOpen) {
    chats.SetCurrentChannelType(ChatChannelType::Chat_Channel_Temp, carl);
    Hear(From(carl, "from a stranger"));
    Store<Friends>().SetFriends({.friend_list = {{.pannel = {.session_id = carl, .name = "carl"}}}});
    Hear(From(carl, "from a friend"));
    Hear(To(carl, "to a friend"));
    EXPECT_THAT(TextsOf(chats.GetTempMessageData(Chat(carl))),
                ElementsAre("from a stranger", "from a friend", "to a friend"));
    EXPECT_THAT(TextsOf(chats.GetFriendMessageData(Chat(carl))), ElementsAre("from a friend", "to a friend"));
    EXPECT_EQ(chats.UnreadOf(carl), 0);
}

// Others may write whatever they like: it costs their line.
TEST_F(ChatDataManagerTest, DropsLinesThatMakeNoSenseUntrusted) {
    S2C_SendMessageVO line = Line(world, "?", {.session_id = ben});
    for (const char* parameter : {"", "null", "no JSON", "[]", R"({"session_id":"x"})",
                                  R"({"session_id":30})", R"({"session_id":20)"}) {
        line.parameter = parameter;
        Hear(line);
    }
    const std::string own = ChatChannels::GetSelfChannelId();
    Hear(Line(own, "?", {.session_id = -5}));
    Hear(Line(own, std::string(10'000, '?'), {.session_id = ben}));
    Hear(Line(own, "?", {.name = std::string(100'000, '?'), .session_id = ben}));
    for (const char* chat :
         {"", "private_", "localprivate_", "localprivate_x", "localprivate_-3", "localprivate_812"})
        Hear(Line(own, "?", {.session_id = self, .channel_id = chat}));
    EXPECT_THAT(World(), IsEmpty());
    EXPECT_THAT(chats.GetTempChatList(), IsEmpty());
    EXPECT_THAT(chats.GetChatListOfType(ChatChannelType::Chat_Channel_Friend), IsEmpty());

    // Into whose chat a line belongs says who has sent it, and not what he writes.
    Hear(Line(own, "as ben", {.session_id = carl, .channel_id = Chat(ben)}));
    EXPECT_THAT(chats.GetFriendMessageData(Chat(ben)), IsEmpty());
    EXPECT_THAT(TextsOf(chats.GetTempMessageData(Chat(carl))), ElementsAre("as ben"));
}

// Only the game itself speaks in colours.
TEST_F(ChatDataManagerTest, OthersBringNoColours) {
    Hear(Line(world, "<color=#ff0000>red</color> <col<color>or=#ff0000>and red", {.session_id = ben}));
    EXPECT_THAT(World(), ElementsAre("red and red"));
}

TEST_F(ChatDataManagerTest, KeepsEachPrivateChatApart) {
    Heard unread(EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD);
    Hear(From(ben, "hi"));
    Hear(To(ben, "hello"));
    Hear(From(carl, "who are you?"));
    EXPECT_THAT(TextsOf(chats.GetFriendMessageData(Chat(ben))), ElementsAre("hi", "hello"));
    EXPECT_THAT(TextsOf(chats.GetTempMessageData(Chat(carl))), ElementsAre("who are you?"));
    EXPECT_EQ(chats.UnreadOf(ben), 1);
    EXPECT_EQ(unread.count, 2);
    EXPECT_EQ(chats.GetUserName(Chat(carl), ChatChannelType::Chat_Channel_Temp), "30");

    chats.SetCurrentChannelType(ChatChannelType::Chat_Channel_Temp, carl);
    Hear(From(carl, "are you there?"));
    EXPECT_EQ(chats.UnreadOf(carl), 1);
    chats.RemoveUnreadNum(carl);
    EXPECT_EQ(chats.UnreadOf(carl), 0);
}

// What the device keeps is there again, but for what the player has deleted.
TEST_F(ChatDataManagerTest, RemembersStrangersOfTheLastTime) {
    const S2C_SendMessageVO old = From(carl, "who are you?");
    Hear(old);
    for (int32_t player = 101; player <= 110; ++player) Hear(From(player, "hi"));
    EXPECT_THAT(chats.GetTempChatList(), SizeIs(11));
    chats.Clear();
    EXPECT_THAT(chats.GetTempChatList(), IsEmpty());
    Begin();
    ASSERT_THAT(chats.GetTempChatList(), SizeIs(11));
    EXPECT_EQ(chats.UnreadOf(carl), 1);

    Hear(From(111, "the twelfth"));
    EXPECT_THAT(chats.GetTempChatList(), SizeIs(11));
    EXPECT_THAT(chats.GetTempMessageData(Chat(carl)), IsEmpty());
    HearAgain({old});
    EXPECT_THAT(chats.GetTempMessageData(Chat(carl)), IsEmpty());
    Hear(From(carl, "again"));
    EXPECT_THAT(TextsOf(chats.GetTempMessageData(Chat(carl))), ElementsAre("again"));
}

// Nor does he find later what they have said while he didn't want to see them.
TEST_F(ChatDataManagerTest, HidesStrangers) {
    SettingManager& settings = SettingManager::Instance();
    settings.Flip(Option::is_hide_chat_temp);
    const S2C_SendMessageVO hidden = From(carl, "who are you?");
    Hear(hidden);
    EXPECT_THAT(chats.GetTempChatList(), IsEmpty());
    now = int64_t{time} * 1000;
    settings.Flip(Option::is_hide_chat_temp);
    HearAgain({hidden});
    EXPECT_THAT(chats.GetTempChatList(), IsEmpty());
    Hear(From(carl, "again"));
    EXPECT_THAT(TextsOf(chats.GetTempMessageData(Chat(carl))), ElementsAre("again"));
}

// After the server was started anew, the next login tells of another port.
TEST_F(ChatDataManagerTest, FollowsTheServer) {
    constexpr auto tcp = far_end::GameServer::Speaks::Tcp;
    ChatSocketManager::Instance().NETWORK_TYPE = tolvi::NetWorkType::Tcp;
    Players players("");
    for (int starts = 0; starts < 2; ++starts) {
        ChatServer server(players, tcp);
        chats.Clear();
        chats.SetServer("127.0.0.1:" + std::to_string(server.Wire().Port()));
        Begin();
        while (server.Wire().Connections() == 0) std::this_thread::yield();
    }
}

// What he has joined he leaves by the same name, although the room and the guild are gone by then.
TEST_F(ChatDataManagerTest, LeavesWhatHeHasJoined) {
    const auto heard = [] { return ChatSocketManager::Instance().Channels(); };
    const std::vector<std::string> at_first = heard();
    BattleReadyManager::Instance().room_id = 7;
    Store<Guild>().guild_info.guild_id = 3;
    chats.TryInit(ChatDataManager::GUILD);
    chats.JoinLobbyRoomChannel(RecordChatGameMode::pvp_2v2);
    EXPECT_THAT(heard(), Contains("localpvp_7"));
    EXPECT_THAT(heard(), SizeIs(at_first.size() + 3));
    BattleReadyManager::Instance().room_id = -1;
    Store<Guild>().QuitGuild();
    chats.QuitLobbyRoomChannel(RecordChatGameMode::none);
    chats.QuitGuildChannel();
    EXPECT_EQ(heard(), at_first);

    // Room and battle share one; who leaves the battle is still in his room.
    BattleReadyManager::Instance().room_id = 8;
    chats.JoinLobbyRoomChannel(RecordChatGameMode::gve);
    chats.JoinBattleChannel(0);
    chats.QuitBattleChannel();
    EXPECT_THAT(heard(), Contains("localgve_8"));
}

// They still have the channel of the room in which all of them have met.
TEST_F(ChatDataManagerTest, BattlesOfARaidTalkToEachOther) {
    BattleReadyManager::Instance().room_id = 7;
    chats.JoinLobbyRoomChannel(RecordChatGameMode::raid);
    BattleReadyManager::Instance().room_id = 1'000'007;
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.current_game_mode = GameMode::raid;
    battle.lobby_room_id = 7;
    chats.JoinBattleChannel(0);
    Hear(Line("localraid_1000007", "to the team", {.session_id = ben}));
    Hear(Line("localraid_7", "to all", {.session_id = ben}));
    EXPECT_THAT(TextsOf(chats.GetCommonMessageData(ChatList::BattleRoom)), ElementsAre("to the team"));
    EXPECT_THAT(TextsOf(chats.GetCommonMessageData(ChatList::BigTeam)), ElementsAre("to all"));

    battle = {};
    Hear(Line("localraid_7", "in the room", {.session_id = ben}));
    EXPECT_THAT(TextsOf(chats.GetCommonMessageData(ChatList::LobbyRoom)), ElementsAre("in the room"));
}

// Who comes back to a climb joins its channel again.
TEST_F(ChatDataManagerTest, EachClimbHasItsOwnTalk) {
    const auto climb_on = [&](const char* climb) {
        TowerDBManager::Instance().archive_id = climb;
        chats.JoinTowerCommonChannel();
    };
    const auto said = [&] { return TextsOf(chats.GetCommonMessageData(ChatList::TowerCommon)); };
    climb_on("with ben");
    Hear(Line(ChatChannels::GetTowerCommonChannelID(), "to ben", {.session_id = self}));
    climb_on("with ben");
    EXPECT_THAT(said(), ElementsAre("to ben"));
    climb_on("with carl");
    EXPECT_THAT(said(), IsEmpty());
}

TEST_F(ChatDataManagerTest, ARoomCountsDownInOneLine) {
    BattleReadyManager::Instance().room_id = 5;
    chats.JoinLobbyRoomChannel(RecordChatGameMode::gve);
    for (const char* left : {"9", "8"}) {
        Hear(Line(chats.GetLobbyRoomChannelID(), "go!", {.session_id = ben}));
        now = int64_t{++time} * 1000;
        chats.SendRoomLefttimeToChat(std::string("left: ") + left);
    }
    EXPECT_THAT(TextsOf(chats.GetCommonMessageData(ChatList::LobbyRoom)),
                ElementsAre("go!", "go!", "left: 8"));
}

TEST_F(ChatDataManagerTest, GuildsSayWhatTheirMarksMean) {
    Store<Guild>().guild_info.guild_id = 3;
    chats.JoinGuildChannel();
    for (const char* text : {"5#ben", "6#ben#40", "6#ben", "7#ben", "5", "hello"})
        Hear(Line(ChatChannels::GetGuildChannelID(), text, {.session_id = ben}));
    EXPECT_THAT(
        TextsOf(chats.GetChatListOfType(ChatChannelType::Chat_Channel_Guild)),
        ElementsAre("ben" + TextOf("SYSTEM_TIPS_297"), "ben" + TextOf("SYSTEM_TIPS_298") + "(40)",
                    "ben" + TextOf("SYSTEM_TIPS_298"), "ben" + TextOf("SYSTEM_TIPS_299"), "5", "hello"));
    EXPECT_EQ(chats.UnreadOf(ChatDataManager::guild_unread), 6);
    chats.QuitGuildChannel();
    EXPECT_THAT(chats.GetChatListOfType(ChatChannelType::Chat_Channel_Guild), IsEmpty())
        << "the next guild is another";
    EXPECT_EQ(chats.UnreadOf(ChatDataManager::guild_unread), 0);
}

TEST_F(ChatDataManagerTest, AsksForRedPacketsWhileSomebodyLooks) {
    Store<Guild>().guild_info.guild_id = 3;
    chats.JoinGuildChannel();
    ChatVO sender{.session_id = ben, .chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::REDPACK)};
    sender.redpack_info.Create().redpack_id = "a";
    Hear(Line(ChatChannels::GetGuildChannelID(), "for you", sender));
    RedpackStates& packets = RedpackStates::Instance();
    const auto asked = [&] {
        sent.clear();
        for (int i = 0; i < 30; ++i) {
            now += 100;
            packets.Update();
        }
        return sent.size();
    };
    EXPECT_EQ(asked(), 0u);
    packets.Watch("a");
    EXPECT_EQ(asked(), 3u);
    EXPECT_EQ(sent[0].data.Get<C2S_StrArrHolder>().values, std::vector<std::string>{"a"});
    EXPECT_FALSE(chats.IsHasCanGetRedpack());
    packets.OnGetRedPackState({.infos = {{.id = "a", .state = 1}}});
    EXPECT_TRUE(chats.IsHasCanGetRedpack());
    EXPECT_EQ(asked(), 3u);
    packets.OnGetRedPackState({.infos = {{.id = "a", .state = 2}}});
    EXPECT_FALSE(chats.IsHasCanGetRedpack());
    EXPECT_EQ(asked(), 0u) << "it stays empty";
}

}  // namespace
}  // namespace game
