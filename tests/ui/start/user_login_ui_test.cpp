// From a known account through the choice of a server into the game.
#include "app/accounts/login_events.h"
#include "app/states/login_road.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "net/messages/account.h"
#include "net/udp_net_manager.h"
#include "tests/ui/start/start_screen_test.h"

namespace game {
namespace {

struct UserLoginUITest : StartScreenTest {
    UserLoginUITest() {
        for (const tolvi::Event<>& event : watched)
            Hear(event, Callback<void()>([this, event] { ++raised[event.name]; }));
    }

    void Say(int32_t type, Payload data) {
        S2C_MessageVO message;
        message.type = type;
        message.data = std::move(data);
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }

    static constexpr tolvi::Event<> watched[] = {EVENT_DEFINE::GAME_USER_LOGIN, EVENT_DEFINE::PET_PRELOAD,
                                                 EVENT_DEFINE::SERVER_LIST_WANTED};
    std::map<std::string_view, int> raised;
    const S2C_ServerInfo server{.server_id = 4, .name = "雾岭四区", .state = 1, .show_state = 2};
};

TEST_F(UserLoginUITest, LeadsIntoTheGame) {
    UserLoginUI& start = Start();
    EXPECT_FALSE(start.server_gob.Active());
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(server);
    EXPECT_EQ(Store<UserCurrentDBVO>().server_id, 4);
    EXPECT_EQ(start.current_server_item->server_name->Value(), "雾岭四区");

    Touch(start.start_game_button);
    EXPECT_EQ(raised["GAME_USER_LOGIN"], 1);
    EXPECT_FALSE(start.server_gob.Active());
    EXPECT_TRUE(start.logining_gob.Active());

    // Refused: the player can try again.
    Say(S2C_MESSAGE_TYPE::GAME_LOGIN_ERROR, S2C_Lobby_Error{.error_code = 1});
    EXPECT_EQ(ReadError(start), TextOf("KEY_ERROR_1"));
    EXPECT_FALSE(start.logining_gob.Active());
    Touch(start.start_game_button);

    // What a login that was given up has left behind doesn't count for the next one.
    EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
    Say(S2C_MESSAGE_TYPE::GAME_LOGIN_ERROR, S2C_Lobby_Error{.error_code = 1});
    ReadError(start);
    EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
    Touch(start.start_game_button);

    // Two messages complete it, in either order.
    EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
    EXPECT_FALSE(start.logoStateUI.Active());
    EVENT_DEFINE::CHECK_GAME_LOGIN_FINISH.Raise();
    EXPECT_TRUE(start.logoStateUI.Active());
    EXPECT_EQ(raised["PET_PRELOAD"], 0);
    EXPECT_TRUE(Wait([&] { return raised["PET_PRELOAD"] == 1; }));
}

TEST_F(UserLoginUITest, ASilentGameServerLeavesAWayBack) {
    UserLoginUI& start = Start();
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(server);
    Touch(start.start_game_button);
    EXPECT_FALSE(start.logining_back_button.Active());
    for (int frame = 0; frame < 600 && !start.logining_back_button.Active(); ++frame) runtime.Frame();
    Touch(start.logining_back_button);
    EXPECT_TRUE(start.start_game_button->Visible());
}

// Without a connection nobody has signed in yet when he goes back.
TEST_F(UserLoginUITest, WhoWasChosenLastIsWhoPlays) {
    LoginRoad road(LoginRoad::Place::Start);
    road.Open();
    UserLoginUI& start = Start();
    DEFINE::wechat_id = "anna";
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(server);
    LoginDB::Instance().AddAccount("ben", "");
    EVENT_DEFINE::GAME_LOGIN_AUTH.Raise("ben");
    EXPECT_EQ(DEFINE::wechat_id.Get(), "ben");
    for (int frame = 0; frame < 600 && !start.logining_back_button.Active(); ++frame) runtime.Frame();
    Touch(start.logining_back_button);
    EXPECT_FALSE(start.start_game_button->Visible()) << "on Anna's server";
    EXPECT_TRUE(start.loginUI->loginCenter->Visible());
}

TEST_F(UserLoginUITest, AsksForAServerWhereNoneIsKnown) {
    UserLoginUI& start = Start();
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(S2C_ServerInfo());
    Touch(start.start_game_button);
    EXPECT_EQ(raised["GAME_USER_LOGIN"], 0);
    EXPECT_TRUE(start.serverListUI->Visible());
    EXPECT_EQ(raised["SERVER_LIST_WANTED"], 1);
}

TEST_F(UserLoginUITest, MinorsAreToldToRest) {
    UserLoginUI& start = Start();
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(server);
    Store<UserCurrentDBVO>().trueage = 17;
    for (const Widget<Button>& button :
         {start.start_game_button, start.change_server_button, start.change_account_button}) {
        Touch(button);
        ASSERT_TRUE(start.antiIndulgeUI->tip1UI->Visible());
        Touch(start.antiIndulgeUI->tip1UI->close_button);
    }
    EXPECT_EQ(raised["GAME_USER_LOGIN"], 0);
    EXPECT_TRUE(start.server_gob.Active());
}

TEST_F(UserLoginUITest, TheServerListHasTabsForWhatCanBeChosen) {
    Store<UserCurrentDBVO>().logged_servers = {
        {.server_id = 7, .name = "七", .state = 1, .show_state = 1, .game_name = "晨星", .game_level = 27}};
    Store<UserCurrentDBVO>().pre_server_id = 7;
    UserLoginUI& start = Start();
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(server);
    Touch(start.change_server_button);
    const Widget<ServerListUI>& list = start.serverListUI;
    const auto shown = [&] {
        runtime.Frame();
        std::vector<int32_t> ids;
        for (const S2C_ServerInfo& item : *list->serverListAdapter->Data) ids.push_back(item.server_id);
        return ids;
    };
    Say(S2C_MESSAGE_TYPE::GET_SERVER_LIST,
        S2C_ServerList{
            .servers = {{.server_id = 12, .state = 1, .region_id = 1, .recommend = true},
                        {.server_id = 40, .state = 1, .show_state = 2, .region_id = 1, .recommend = true},
                        {.server_id = 7, .state = 2, .region_id = 1, .recommend = true},
                        {.server_id = 50, .state = 1, .show_state = 2, .region_id = 2}},
            .regions = {{.region_id = 2, .region_name = "没有"}, {.region_id = 1, .region_name = "雾岭"}}});
    EXPECT_EQ(shown(), std::vector{7});
    EXPECT_EQ(list->GetCurrentRegion(), ServerListUI::my_servers);
    EXPECT_EQ(list->last_login_server_item->name_text->Value(), "晨星");
    ASSERT_EQ(list->serverGroupListAdapter->GetItemsCount(), 1);

    Touch(list->btn_recommend);
    EXPECT_EQ(shown(), (std::vector{50, 40}));
    EXPECT_TRUE(list->recommend_choose_gob.Active());
    auto* region = list->serverGroupListAdapter->Object().GetBelow<ServerGroupItem>();
    ASSERT_TRUE(region && region->Visible());
    Touch(region->btn_choose);
    EXPECT_EQ(shown(), (std::vector{40, 12, 7}));
    EXPECT_TRUE(region->choose_gob.Active());
    EXPECT_FALSE(list->recommend_choose_gob.Active());

    auto* item = list->serverListAdapter->Object().GetBelow<ServerItem>();
    ASSERT_TRUE(item && item->Visible());
    Touch(item->btn_choose);
    EXPECT_FALSE(list.Active());
    EXPECT_EQ(Store<HeldRecords>().curServer.server_id, 40);
}

TEST_F(UserLoginUITest, AServerShowsOneMark) {
    UserLoginUI& start = Start();
    const struct {
        int32_t state, show_state;
        int mark;  // of server_state_gobs; -1: none
    } rows[] = {{1, 1, 0}, {2, 1, 1}, {2, 2, 1}, {1, 2, 2}, {1, 3, 3}, {1, 0, -1}};
    for (const auto& row : rows) {
        const Widget<ServerItem>& item = start.current_server_item;
        item->SetData({.server_id = 1, .state = row.state, .show_state = row.show_state});
        for (int i = 0; i < 4; ++i) {
            EXPECT_EQ(item->server_state_gobs[size_t(i)].Active(), i == row.mark)
                << row.state << row.show_state;
        }
    }
}

TEST_F(UserLoginUITest, CountsDownToTheOpeningOfTheServers) {
    int finished = 0;
    const engine::Callback<void()> finish = [&] { ++finished; };
    EVENT_DEFINE::SERVER_OPEN_TIME_FINISH.Listen(finish);
    UserLoginUI& start = Start();
    const int64_t opens = now + 90'061'000;
    start.serverOpenUI->Open(opens);
    EXPECT_EQ(start.serverOpenUI->countdown_text->Value(), "25:01:01");
    runtime.Frame();
    EXPECT_EQ(finished, 0);
    now = opens;
    runtime.Frame();
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(start.serverOpenUI.Active());
    start.serverOpenUI->Open(0);
    EXPECT_EQ(finished, 2);
    EXPECT_FALSE(start.serverOpenUI.Active());
    EVENT_DEFINE::SERVER_OPEN_TIME_FINISH.Ignore(finish);
}

}  // namespace
}  // namespace game
