/*
 * Drives the guild requests of Anna, Ben and further guests through a GameService, and checks the
 * answers, the pushes and what is stored of players and guilds. Many tests start from Gather,
 * where Anna leads and Ben joins by his mere request. Days don't have to go by: a test moves a
 * stored date back with players.Change, and lets seconds pass with Pass. Requests are often
 * repeated, and the state after the second must be that after the first. The last part uses the
 * sample guilds, which exist beside those that guests found.
 */
#include "tools/local_server/guilds/guilds.h"

#include <functional>
#include <gmock/gmock.h>
#include <set>

#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/guild.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/guilds/refusals.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/new_day.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t silver = 0, guild_coin = 100467;
constexpr int32_t everybody = 1, who_is_accepted = 2, nobody = 3;  // may join

struct GuildsTogether : Together {
    // Without an argument, applicants wait until somebody accepts them, while Lamp(everybody)
    // takes them at once. The name is the same in each call, so another player who founds with it
    // is refused with GuildNameTaken.
    C2S_CreatGuild Lamp(int32_t join_condition = who_is_accepted) const {
        return {.guild_name = "夜灯",
                .guild_declare = "来吧",
                .guild_icon = "guild/lion",
                .join_condition = join_condition,
                .guild_restrictions_ids = {6, 1}};
    }
    S2C_GetGuildInformation About(Guest& guest) {
        return guest.Ask(ask::GUILD_GET_GUILD_INFORMATION, answer::GUILD_GET_GUILD_INFORMATION);
    }
    int32_t GuildOf(Guest& guest) { return About(guest).guild_info.guild_id; }
    // Keeps the order of the answer, in which the tests expect Anna, who founded the guild, before
    // those who joined her.
    std::vector<int32_t> Members(Guest& guest) {
        std::vector<int32_t> players;
        for (const S2C_GuildMember& member : guest.Ask(ask::GUILD_MEMBERS, answer::GUILD_MEMBERS).members)
            players.push_back(member.session_id);
        return players;
    }
    int64_t Silver(const Guest& guest) const { return players.Find(guest.id)->character.resources[silver]; }
    int32_t Coins(const Guest& guest) const {
        const Player player = *players.Find(guest.id);
        for (const S2C_Item& item : player.items.item_package) {
            if (item.pid == guild_coin) return item.num;
        }
        return 0;
    }
    // Anna's guild, with Ben in it.
    int32_t Gather() {
        anna.Ask(ask::GUILD_CREAT_GUILD, Lamp(everybody));
        const int32_t guild = GuildOf(anna);
        ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
        return guild;
    }
    // Who has left one waits before he joins another.
    void ForgetWait(const Guest& guest) {
        // After quitting, a new application is refused with LeftGuildLately for a while. With left
        // at 0 that wait is over, so a test can go on at once.
        players.Change(guest.id, guild_deeds, [](GuildDeeds& deeds, Player&) { deeds.left = 0; });
    }
};

// Each request is sent twice, as after an answer that was lost.
TEST_F(GuildsTogether, FromFoundingToDissolvingWithEverythingAskedTwice) {
    const int64_t before = Silver(anna);
    C2S_CreatGuild lamp = Lamp();
    // The blank must be cut before the name is stored and compared: Ben then asks for the name
    // without it and still hears that it's taken. Anna's second founding counts as a repetition,
    // so she pays 500 and not 1000, and gets no error.
    lamp.guild_name += ' ';
    for (int i = 0; i < 2; ++i) anna.Ask(ask::GUILD_CREAT_GUILD, lamp);
    EXPECT_EQ(Silver(anna), before - 500) << "paid once";
    EXPECT_EQ(About(anna).guild_info.guild_name, "夜灯") << "without the blank behind it";
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::GUILD_CREATE_GUILD_ERROR.id)));
    const int32_t guild = anna.Told(answer::GUILD_UPDATE_SYNC).guild_info.guild_id;
    ben.Ask(ask::GUILD_CREAT_GUILD, Lamp());
    EXPECT_EQ(WhyNot(ben, answer::GUILD_CREATE_GUILD_ERROR), refused::GuildNameTaken);

    // Both applications make one entry in the list, and both acceptances below make one member.
    for (int i = 0; i < 2; ++i) ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
    EXPECT_EQ(anna.Told(answer::RED_DOT_PUSH).operate_reddot_map.Find(14)->has_red, 1);
    const auto asking =
        anna.Ask(ask::GUILD_GET_GUILD_APPLY_LIST, answer::GUILD_GET_GUILD_APPLY_LIST, {.int_value = 1});
    ASSERT_EQ(asking.apply_infos.size(), 1u);
    for (int i = 0; i < 2; ++i)
        anna.Ask(ask::GUILD_MANAGE_GUILD_JOIN_APPLY,
                 {.guild_id = guild, .current_page = 1, .agree = true, .player_session_id = {ben.id}});
    EXPECT_EQ(ben.Told(answer::GUILD_UPDATE_SYNC).guild_info.guild_id, guild);
    EXPECT_THAT(Members(ben), ElementsAre(anna.id, ben.id));

    anna.Ask(ask::GUILD_QUIT_GUILD);
    EXPECT_EQ(WhyNot(anna, answer::GUILD_QUIT_GUILD_ERROR), refused::LeadersStay);
    // Level 1 is the leader's. After the first request Anna has lost her right to do this, and the
    // second still brings no error, because it asks for what is already so.
    for (int i = 0; i < 2; ++i)
        anna.Ask(ask::GUILD_CHANGE_MEMBER_LEVEL,
                 {.guild_id = guild, .player_session_id = ben.id, .level = 1});
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::GUILD_CHANGE_MEMBER_LEVEL_ERROR.id)));
    EXPECT_EQ(About(anna).guild_info.leader_id, ben.id);

    for (int i = 0; i < 2; ++i)
        ben.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = anna.id});
    EXPECT_THAT(anna.Listen(), Contains(answer::GUILD_BE_KICKED_OUT_OF_GUILD.id));
    EXPECT_FALSE(About(anna).joined);
    // Ben is the leader now, as Anna was when she was refused, but nobody else is left, so he may
    // go. The guild ends with him, and nothing of it may stay in kept. His second request finds no
    // guild and is still no error.
    for (int i = 0; i < 2; ++i) ben.Ask(ask::GUILD_QUIT_GUILD);
    EXPECT_THAT(ben.Listen(), Not(Contains(answer::GUILD_QUIT_GUILD_ERROR.id)));
    EXPECT_THAT(players.Find(guilds).kept, IsEmpty());
}

TEST_F(GuildsTogether, MatesSeeWhoComesAndGoes) {
    Gather();
    // Anna doesn't ask for the members in this test, so the list that Told finds was sent to her
    // unasked. Eight seconds leave time for it, and at(1) is Ben, who joined after her.
    const auto seen = [&] {
        Pass(std::chrono::seconds(8));
        return static_cast<Presence>(anna.Told(answer::GUILD_MEMBERS).members.at(1).online);
    };
    EXPECT_EQ(seen(), Presence::Online);
    ben.Part();
    EXPECT_EQ(seen(), Presence::Offline);
}

TEST_F(GuildsTogether, TheServerKnowsWhoMayDoWhat) {
    const int32_t guild = Gather();
    Guest carl(service, players, "carl");
    struct Case {
        const char* name;
        std::function<void(Guest&)> ask;
        Reply<S2C_Lobby_Error> error;
    };
    const std::vector<Case> cases = {
        {"reads applications",
         [&](Guest& guest) { guest.Ask(ask::GUILD_GET_GUILD_APPLY_LIST, {.int_value = 1}); },
         answer::GUILD_GET_GUILD_APPLY_LIST_ERROR},
        {"decides on them",
         [&](Guest& guest) {
             guest.Ask(ask::GUILD_MANAGE_GUILD_JOIN_APPLY,
                       {.guild_id = guild, .agree = true, .player_session_id = {carl.id}});
         },
         answer::GUILD_MANAGE_GUILD_JOIN_APPLY_ERROR},
        {"expels the leader",
         [&](Guest& guest) {
             guest.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = anna.id});
         },
         answer::GUILD_KICK_OUT_OF_GUILD_ERROR},
        {"makes himself the leader",
         [&](Guest& guest) {
             guest.Ask(ask::GUILD_CHANGE_MEMBER_LEVEL,
                       {.guild_id = guild, .player_session_id = guest.id, .level = 1});
         },
         answer::GUILD_CHANGE_MEMBER_LEVEL_ERROR},
        {"renames it", [&](Guest& guest) { guest.Ask(ask::GUILD_UPDATE_GUILD_NAME, {.guildName = "我的"}); },
         answer::GUILD_UPDATE_GUILD_NAME_ERROR},
        {"proclaims",
         [&](Guest& guest) { guest.Ask(ask::GUILD_UPDATE_PROCLAMATION, {.proclamation = "我来了"}); },
         answer::GUILD_UPDATE_PROCLAMATION_ERROR},
        {"changes its emblem",
         [&](Guest& guest) {
             guest.Ask(ask::GUILD_UPDATE_DECLARE,
                       {.declare = "", .guild_icon = "guild/lion", .join_condition = 1});
         },
         answer::GUILD_UPDATE_DECLARE_ERROR},
        {"buys room", [&](Guest& guest) { guest.Ask(ask::GUILD_MEMBER_EXPAND, {.int_value = guild}); },
         answer::GUILD_MEMBER_EXPAND_ERROR},
    };
    // Ben is a member without rights and Carl is in no guild, and the reasons must tell them
    // apart. The 8 cases make 16 refused requests, after which name, leader and members have to be
    // what they were.
    for (const Case& one : cases) {
        one.ask(ben);
        EXPECT_EQ(WhyNot(ben, one.error), refused::NoRightInGuild) << "a member " << one.name;
        one.ask(carl);
        EXPECT_EQ(WhyNot(carl, one.error), refused::HasNoGuild) << "a stranger " << one.name;
    }
    const S2C_GuildInfo info = About(anna).guild_info;
    EXPECT_EQ(info.guild_name, "夜灯");
    EXPECT_EQ(info.leader_id, anna.id);
    EXPECT_THAT(Members(anna), ElementsAre(anna.id, ben.id));
}

// The request doesn't name the step, but clients wait between two of them.
// Side by side its members are stronger.
TEST_F(GuildsTogether, IsSeenInRoomsAndBattles) {
    const int32_t guild = Gather();
    Meet();
    for (const S2C_RoomPlayerInfo& member : anna.Told(answer::ROOM_INFO).player_state_list) {
        EXPECT_EQ(member.guild_id, guild);
        EXPECT_EQ(member.guild_name, "夜灯");
    }
    Begin();
    for (const S2C_ReadyFinishPlayerState& fighter :
         anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).players) {
        // Robots have negative session ids and belong to no guild, so 0 is expected for them and
        // Anna's guild for the players.
        const bool is_robot = fighter.player.session_id < 0;
        EXPECT_EQ(fighter.player.guild_id, is_robot ? 0 : guild);
    }
}

TEST_F(GuildsTogether, KnowWhoWasThereBeforeTheServerBeganAnew) {
    anna.Ask(ask::GUILD_CREAT_GUILD, Lamp(everybody));
    // The new service shares the stored players but has never seen Anna connected, as she stays
    // with the old one. It must still give a recent time for her, less than an hour ago, and not
    // 0.
    GameService anew{players};
    anew.tables = ServerTables(SampleContent());
    Guest carl(anew, players, "carl");
    carl.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = GuildOf(anna)});
    const auto members = carl.Ask(ask::GUILD_MEMBERS, answer::GUILD_MEMBERS).members;
    ASSERT_EQ(members.size(), 2u);
    EXPECT_EQ(members[0].session_id, anna.id);
    constexpr int64_t hour = 3'600'000;  // ms
    EXPECT_GT(members[0].offline_time, tolvi::Utils::GetCurrentMillisecond() - hour);
}

TEST_F(GuildsTogether, WhoHidesSeemsToBeGoneSinceThen) {
    constexpr int64_t hour = 3'600'000;  // ms
    Gather();
    ben.Ask(ask::INVISIBLE_SETTING, {.invisible = true});
    // He has hidden just now, so hides_since is moved one hour back. His mates must be shown that
    // moment as the time when he left, although he stays connected all the while.
    players.Change(ben.id, ties, [](Ties& own, Player&) { own.hides_since -= hour; });
    const auto members = anna.Ask(ask::GUILD_MEMBERS, answer::GUILD_MEMBERS).members;
    const auto he = std::ranges::find(members, ben.id, &S2C_GuildMember::session_id);
    ASSERT_NE(he, members.end());
    EXPECT_EQ(he->online, 0);
    EXPECT_LE(he->offline_time, tolvi::Utils::GetCurrentMillisecond() - hour);
}

TEST_F(GuildsTogether, RoomIsPaidOnceForEachPress) {
    const int32_t guild = Gather();
    constexpr size_t jade = 1;
    players.Change(anna.id, [](Player& player) { player.character.resources[jade] = 100'000; });
    const auto buy = [&] {
        anna.Ask(ask::GUILD_MEMBER_EXPAND, {.int_value = guild});
        return players.Find(anna.id)->character.resources[jade];
    };
    // A second press right after the first is taken for a repetition and costs nothing. Two
    // seconds later the same request is a new one, and is paid again.
    const int64_t left = buy();
    EXPECT_LT(left, 100'000);
    EXPECT_EQ(buy(), left);
    EXPECT_EQ(About(anna).guild_info.expanded_times, 1);
    Pass(std::chrono::seconds(2));
    EXPECT_LT(buy(), left);
    EXPECT_EQ(About(anna).guild_info.expanded_times, 2);
}

TEST_F(GuildsTogether, WhoIsMadeTheLeaderSeesThatThereAreToolsForHim) {
    // Being static, it can be used in the lambda below without a capture, even if At takes it by
    // reference.
    static constexpr int32_t tools = 30;
    const int32_t guild = Gather();
    const auto is_marked = [](const Guest& guest) {
        return guest.Told(answer::RED_DOT_PUSH).operate_reddot_map.At(tools).has_red == 1;
    };
    EXPECT_FALSE(is_marked(anna)) << "she has founded it";
    anna.Ask(ask::GUILD_CHANGE_MEMBER_LEVEL, {.guild_id = guild, .player_session_id = ben.id, .level = 1});
    EXPECT_FALSE(is_marked(anna));
    EXPECT_TRUE(is_marked(ben));
    // Anna tries to clear the mark after she has handed over the guild. It belongs to the leader,
    // so Ben's has to stay until he clears it himself.
    anna.Ask(ask::REM_ITEM_RED_DOT, {.red_dot_id = tools, .rem_item_id = {-1}});
    About(ben);
    EXPECT_TRUE(is_marked(ben)) << "she isn't the leader any more";
    ben.Ask(ask::REM_ITEM_RED_DOT, {.red_dot_id = tools, .rem_item_id = {-1}});
    EXPECT_FALSE(is_marked(ben));
}

TEST_F(GuildsTogether, OnlyOneLeaderWhenTwoHandOver) {
    const int32_t guild = Gather();
    Guest carl(service, players, "carl");
    carl.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
    const auto hand_over = [&](Guest& from, const Guest& to) {
        from.Ask(ask::GUILD_CHANGE_MEMBER_LEVEL, {.guild_id = guild, .player_session_id = to.id, .level = 1});
    };
    hand_over(anna, ben);
    // Naming Ben again would pass as a repetition, but Carl is somebody else, so here it counts
    // that she has lost her right. Otherwise the guild could get a second leader.
    hand_over(anna, carl);  // sent before she heard that it's done
    EXPECT_EQ(WhyNot(anna, answer::GUILD_CHANGE_MEMBER_LEVEL_ERROR), refused::NoRightInGuild);
    int leaders = 0;
    for (const S2C_GuildMember& member : ben.Ask(ask::GUILD_MEMBERS, answer::GUILD_MEMBERS).members)
        leaders += member.title == 1 ? 1 : 0;
    EXPECT_EQ(leaders, 1);
    EXPECT_EQ(About(carl).guild_info.leader_id, ben.id);
}

TEST_F(GuildsTogether, WhoDeletesHisAccountLeavesTheGuildToTheNext) {
    Gather();
    // The account is deleted in the stored players directly, without a request to the service.
    // Ben's next question must already find him as the leader, and Anna gone from the list.
    players.Delete(players.PassFor(anna.id));
    EXPECT_EQ(About(ben).guild_info.leader_id, ben.id);
    EXPECT_THAT(Members(ben), ElementsAre(ben.id));
}

TEST_F(GuildsTogether, WhoIsExpelledWhileHeSpendsPaysNothing) {
    const int32_t guild = Gather();
    ben.Ask(ask::GUILD_SIGNIN);
    const int32_t coins = Coins(ben);
    // One piece of good 1 costs 60, as the shop's test shows with 120 for two. With fewer coins
    // the purchase could fail for want of money, and would say nothing about the expulsion.
    ASSERT_GE(coins, 60);
    anna.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = ben.id});
    ben.Ask(ask::GUILD_SHOP_BUY, {.id = 1, .purchase_num = 1});
    EXPECT_EQ(WhyNot(ben, answer::GUILD_SHOP_BUY_ERROR), refused::HasNoGuild);
    EXPECT_EQ(Coins(ben), coins);
}

TEST_F(GuildsTogether, WhoIsAwayReadsWhatTheLeadersHaveDecided) {
    anna.Ask(ask::GUILD_CREAT_GUILD, Lamp());
    const int32_t guild = GuildOf(anna);
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
    // He leaves before the decisions, and the 8 s make him offline in the eyes of the server, so
    // that he is told by letter. The lambda below reads the last letter, so it may be called only
    // after one has come.
    ben.Part();
    Pass(std::chrono::seconds(8));
    const auto letter = [&] { return players.Find(ben.id, mailbox).mails.back().content; };
    anna.Ask(ask::GUILD_MANAGE_GUILD_JOIN_APPLY,
             {.guild_id = guild, .current_page = 1, .agree = true, .player_session_id = {ben.id}});
    EXPECT_EQ(letter(), "GUILD_MAIL_WELCOME");
    anna.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = ben.id});
    EXPECT_EQ(letter(), "GUILD_MAIL_EXPELLED");
    ben.Reconnect();
    EXPECT_FALSE(ben.Ask(ask::LOAD_CACHE_MESSAGES, answer::GUILD_GET_GUILD_INFORMATION).joined);
}

TEST_F(GuildsTogether, TheShopSellsWhatIsOpenAndNoMore) {
    Gather();
    anna.Ask(ask::GUILD_SIGNIN);
    const int32_t coins = Coins(anna);
    const auto buy = [&](int32_t id, int32_t count) {
        anna.Ask(ask::GUILD_SHOP_BUY, {.id = id, .purchase_num = count});
    };
    // Counts of 0 and below are refused like those that are too high. At 60 each, 2,000,000,000
    // pieces would cost 120,000,000,000, far more than an int32_t holds, so such a count mustn't
    // get as far as a narrow product. Goods 10 and 77 can't be bought at all, and two of good 4
    // cost more than she has. The first row names std::tuple, which gives the braced rows their
    // type.
    for (const auto& [id, count, why_not] : {std::tuple(1, 0, refused::EnoughOfGoods),
                                             {1, -3, refused::EnoughOfGoods},
                                             {1, 6, refused::EnoughOfGoods},
                                             {1, 2'000'000'000, refused::EnoughOfGoods},
                                             {10, 1, refused::NotSoldYet},
                                             {77, 1, refused::NotSoldYet},
                                             {4, 2, refused::TooDearForGuild}}) {
        buy(id, count);
        EXPECT_EQ(WhyNot(anna, answer::GUILD_SHOP_BUY_ERROR), why_not) << id << " x " << count;
    }
    EXPECT_EQ(Coins(anna), coins);
    buy(1, 2);
    EXPECT_EQ(Coins(anna), coins - 120);
    const auto goods = anna.Ask(ask::GUILD_SHOP_INFO, answer::GUILD_SHOP_INFO).guild_shop_user_infos;
    EXPECT_EQ(goods.at(0).user_purchase_times, 2);
    EXPECT_TRUE(goods.at(0).opened);
    constexpr int32_t of_later = 10;
    EXPECT_FALSE(std::ranges::find(goods, of_later, &S2C_GuildShopUserInfo::id)->opened);
}

TEST_F(GuildsTogether, ASignatureADayRaisesTheGuild) {
    const int32_t guild = Gather();
    // One signature brings the guild 20, as the next test shows. 190 + 20 = 210, the step to level
    // 2 takes 200, and 10 remain. If the second signature of the day counted as well, 30 would
    // remain.
    players.Change([&](Changes& all) { all.Of(guilds).Open(guild)->info.contribution = 190; });
    for (int i = 0; i < 2; ++i) {
        const auto signature = anna.Ask(ask::GUILD_SIGNIN, answer::GUILD_SIGNIN);
        EXPECT_TRUE(signature.signed_);
    }
    EXPECT_EQ(Coins(anna), 100 + 200) << "of the day and of the week, once";
    const S2C_GetGuildInformation about = About(anna);
    EXPECT_TRUE(about.signed_);
    EXPECT_EQ(about.guild_info.level, 2);
    EXPECT_EQ(about.guild_info.contribution, 10);
    // The next day of the same week.
    players.Change(anna.id, guild_deeds, [](GuildDeeds& deeds, Player&) { --deeds.signed_on; });
    anna.Ask(ask::GUILD_SIGNIN);
    // The second day brings 110 and not another 200 for the week, so she has 410 in the end.
    EXPECT_EQ(Coins(anna), 300 + 110);
}

TEST_F(GuildsTogether, SamplePlayersOfTodaySignWithTheFirstAndOnlySoMuchCountsADay) {
    const int32_t guild = Gather();
    // 1440 minutes are a whole day, so this person hasn't been there today and mustn't sign with
    // the others.
    const auto away =
        std::ranges::find_if(People(), [](const Person& one) { return one.minutes_away > 1440; });
    players.Change([&](Changes& all) {
        Guilds& known = all.Of(guilds);
        for (size_t i = 0; i < 6; ++i) known.Join(*known.Open(guild), People()[i].player.id);
        known.Join(*known.Open(guild), away->player.id);
    });
    anna.Ask(ask::GUILD_SIGNIN);
    ben.Ask(ask::GUILD_SIGNIN);
    // Anna, Ben and the six sample players bring 20 each, which would make 160, but the guild
    // takes no more than 100 on this day. The members' own week_contribution isn't cut, and shows
    // the full 20.
    EXPECT_EQ(ben.Told(answer::GUILD_UPDATE_SYNC).guild_info.contribution, 100) << "the limit of this level";
    for (const S2C_GuildMember& member : ben.Ask(ask::GUILD_MEMBERS, answer::GUILD_MEMBERS).members)
        EXPECT_EQ(member.week_contribution, member.session_id == away->player.id ? 0 : 20) << member.name;
}

// ---- those of the sample players

TEST_F(GuildsTogether, ListsComeInPagesWithoutGapsOrDoubles) {
    // Numbers go into a set and powers into a list. If both count 120, no guild came twice,
    // neither on one page nor on two.
    std::set<int32_t> ids;
    std::vector<int64_t> powers;
    int32_t cursor = 0, pages = 0;
    do {
        const auto page = anna.Ask(ask::GUILD_GET_GUILD_LIST, answer::GUILD_GET_GUILD_LIST,
                                   {.current_index = cursor, .sort_type = 4});
        for (const S2C_GuildSimpleInfo& guild : page.guild_infos) {
            ids.insert(guild.guild_id);
            powers.push_back(guild.fight_power);
            EXPECT_LE(guild.member_count, guild.max_member_count) << guild.guild_name;
        }
        // The answer gives the cursor for the next page, and 0 after the last one. The bound on
        // pages ends the loop even if the cursor doesn't return to 0.
        cursor = page.current_index;
    } while (cursor != 0 && ++pages < 10);
    EXPECT_EQ(ids.size(), 120u);
    EXPECT_EQ(powers.size(), 120u);
    EXPECT_TRUE(std::ranges::is_sorted(powers, std::greater()));
    // Both cursors lie outside the list. Their answers aren't looked at, but the searches below
    // show that the server still works after them.
    for (const int32_t beyond : {-1, 5000})
        anna.Ask(ask::GUILD_GET_GUILD_LIST, {.current_index = beyond, .sort_type = 4});

    const auto find = [&](const std::string& text) {
        const auto found = anna.Ask(ask::GUILD_FIND_GUILD_BY_ID_OR_NAME,
                                    answer::GUILD_FIND_GUILD_BY_ID_OR_NAME, {.guild_id_or_name = text});
        return found.guild_infos.size();
    };
    EXPECT_EQ(find("10237"), 1u);
    EXPECT_EQ(find("长夜"), 1u);
    EXPECT_EQ(find("102"), 0u) << "part of a number";
    EXPECT_EQ(find(""), 0u);
}

TEST_F(GuildsTogether, SomeTakeEverybodySomeLetOneWaitAndSomeNobody) {
    const Guilds all = players.Find(guilds);
    const auto one = [&](int32_t join_condition) {
        for (const GuildRecord* guild : all.List()) {
            if (guild->info.join_condition == join_condition) return guild->info.guild_id;
        }
        return 0;
    };
    anna.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = one(nobody)});
    EXPECT_EQ(WhyNot(anna, answer::GUILD_APPLY_JOIN_GUILD_ERROR), refused::GuildIsClosed);
    const int32_t slow = one(who_is_accepted), quick = one(everybody);
    anna.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = slow});
    const auto applied = [&] {
        return anna.Ask(ask::GUILD_APPLY_GUILD_LIST, answer::GUILD_APPLY_GUILD_LIST)
            .guild_simple_info_array.size();
    };
    EXPECT_EQ(applied(), 1u);
    EXPECT_FALSE(About(anna).joined);
    // No guest leads a sample guild, so the server accepts the application itself within these
    // seconds. Once Anna is in, her list of open applications is empty.
    Pass(std::chrono::seconds(4));
    EXPECT_EQ(anna.Told(answer::GUILD_UPDATE_SYNC).guild_info.guild_id, slow);
    EXPECT_EQ(applied(), 0u);
    EXPECT_GT(Members(anna).size(), 3u);

    // Withdrawn before those seconds are over, the application mustn't be accepted any more.
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = slow});
    ben.Ask(ask::GUILD_CANCEL_JOIN_GUILD, {.guild_id = slow});
    Pass(std::chrono::seconds(4));
    EXPECT_FALSE(About(ben).joined) << "he no longer wants to";
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = quick});
    EXPECT_EQ(GuildOf(ben), quick);

    ben.Ask(ask::GUILD_QUIT_GUILD);
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = quick});
    EXPECT_EQ(WhyNot(ben, answer::GUILD_APPLY_JOIN_GUILD_ERROR), refused::LeftGuildLately);
    ForgetWait(ben);
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = quick});
    EXPECT_EQ(GuildOf(ben), quick);
    const auto ranks = ben.Ask(ask::RANK_GUILD_PVP, answer::RANK_GUILD_PVP, {.int_value = 1});
    EXPECT_EQ(ranks.self_guild.guild_id, quick);
    EXPECT_EQ(ranks.guild_infos.size(), 20u);
}

TEST_F(GuildsTogether, WhoIsThereAtMidnightCanSignAgain) {
    anna.Ask(ask::GUILD_CREAT_GUILD, Lamp());
    anna.Ask(ask::GUILD_SIGNIN);
    EXPECT_TRUE(About(anna).signed_);
    // Both dates have to go back: signed_on makes her signature one of yesterday, and KnownDay
    // lets the service notice a new day at its next tick. The change is pushed once, so the second
    // Pass brings nothing.
    players.Change(anna.id, guild_deeds, [](GuildDeeds& deeds, Player&) { --deeds.signed_on; });
    --service.Remember<KnownDay>().day;
    for (const bool is_told : {true, false}) {
        anna.Listen();
        Pass(std::chrono::seconds(1));  // a busy server does it in several steps
        EXPECT_EQ(testing::Value(anna.Listen(), Contains(answer::GUILD_UPDATE_SYNC.id)), is_told) << "once";
    }
    EXPECT_FALSE(anna.Told(answer::GUILD_UPDATE_SYNC).signed_);
}

TEST_F(GuildsTogether, WhoeverFoundsOneSoonHasApplicants) {
    anna.Ask(ask::GUILD_CREAT_GUILD, Lamp());
    // No guest applies here. Within ten seconds the server lets a sample player do it, whom Anna
    // can then accept like any other.
    Pass(std::chrono::seconds(10));
    const auto list =
        anna.Ask(ask::GUILD_GET_GUILD_APPLY_LIST, answer::GUILD_GET_GUILD_APPLY_LIST, {.int_value = 1});
    ASSERT_EQ(list.apply_infos.size(), 1u);
    const int32_t applicant = list.apply_infos[0].session_id;
    anna.Ask(ask::GUILD_MANAGE_GUILD_JOIN_APPLY,
             {.guild_id = GuildOf(anna), .current_page = 1, .agree = true, .player_session_id = {applicant}});
    EXPECT_THAT(Members(anna), ElementsAre(anna.id, applicant));
    EXPECT_EQ(PageOf(service.For(anna.id), applicant).guild_name, "夜灯");
}

TEST_F(GuildsTogether, FoundersNameWhatTheTablesKnow) {
    struct Case {
        const char* name;
        std::function<void(C2S_CreatGuild&)> spoil;
        Refused why_not;
    };
    // A case takes a founding that is valid and spoils one field of it, so the refusal can come
    // from nothing else. The rules are bound to their places: {6, 1} is accepted, {1, 6} is not.
    const Case cases[] = {
        {"no name", [](C2S_CreatGuild& guild) { guild.guild_name = "  "; }, refused::BadName},
        {"a long name", [](C2S_CreatGuild& guild) { guild.guild_name.assign(500, 'x'); }, refused::BadName},
        {"no such emblem", [](C2S_CreatGuild& guild) { guild.guild_icon = "../lion"; },
         refused::BadGuildRules},
        {"no such way", [](C2S_CreatGuild& guild) { guild.join_condition = 9; }, refused::BadGuildRules},
        {"rules of the other kind",
         [](C2S_CreatGuild& guild) {
             guild.guild_restrictions_ids = {1, 6};
         },
         refused::BadGuildRules},
        {"no such rule",
         [](C2S_CreatGuild& guild) {
             guild.guild_restrictions_ids = {-5, 99};
         },
         refused::BadGuildRules},
        {"the name of another", [](C2S_CreatGuild& guild) { guild.guild_name = "长夜灯"; },
         refused::GuildNameTaken},
    };
    for (const Case& one : cases) {
        C2S_CreatGuild guild = Lamp();
        one.spoil(guild);
        anna.Ask(ask::GUILD_CREAT_GUILD, guild);
        EXPECT_EQ(WhyNot(anna, answer::GUILD_CREATE_GUILD_ERROR), one.why_not) << one.name;
    }
    // One silver less than the price of 500, which is the highest sum that must still be refused.
    players.Change(anna.id, [](Player& player) { player.character.resources[silver] = 499; });
    anna.Ask(ask::GUILD_CREAT_GUILD, Lamp());
    EXPECT_EQ(WhyNot(anna, answer::GUILD_CREATE_GUILD_ERROR), refused::TooDearForGuild);
    EXPECT_FALSE(About(anna).joined);
}

}  // namespace
}  // namespace game
