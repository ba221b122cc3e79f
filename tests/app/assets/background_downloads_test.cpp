#include <gmock/gmock.h>

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/assets/asset_bundles.h"
#include "app/assets/download_events.h"
#include "base/storage/download_manager.h"
#include "config/constants/host_settings.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/http_server.h"
#include "tests/support/table_file.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

struct BackgroundDownloadsTest : ScreenTest {
    BackgroundDownloadsTest() { HostSettings::Set({.content_host = server.Url("/")}); }
    ~BackgroundDownloadsTest() override {
        downloads.Clear();
        Publish({});
        HostSettings::Set({});
    }

    void Publish(const std::vector<std::string>& pictures, int64_t size = 10) {
        ImageMainfestVO list;
        for (const std::string& name : pictures) {
            ImageFileVO& file = list.files.Add(name);
            file.path = name;
            file.file_size = size;
        }
        server.Serve("/pictures", {.body = std::string(engine::AsText(FileOf(list)))});
        bool is_loaded = false;
        ImageMainfestConfigManager::Instance().LoadBytesDataFromURL(
            server.Url("/pictures"), [&](bool success, const std::string&) { is_loaded = success; });
        EXPECT_TRUE(Await([&] {
            tolvi::DownLoadManager::Instance().MainThreadUpdate();
            return is_loaded;
        }));
    }
    template <class Done>
    bool DownloadUntil(Done done) {
        return Await([&] {
            tolvi::DownLoadManager::Instance().MainThreadUpdate();
            downloads.Update(true);
            return done();
        });
    }

    test::HttpServer server;
    AssetBundleDownloadDataManager& downloads = AssetBundleDownloadDataManager::Instance();
};

// Those that have come still count, and the screens are told when it goes on.
TEST_F(BackgroundDownloadsTest, PicturesGoOnAfterABreak) {
    std::atomic<bool> is_cut = true;
    std::vector<std::string> pictures;
    for (int number = 0; number < 12; ++number) {
        const std::string name = "p" + std::to_string(number);
        pictures.push_back(name);
        server.ServeWith("/brenkvale/publish_art_image_resource/" + DEFINE::BRANCE_NAME.Get() + "/" + name,
                         [&is_cut, fails = number % 2 == 0](const auto&) -> test::HttpServer::Reply {
                             return {.status = fails && is_cut ? 503 : 200, .body = "0123456789"};
                         });
    }
    Publish(pictures);
    std::vector<bool> runs;
    Hear(EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE,
         Callback<void()>([&] { runs.push_back(!downloads.GetIsDownloadStop()); }));

    downloads.Init();
    ASSERT_TRUE(DownloadUntil([&] { return runs.size() == 2; }));
    EXPECT_TRUE(downloads.IsNeedDownloadFiles());
    EXPECT_FLOAT_EQ(downloads.DownloadProgress(), 0.5f);

    is_cut = false;
    runtime.Frame(10);
    ASSERT_TRUE(DownloadUntil([&] {
        EXPECT_GE(downloads.DownloadProgress(), 0.5f);
        return !downloads.IsNeedDownloadFiles();
    }));
    EXPECT_FLOAT_EQ(downloads.DownloadProgress(), 1);
    EXPECT_THAT(runs, testing::ElementsAre(true, false, true, false));
}

TEST_F(BackgroundDownloadsTest, GivesUpAPictureThatTheHostLacks) {
    std::atomic<int> asked = 0;
    const std::string folder = "/brenkvale/publish_art_image_resource/" + DEFINE::BRANCE_NAME.Get() + "/";
    server.ServeWith(folder + "there", [](const auto&) -> test::HttpServer::Reply {
        return {.status = 200, .body = "0123456789"};
    });
    server.ServeWith(folder + "gone", [&](const auto&) -> test::HttpServer::Reply {
        ++asked;
        return {.status = 404, .body = ""};
    });
    Publish({"there", "gone"});
    downloads.Init();
    EXPECT_TRUE(DownloadUntil([&] { return asked > 0 && !downloads.IsNeedDownloadFiles(); }))
        << "the hall shows its button for downloads for ever";
    runtime.Frame(400);  // longer than any pause
    downloads.Update(true);
    EXPECT_TRUE(downloads.GetIsDownloadStop());
    EXPECT_EQ(asked, 1);
}

TEST_F(BackgroundDownloadsTest, AfterAPackThatCannotBeHadTheOthersWait) {
    const std::string version = DEFINE::CURRENT_AB_VERSION.Get();
    DEFINE::CURRENT_AB_VERSION = "7";
    const std::string folder = "/brenkvale/vorel_assets/7/Android/";
    const auto publish = [&](const std::string& bundles) {
        server.Serve(folder + "catalogue.json", {.body = R"({"bundles": [)" + bundles + "]}"});
        bool is_there = false;
        AssetBundles::Instance().CheckForUpdates([&](AssetBundles::News) { is_there = true; });
        EXPECT_TRUE(DownloadUntil([&] { return is_there; }));
        AssetBundles::Instance().Update();
    };
    publish(
        R"({"name": "a.bundle", "size": 10, "assets": ["a"]}, {"name": "b.bundle", "size": 10, "assets": ["b"]})");
    LoadingConfigVO table;
    for (const char* name : {"a", "b"}) {
        DownloadExpandVO& pack = table.download.Add();
        pack.label = name;
        pack.assets = {name};
    }
    ASSERT_TRUE(ReplaceTable<LoadingConfigManager>(table));
    server.Serve(folder + "a.bundle", {.status = 503});
    bool has_failed = false;
    Hear(EVENT_DEFINE::DOWNLOAD_BUNDLE_FINISH,
         Callback<void(std::string, bool)>(
             [&](const std::string&, bool has_come) { has_failed |= !has_come; }));

    downloads.Init();
    ASSERT_TRUE(DownloadUntil([&] { return has_failed; }));
    runtime.Frame(4000);
    downloads.Update(true);
    EXPECT_TRUE(downloads.GetIsDownloadStop());
    EXPECT_THAT(downloads.GetDownloadList(), testing::ElementsAre("a", "b"));
    downloads.Update(false);  // a battle
    downloads.Update(true);
    EXPECT_TRUE(downloads.GetIsDownloading("a"));
    EXPECT_EQ(server.RequestsFor(folder + "b.bundle"), 0);

    downloads.Clear();
    publish("");
    DEFINE::CURRENT_AB_VERSION = version;
}

// Whatever is fetched then is fetched for nothing, again and again.
TEST_F(BackgroundDownloadsTest, AFullDiskPausesThem) {
    std::atomic<int> asked = 0;
    server.ServeWith("/brenkvale/publish_art_image_resource/" + DEFINE::BRANCE_NAME.Get() + "/large",
                     [&](const auto&) -> test::HttpServer::Reply {
                         ++asked;
                         return {.body = "0123456789"};
                     });
    Publish({"large"}, int64_t{1} << 60);
    downloads.Init();
    ASSERT_TRUE(DownloadUntil([&] { return downloads.GetPauseDownload(); }));
    EXPECT_TRUE(downloads.TakeLackOfSpace());
    EXPECT_FALSE(downloads.TakeLackOfSpace()) << "told once";
    EXPECT_TRUE(downloads.IsNeedDownloadFiles());
    EXPECT_EQ(asked, 0);
    downloads.SetPauseDownload(false);  // he thinks that he has cleaned up
    EXPECT_TRUE(DownloadUntil([&] { return downloads.GetPauseDownload(); }));
    EXPECT_TRUE(downloads.TakeLackOfSpace());
}

}  // namespace
}  // namespace game
