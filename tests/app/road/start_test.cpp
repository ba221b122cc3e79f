// From the first picture into the hall, whatever stands in the way.
#include <atomic>
#include <nlohmann/json.hpp>

#include "app/startup/startup_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/io/native_calls.h"
#include "net/socket_utils.h"
#include "tests/app/road/client_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/downloads/clean_up_ui.h"
#include "ui/notices/game_notice_ui.h"
#include "ui/settings/setting_ui.h"

namespace game {
namespace {

using HttpReply = test::HttpServer::Reply;

struct StartTest : ClientTest {};

// The news open by themselves on his way, once for each start of the game.
TEST_F(StartTest, LeadsANewPlayerIntoTheHall) {
    UserDBManager::Instance().isFirstOpen = true;
    Start();
    const auto reads_news = [] { return HallScreens::Held<GameNoticeUI>().Active(); };
    EXPECT_TRUE(Await([&] {
        if (!reads_news()) MakeMove();
        return reads_news();
    }));
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
    EXPECT_EQ(Store<UserCurrentDBVO>().level, 1);
}

// The start screen is shown again, over the hall.
TEST_F(StartTest, LetsWhoHasNotSignedInReadTheNewsAndCleanUp) {
    Start();
    const auto screen = [] { return LogoSceneCanvasUI::Instance()->userLoginUI; };
    ASSERT_TRUE(Await([&] { return screen()->Visible(); }));
    Touch(screen()->gonggao_button);
    ASSERT_TRUE(Await([] { return HallScreens::Held<GameNoticeUI>().Active(); }));
    Touch(HallScreens::Held<GameNoticeUI>()->btn_close);
    Touch(screen()->clean_button);
    ASSERT_TRUE(Await([] { return HallScreens::Held<CleanUpUI>().Active(); }));
    Touch(HallScreens::Held<CleanUpUI>()->close_button);
    EXPECT_FALSE(HallScreens::Held<CleanUpUI>().Active());
}

TEST_F(StartTest, LeadsAnotherPlayerIntoTheSameHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto settings = [] { return HallScreens::Held<SettingUI>(); };
    constexpr int32_t to_customer_service = 4;
    Game::Instance()->SetState("GAME_STATE_MAIN_SETTING", {std::string(), to_customer_service});
    ASSERT_TRUE(Await([&] { return settings().Active(); }));
    EXPECT_TRUE(settings()->privacySection.Active()) << "a letter leads there";
    Touch(settings()->close_button);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN") && !settings().Active(); }));
    const MainUI& hall = *MainSceneCanvasUI::Instance()->mainUI;
    ASSERT_TRUE(Await([&] { return hall.Visible() && !hall.all_button_shield->Visible(); }));
    Touch(hall.setting_button);
    ASSERT_TRUE(Await([&] { return settings().Active(); }));
    EXPECT_TRUE(settings()->privacySection.Active()) << "once led there, he comes back to it";

    Touch(settings()->btn_quit_account);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_LOGO"); }));
    EXPECT_FALSE(Server::IsConnected()) << "his room would call whoever signs in next";
    EXPECT_EQ(Store<UserCurrentDBVO>().session_id, 0);
    EXPECT_EQ(SocketUtils::Token(), SocketUtils::no_token) << "the next connection would be his, too";
    EXPECT_TRUE(Await([] { return !MainSceneCanvasUI::Instance()->mainUI->Visible(); }));
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
    EXPECT_TRUE(Settle());
}

// Until the host is mended.
void CloseTheServers(test::HttpServer& http, const nlohmann::json& notice) {
    http.Spoil("config/publish", [](HttpReply& reply) {
        auto config = nlohmann::json::parse(reply.body);
        config["maintenance"] = "closed.json";
        reply.body = config.dump();
    });
    http.Serve("/closed.json", {.body = notice.dump()});
}

// Whatever has failed, the next try begins with how things are now.
TEST_F(StartTest, AfterAFailureHeHearsOfAMaintenance) {
    auto& http = Servers().Http();
    http.Spoil("hero_config", [](HttpReply& reply) { reply = {.status = 404}; });
    Start();
    ASSERT_NE(Play(), "");
    http.Mend();
    CloseTheServers(http, {{"title", "维护"}, {"content", "中午再来。"}});
    const LogoSceneCanvasUI& screens = *LogoSceneCanvasUI::Instance();
    Touch(screens.downloadErrorUI->btn_confirm);
    ASSERT_TRUE(Await([&] { return screens.declareUI.Active(); }));
    EXPECT_EQ(screens.declareUI->desc_text->Value(), "中午再来。");
    http.Mend();
    Touch(screens.declareUI->btn_close);
    EXPECT_TRUE(screens.logoProgressUI->Visible());
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// The host has new files since the client has read which there are.
TEST_F(StartTest, GoesOnWithTheFilesOfARelease) {
    auto& http = Servers().Http();
    http.Spoil("mainfest_config", [](HttpReply& reply) {
        auto list = nlohmann::json::parse(reply.body);
        for (auto& file : list["files"]) {
            if (file["path"].get<std::string>().ends_with("hero_config.bytes"))
                file["md5"] = "of an older one";
        }
        reply.body = list.dump();
    });
    Start();
    ASSERT_NE(Play(), "");
    http.Mend();
    Touch(LogoSceneCanvasUI::Instance()->downloadErrorUI->btn_confirm);
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

TEST_F(StartTest, FetchesANewClientWhenThisOneIsTooOld) {
    std::string shown;
    engine::NativeCalls::Shared().Define("AutoUpApkInstall", [&](std::string_view package) {
        shown = package;
        return std::string();
    });
    auto& http = Servers().Http();
    CloseTheServers(http, {{"title", "新版本"},
                           {"content", "请更新游戏。"},
                           {"is_fixed", true},
                           {"jump_type", 3},
                           {"jump_params", http.Url("/v2/client.deb")}});
    http.Serve("/v2/client.deb", {.body = "a new client"});
    Start();
    const LogoSceneCanvasUI& screens = *LogoSceneCanvasUI::Instance();
    const auto is_told = [&] { return screens.declareUI.Active(); };
    ASSERT_TRUE(Await(is_told));
    Touch(screens.declareUI->btn_close);
    ASSERT_TRUE(Await([&] { return !shown.empty(); }));
    EXPECT_EQ(engine::ReadTextFile(shown), "a new client");
    EXPECT_TRUE(is_told() && screens.declareUI->desc_text->Value().ends_with(shown));
    engine::NativeCalls::Shared().Define("AutoUpApkInstall", [](std::string_view) { return std::string(); });
}

TEST_F(StartTest, ALineThatBreaksOnceIsNoReasonToAskThePlayer) {
    std::atomic<int> on_their_way = 20;
    Servers().Http().Spoil(".bytes", [&](HttpReply& reply) {
        if (on_their_way-- > 0) reply.cut_after = 1;
    });
    Start();
    EXPECT_EQ(Play(), "");
    EXPECT_LE(on_their_way, 0);
    Servers().Http().Mend();
}

// The next game, if there is one, takes the answers that the last one has waited for.
TEST_F(StartTest, WhatComesAfterTheEndIsForNobody) {
    Servers().Http().Spoil("config/publish", [](HttpReply& reply) {
        auto config = nlohmann::json::parse(reply.body);
        config["logo_video"] = "missing.mp4";
        reply.body = config.dump();
    });
    Start();
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_CHECK_DOWNLOAD_VIDEO"); }));
    Game::Instance()->Object().DestroyNow();
    int told = 0;
    const engine::Callback<void(std::string, std::string)> count = [&](const std::string&,
                                                                       const std::string&) { ++told; };
    EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Listen(count);
    bool has_come = false;  // after the answer for which the game has waited
    tolvi::DownLoadManager::Instance().DownloadFiles(
        DEFINE::ContentUrl(DEFINE::LOGO_VIDEO.Get()), tolvi::DownLoadManager::Cache::Skip,
        [&](const std::string&, const tolvi::DownloadedData&) { has_come = true; });
    EXPECT_TRUE(Await([&] {
        tolvi::DownLoadManager::Instance().MainThreadUpdate();  // as another game would
        return has_come;
    }));
    EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Ignore(count);
    EXPECT_EQ(told, 0);
}

// What is wrong with the content host, and what the player is told.
struct Trouble {
    const char* name;
    const char* path;  // a part of it
    void (*spoil)(HttpReply& reply);
    const char* message;
};
void PrintTo(const Trouble& trouble, std::ostream* out) {
    *out << trouble.name;
}

void Missing(HttpReply& reply) {
    reply = {.status = 404};
}
void Cut(HttpReply& reply) {
    reply.cut_after = reply.body.size() / 2;
}
void Garbage(HttpReply& reply) {
    reply.body = "<html><body>Welcome to our hotel</body></html>";
}
void Slow(HttpReply& reply) {
    reply.piece = reply.body.size() / 4 + 1;
    reply.pause = std::chrono::milliseconds(20);
}

void Silent(HttpReply& reply) {
    reply.delay = std::chrono::hours(1);
}

constexpr const char* no_server = "无法连接服务器，请检查网络后重试";
constexpr const char* no_files = "游戏资源下载失败，请检查网络后重试";
constexpr const char* bad_files = "游戏资源读取失败，请重试";

const Trouble troubles[] = {
    {"ConfigurationMissing", "config/publish", Missing, no_server},
    {"ConfigurationCut", "config/publish", Cut, no_server},
    {"ConfigurationGarbage", "config/publish", Garbage, no_server},
    {"ManifestMissing", "mainfest_config", Missing, no_server},
    {"ManifestCut", "mainfest_config", Cut, no_server},
    {"ManifestGarbage", "mainfest_config", Garbage, no_server},
    {"PicturesMissing", "mainfest_image", Missing, bad_files},
    {"PicturesGarbage", "mainfest_image", Garbage, bad_files},
    {"TableMissing", "hero_config", Missing, no_files},
    {"TableCut", "hero_config", Cut, no_files},
    {"TableGarbage", "hero_config", Garbage, no_files},
    {"TextsMissing", "string_cn", Missing, no_files},
    {"TextsGarbage", "string_cn", Garbage, no_files},
    {"KeysGarbage", "string_map", Garbage, no_files},
    {"MapGarbage", "map/", Garbage, no_files},
    {"ConfigurationSilent", "config/publish", Silent, no_server},
    {"TableSilent", "hero_config", Silent, no_files},
    {"EverythingSlow", "", Slow, ""},
    {"EverythingMissing", "", Missing, no_server},
};

struct TroubledStartTest : ClientTest, testing::WithParamInterface<Trouble> {};

TEST_P(TroubledStartTest, TellsThePlayerAndGoesOnWhenMended) {
    // Only silence is waited for: on a busy machine an answer, too, can take a while.
    const int stall_timeout = tolvi::DownLoadManager::stall_timeout;
    if (GetParam().spoil == Silent) tolvi::DownLoadManager::stall_timeout = 3;
    Servers().Http().Spoil(GetParam().path, GetParam().spoil);
    Start();
    EXPECT_EQ(Play(), GetParam().message);
    Servers().Http().Mend();
    tolvi::DownLoadManager::stall_timeout = stall_timeout;
    if (IsThere("GAME_STATE_MAIN")) return;
    Touch(LogoSceneCanvasUI::Instance()->downloadErrorUI->btn_confirm);
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

INSTANTIATE_TEST_SUITE_P(, TroubledStartTest, testing::ValuesIn(troubles),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace game
