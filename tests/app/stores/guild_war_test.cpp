/*
 * Checks how GuildWarDBManager keeps the guild war map and the player's own teams in step with the
 * server's messages. The fixture loads the city and hero tables and prepares one full map message.
 * UpdateMapData turns that into dictionaries of cities and guilds and a list of teams, and the
 * smaller updates then change single entries and raise events that Heard counts. The manager is a
 * singleton shared by the tests, so whatever one of them leaves behind has to be cleared.
 */
#include "app/chat/chat_data_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/people/guild_war_events.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

// Guilds 50 and 40 hold the main cities 1 and 2, 3 lies between them, and is worth the most. The player, of
// guild 40, has a team at home, one on its way, one that rests in 3, and one without heroes.
class GuildWarTest : public StoreTest {
  protected:
    // The values are positions in ready_squad_infos below, so both have to keep the same order.
    enum Team { AtHome, OnItsWay, InTheMiddle, Empty };

    GuildWarTest() {
        GuildConfigVO guilds;
        const GuildWarCityType types[] = {GuildWarCityType::main, GuildWarCityType::main,
                                          GuildWarCityType::extre};
        for (int32_t id = 1; id <= 3; ++id) {
            GuildWarCityVO& city = guilds.guild_war_city.Add(id);
            city.city_type = static_cast<int32_t>(types[id - 1]);
            // Each road leads to 3 and takes 60 seconds, the length that the progress of a
            // travelling team is measured against.
            city.connected_city = {3};
            city.arrival_time = {60};
        }
        guilds.team_speed_up.Add().count = 5;
        guilds.out_percentage = 10;
        guilds.physical_strength_max = 100;
        Load<GuildConfigManager>(guilds);

        HeroConfigVO heroes;
        for (const int32_t id : {600100, 600200, 600300, 600400}) {
            // Hero 600400 has the highest level but the lowest colour, which shows that colour
            // counts before level when the leader is chosen.
            heroes.hero.Add(id).colour = id == 600400 ? 0 : 1;
            for (const int32_t skin_id : {id, id + 1}) {
                SkinDataVO& skin = heroes.skin_list.Add();
                skin.skin_id = skin_id;
                // Both skins name the same hero, so a skin id such as 600101 can stand for hero
                // 600100 in the questions below.
                skin.hero_config_id = skin.hero_original_id = id;
            }
        }
        Load<HeroConfigManager>(heroes);
        Store<HeroCollection>().UpdateGvePackageHero(
            {.gve_card_package = {{600200, {.level = 3, .count = -1, .wear_skin_id = 600201}},
                                  {600400, {.level = 9, .count = -1, .wear_skin_id = 600400}}}});

        Store<Guild>().guild_info.guild_id = 40;
        map.guild_id = 40;
        // Together with the guild this tells the player's own team news from that of other
        // members.
        map.session_id = 812;
        map.phase = 2;
        map.qualification_flag = true;
        map.guild_warfare_status = 3;
        // OnItsWay has 15 of its 60 seconds left. InTheMiddle has team_hp 9 but no
        // current_team_hp, so that its recovery can be seen.
        map.ready_squad_infos = {
            {.hero_map = {{600100, 1}, {600200, 1}, {600400, 1}}, .location_city_id = 2, .team_status = 4},
            {.hero_map = {{600300, 1}},
             .location_city_id = 2,
             .route_list = {2, 3},
             .revive_time = now + 15'000,
             .team_status = 6},
            {.hero_map = {{600400, 1}}, .team_hp = 9, .location_city_id = 3, .team_status = 2},
            {.location_city_id = 1, .team_status = 4}};
        map.guild_warfare_group_city_infos = {
            {.city_id = 1, .guild_id = 50}, {.city_id = 2, .guild_id = 40}, {.city_id = 3, .guild_id = 50}};
        map.guild_warfare_guild_infos = {{.guild_id = 50}, {.guild_id = 40}};
    }
    // Without this the teams, the hero powers and the chat group would reach the next test.
    ~GuildWarTest() override { war.Clear(); }

    S2C_GuildWarfarePrepareInfo map;
    GuildWarDBManager& war = GuildWarDBManager::Instance();
};

TEST_F(GuildWarTest, TheMapKnowsWhoseTheCitiesAre) {
    // The counters have to listen before the first update, as its events are part of the totals
    // below.
    Heard guilds(EVENT_DEFINE::GUILD_WAR_GUILD_UPDATE), cities(EVENT_DEFINE::GUILD_WAR_CITY_UPDATE);
    war.UpdateMapData(map);
    EXPECT_EQ(war.mainCityId, 2);
    EXPECT_EQ(war.maxCityId, 3);
    EXPECT_EQ(war.guildInfoDict.At(50).city_num, 2);
    // The index matches the place in guild_warfare_guild_infos, counted from 0; a guild that isn't
    // there gives -1.
    EXPECT_EQ(war.GetGuildZoneIndex(40), 1);
    EXPECT_EQ(war.GetGuildZoneIndex(41), -1);

    // A city that changes hands is taken from one count and added to the other: guild 50 goes from
    // 2 to 1, guild 40 from 1 to 2.
    war.UpdateCityGuildData({.city_id = 3, .guild_id = 40, .protection_time = now + 5});
    EXPECT_EQ(war.guildInfoDict.At(50).city_num, 1);
    EXPECT_EQ(war.guildInfoDict.At(40).city_num, 2);
    war.UpdateCityBattleFlagData({.city_id = 3, .battle_flag = true});
    // The flag message brought neither guild nor protection time, and both must outlast it.
    EXPECT_EQ(war.cityInfoDict.At(3), (S2C_GuildWarfareGroupCityInfo{3, 40, now + 5, true}));
    EXPECT_EQ(cities.count, 3);
    // City 9 isn't on the map, so this must neither add it nor raise a city event.
    war.UpdateCityGuildData({.city_id = 9, .guild_id = 40});
    war.UpdateGuildScoreData({.guild_id = 50, .score = 7});
    EXPECT_EQ(war.guildInfoDict.At(50).score, 7);
    EXPECT_EQ(cities.count, 3);
    EXPECT_EQ(guilds.count, 4);

    // A new phase empties the map at once; the cities of the old one must not linger until the
    // next full message.
    war.UpdatePhaseData({.phase = 3});
    EXPECT_TRUE(war.IsCanWatch());
    EXPECT_TRUE(war.cityInfoDict.Empty());
    EXPECT_EQ(war.mainCityId, 0);
}

TEST_F(GuildWarTest, WhoOnlyWatchesHasNoTeams) {
    // The message still carries four teams; without the qualification they must not be taken over.
    map.qualification_flag = false;
    map.guild_id = 50;
    war.UpdateMapData(map);
    EXPECT_TRUE(war.IsWatcher());
    EXPECT_TRUE(war.myTeamList.empty());
}

TEST_F(GuildWarTest, TheGroupTalksUntilThePlayerLeaves) {
    const ChatDataManager& chat = ChatDataManager::Instance();
    // The second visit begins like the first, without a channel, which proves that Clear undoes
    // the whole visit.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_EQ(ChatChannels::GetGuildWarChannelID(), "");
        war.UpdateMapData(map);
        EXPECT_NE(ChatChannels::GetGuildWarChannelID().find("guildwar_2_50_40_"), std::string::npos);
        EXPECT_TRUE(chat.Hears(ChatChannel::GuildWar));
        const std::string before = ChatChannels::GetGuildWarChannelID();
        // The phase is part of what sets groups apart, so the player moves to another channel and
        // the old id must be forgotten.
        map.phase = 3;
        war.UpdateMapData(map);
        EXPECT_EQ(chat.Find(ChatChannels::GetGuildWarChannelID(), false), ChatChannel::GuildWar);
        EXPECT_FALSE(chat.Find(before, false)) << "others may talk there";
        // Both visits share the message, so the phase is put back for the next one.
        map.phase = 2;
        war.Clear();
        EXPECT_FALSE(chat.Hears(ChatChannel::GuildWar));
    }
}

TEST_F(GuildWarTest, TeamsAreLedByTheBestHeroAsHeLooksNow) {
    war.UpdateMapData(map);
    // Of 600100, 600200 and 600400 the second leads, and the answer is the skin he wears, 600201,
    // not his id. OnItsWay also names city 2 but is left out because it travels.
    EXPECT_EQ(war.GetTeamHeroInCity(2), (tolvi::OrderedMap<int32_t, int32_t>{{AtHome, 600201}}));
    EXPECT_EQ(war.GetTeamHeroInCity(1), (tolvi::OrderedMap<int32_t, int32_t>{{Empty, 0}}));
}

TEST_F(GuildWarTest, NewsOfTeamsReachThePlayersOwn) {
    war.UpdateMapData(map);
    // Session 813 is another member, whose news goes into teamRouteAllDict under guild, session
    // and team index, here 40_813_0.
    S2C_GuildWarfarePlayerTeamInfo news{.guild_id = 40, .session_id = 813, .team_index = AtHome};
    news.ready_squad_info.location_city_id = 3;
    Heard changes(EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE);
    war.UpdateOperateTeamData(news);
    EXPECT_EQ(war.GetTeamInfo(AtHome)->location_city_id, 2) << "somebody else's";
    news.session_id = 812;
    // There are teams 0 to 3, so -1 and 4 must be dropped without an event; the count of 1 below
    // covers all the messages.
    for (const int32_t index : {-1, 4, static_cast<int32_t>(AtHome)}) {
        news.team_index = index;
        war.UpdateOperateTeamData(news);
    }
    EXPECT_EQ(war.GetTeamInfo(AtHome)->location_city_id, 3);
    EXPECT_EQ(changes.count, 1);
    EXPECT_EQ(war.teamRouteAllDict.At("40_813_0").session_id, 813);
    war.UpdateMapData(map);
    EXPECT_TRUE(war.teamRouteAllDict.Empty()) << "what has become of them while nobody listened isn't known";
}

TEST_F(GuildWarTest, ATeamTravelsAndRecovers) {
    war.UpdateMapData(map);
    // 15 of 60 seconds are left, so 45 / 60 = 0.75 of the way is done.
    EXPECT_FLOAT_EQ(GuildWarDBManager::GetRouteProgress(*war.GetTeamInfo(OnItsWay)).percent, 0.75f);
    EXPECT_EQ(war.GetTeamTravelSpeedUpCost(OnItsWay), 10);
    // -1 and 4 are no teams, and team 0 stays at home with no journey to shorten.
    for (const int32_t index : {-1, 0, 4}) EXPECT_EQ(war.GetTeamTravelSpeedUpCost(index), -1);

    war.TeamAutoRevive(InTheMiddle);
    const ReadySquadInfo& team = *war.GetTeamInfo(InTheMiddle);
    // Recovery sets the status, fills the health up to team_hp and the stamina up to the
    // configured 100.
    EXPECT_TRUE(team.Is(GuildWarTeamStatus::Resting));
    EXPECT_EQ(team.current_team_hp, 9);
    EXPECT_EQ(team.team_stamina, 100);

    // Halves go to the even number: 12.5 becomes 12 and 37.5 becomes 38. Anything above 0 shows at
    // least 1, so 0.1 becomes 1, and a maximum of 0 gives 0 instead of a division by zero.
    const int32_t shares[][3] = {{1, 1000, 1}, {0, 100, 0}, {5, 0, 0}, {1, 8, 12}, {3, 8, 38}, {9, 9, 100}};
    for (const auto& [hp, max, percent] : shares) {
        EXPECT_EQ(GuildWarDBManager::GetPercentage(hp, max), percent) << hp << " of " << max;
    }
}

TEST_F(GuildWarTest, HeroesServeInOneTeam) {
    war.UpdateMapData(map);
    EXPECT_EQ(war.GetHeroTeamInfo(600101), war.GetTeamInfo(AtHome));
    // The second argument is a team to leave out of the search. Hero 600400 serves in two, so
    // without AtHome he is found in InTheMiddle.
    EXPECT_EQ(war.GetHeroTeamInfo(600101, AtHome), nullptr);
    EXPECT_EQ(war.GetHeroTeamInfo(600400, AtHome), war.GetTeamInfo(InTheMiddle));
    EXPECT_TRUE(war.IsHeroInTeam(600300));
    EXPECT_FALSE(war.IsHeroInTeam(600300, AtHome));
    EXPECT_TRUE(war.IsHeroBlock(600300)) << "he is on his way";
    EXPECT_FALSE(war.IsHeroBlock(600100));
    EXPECT_TRUE(war.IsHeroBlock(0));
}

TEST_F(GuildWarTest, TeamsAreSentTogether) {
    war.UpdateMapData(map);
    // Drops what the map update may have sent, so that only the orders to move are counted.
    sent.clear();
    Heard nobody(EVENT_DEFINE::GUILD_WAR_NO_TEAM);
    war.SendOperateTeamMoveAll(1);
    EXPECT_TRUE(sent.empty()) << "one is still at home";

    war.myTeamList[AtHome].location_city_id = 1;
    war.SendOperateTeamMoveAll(1);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].type, 466);
    // The order maps a team to the city it starts from. AtHome is in city 1 already, OnItsWay
    // travels and Empty has no heroes, which leaves InTheMiddle in 3.
    EXPECT_EQ(sent[0].data.Get<C2S_GuildWarfareTeamAllMovement>(),
              (C2S_GuildWarfareTeamAllMovement{1, {{InTheMiddle, 3}}}));
    EXPECT_EQ(nobody.count, 0);

    // Now no team is left to send, so an event takes the place of a message.
    war.myTeamList[InTheMiddle].location_city_id = 1;
    war.SendOperateTeamMoveAll(1);
    EXPECT_EQ(nobody.count, 1);
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(GuildWarTest, ThePowerOfHeroesIsAskedForOnce) {
    war.CheckHeroFight();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].type, 477);
    war.UpdateHeroFight({.hero_fight_power = {{600100, 70}}});
    // The powers are held by now, so asking again must send nothing.
    war.CheckHeroFight();
    EXPECT_EQ(sent.size(), 1u);
    EXPECT_EQ(war.GetHeroFight(600101), 70);
}

}  // namespace
}  // namespace game
