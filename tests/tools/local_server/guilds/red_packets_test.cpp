#include "tools/local_server/guilds/red_packets.h"

#include <gmock/gmock.h>
#include <numeric>

#include "net/messages/account.h"
#include "net/messages/chat_records.h"
#include "net/messages/guild.h"
#include "net/messages/guild_war.h"
#include "net/messages/mail.h"
#include "net/messages/recharge.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/refusals.h"
#include "tools/local_server/people.h"
#include "tools/local_server/recharge/orders.h"

namespace game {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::Ge;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t evenly = 1, by_luck = 2;
constexpr int32_t small_packet = 180;  // its jade

int32_t Sum(const std::vector<int32_t>& shares) {
    return std::accumulate(shares.begin(), shares.end(), 0);
}

TEST(RedPacketShares, AlwaysAddUp) {
    std::mt19937 random(7);
    struct Case {
        int32_t total, count, least;
    };
    for (const Case& one :
         {Case{180, 3, 2}, {600, 7, 5}, {1800, 50, 10}, {10, 10, 5}, {3, 5, 1}, {0, 4, 1}}) {
        for (int times = 0; times < 200; ++times) {
            const auto lucky = DrawShares(REDPACK_TYPE::LUCK, one.total, one.count, one.least, random);
            ASSERT_EQ(Sum(lucky), one.total) << one.count;
            ASSERT_THAT(lucky, SizeIs(one.count));
            ASSERT_THAT(lucky, Each(Ge(std::min(one.least, one.total / one.count))));
        }
        const auto even = DrawShares(REDPACK_TYPE::NORMAL, one.total, one.count, one.least, random);
        EXPECT_EQ(Sum(even), one.total);
        EXPECT_LE(even.front() - even.back(), 1);
    }
    EXPECT_THAT(DrawShares(REDPACK_TYPE::LUCK, 100, 0, 1, random), IsEmpty());
}

// A guild of twelve players; Anna leads it.
struct RedPacketsTogether : Together {
    RedPacketsTogether() {
        anna.Ask(ask::GUILD_CREAT_GUILD, {.guild_name = "夜灯",
                                          .guild_declare = "来吧",
                                          .guild_icon = "guild/lion",
                                          .join_condition = 1,
                                          .guild_restrictions_ids = {6, 1}});
        guild = anna.Told(answer::GUILD_UPDATE_SYNC).guild_info.guild_id;
        members = {&ben};
        for (int i = 0; i < 10; ++i)
            members.push_back(
                others.emplace_back(std::make_unique<Guest>(service, players, std::to_string(i))).get());
        for (Guest* member : members) member->Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
    }
    static C2S_RedPacketPreorder Packet(int32_t shares = 5, int32_t type = by_luck) {
        return {.id = 1, .type = type, .num = shares, .content = "大吉大利"};
    }
    // The number that its payment is tied to.
    int32_t Order(const C2S_RedPacketPreorder& packet) {
        return anna.Ask(ask::RED_PACKET_PREORDER, answer::RED_PACKET_PREORDER, packet).int_value;
    }
    void Pay(int32_t number, const std::string& product = "red_packet_180") {
        players.Change(anna.id, orders, [&](Orders& all, Player&) {
            all.open.push_back({.trade_no = "1", .product = product, .is_paid = true, .thing = number});
        });
    }
    std::string Send(const C2S_RedPacketPreorder& packet) {
        const int32_t number = Order(packet);
        Pay(number);
        anna.Ask(ask::RECHARGE_QUERY_INVENTORY_RELEASE);
        return std::to_string(number);
    }
    std::vector<S2C_RedPacketSimpleInfo> List(Guest& guest) {
        return guest.Ask(ask::RED_PACKET_LIST, answer::RED_PACKET_LIST).infos;
    }
    int64_t Jade(const Guest& guest) const { return players.Find(guest.id)->character.resources[1]; }
    void End(const std::string& id) {
        players.Change([&](Changes& all) {
            for (RedPacket& packet : all.Of(red_packets).sent) packet.expires = packet.id == id ? 1 : 0;
        });
    }

    int32_t guild = 0;
    std::vector<std::unique_ptr<Guest>> others;
    std::vector<Guest*> members;  // all but Anna
};

// Each asks twice, as after an answer that was lost.
TEST_F(RedPacketsTogether, EachShareIsGivenOnceWhenTenTakeOne) {
    const std::string id = Send(Packet(5));
    int64_t given = 0;
    int winners = 0;
    for (Guest* member : members) {
        const int64_t before = Jade(*member);
        S2C_RedPacketInfo seen;
        for (int i = 0; i < 2; ++i)
            seen = member->Ask(ask::RED_PACKET_RECEIVE, answer::RED_PACKET_RECEIVE, {.str_value = id});
        const int64_t got = Jade(*member) - before;
        given += got;
        winners += got > 0 ? 1 : 0;
        const auto own =
            std::ranges::find(seen.receive_infos, member->id, &S2C_RedPacketReceiveInfo::session_id);
        EXPECT_EQ(own == seen.receive_infos.end() ? 0 : own->ingot_count, got);
        EXPECT_EQ(seen.simple_info.state, winners <= 5 && got > 0 ? 4 : 2);
    }
    EXPECT_EQ(winners, 5);
    EXPECT_EQ(given, small_packet);
}

TEST_F(RedPacketsTogether, AllHearOfOneThatIsPaidFor) {
    std::vector<std::string> said;
    service.say_in_guild = [&](int32_t channel, const std::string& text, const ChatVO& sender) {
        EXPECT_EQ(channel, guild);
        EXPECT_EQ(sender.session_id, anna.id);
        said.push_back(text + sender.redpack_info->redpack_id);
    };
    const int32_t number = Order(Packet());
    EXPECT_THAT(List(ben), IsEmpty()) << "nobody has paid";
    anna.Part();  // the connection breaks while she pays
    Pay(number);
    EXPECT_THAT(List(ben), IsEmpty());
    anna.Reconnect();
    anna.Ask(ask::GET_USER_DATA, {});
    EXPECT_THAT(said, ElementsAre("大吉大利" + std::to_string(number)));
    const S2C_RedPacketSystemNote note = ben.Told(answer::RED_PACKET_SYSTEM_NOTE);
    EXPECT_EQ(note.guild_name, "夜灯");
    EXPECT_EQ(note.red_packet_config_id, 1);
    anna.Ask(ask::RECHARGE_QUERY_INVENTORY_RELEASE);
    ASSERT_THAT(List(ben), SizeIs(1)) << "once";
    EXPECT_EQ(List(ben)[0].name, "anna");
}

// Paid for all the same, so the jade is hers.
TEST_F(RedPacketsTogether, WhatCannotBeSentAnyMoreStaysWithWhoHasPaid) {
    struct Case {
        const char* name;
        int32_t number;
        const char* product;
        int64_t jade;
    };
    const int32_t number = Order(Packet());
    for (const Case& one : {Case{"never ordered", 99, "red_packet_180", 180},
                            {"something cheaper was ordered", number, "red_packet_600", 600},
                            {"without a number", 0, "red_packet_180", 180}}) {
        const int64_t before = Jade(anna);
        Pay(one.number, one.product);
        anna.Ask(ask::RECHARGE_QUERY_INVENTORY_RELEASE);
        EXPECT_EQ(Jade(anna), before + one.jade) << one.name;
        EXPECT_THAT(List(ben), IsEmpty()) << one.name;
    }
    anna.Ask(ask::GUILD_CHANGE_MEMBER_LEVEL, {.guild_id = guild, .player_session_id = ben.id, .level = 1});
    ben.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = anna.id});
    const int64_t before = Jade(anna);
    Pay(number);
    anna.Ask(ask::RECHARGE_QUERY_INVENTORY_RELEASE);
    EXPECT_EQ(Jade(anna), before + small_packet) << "expelled while she paid";
    EXPECT_THAT(List(ben), IsEmpty());
}

TEST_F(RedPacketsTogether, TheServerKnowsWhatMayBeSentUntrusted) {
    struct Case {
        const char* name;
        void (*spoil)(C2S_RedPacketPreorder& packet, int32_t anna, int32_t ben);
        Refused why_not;
    };
    using Order = C2S_RedPacketPreorder;
    constexpr Case cases[] = {
        {"no such kind", [](Order& packet, int32_t, int32_t) { packet.id = 0; }, refused::NoSuchRedPackage},
        {"a kind far away", [](Order& packet, int32_t, int32_t) { packet.id = -2'147'483'647; },
         refused::NoSuchRedPackage},
        {"no such way", [](Order& packet, int32_t, int32_t) { packet.type = 3; }, refused::BadShares},
        {"nobody", [](Order& packet, int32_t, int32_t) { packet.num = 0; }, refused::BadShares},
        {"fewer than nobody", [](Order& packet, int32_t, int32_t) { packet.num = -5; }, refused::BadShares},
        {"more than there are", [](Order& packet, int32_t, int32_t) { packet.num = 13; }, refused::BadShares},
        {"equal parts that nobody offers",
         [](Order& packet, int32_t, int32_t) {
             packet.type = evenly;
             packet.num = 4;
         },
         refused::BadShares},
        {"a long greeting", [](Order& packet, int32_t, int32_t) { packet.content = "一二三四五六七"; },
         refused::TextTooLong},
        {"for too few",
         [](Order& packet, int32_t anna, int32_t ben) {
             packet.exclusive = true;
             packet.target_session_ids = {anna, ben};
         },
         refused::BadRecipients},
        {"for one of them twice",
         [](Order& packet, int32_t anna, int32_t ben) {
             packet.num = 3;
             packet.exclusive = true;
             packet.target_session_ids = {anna, ben, ben};
         },
         refused::BadRecipients},
        {"for a stranger",
         [](Order& packet, int32_t anna, int32_t ben) {
             packet.num = 3;
             packet.exclusive = true;
             packet.target_session_ids = {anna, ben, 90001};
         },
         refused::BadRecipients},
    };
    for (const Case& one : cases) {
        C2S_RedPacketPreorder packet = Packet();
        one.spoil(packet, anna.id, ben.id);
        anna.Ask(ask::RED_PACKET_PREORDER, packet);
        EXPECT_EQ(WhyNot(anna, answer::RED_PACKET_PREORDER_ERROR), one.why_not) << one.name;
    }
    Guest stranger(service, players, "stranger");
    stranger.Ask(ask::RED_PACKET_PREORDER, Packet());
    EXPECT_EQ(WhyNot(stranger, answer::RED_PACKET_PREORDER_ERROR), refused::HasNoGuild);
    const std::string id = Send(Packet());
    stranger.Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
    EXPECT_EQ(WhyNot(stranger, answer::RED_PACKET_RECEIVE_ERROR), refused::NoSuchRedPacket);
    EXPECT_THAT(List(stranger), IsEmpty());
}

TEST_F(RedPacketsTogether, OnlyThoseWhoAreMeantHaveAShare) {
    C2S_RedPacketPreorder packet = Packet(3, evenly);
    packet.exclusive = true;
    packet.target_session_ids = {anna.id, ben.id, members[1]->id};
    const std::string id = Send(packet);
    Guest& other = *members[2];
    other.Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
    EXPECT_EQ(WhyNot(other, answer::RED_PACKET_RECEIVE_ERROR), refused::NotForHim);
    EXPECT_FALSE(List(other)[0].is_exclusive_target_player);
    const auto state = [&](Guest& member) {
        return member.Ask(ask::RED_PACKET_STATE, answer::RED_PACKET_STATE, {.values = {id}}).infos[0].state;
    };
    EXPECT_EQ(state(ben), 1);
    EXPECT_NE(state(other), 1) << "his chat would mark it";
    const S2C_RedPacketInfo seen =
        ben.Ask(ask::RED_PACKET_RECEIVE, answer::RED_PACKET_RECEIVE, {.str_value = id});
    ASSERT_THAT(seen.receive_infos, SizeIs(3)) << "also those who haven't opened it yet";
    EXPECT_TRUE(seen.receive_infos[0].claim_status);
    EXPECT_EQ(seen.receive_infos[0].ingot_count, small_packet / 3);
    EXPECT_FALSE(seen.receive_infos[1].claim_status);
    EXPECT_EQ(seen.receive_infos[1].ingot_count, 0);
}

// There no pop-up opens the packet.
TEST_F(RedPacketsTogether, OverTheMapOfAWarAShareIsToldLikeAnyReward) {
    const std::string id = Send(Packet(3, evenly));
    const auto take = [&](Guest& member) {
        member.Listen();
        member.Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
        return member.Listen();
    };
    EXPECT_THAT(take(*members[1]), Not(Contains(answer::RESOURCES_CHANGE.id)));
    ben.AskById(ask::GUILD_WAR_PREPARE_INFO);
    EXPECT_THAT(take(ben), Contains(answer::RESOURCES_CHANGE.id));
}

TEST_F(RedPacketsTogether, ThanksAreSaidOnceItIsOpened) {
    const std::string id = Send(Packet());
    const auto thank = [&](const std::string& text) {
        ben.Ask(ask::RED_PACKET_TOCAO, {.red_packet_id = id, .tucao = text});
    };
    thank("谢谢");
    EXPECT_EQ(WhyNot(ben, answer::RED_PACKET_TOCAO_ERROR), refused::NotOpenedYet);
    ben.Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
    thank("");
    EXPECT_EQ(WhyNot(ben, answer::RED_PACKET_TOCAO_ERROR), refused::TextTooLong);
    thank("谢谢");
    EXPECT_TRUE(ben.Told(answer::RED_PACKET_TOCAO).tucaoed);
    EXPECT_FALSE(
        anna.Ask(ask::RED_PACKET_RECEIVE_LIST, answer::RED_PACKET_RECEIVE_LIST, {.str_value = id}).tucaoed);
    anna.Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
    EXPECT_THAT(ben.Told(answer::RED_PACKET_TOCAO).receive_infos, SizeIs(2)) << "he sees who comes after him";

    anna.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = ben.id});
    ben.Listen();
    members[1]->Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
    EXPECT_THAT(ben.Listen(), Not(Contains(answer::RED_PACKET_TOCAO.id))) << "it's not his guild's any more";
}

TEST_F(RedPacketsTogether, WhatNobodyTookIsOverAfterADay) {
    const std::string id = Send(Packet());
    const int64_t had = Jade(ben);
    ben.Ask(ask::RED_PACKET_RECEIVE, {.str_value = id});
    const int64_t taken = Jade(ben) - had;
    End(id);
    Guest& late = *members[1];
    const int64_t before = Jade(late);
    const auto seen = late.Ask(ask::RED_PACKET_RECEIVE, answer::RED_PACKET_RECEIVE, {.str_value = id});
    EXPECT_EQ(seen.simple_info.state, 3);
    EXPECT_EQ(Jade(late), before);
    const auto states =
        late.Ask(ask::RED_PACKET_STATE, answer::RED_PACKET_STATE, {.values = {id, "gone", ""}}).infos;
    EXPECT_EQ(states.size(), 3u);
    for (const S2C_RedPacketStateInfo& state : states) EXPECT_EQ(state.state, 3) << state.id;

    Pass(std::chrono::seconds(60));
    std::vector<S2C_MailVO> letters = anna.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails;
    std::erase_if(letters, [](const S2C_MailVO& mail) { return !mail.mail_id.starts_with("red_packet"); });
    ASSERT_THAT(letters, SizeIs(1)) << "the rest comes back once";
    EXPECT_EQ(letters[0].resources.at(0).count, small_packet - taken);
}

// Whoever is alone on this machine finds one every day, and others take shares of his.
TEST_F(RedPacketsTogether, SamplePlayersJoinIn) {
    ben.Ask(ask::GUILD_QUIT_GUILD);
    players.Change(ben.id, guild_deeds, [](GuildDeeds& deeds, Player&) { deeds.left = 0; });
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = 10237});
    const auto list = List(ben);
    ASSERT_THAT(list, SizeIs(1));
    EXPECT_EQ(list[0].state, 1);
    EXPECT_THAT(List(ben), SizeIs(1)) << "one a day";
    const int64_t before = Jade(ben);
    const auto seen = ben.Ask(ask::RED_PACKET_RECEIVE, answer::RED_PACKET_RECEIVE, {.str_value = list[0].id});
    EXPECT_GT(Jade(ben), before);
    EXPECT_THAT(seen.receive_infos, SizeIs(3));
    for (const S2C_RedPacketReceiveInfo& taker : seen.receive_infos) {
        const Person* sample = FindPerson(taker.session_id);
        EXPECT_TRUE(!sample || sample->minutes_away == 0) << taker.name << " isn't there";
    }

    const int32_t number =
        ben.Ask(ask::RED_PACKET_PREORDER, answer::RED_PACKET_PREORDER, Packet(5)).int_value;
    players.Change(ben.id, orders, [&](Orders& all, Player&) {
        all.open.push_back({.trade_no = "1", .product = "red_packet_180", .is_paid = true, .thing = number});
    });
    ben.Ask(ask::RECHARGE_QUERY_INVENTORY_RELEASE);
    Pass(std::chrono::seconds(60));
    EXPECT_EQ(List(ben).back().received_count, 4) << "the last one is for him";
    EXPECT_EQ(List(ben).back().state, 1);
}

}  // namespace
}  // namespace game
