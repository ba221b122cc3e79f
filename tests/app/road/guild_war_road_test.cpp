// Into the guild war and back, with what a player does there, and every trouble on the way.
#include "app/chat/chat_data_manager.h"
#include "app/rooms/rooms.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/trials/auto_fighter.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/guild_war.h"
#include "net/messages/rooms.h"
#include "tests/app/road/guild_road.h"
#include "tools/local_server/guild_war/war_watch.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/guild_war_main_ui.h"
#include "ui/guild/war/war_state_events.h"

namespace game {
namespace {

class GuildWarRoadTest : public GuildRoadTest {
  protected:
    static GuildWarDBManager& War() { return GuildWarDBManager::Instance(); }
    static GuildWarSceneCanvasUI& Map() { return *GuildWarSceneCanvasUI::Instance(); }
    static GuildWarMainUI& Panel() { return *Map().Object().Find("GuildWarMainUI")->Get<GuildWarMainUI>(); }
    static WarTeamCard& Card(size_t index) { return *RowsIn<WarTeamCard>(*Panel().teams_gob).at(index); }
    static bool Is(int32_t index, GuildWarTeamStatus status) {
        const ReadySquadInfo* team = War().GetTeamInfo(index);
        return team && team->Is(status);
    }
    // Beside the own main city.
    static int32_t Neighbour() {
        return GuildConfigManager::Instance().GetCityVO(War().mainCityId)->connected_city[0];
    }

    // A fight goes on for a while.
    static void LetThemFight() {
        constexpr int64_t second = 1000, long_enough = 200 * second;
        Servers().Game().Do([] {
            int64_t ahead = 0;
            const auto lasts = [](int64_t time) {
                const WarMoment moment = WarMoment::At(time);
                return moment.status == GuildWarfarePhaseStatus::fight && moment.ends > time + long_enough;
            };
            while (!lasts(tolvi::Utils::GetCurrentMillisecond() + ahead)) ahead += second;
            Servers().Service().Remember<WarWatch>().clock = [ahead] {
                return tolvi::Utils::GetCurrentMillisecond() + ahead;
            };
        });
    }
    static void LetItEnd() {
        Servers().Game().Do([] {
            WarWatch& watch = Servers().Service().Remember<WarWatch>();
            const int64_t ahead = watch.Moment().ends - watch.clock();
            watch.clock = [before = watch.clock, ahead] { return before() + ahead; };
        });
    }
    void EnterWar() {
        LetThemFight();
        OpenWindow();
        Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id,
                                      [](Player& player) { player.character.resources[1] = 10'000; });
        Found();
        TouchSoon(Main().btn_guildfight);
        ASSERT_TRUE(Await([&] {
            return IsThere("GAME_STATE_GUILD_WAR") && !BattleCleanSceneCanvasUI::Instance() &&
                   !War().myTeamList.empty();
        }));
        EXPECT_EQ(MainSceneCanvasUI::Instance(), nullptr);
    }
};

TEST_F(GuildWarRoadTest, ATeamIsSentIsThereAtOnceAndThePlayerComesBack) {
    EnterWar();
    // The city that lies free on the map. It may still move away from under his finger: then he tries again.
    const auto free_city = [](const GuildWarSceneCityAttach& city) {
        const engine::Rect place = engine::Area::Of(*city.bottom_gob)->ScreenRect();
        return city.CityId() == Neighbour() && engine::Pointer::HitsAt(place.Center()).empty();
    };
    const WarCityCard& card = *Panel().city_card;
    const auto touch_city = [&] {
        if (card.Visible() && card.City() != Neighbour()) return TryTouch(card.close_button);
        const auto* city = RowIn<GuildWarSceneCityAttach>(Map().Object(), free_city);
        if (city && !card.Visible()) Tap(engine::Area::Of(*city->bottom_gob)->ScreenRect().Center());
    };
    ASSERT_TRUE(Go(touch_city, [&] {
        return card.Visible() && card.City() == Neighbour() && !RowsIn<WarReachRow>(card.Object()).empty();
    }));
    TouchSoon(RowsIn<WarReachRow>(card.Object())[0]->send_button);
    ASSERT_TRUE(Await([] { return Is(0, GuildWarTeamStatus::Travelling); }));
    EXPECT_EQ(War().GetTeamInfo(0)->route_list.back(), Neighbour());

    TouchSoon(Card(0).action_button);
    EXPECT_TRUE(Await([] {
        const ReadySquadInfo& team = *War().GetTeamInfo(0);
        return team.location_city_id == Neighbour() && !team.Is(GuildWarTeamStatus::Travelling);
    }));

    TouchSoon(Panel().close_button);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD"); }));
    EXPECT_EQ(GuildWarSceneCanvasUI::Instance(), nullptr);
    EXPECT_FALSE(War().isInWarMap);
    EXPECT_TRUE(Await([] { return IsReady(Main().btn_guildfight); })) << "he may come again";
}

TEST_F(GuildWarRoadTest, TheWarMayHaveAServerOfItsOwn) {
    LetThemFight();
    OpenWindow();
    Found();
    DEFINE::GUILD_WAR_SERVER = "localhost";  // the same one, by another name
    const UDPNetManager& connection = UDPNetManager::Instance();
    const int64_t with_lobby = connection.ConnectionNumber();
    TouchSoon(Main().btn_guildfight);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD_WAR") && !War().myTeamList.empty(); }));
    const int64_t with_war = connection.ConnectionNumber();
    EXPECT_NE(with_war, with_lobby);
    TouchSoon(Panel().close_button);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD") && connection.IsConnected(); }));
    EXPECT_NE(connection.ConnectionNumber(), with_war);
    EXPECT_EQ(Game::Instance()->battle_server_ip_address, "");
}

TEST_F(GuildWarRoadTest, WhoHasNoGuildAnyMoreIsToldAndLedBack) {
    EnterWar();
    Servers().GetPlayers().Change([](Changes& all) { all.Of(guilds) = {}; });
    TouchSoon(Map().tipUI->close_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD"); }));
}

TEST_F(GuildWarRoadTest, ThePlayerSeesPhasesEndAndBegin) {
    EnterWar();
    OwnWarTeam::Send(War().maxCityId, 0);
    ASSERT_TRUE(Await([] { return Is(0, GuildWarTeamStatus::Travelling); }));
    const std::string before = ChatChannels::GetGuildWarChannelID();
    for (const auto prepares = static_cast<int32_t>(GuildWarfarePhaseStatus::prepare);
         War().state != prepares;) {
        LetItEnd();
        const auto then = std::pair(War().phase, War().state);
        ASSERT_TRUE(Await([&] {
            return then != std::pair(War().phase, War().state) && Is(0, GuildWarTeamStatus::Resting);
        }));
    }
    const std::string now = ChatChannels::GetGuildWarChannelID();
    EXPECT_NE(now, before);
    EXPECT_EQ(ChatDataManager::Instance().Find(now, false), ChatChannel::GuildWar);
}

// As when he still sits in a room, and its leader begins.
TEST_F(GuildWarRoadTest, ABattleTakesTheMapsPlace) {
    EnterWar();
    StartBattle({"train", 7});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_EQ(GuildWarSceneCanvasUI::Instance(), nullptr);
    EXPECT_FALSE(War().isInWarMap);
}

// The server has given his place away while he had no connection.
TEST_F(GuildWarRoadTest, WhoHasLostHisRoomMeanwhileReadsItWhenHeIsBack) {
    constexpr int32_t four_seats = 4;  // a level
    OpenWindow();
    Found();
    LetThemFight();
    Server::Send(C2S_MESSAGE_TYPE::CREATOR_ROOM, {.pass_word = "dora", .level = four_seats});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    Game::Instance()->SetState("GAME_STATE_GUILD_WAR", {0});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD_WAR") && !War().myTeamList.empty(); }));
    EXPECT_TRUE(Rooms::Current());
    Servers().Game().Do([] { Servers().Service().rooms.Leave(Store<UserCurrentDBVO>().user_id); });
    LoseConnection();
    ASSERT_TRUE(Await([] { return UDPNetManager::Instance().IsConnected(); }));
    TouchSoon(Panel().close_button);
    EXPECT_TRUE(Await([] { return !Rooms::Current() && !Message().empty(); }));
}

// ---- troubles

class TroubledGuildWarRoadTest : public GuildWarRoadTest, public testing::WithParamInterface<TroubledStep> {};

TEST_P(TroubledGuildWarRoadTest, TheTeamGoesWhereItWasSent) {
    const TroubledStep& about = GetParam();
    EnterWar();
    const auto asked = Spoil(about.request, about.trouble);
    const auto has_arrived = [] {
        const ReadySquadInfo* team = War().GetTeamInfo(0);
        return team && team->location_city_id == Neighbour() && !team->Is(GuildWarTeamStatus::Travelling);
    };
    const auto step = [&] {
        if (Map().tipUI->Visible()) return TryTouch(Map().tipUI->close_button);
        const WarTeamCard& card = Card(0);
        if (!Is(0, GuildWarTeamStatus::Resting)) return TryTouch(card.action_button);
        EVENT_DEFINE::GUILD_WAR_CHOOSE_TEAM.Raise(0);
        EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(Neighbour());
    };
    bool is_lost = about.trouble == Trouble::RequestLost || about.trouble == Trouble::AnswerLost;
    EXPECT_TRUE(Await([&] {
        if (is_lost && asked->Has(about.request)) {
            is_lost = false;
            LoseConnection();
        }
        if (!has_arrived() && !War().myTeamList.empty()) step();
        return has_arrived();
    }));
    EXPECT_TRUE(asked->Has(about.request));
}
constexpr int32_t send = C2S_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI.id;
constexpr int32_t hurry = C2S_MESSAGE_TYPE::GUILD_WAR_OPERATION.id;
INSTANTIATE_TEST_SUITE_P(When, TroubledGuildWarRoadTest,
                         testing::Values(TroubledStep{"AnOrderIsLost", send, Trouble::RequestLost},
                                         TroubledStep{"ItsAnswerIsLost", send, Trouble::AnswerLost},
                                         TroubledStep{"AnOrderIsRefused", send, Trouble::Refused},
                                         TroubledStep{"AnOrderIsGivenTwice", send, Trouble::AskedTwice},
                                         TroubledStep{"APurchaseIsLost", hurry, Trouble::RequestLost},
                                         TroubledStep{"ItsThanksAreLost", hurry, Trouble::AnswerLost},
                                         TroubledStep{"APurchaseIsRefused", hurry, Trouble::Refused},
                                         TroubledStep{"ItIsBoughtTwice", hurry, Trouble::AskedTwice}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace game
