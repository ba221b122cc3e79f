// Who plays: the ways to sign in, and what holds for a device that knows its player.
#include <csignal>
#include <gmock/gmock.h>
#include <sys/resource.h>

#include "app/accounts/login_events.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
#include "base/storage/file_system.h"
#include "net/messages/account.h"
#include "tests/app/road/client_test.h"
#include "ui/settings/security_popups.h"

namespace game {
namespace {

using testing::ElementsAre;

struct SignInTest : ClientTest {
    const Widget<LoginCenterUI>& StartScreen() {
        Start();
        const auto there = [] {
            const auto* start = LogoSceneCanvasUI::Instance();
            return start && start->userLoginUI->loginUI->loginCenter->Visible();
        };
        EXPECT_TRUE(Await(there));
        return LogoSceneCanvasUI::Instance()->userLoginUI->loginUI->loginCenter;
    }
    void SignIn(const Widget<LoginCenterUI>& center) {
        EXPECT_TRUE(Await([&] { return center->btn_login->Interactable(); }));
        Touch(center->btn_login);
        EXPECT_TRUE(Await([&] { return !center->Visible() || !Message().empty(); }));
    }
    void CloseMessage() {
        Touch(LogoSceneCanvasUI::Instance()->userLoginUI->loginErrorUI->btn_close);
        EXPECT_EQ(Message(), "");
    }
};

TEST_F(SignInTest, ByNameAndPassword) {
    Servers().GetPlayers().Register("anna", "s3cret-word");
    const Widget<LoginCenterUI>& center = StartScreen();
    Touch(center->toggle_agreement);
    Touch(center->btn_account);
    Type(center->input_account, "anna");
    Type(center->input_pwd, "wr0ng-word");
    SignIn(center);
    EXPECT_EQ(Message(), TextOf("CASE_TIPS_3"));
    CloseMessage();
    Type(center->input_pwd, "s3cret-word");
    SignIn(center);
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

TEST_F(SignInTest, ANewcomerNeedsSixPressesAndTypesNothing) {
    StartScreen();
    std::vector<std::string_view> pressed;
    EXPECT_TRUE(Await([&] {
        const std::string_view touched = MakeMove();
        // Until the answer is there, the same button can be pressed again.
        if (!touched.empty() && (pressed.empty() || pressed.back() != touched)) pressed.push_back(touched);
        return IsThere("GAME_STATE_MAIN");
    }));
    EXPECT_THAT(pressed, ElementsAre("toggle_agreement", "btn_register", "btn_auto_register",
                                     "btn_enter_game", "start_game_button", "ok_button"));
}

TEST_F(SignInTest, TheHallLetsTutorialsBeginOnce) {
    int begun = 0;
    const Callback<void()> count = [&] { ++begun; };
    EVENT_DEFINE::MAINTUTORIAL_FINISH.Listen(count);
    Start();
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(Await([&] { return begun > 0; }));
    for (int i = 0; i < 60; ++i) runtime.Frame();
    EVENT_DEFINE::MAINTUTORIAL_FINISH.Ignore(count);
    EXPECT_EQ(begun, 1);
}

TEST_F(SignInTest, ByACode) {
    const Widget<LoginCenterUI>& center = StartScreen();
    Touch(center->toggle_agreement);
    Type(center->input_phone, "13800000001");
    Touch(center->btn_phone_code);
    ASSERT_TRUE(Await([&] { return center->btn_phone_code->Label() != "获取验证码"; }));
    Type(center->input_code, Servers().GetUserCentre().CodeFor("13800000001"));
    SignIn(center);
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

TEST_F(SignInTest, ASecondRunKnowsThePlayer) {
    Start();
    ASSERT_EQ(Play(), "");
    const std::string name = Store<UserCurrentDBVO>().name;
    EXPECT_FALSE(name.empty());
    const int fetched = Servers().Http().RequestsFor("/brenkvale/res/hero_config.bytes");
    Start();
    ASSERT_TRUE(Await([] {
        const auto* start = LogoSceneCanvasUI::Instance();
        return start && start->userLoginUI->loginUI->loginReturn->Visible();
    }));
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
    EXPECT_EQ(Store<UserCurrentDBVO>().name, name);
    EXPECT_EQ(Servers().Http().RequestsFor("/brenkvale/res/hero_config.bytes"), fetched);
}

// Whoever has lost his session in the hall. A login forgets much, so that another player finds nothing of it.
TEST_F(SignInTest, TheHallIsWholeAgainAfterASecondLogin) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto has_skills = [] { return !Store<PetCollection>().GetPetSkills().Empty(); };
    ASSERT_TRUE(Await(has_skills));
    MainUI& hall = *MainSceneCanvasUI::Instance()->mainUI;
    hall.player_name->SetValue("somebody else");
    HallScreens::Open<UserLoginUI>([](UserLoginUI& screen) { screen.OpenLogin(); });
    const auto start = [] { return HallScreens::Held<UserLoginUI>(); };
    ASSERT_TRUE(Await([&] { return start().Active() && start()->start_game_button->Visible(); }));
    Touch(start()->start_game_button);
    EXPECT_TRUE(Await([&] { return !start().Active(); }));
    EXPECT_TRUE(Settle());
    EXPECT_EQ(hall.player_name->Value(), Store<UserCurrentDBVO>().name);
    EXPECT_TRUE(Await(has_skills));
}

// As after the time of a minor: the hall behind it is still that of another player.
TEST_F(SignInTest, WhoSignsInOverTheHallIsHimself) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Players& players = Servers().GetPlayers();
    const int32_t ben = players.ByPhone("13800000002");
    players.Change(ben, [](Player& player) { player.character.is_init_finish = true; });
    HallScreens::Open<UserLoginUI>([](UserLoginUI& screen) { screen.OpenLogin(); });
    const auto start = [] { return HallScreens::Held<UserLoginUI>(); };
    ASSERT_TRUE(Await([&] { return start().Active(); }));
    EVENT_DEFINE::ACCOUNT_USER_LOGIN.Raise(players.PassFor(ben));
    ASSERT_TRUE(Await([&] { return Store<UserCurrentDBVO>().user_id == ben; }));
    EXPECT_EQ(SocketUtils::Token(), SocketUtils::no_token) << "the next connection would be the other one's";
    LoseConnection();
    ASSERT_TRUE(Await([] { return UDPNetManager::Instance().IsConnected(); }));
    Touch(start()->start_game_button);
    EXPECT_TRUE(Await([&] { return !start().Active(); }));
    EXPECT_EQ(Store<UserCurrentDBVO>().session_id, ben);
}

// The client quits, and with it the threads that others in this process would need: left out with the longer
// ones where all tests share one.
class LastSignInRoadTest : public SignInTest {};

TEST_F(LastSignInRoadTest, WhoDeletesHisAccountIsNotSignedInAgain) {
    Start();
    EXPECT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const std::string pass = LoginHttp::TOKEN;
    const auto question = [] { return HallScreens::Held<LogoutUI>(); };
    const auto confirm = [&] {
        HallScreens::Open<LogoutUI>([](LogoutUI& screen) { screen.Open(); });
        ASSERT_TRUE(Await([&] { return question() && question()->confirmBtn->Interactable(); }));
        Touch(question()->confirmBtn);
    };
    Servers().Http().Spoil("/uc/token/", [](test::HttpServer::Reply& reply) { reply = {.status = 500}; });
    confirm();
    EXPECT_TRUE(Await([] { return !Message().empty(); }));
    EXPECT_EQ(Message(), TextOf("CASE_TIPS_99"));
    EXPECT_NE(LoginDB::Instance().GetLastAccount(), nullptr);
    MainSceneCanvasUI::Instance()->error_ui->Close();

    Servers().Http().Mend();
    confirm();
    LoginDB::Instance().Login("ben", "", "", 0);  // he doesn't wait for the answer
    EXPECT_TRUE(Await([&] { return runtime.QuitAsked(); }));
    EXPECT_FALSE(Servers().GetPlayers().Owner(pass));
    const std::vector<LoginDBUserData>& kept = LoginDB::Instance().GetAccountRecords();
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(kept.front().account, "ben");
}

TEST_F(LastSignInRoadTest, WhoseAccountIsUsedElsewhereStartsAnew) {
    Start();
    ASSERT_EQ(Play(), "");
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::KICK_ERROR, {.error_code = 2}));
    ASSERT_TRUE(Await([] { return !Message().empty(); }));
    Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
    EXPECT_TRUE(runtime.QuitAsked() && Game::RestartAsked());
}

// No file can grow any more.
struct RefusingDisk {
    RefusingDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit none{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~RefusingDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before{};
};

TEST_F(SignInTest, ADiskThatRefusesIsToldAndLosesNothing) {
    {
        const RefusingDisk disk;
        Start();
        EXPECT_EQ(Play(), "暂时无法保存。") << "there is space";
        Touch(LogoSceneCanvasUI::Instance()->common_tips_ui->close_button);
        EXPECT_EQ(Play(), "");
        EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
        EXPECT_FALSE(tolvi::SaveQueue::Instance().Finish());
    }
    EXPECT_TRUE(tolvi::SaveQueue::Instance().Finish());
    EXPECT_TRUE(LoginDB::Instance().Save());
    const auto saved = tolvi::FileSystem::ReadEncryptionDB(std::string(DEFINE::LOGIN_DB));
    ASSERT_TRUE(saved);
    EXPECT_NE(saved->find(LoginDB::Instance().GetLastAccount()->account), std::string::npos);
}

// Bits that have flipped, files that were cut.
TEST_F(SignInTest, ADamagedCacheIsMended) {
    StartScreen();
    tolvi::DownLoadManager& downloads = tolvi::DownLoadManager::Instance();
    const MainfestVO manifest = MainFestCheckManager::GetCurrentMainfestVO().value();
    ASSERT_GT(manifest.files.size(), 10u);
    Servers().Http().Spoil("/res/", [cut = false](test::HttpServer::Reply& reply) mutable {
        const size_t middle = reply.body.size() / 2;
        cut = !cut;
        cut ? reply.body.resize(middle) : void(reply.body[middle] ^= 4);
    });
    size_t damaged = 0;
    for (const FileVO& file : manifest.files) {
        downloads.ClearDownloadCache(file.url);
        downloads.DownloadFiles(file.url, tolvi::DownLoadManager::Cache::Use,
                                [&](const auto&, const auto&) { ++damaged; });
    }
    ASSERT_TRUE(Await([&] { return damaged == manifest.files.size(); }));
    Servers().Http().Mend();

    Start();
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

}  // namespace
}  // namespace game
