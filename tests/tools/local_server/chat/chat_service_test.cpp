#include "tools/local_server/chat/chat_service.h"

#include <gmock/gmock.h>

#include "base/storage/json_manager.h"
#include "config/constants/chat_channel_type.h"
#include "engine/core/text.h"
#include "net/messages/chat.h"
#include "tests/support/chat_messages.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/chat/small_talk.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/social/ties.h"

namespace game {
namespace {

using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

constexpr int annas = 1, bens = 2;  // connections

struct ChatServiceTest : testing::Test {
    // What the server answers, as messages.
    std::vector<S2C_MessageChatVO> Ask(int connection, int32_t type, Payload data) {
        std::vector<S2C_MessageChatVO> answers;
        const C2S_MessageChat_VO request{.type = type, .project_id = "game", .data = std::move(data)};
        for (const Said& said : service.Answer({.content = BytesOf(request), .connection = connection}))
            answers.push_back(ReadAs<S2C_MessageChatVO>(said));
        return answers;
    }
    std::vector<std::string> Join(int connection, const std::string& channel) {
        const C2S_JoinChannelVO wanted{.channel_id = channel, .is_auto_release = 1};
        const auto answers = Ask(connection, C2S_ChatMessageType::join_channel, wanted);
        std::vector<std::string> texts;
        for (const auto& line : answers.at(0).GetData<S2C_SendMessages>().messages)
            texts.push_back(line.message);
        return texts;
    }
    // With the ticket that the login gives him.
    std::vector<std::string> Enter(int connection, int32_t player) {
        Join(connection, "horn" + ChatService::TicketFor(players, player));
        return Join(connection, Own(player));
    }
    // The code of its refusal; 0 for none.
    int32_t Say(int connection, const std::string& channel, const std::string& text, const ChatVO& sender) {
        return Send(connection, {.channel_id = channel,
                                 .message = text,
                                 .parameter = tolvi::JsonManager::JsonVoToString(sender),
                                 .session_id = sender.session_id});
    }
    int32_t Send(int connection, const C2S_SendMessageVO& line) {
        const auto answers = Ask(connection, C2S_ChatMessageType::send_message, line);
        return answers.empty() ? 0 : answers[0].code;
    }
    static std::string Own(int32_t player) { return "localprivate_" + std::to_string(player); }

    const test::TemporaryFolder folder;
    Players players{folder.Path() + "/players"};
    int32_t anna = *players.Register("anna", ""), ben = *players.Register("ben", "");
    std::map<int, std::vector<std::string>> told;
    std::map<int, S2C_SendMessageVO> latest;
    ChatService service{players, [this](int connection, const Said& said) {
                            const auto message = ReadAs<S2C_MessageChatVO>(said);
                            latest[connection] = message.GetData<S2C_SendMessageVO>();
                            told[connection].push_back(latest[connection].message);
                        }};
};

TEST_F(ChatServiceTest, TellsAllWhoHearAChannelAndLaterThoseWhoJoin) {
    Enter(annas, anna);
    Join(annas, "world");
    EXPECT_EQ(Say(annas, "world", "hello", {.session_id = anna}), 0);
    EXPECT_THAT(Join(bens, "world"), ElementsAre("hello"));
    for (int i = 0; i < 60; ++i) Say(annas, "world", std::to_string(i), {.session_id = anna});
    EXPECT_THAT(told[bens], SizeIs(60));
    EXPECT_THAT(told[annas], SizeIs(61));

    Join(annas, "locallobby_channel_id_2.0");
    Join(annas, "locallobby_channel_id_2.0_1");
    constexpr int32_t name_colour = 2, purple = 400201;
    players.Change(ben, [&](Player& player) { player.ornaments.ornament_map[name_colour] = purple; });
    service.Blow("a horn", {.session_id = ben, .is_trumpet = true});
    EXPECT_EQ(std::ranges::count(told[annas], "a horn"), 1);
    const auto blower = tolvi::JsonManager::ReadVO<ChatVO>("the horn", latest[annas].parameter);
    EXPECT_TRUE(blower->is_trumpet);
    EXPECT_EQ(blower->ornament_map.At(name_colour), purple) << "he looks as in his other lines";

    Ask(bens, C2S_ChatMessageType::quit_channel, C2S_QuitChannelVO{.channel_id = "world"});
    Say(annas, "world", "alone", {.session_id = anna});
    EXPECT_THAT(told[bens], SizeIs(60));
    EXPECT_THAT(Join(bens, "world"), SizeIs(50));
    service.Part(annas);
    service.Part(bens);
    EXPECT_THAT(Join(bens, "world"), IsEmpty()) << "it ended with the last who heard it";
}

TEST_F(ChatServiceTest, KeepsPrivateLinesForWhoIsAway) {
    Enter(annas, anna);
    EXPECT_EQ(Say(annas, Own(ben), "see you", {.session_id = anna, .channel_id = Own(anna)}), 0);
    Players later(folder.Path() + "/players");
    ChatService next(later, [](int, const Said&) {});
    const std::string horn = "horn" + ChatService::TicketFor(later, ben);
    const C2S_MessageChat_VO join{
        .type = C2S_ChatMessageType::join_channel_multy,
        .data = C2S_JoinChannelVOs{.join_vos = {{.channel_id = Own(ben)}, {.channel_id = horn}}}};
    const auto answer =
        ReadAs<S2C_MessageChatVO>(next.Answer({.content = BytesOf(join), .connection = 1}).at(0));
    ASSERT_THAT(answer.GetData<S2C_SendMessages>().messages, SizeIs(1));
    EXPECT_EQ(answer.GetData<S2C_SendMessages>().messages[0].message, "see you");
}

TEST_F(ChatServiceTest, LetsNobodySpeakOrListenForOthersUntrusted) {
    constexpr auto system = static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM);
    Join(bens, Own(anna));
    Join(bens, "horn" + ChatService::TicketFor(players, ben).replace(1, 5, std::to_string(anna)));
    EXPECT_NE(Say(bens, "world", "as anna", {.session_id = anna}), 0) << "he has only said so";
    EXPECT_NE(Say(annas, "world", "nobody yet", {.session_id = anna}), 0);
    Enter(annas, anna);
    const std::string room = "localgve_7";
    Join(annas, room);
    Join(annas, "mgvecommon");
    Ask(annas, C2S_ChatMessageType::join_channel, C2S_JoinChannelVO{.channel_id = "world"});  // for ever
    Say(annas, Own(ben), "secret", {.session_id = anna});
    EXPECT_THAT(Join(annas, Own(ben)), IsEmpty());
    EXPECT_THAT(told[annas], IsEmpty());

    EXPECT_NE(Say(annas, "world", "as ben", {.session_id = ben}), 0);
    EXPECT_NE(Say(annas, "world", "as the system", {.session_id = anna, .parameter = "system"}), 0);
    EXPECT_NE(Say(annas, "world", "as the system", {.session_id = 0, .chat_message_type = system}), 0);
    EXPECT_NE(Send(annas, {.channel_id = "world", .parameter = R"({"session_id":5})", .session_id = anna}),
              0);
    EXPECT_NE(Send(annas, {.channel_id = "world", .parameter = "no JSON", .session_id = anna}), 0);
    EXPECT_THAT(service.Answer({.content = {0, 0, 0, 4, 255}, .connection = annas}), IsEmpty());
    EXPECT_THAT(told[annas], IsEmpty());
    players.Change(ben, ties, [&](Ties& own, Player&) { own.blocked = {anna}; });
    EXPECT_NE(Say(annas, Own(ben), "listen", {.session_id = anna}), 0);
    const ChatVO of_system{.session_id = 0, .chat_message_type = system};
    constexpr int nobodys = 3;
    Join(nobodys, room);
    EXPECT_NE(Say(nobodys, room, "she has left", of_system), 0);
    EXPECT_NE(Say(annas, "mgvecommon", "anna has left", of_system), 0) << "for strangers";
    EXPECT_EQ(Say(annas, room, "anna has left", of_system), 0);
    EXPECT_THAT(told[annas], ElementsAre("anna has left"));
}

TEST_F(ChatServiceTest, KeepsWhatAGuildSaysToItsMembersUntrusted) {
    const std::string channel = "localguild_5_1.0";
    const auto has_only = [&](int32_t player) {
        players.Change([&](Changes& all) {
            all.Of(guilds).kept = {{.info = {.guild_id = 5}, .seats = {{.player = player}}}};
        });
    };
    has_only(anna);
    Enter(annas, anna);
    Enter(bens, ben);
    Join(annas, channel);
    EXPECT_EQ(Say(annas, channel, "for us", {.session_id = anna}), 0);
    EXPECT_THAT(Join(bens, channel), IsEmpty());
    EXPECT_NE(Say(bens, channel, "let me in", {.session_id = ben}), 0);
    const std::string war = "localguildwar_2_6_5_1.0";  // with another guild
    Join(annas, war);
    EXPECT_EQ(Say(annas, war, "for both", {.session_id = anna}), 0);
    EXPECT_THAT(Join(bens, war), IsEmpty());

    has_only(ben);
    told.clear();
    service.SayInGuild(5, "she has left", {.session_id = ben});
    EXPECT_THAT(told[annas], IsEmpty());
    EXPECT_THAT(Join(bens, channel), ElementsAre("for us", "she has left"));
}

TEST_F(ChatServiceTest, TalksAreForThoseWhoHaveThemUntrusted) {
    service.is_in_room = [&](int32_t player, std::string_view place) {
        return player == anna && (place == "7" || place == "7_red" || place == "10001-3");
    };
    Enter(annas, anna);
    Enter(bens, ben);
    Say(annas, Own(anna), "secret", {.session_id = anna});
    EXPECT_THAT(Join(bens, Own(anna) + "~"), IsEmpty());
    EXPECT_THAT(Join(bens, Own(anna) + ChatService::TicketFor(players, ben)), IsEmpty());
    for (const std::string channel : {"localgve_7", "localpvp_7_red", "localpvpcommon_10001-3",
                                      "localtowercommon_channel_id_10001-90001-1800000000000"}) {
        Join(annas, channel);
        EXPECT_EQ(Say(annas, channel, "secret", {.session_id = anna}), 0) << channel;
        EXPECT_THAT(Join(bens, channel), IsEmpty()) << channel;
        EXPECT_NE(Say(bens, channel, "let me in", {.session_id = ben}), 0) << channel;
    }
    told.clear();
    Say(annas, Own(anna), "another one", {.session_id = anna});
    EXPECT_THAT(told[bens], IsEmpty());
}

// Each hears the channel of his own side. In ranked duels that is all he hears.
TEST_F(ChatServiceTest, FriendsWhoFightEachOtherStillTalk) {
    const std::string blue = "localpvp_7_blue", red = "localpvp_7_red";
    bool are_friends = true;
    service.is_in_room = [&](int32_t player, std::string_view place) {
        return player != 0 && (are_friends || place == (player == anna ? "7_blue" : "7_red"));
    };
    Enter(annas, anna);
    Enter(bens, ben);
    Join(annas, blue);
    Join(bens, red);
    EXPECT_EQ(Say(annas, blue, "have fun", {.session_id = anna}), 0);
    EXPECT_EQ(latest[bens].message, "have fun");
    EXPECT_EQ(latest[bens].channel_id, red);
    EXPECT_EQ(latest[annas].channel_id, blue);
    EXPECT_THAT(Join(bens, red), ElementsAre("have fun")) << "he comes back";
    are_friends = false;
    Say(bens, red, "to the left!", {.session_id = ben});
    EXPECT_THAT(told[annas], ElementsAre("have fun"));
}

TEST_F(ChatServiceTest, TwoWhoClimbTogetherHearEachOther) {
    const std::string climb =
        engine::Concat("localtowercommon_channel_id_", anna, '-', ben, "-1800000000000");
    for (const auto& [connection, player] : {std::pair(annas, anna), std::pair(bens, ben)}) {
        Enter(connection, player);
        Join(connection, climb);
    }
    EXPECT_EQ(Say(annas, climb, "left or right?", {.session_id = anna}), 0);
    EXPECT_EQ(Say(bens, climb, "left", {.session_id = ben}), 0);
    for (const int connection : {annas, bens})
        EXPECT_THAT(told[connection], ElementsAre("left or right?", "left"));
}

// Whoever comes when all have left wasn't there, even if he has listened at the door.
TEST_F(ChatServiceTest, WhatWasSaidInARoomEndsWithItUntrusted) {
    bool is_there = true;
    service.is_in_room = [&](int32_t player, std::string_view) { return !is_there || player == anna; };
    Enter(annas, anna);
    Enter(bens, ben);
    is_there = false;
    Join(bens, "localgve_7");
    constexpr auto system = static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM);
    EXPECT_NE(Say(bens, "localgve_7", "welcome", {.session_id = 0, .chat_message_type = system}), 0);
    is_there = true;
    Join(annas, "localgve_7");
    EXPECT_EQ(Say(annas, "localgve_7", "secret", {.session_id = anna}), 0);
    EXPECT_THAT(Join(annas, "localgve_7"), ElementsAre("secret")) << "she comes back";
    is_there = false;
    EXPECT_THAT(Join(bens, "localgve_7"), IsEmpty());
    EXPECT_THAT(told[bens], IsEmpty());
}

TEST_F(ChatServiceTest, LinesAreShortAndSignedByTheServerUntrusted) {
    players.Change(anna, [](Player& player) { player.character.name = "anna"; });
    const std::string world = "locallobby_channel_id_2.0_1", horn = "locallobby_channel_id_2.0";
    Enter(annas, anna);
    for (const std::string& channel : {world, horn}) Join(bens, channel);
    EXPECT_NE(Say(annas, world, std::string(1000, '<'), {.session_id = anna}), 0);
    EXPECT_NE(Say(annas, world, "hello", {.session_id = anna, .guildName = std::string(10'000, '<')}), 0);
    EXPECT_NE(Say(annas, horn, "for nothing", {.session_id = anna}), 0);
    EXPECT_THAT(told[bens], IsEmpty());
    EXPECT_EQ(Say(annas, world, "hello",
                  {.name = "ben", .session_id = anna, .level = 99, .guildName = "夜灯", .is_trumpet = true}),
              0);
    const auto sender = *tolvi::JsonManager::StringToVO<ChatVO>(latest[bens].parameter);
    EXPECT_EQ(sender.name, "anna");
    EXPECT_NE(sender.level, 99);
    EXPECT_EQ(sender.guildName, "") << "she has none";
    EXPECT_FALSE(sender.is_trumpet);
    for (int i = 0; i < 1000; ++i) Say(annas, world, "a flood", {.session_id = anna});
    EXPECT_LT(told[bens].size(), 500u);
}

// Each names the world's channel in his own way, and sees nobody else's ticket.
TEST_F(ChatServiceTest, KeepsTicketsToThemselvesUntrusted) {
    const std::string annas_world = "world" + ChatService::TicketFor(players, anna);
    const std::string bens_world = "world" + ChatService::TicketFor(players, ben);
    Join(annas, annas_world);
    Join(bens, bens_world);
    const ChatVO sender{.session_id = anna, .channel_id = annas_world};
    EXPECT_EQ(Say(annas, annas_world, "I'm in " + annas_world, sender), 0);
    EXPECT_EQ(latest[annas].channel_id, annas_world);
    EXPECT_EQ(latest[bens].channel_id, bens_world);
    EXPECT_EQ(latest[bens].message, "I'm in world");
    EXPECT_THAT(latest[bens].parameter, testing::Not(testing::HasSubstr("~")));
    EXPECT_THAT(Join(3, "world"), ElementsAre("I'm in world"));
    Ask(bens, C2S_ChatMessageType::quit_channel, C2S_QuitChannelVO{.channel_id = bens_world});
    Say(annas, annas_world, "alone", sender);
    EXPECT_THAT(told[bens], SizeIs(1));
}

// A single player meets somebody, too.
TEST_F(ChatServiceTest, SamplePlayersTalkAndAnswer) {
    SmallTalk talk(service);
    SmallTalk::Clock::time_point now{};
    const std::string world = "locallobby_channel_id_1_1";
    players.Change(anna, [](Player& player) { player.character.name = "晨星"; });
    Enter(annas, anna);
    EXPECT_THAT(Join(annas, world), SizeIs(6)) << "they have talked already";
    const auto pass = [&](int seconds) {
        told.clear();
        for (int i = 0; i < seconds; ++i) talk.Tick(now += std::chrono::seconds(1));
    };
    pass(1);
    Say(annas, world, "大家好！", {.session_id = anna});
    pass(5);
    EXPECT_THAT(told[annas], testing::Contains(testing::HasSubstr("晨星")));
    pass(300);
    EXPECT_THAT(told[annas], SizeIs(testing::AllOf(testing::Ge(4), testing::Le(12))));
    pass(1200);
    const std::set<std::string> different(told[annas].begin(), told[annas].end());
    EXPECT_THAT(different, SizeIs(told[annas].size())) << "nobody says what was said a while ago";

    const std::string guild = "localguild_5_1.0";
    players.Change([&](Changes& all) {
        all.Of(guilds).kept = {{.info = {.guild_id = 5}, .seats = {{.player = anna}, {.player = 90001}}}};
    });
    EXPECT_THAT(Join(annas, guild), SizeIs(testing::Ge(1))) << "they are in his guild, too";
    EXPECT_THAT(Join(annas, guild + "_dispatch_channel"), IsEmpty());

    const int32_t there = 90001, away = 90002;
    for (const int32_t person : {there, away})
        Say(annas, Own(person), "在吗", {.session_id = anna, .channel_id = Own(anna)});
    pass(6);
    EXPECT_THAT(told[annas], SizeIs(testing::Ge(1)));
    EXPECT_THAT(players.Find(anna)->kept.Keys(), testing::Contains("chat"));
}

}  // namespace
}  // namespace game
