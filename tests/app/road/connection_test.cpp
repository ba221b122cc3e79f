// The game connection, in the hall and before it.
#include <algorithm>

#include "app/accounts/login_events.h"
#include "app/assets/addressables_asset_utils.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/game_event_manager.h"
#include "net/messages/account.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/gve_records.h"
#include "net/messages/mgve.h"
#include "net/messages/shared_records.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/socket_utils.h"
#include "tests/app/road/troubled_test.h"

namespace game {
namespace {

struct ConnectionTest : ClientTest {
    ConnectionTest() { EVENT_DEFINE::RECONNECT_SUCCESS.Listen(Bind<&ConnectionTest::Reconnected>(this)); }
    ~ConnectionTest() override {
        EVENT_DEFINE::RECONNECT_SUCCESS.Ignore(Bind<&ConnectionTest::Reconnected>(this));
    }
    void Reconnected() { ++reconnected; }
    int reconnected = 0;
};

TEST_F(ConnectionTest, CutInTheHallComesBackWithEverything) {
    Start();
    ASSERT_EQ(Play(), "");
    UDPNetManager& net = UDPNetManager::Instance();
    ASSERT_TRUE(Await([&] { return net.IsConnected(); }));
    for (int frame = 0; frame < 120; ++frame) runtime.Frame();
    const size_t handled = net.HandledTypes();
    const int heard = tolvi::GameEventManager::Instance().HeardEvents();
    const int connections = Servers().Game().Connections();
    Store<UserCurrentDBVO>().level = 99;

    LoseConnection();
    const auto& notice = MainSceneCanvasUI::Instance()->reconnectUI;
    EXPECT_TRUE(Await([&] { return notice->Visible(); }));
    EXPECT_TRUE(Await([&] { return reconnected > 0 && net.IsConnected(); }));
    EXPECT_FALSE(notice->Visible());
    EXPECT_GT(Servers().Game().Connections(), connections);
    EXPECT_EQ(net.HandledTypes(), handled);
    EXPECT_EQ(tolvi::GameEventManager::Instance().HeardEvents(), heard);

    // The server still knows who it is.
    Server::Send(C2S_MESSAGE_TYPE::GET_USER_DATA,
                 C2S_GetUserInfo{.user_id = Store<UserCurrentDBVO>().user_id});
    EXPECT_TRUE(Await([&] { return Store<UserCurrentDBVO>().level == 1; }));
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// As on the way out of a battle: the notice goes with its scene, and the next scene still hears of the end.
TEST_F(ConnectionTest, CutBetweenTwoScenesComesBackWithEverything) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Servers().Game().SetReading(false);
    LoseConnection();
    ASSERT_TRUE(Await([] { return MainSceneCanvasUI::Instance()->reconnectUI->Visible(); }));
    Game::Instance()->SetState("GAME_STATE_TRANSITION");
    AddressablesAssetUtils::SceneManagerUnLoadScene("main");
    Servers().Game().SetReading(true);
    ASSERT_TRUE(
        Await([] { return !MainSceneCanvasUI::Instance() && UDPNetManager::Instance().IsConnected(); }));
    Game::Instance()->scenes.LeaveBattle(nullptr);
    EXPECT_TRUE(Await([&] { return reconnected > 0; }));
}

// He does nothing for so long that the connection is closed. What the chat has announced since is asked for.
TEST_F(ConnectionTest, ComingBackAfterAPauseCountsAsAReconnect) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const UDPNetManager& net = UDPNetManager::Instance();
    for (int tick = 0; tick < 4000 && net.IsWanted(); ++tick) runtime.Frame(0.1);
    ASSERT_FALSE(net.IsWanted());
    MainSceneCanvasUI::Instance()->error_ui->Close();
    EXPECT_TRUE(Await([&] { return reconnected > 0 && net.IsConnected(); }));
}

// What the hall has asked is lost with the connection, and asked again: its buttons wait for the answer.
TEST_F(ConnectionTest, CutOnTheWayIntoTheHallLeavesNoLockedButtons) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto& shield = MainSceneCanvasUI::Instance()->mainUI->all_button_shield;

    Servers().Game().SetReading(false);
    Game::Instance()->SetState("GAME_STATE_TRANSITION");
    runtime.Frame();
    Game::Instance()->SetState("GAME_STATE_MAIN", {1});         // as after a login
    for (int frame = 0; frame < 150; ++frame) runtime.Frame();  // longer than it waits to ask once more
    ASSERT_TRUE(shield->Visible());
    LoseConnection();
    Servers().Game().SetReading(true);
    EXPECT_TRUE(Await([&] { return !shield->Visible(); }));
}

// Another device, or a ban: the player reads why, and starts anew.
TEST_F(ConnectionTest, AKickIsToldWhereverThePlayerIs) {
    const struct {
        Reply<S2C_Lobby_Error> message;
        int32_t code;
        const char* text;
    } kicks[] = {
        {S2C_MESSAGE_TYPE::KICK_ERROR, 2, "你的账号已在其他设备上登录。"},
        {S2C_MESSAGE_TYPE::KICK_OFFLINE_ERROR, 3, "你的账号已被封停，请联系客服。"},
    };
    for (const auto& kick : kicks) {
        Start();
        ASSERT_EQ(Play(), "");
        Servers().Game().Send(Say(kick.message, {.error_code = kick.code}));
        EXPECT_TRUE(Await([] { return !Message().empty(); }));
        EXPECT_EQ(Message(), kick.text);
        EXPECT_FALSE(UDPNetManager::Instance().IsConnected());
        EXPECT_TRUE(MainSceneCanvasUI::Instance()->error_ui->close_button->Visible());
    }
}

// The first dialog goes with its scene. Without another one he would stand in a hall that answers nothing.
TEST_F(ConnectionTest, AKickOnTheWayIntoTheHallIsToldThereAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    Start();
    ASSERT_TRUE(ReachStartButton());
    Touch(LogoSceneCanvasUI::Instance()->userLoginUI->start_game_button);
    ASSERT_TRUE(Await([] { return Game::Instance()->scenes.is_switch_scene(); }));
    S2C_MessageVO kick;
    kick.type = S2C_MESSAGE_TYPE::KICK_ERROR;
    kick.data = S2C_Lobby_Error{.error_code = 2};
    UDPNetManager::Instance().LocalServerMessageInvoke(kick);
    ASSERT_TRUE(Await([] { return MainSceneCanvasUI::Instance() && !LogoSceneCanvasUI::Instance(); }));
    runtime.Frame();
    EXPECT_EQ(Message(), "你的账号已在其他设备上登录。");
}

TEST_F(ConnectionTest, ASecondDeviceLeadsTheFirstOut) {
    Start();
    ASSERT_EQ(Play(), "");
    SocketUtils::SetToken(SocketUtils::no_token);  // both share it here, but the second one has none yet
    UDPNetManager other;
    other.NETWORK_TYPE = tolvi::NetWorkType::Tcp;
    other.MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port, [&](bool) {
        other.Send(C2S_MESSAGE_TYPE::LOGIN, C2S_ChannelLoginVO{.token = DEFINE::wechat_id});
        other.Send(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo());
    });
    EXPECT_TRUE(Await([] { return !Message().empty(); }));
    EXPECT_EQ(Message(), "你的账号已在其他设备上登录。");
    EXPECT_FALSE(UDPNetManager::Instance().IsConnected());
    EXPECT_TRUE(Await([&] { return other.IsConnected(); }));  // and stays
}

// Whether the player presses start before the connection counts as stable, or later.
TEST_F(ConnectionTest, SignsInOnce) {
    const auto sign_ins = [] {
        const std::vector<test::GameServer::Message> messages = Servers().Game().Messages();
        return std::count_if(messages.begin(), messages.end(), [](const test::GameServer::Message& message) {
            tolvi::ByteBuf buffer(message.content, tolvi::ByteBuf::Content::Borrowed);
            C2S_Message_VO asked;
            asked.read(buffer);
            return asked.type == C2S_MESSAGE_TYPE::LOGIN.id;
        });
    };
    for (const bool waits : {false, true}) {
        const auto before = sign_ins();
        Start();
        ASSERT_TRUE(ReachStartButton());
        if (waits) {
            ASSERT_TRUE(Await([] { return UDPNetManager::Instance().IsConnected(); }));
        }
        EXPECT_EQ(Play(), "");
        EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
        EXPECT_EQ(sign_ins(), before + 1) << waits;
    }
}

// The server has begun anew while the player was choosing: pressing start signs in again by itself.
TEST_F(ConnectionTest, StartWorksAfterTheConnectionWasReplaced) {
    Start();
    ASSERT_TRUE(ReachStartButton());
    UDPNetManager& net = UDPNetManager::Instance();
    const int connections = Servers().Game().Connections();
    LoseConnection();
    ASSERT_TRUE(Await([&] { return Servers().Game().Connections() > connections && net.IsConnected(); }));
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// Whatever the server was about to answer: the player doesn't press anything again.
TEST_F(ConnectionTest, CutWhileSigningInGoesOnByItself) {
    Start();
    const auto screen = [] { return LogoSceneCanvasUI::Instance()->userLoginUI; };
    const auto waits = [] { return UDPNetManager::Instance().IsWanted(); };
    const auto cut = [] {
        LoseConnection();
        Servers().Game().SetReading(true);
    };
    Servers().Game().SetReading(false);
    ASSERT_TRUE(Await([&] {
        if (!waits()) MakeMove();
        return waits();
    }));
    cut();
    ASSERT_TRUE(Await([&] { return screen()->start_game_button->Visible(); }));
    Servers().Game().SetReading(false);
    Touch(screen()->start_game_button);
    cut();
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// He has shown his identity card, but the list of servers doesn't come.
TEST_F(ConnectionTest, CutBeforeTheServerIsChosenGoesOnByItself) {
    Start();
    ASSERT_TRUE(ReachStartButton());
    bool is_known = false, is_chosen = false;
    const engine::Callback<void(bool)> know = [&](bool) { is_known = true; };
    const engine::Callback<void(S2C_ServerInfo)> choose = [&](const S2C_ServerInfo&) { is_chosen = true; };
    EVENT_DEFINE::AUTHENTICATION.Listen(know);
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Listen(choose);
    Servers().Game().SetReading(false);
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::IDCARD_VERIFY, {.age = 20}));
    EXPECT_TRUE(Await([&] { return is_known; }));
    EXPECT_FALSE(is_chosen);
    LoseConnection();
    Servers().Game().SetReading(true);
    EXPECT_TRUE(Await([&] { return is_chosen; }));
    EVENT_DEFINE::AUTHENTICATION.Ignore(know);
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Ignore(choose);
}

// A newcomer waits until the servers open. Whatever the connection does meanwhile, he gets on then.
TEST_F(ConnectionTest, CutBeforeTheServersOpenGoesOnByItself) {
    Start();
    const auto screen = [] { return LogoSceneCanvasUI::Instance()->userLoginUI; };
    ASSERT_TRUE(Await([&] {
        const auto* start = LogoSceneCanvasUI::Instance();
        return start && start->userLoginUI->loginUI->loginCenter->Visible();
    }));
    DEFINE::server_open_time = Server::Now() + 3'600'000;
    ASSERT_TRUE(Await([&] {
        if (!screen()->serverOpenUI->Visible()) MakeMove();
        return screen()->serverOpenUI->Visible();
    }));
    LoseConnection();
    ASSERT_TRUE(Await([&] { return reconnected > 0; }));
    DEFINE::server_open_time = 0;
    screen()->serverOpenUI->Open(1);
    EXPECT_TRUE(Await([&] { return screen()->start_game_button->Visible(); }));
}

// The next connection doesn't know who he is, nor is there one after he has given up.
TEST_F(ConnectionTest, CutBeforeTheStartStillListsTheServers) {
    Start();
    ASSERT_TRUE(ReachStartButton());
    const auto& start = LogoSceneCanvasUI::Instance()->userLoginUI;
    const auto lists_servers = [&] {
        Store<UserCurrentDBVO>().all_servers.clear();
        Touch(start->change_server_button);
        const bool has_come = Await([] { return !Store<UserCurrentDBVO>().all_servers.empty(); }, 20);
        start->serverListUI->Close();
        return has_come;
    };
    LoseConnection();
    ASSERT_TRUE(Await([&] { return reconnected > 0; }));
    EXPECT_TRUE(lists_servers());
    UDPNetManager::Instance().CloseConnect();
    EXPECT_TRUE(lists_servers());
}

// No game server at all: the player reads so, can turn back, and isn't told of attempts that have ended.
TEST_F(ConnectionTest, AMissingLobbyLeavesAWayBack) {
    Start();
    ASSERT_TRUE(ReachStartButton());
    const auto& start = LogoSceneCanvasUI::Instance()->userLoginUI;
    const auto& notice = LogoSceneCanvasUI::Instance()->reconnectUI;
    std::atomic<int64_t>& patience = UDPNetManager::Instance().PING_TIMEOUT_TIME;
    const int64_t usual = patience;
    Servers().Game().SetReading(false);
    patience = 200;  // also for the next connections, which are as silent
    Servers().Game().Disconnect();
    ASSERT_TRUE(Await([&] { return notice->Visible(); }));
    Touch(start->start_game_button);
    ASSERT_TRUE(Await([&] { return start->logining_back_button->Visible(); }));
    ASSERT_TRUE(Await([&] { return notice->Visible(); }));
    Touch(start->logining_back_button);
    EXPECT_TRUE(start->server_gob.Active());
    EXPECT_TRUE(Await([&] { return !notice->Visible(); }));
    patience = usual;
    Servers().Game().SetReading(true);
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// The lobby says nothing at sign-in: there is a way back, and it leads on once the lobby works again.
TEST_F(ConnectionTest, ASilentLobbyLeavesAWayBack) {
    Servers().Game().SetReading(false);
    Start();
    const auto way_back = [] {
        const auto* start = LogoSceneCanvasUI::Instance();
        return start && start->userLoginUI->logining_back_button->Visible();
    };
    ASSERT_TRUE(Await([&] {
        if (!way_back()) MakeMove();
        return way_back();
    }));
    Servers().Game().SetReading(true);
    Touch(LogoSceneCanvasUI::Instance()->userLoginUI->logining_back_button);
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// Where a mode begins, the player sees what the server tells: which boss is there, how far he has come.
TEST_F(TroubledTest, LobbiesAskAgainForWhatWasLostWithTheConnection) {
    using namespace C2S_MESSAGE_TYPE;
    constexpr struct {
        const char* state;
        int32_t request;
    } lobbies[] = {{"GAME_STATE_MGVE_CREATROOM", MGVE_INFO.id},
                   {"GAME_STATE_ENDLESS_MAIN", GET_ALCHEMY_INFO.id},
                   {"GAME_STATE_TOWER_MAIN", TOWER_CHALLENGE_INFO.id},
                   {"GAME_STATE_GVE_CREATROOM", GVE_INFO.id},
                   {"GAME_STATE_STORY_PREPAER", STORY_INFO.id}};
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const auto& lobby : lobbies) {
        SCOPED_TRACE(lobby.state);
        const auto asked = Spoil(lobby.request, Trouble::AnswerLost);
        Game::Instance()->SetState(lobby.state);
        ASSERT_TRUE(Await([&] { return asked->Has(lobby.request); }));
        const int before = asked->Times(lobby.request);
        LoseConnection();
        EXPECT_TRUE(Await([&] { return asked->Times(lobby.request) > before; }));
    }
}

}  // namespace
}  // namespace game
