/*
 * Plays the guild war through a whole GameService, with guests who send requests and read the
 * answers and pushes. The fixture first replaces the war's clock by its own time and then founds
 * two guilds, so a test begins in a running fight. Wait moves that clock and the server's ticks
 * together, while a test that assigns time moves the clock alone. The tests cover orders and their
 * refusals, hurried travel, free and paid revivals, expulsion, and the letter at the end.
 */
#include "net/messages/guild_war.h"

#include <gmock/gmock.h>

#include "config/records/guild.h"
#include "config/records/shared.h"
#include "net/messages/account.h"
#include "net/messages/guild.h"
#include "net/messages/mail.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/guild_war/refusals.h"
#include "tools/local_server/guild_war/war_rules.h"
#include "tools/local_server/guild_war/war_watch.h"
#include "tools/local_server/guilds/guilds.h"

namespace game {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using Status = GuildWarTeamStatus;

constexpr int64_t a_war_begins = 1'800'000'000'000;  // as every half hour
constexpr int32_t jade = 1, guild_coin = 100467;

// Anna and Ben are in one guild, and Carl has another one. A fight has just begun.
struct GuildWarTogether : Together {
    // The clock comes first, so that the guilds are founded at the test's time too. The lambda
    // reads time anew at each call, so a test may assign it at any moment.
    GuildWarTogether() {
        service.Remember<WarWatch>().clock = [this] { return time; };
        guild = Found(anna, "夜灯");
        ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
        Found(carl, "晨钟");
    }
    int32_t Found(Guest& guest, const std::string& name) {
        constexpr int32_t everybody = 1;
        guest.Ask(ask::GUILD_CREAT_GUILD, {.guild_name = name,
                                           .guild_declare = "来吧",
                                           .guild_icon = "guild/lion",
                                           .join_condition = everybody,
                                           .guild_restrictions_ids = {6, 1}});
        return guest.Ask(ask::GUILD_GET_GUILD_INFORMATION, answer::GUILD_GET_GUILD_INFORMATION)
            .guild_info.guild_id;
    }

    // Goes in steps of one second, so the server sees what happens in between. Wait(31) makes 31
    // ticks, and both the war's time and the now that Tick gets are then 31 s further.
    void Wait(int64_t seconds) {
        for (; seconds > 0; --seconds) {
            time += second;
            service.Tick(now += std::chrono::seconds(1));
        }
    }
    S2C_GuildWarfarePrepareInfo Map(Guest& guest) {
        guest.AskById(ask::GUILD_WAR_PREPARE_INFO);
        return guest.Told(answer::GUILD_WAR_PREPARE_INFO);
    }
    S2C_ReadySquadInfo Team(Guest& guest, int32_t index = 0) {
        return guest.Ask(ask::GUILD_WAR_TEAM_UPDATE, answer::GUILD_WAR_TEAM_UPDATE, {.int_arr = {index}})
            .ready_squad_info;
    }
    // One of the small cities beside the own main city.
    int32_t Neighbour(Guest& guest) { return Table().guild_war_city[Home(guest)].connected_city[0]; }
    // This is where the first team stands, so it names the main city only as long as that team
    // hasn't arrived elsewhere. A test that moves it has to read the value beforehand.
    int32_t Home(Guest& guest) { return Map(guest).ready_squad_infos.at(0).location_city_id; }
    const GuildConfigVO& Table() const { return service.tables.Get<GuildConfigVO>(); }
    // The map goes from the index of a team to the city where the sender believes it to stand:
    // {{0, home}} is the first team, leaving from home. A wrong start is refused with TeamIsBusy.
    void Send(Guest& guest, int32_t city, tolvi::OrderedMap<int32_t, int32_t> teams) {
        guest.Ask(ask::GUILD_WAR_TEAM_OPERATION_MULTI, {.mobile_city_id = city, .team_city_map = teams});
    }
    int64_t Jade(const Guest& guest) const { return players.Find(guest.id)->character.resources[jade]; }
    int32_t Coins(const Guest& guest) const {
        const Player player = *players.Find(guest.id);
        const auto coins = std::ranges::find(player.items.item_package, guild_coin, &S2C_Item::pid);
        return coins == player.items.item_package.end() ? 0 : coins->num;
    }

    int64_t time = a_war_begins + 30 * second;
    int32_t guild = 0;
    Guest carl{service, players, "carl"};
};

TEST_F(GuildWarTogether, AllOfAGroupSeeTheSameMap) {
    const S2C_GuildWarfarePrepareInfo map = Map(anna);
    EXPECT_THAT(map.guild_warfare_guild_infos, SizeIs(5));
    EXPECT_THAT(map.guild_warfare_group_city_infos, SizeIs(21));
    EXPECT_EQ(map.guild_id, guild);
    EXPECT_EQ(map.guild_warfare_status, 3);
    EXPECT_EQ(map.end_time, a_war_begins + 420 * second);
    ASSERT_THAT(map.ready_squad_infos, SizeIs(3));
    EXPECT_GE(map.ready_squad_infos[0].fight_power, map.ready_squad_infos[2].fight_power);
    for (Guest* guest : {&ben, &carl}) {
        const S2C_GuildWarfarePrepareInfo seen = Map(*guest);
        EXPECT_EQ(seen.guild_warfare_group_city_infos, map.guild_warfare_group_city_infos);
        EXPECT_EQ(seen.guild_warfare_guild_infos, map.guild_warfare_guild_infos);
    }
    EXPECT_NE(Home(carl), Home(anna));

    // A guild that is founded now takes the place of one without players.
    Guest dora(service, players, "dora");
    const int32_t late = Found(dora, "迟来");
    EXPECT_NE(Home(dora), Home(anna));
    Wait(1);
    EXPECT_THAT(anna.Told(answer::GUILD_WAR_PREPARE_INFO).guild_warfare_guild_infos,
                Contains(Field(&S2C_GuildWarfareGuildInfo::guild_id, late)));

    anna.Listen();
    Send(carl, Neighbour(carl), {{0, Home(carl)}});
    EXPECT_EQ(anna.Told(answer::GUILD_WAR_TEAM_UPDATE).session_id, carl.id);

    // The server takes this request as a sign that she has left the map. Listen then takes away
    // what came before, and Carl sends his second team, as the first is already under way.
    anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    anna.Listen();
    Send(carl, Neighbour(carl), {{1, Home(carl)}});
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::GUILD_WAR_TEAM_UPDATE.id))) << "comes into the hall";
}

TEST_F(GuildWarTogether, ATeamGoesToACityAndHoldsIt) {
    const int32_t home = Home(anna), city = Neighbour(anna);
    for (int i = 0; i < 2; ++i) Send(anna, city, {{0, home}});
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR.id))) << "doubled";
    EXPECT_THAT(Team(anna).route_list, ElementsAre(home, city));
    // For a travelling team revive_time is the time of arrival. connected_city and arrival_time
    // run side by side, so index 0 of both means the neighbour, and the table's seconds become ms.
    EXPECT_EQ(Team(anna).revive_time, time + Table().guild_war_city[home].arrival_time[0] * second);

    const int64_t before = Jade(anna);
    const auto hurry = [&](int32_t price) {
        anna.Ask(ask::GUILD_WAR_OPERATION, {.type = 1, .index = 0, .expend_count = price});
    };
    // One jade is below the price of 4, so nothing is paid and the team travels on. Of the two
    // offers of 4 that follow, the first pays and the second finds the team arrived, so 4 are gone
    // and not 8.
    hurry(1);
    EXPECT_EQ(WhyNot(anna, answer::GUILD_WAR_TEAM_OPERATION_ERROR), refused::DearerThanSeen);
    EXPECT_EQ(Jade(anna), before);
    for (int i = 0; i < 2; ++i) hurry(4);
    EXPECT_EQ(Jade(anna), before - 4) << "once";
    EXPECT_EQ(anna.Told(answer::GUILD_WAR_TEAM_OPERATION).ready_squad_info.location_city_id, city);
    EXPECT_EQ(Team(anna).team_status, static_cast<int32_t>(Status::Guarding));
}

// Each takes the server long, and others wait meanwhile.
TEST_F(GuildWarTogether, NobodyGivesOrdersWithoutPause) {
    const int32_t home = Home(anna), city = Neighbour(anna);
    const auto is_refused = [&](Guest& guest) {
        guest.Listen();
        Send(guest, city, {{0, home}});
        return testing::Value(guest.Listen(), Contains(answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR.id));
    };
    // The same order again is no error in itself, so the first refusal comes from the number of
    // orders. The bound of 1000 ends the loop even if no refusal comes, and the check for less
    // than 100 then fails.
    int orders = 0;
    while (orders < 1000 && !is_refused(anna)) ++orders;
    EXPECT_LT(orders, 100);
    EXPECT_EQ(WhyNot(anna, answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR), refused::TooManyOrders);
    EXPECT_FALSE(is_refused(ben));
    Wait(1);
    EXPECT_FALSE(is_refused(anna));
}

TEST_F(GuildWarTogether, WhoLosesIsRevivedForNothingAndThenForAPrice) {
    // Sends the first team into city 1, hurries it there and waits until it has lost, 60 s at
    // most. ASSERT_EQ leaves by a plain return, so the lambda must return nothing, and a failure
    // ends the lambda, not the test.
    const auto fall = [&] {
        Send(anna, 1, {{0, Home(anna)}});
        anna.Ask(ask::GUILD_WAR_OPERATION, {.type = 1, .index = 0, .expend_count = 99});
        for (int i = 0; i < 60 && Team(anna).team_status != static_cast<int32_t>(Status::Reviving); ++i)
            Wait(1);
        ASSERT_EQ(Team(anna).team_status, static_cast<int32_t>(Status::Reviving)) << "the middle is hard";
        EXPECT_EQ(Team(anna).location_city_id, Home(anna));
    };
    const int32_t price = Table().team_cost_item[0].count;
    const auto revive = [&](int32_t seen) {
        anna.Ask(ask::GUILD_WAR_OPERATION, {.type = 2, .index = 0, .expend_count = seen});
    };
    fall();
    Wait(Table().team_resurrection_time + 1);
    EXPECT_EQ(Team(anna).team_status, static_cast<int32_t>(Status::Resting)) << "by itself";
    for (const int32_t left : {1, 0}) {
        fall();
        revive(0);
        EXPECT_EQ(anna.Told(answer::GUILD_WAR_PHASE_PARAMS_INFO).free_resurrection_times, left);
        EXPECT_EQ(Team(anna).current_team_hp, Team(anna).team_hp);
    }
    fall();
    // The two free revivals are spent. An offer of 0 is below the price and is refused before the
    // purse matters; the right price then fails for want of coins. The signature brings them, so
    // it must come after both refusals.
    revive(0);
    EXPECT_EQ(WhyNot(anna, answer::GUILD_WAR_TEAM_OPERATION_ERROR), refused::DearerThanSeen);
    revive(price);
    EXPECT_EQ(WhyNot(anna, answer::GUILD_WAR_TEAM_OPERATION_ERROR), refused::TooDear);
    anna.Ask(ask::GUILD_SIGNIN);
    const int32_t before = Coins(anna);
    for (int i = 0; i < 2; ++i) revive(price);
    EXPECT_EQ(Coins(anna), before - price);
    EXPECT_EQ(Team(anna).team_status, static_cast<int32_t>(Status::Resting));
}

TEST_F(GuildWarTogether, RefusesWhatCannotBe) {
    const int32_t home = Home(anna), city = Neighbour(anna);
    Guest dora(service, players, "dora");
    struct Case {
        const char* name;
        Guest& who;
        int32_t city;
        tolvi::OrderedMap<int32_t, int32_t> teams;
        Refused why;
    };
    // Anna has the teams 0 to 2, so 3 is the first index beyond them and -1 the first below. City
    // 1 exists, but her team doesn't stand there.
    const Case cases[] = {
        {"without a guild", dora, city, {{0, home}}, refused::HasNoGuild},
        {"a team that he hasn't", anna, city, {{3, home}}, refused::NoSuchTeam},
        {"one that never was", anna, city, {{-1, home}}, refused::NoSuchTeam},
        {"nobody", anna, city, {}, refused::NoSuchTeam},
        {"from where it isn't", anna, city, {{0, 1}}, refused::TeamIsBusy},
        {"into others' main city", anna, Home(carl), {{0, home}}, refused::NoWayThere},
        {"nowhere", anna, 99, {{0, home}}, refused::NoWayThere},
    };
    for (const Case& one : cases) {
        Send(one.who, one.city, one.teams);
        EXPECT_EQ(WhyNot(one.who, answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR), one.why) << one.name;
    }
    EXPECT_EQ(Team(anna).team_status, static_cast<int32_t>(Status::Resting));
    dora.AskById(ask::GUILD_WAR_PREPARE_INFO);
    EXPECT_EQ(WhyNot(dora, answer::GUILD_WAR_PREPARE_INFO_ERROR), refused::HasNoGuild);

    // The clock jumps half an hour without a tick, so the requests themselves have to notice that
    // another war is being prepared.
    time = a_war_begins + 1800 * second;  // teams are prepared for the next one
    Send(anna, Neighbour(anna), {{0, Home(anna)}});
    EXPECT_EQ(WhyNot(anna, answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR), refused::NoFightNow);
}

TEST_F(GuildWarTogether, WhoIsExpelledHasNoTeamsThere) {
    Map(anna);
    Map(ben);
    Send(ben, 1, {{0, Home(ben)}});
    EXPECT_EQ(anna.Told(answer::GUILD_WAR_TEAM_UPDATE).ready_squad_info.team_status,
              static_cast<int32_t>(Status::Travelling));
    anna.Ask(ask::GUILD_KICK_OUT_OF_GUILD, {.guild_id = guild, .player_session_id = ben.id});
    // The cities are taken from Anna, as Ben has no guild any more and gets no map to read them
    // from.
    Send(ben, Neighbour(anna), {{1, Home(anna)}});
    EXPECT_EQ(WhyNot(ben, answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR), refused::HasNoGuild);
    Wait(2);
    EXPECT_EQ(WhyNot(ben, answer::GUILD_WAR_PREPARE_INFO_ERROR), refused::HasNoGuild) << "told by itself";
    for (const War& war : players.Find(guild_wars).wars) EXPECT_FALSE(war.HasTeamsOf(ben.id));

    // Unlike one who quits, he may come back at once. His first team, which was under way, must
    // still wait the usual time before it rests, so leaving is no short way home.
    ben.Ask(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
    Map(ben);
    EXPECT_EQ(Team(ben).team_status, static_cast<int32_t>(Status::Reviving)) << "that revives nobody";
    Wait(Table().team_resurrection_time + 1);
    EXPECT_EQ(Team(ben).team_status, static_cast<int32_t>(Status::Resting));
}

// From its preparation to the letter, with a server that ends in between and a last hour in which nobody
// looks on.
TEST_F(GuildWarTogether, APhaseEndsWithALetterForThoseWhoHaveFought) {
    // Goes back from the fixture's 30 s to the very beginning, so that the server itself lives
    // through the change from status 2 to 3. At 30 s the fight is on, and 31 ticks go past that.
    time = a_war_begins;
    EXPECT_EQ(Map(anna).guild_warfare_status, 2);
    Map(ben);
    Wait(31);
    EXPECT_EQ(anna.Told(answer::GUILD_WAR_PREPARE_INFO).guild_warfare_status, 3) << "told by itself";
    EXPECT_EQ(carl.Told(answer::GUILD_UPDATE_SYNC).guild_warfare_basic_info.guild_warfare_status, 3)
        << "his guild's page says so, too";
    Send(anna, 1, {{0, Home(anna)}, {1, Home(anna)}});
    Wait(60);
    EXPECT_THAT(anna.Listen(), Contains(answer::GUILD_WAR_GUILD_SCORE_UPDATE.id));
    const auto mails = [&](Guest& guest) {
        std::vector<S2C_MailVO> letters = guest.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails;
        std::erase_if(letters, [](const S2C_MailVO& mail) { return !mail.mail_id.starts_with("guild_war"); });
        return letters;
    };
    EXPECT_THAT(mails(anna), IsEmpty());

    // A second service over the same players takes the place of a restarted server. What Remember
    // holds belongs to one service, so the clock has to be set again, and the tables too.
    GameService next(players);
    next.tables = ServerTables(SampleContent());
    next.Remember<WarWatch>().clock = [this] { return time; };
    // The end of the phase is long past, and no tick has seen it. Three ticks of the new service
    // and one of the old must still bring a single letter, so a service can't rely on its own
    // memory for what is sent.
    time = a_war_begins + 3600 * second;
    for (int i = 0; i < 3; ++i) next.Tick(now += std::chrono::seconds(1));
    service.Tick(now += std::chrono::seconds(1));  // knows the same war
    ASSERT_THAT(mails(anna), SizeIs(1)) << "once";
    EXPECT_EQ(mails(anna)[0].content, "GUILD_WAR_MAIL_1");
    EXPECT_THAT(mails(anna)[0].item_rewards, Contains(Field(&S2C_ItemReward::id, guild_coin)));
    EXPECT_THAT(mails(ben), IsEmpty()) << "has sent nobody";
}

}  // namespace
}  // namespace game
