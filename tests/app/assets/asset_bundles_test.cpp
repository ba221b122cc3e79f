#include "app/assets/asset_bundles.h"

#include <gmock/gmock.h>

#include "app/assets/bundle_cache.h"
#include "base/storage/download_manager.h"
#include "config/constants/define.h"
#include "config/constants/host_settings.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;
using News = AssetBundles::News;

struct AssetCatalogueUntrusted : testing::Test {
    AssetCatalogueUntrusted() {
        engine::SetPersistentFolder(folder.Path());
        HostSettings::Set({.content_host = server.Url("/")});
        DEFINE::CURRENT_AB_VERSION = "7";
        bundles.Initialise();
    }
    ~AssetCatalogueUntrusted() override { HostSettings::Set({}); }

    News Check(const std::string& document) {
        server.Serve("/brenkvale/vorel_assets/7/Android/catalogue.json", {.body = document});
        std::optional<News> answer;
        bundles.CheckForUpdates([&](News news) { answer = news; });
        runtime.Run([&] {
            tolvi::DownLoadManager::Instance().MainThreadUpdate();
            return answer.has_value();
        });
        return *answer;
    }
    std::vector<std::string> Missing(const std::vector<std::string>& keys, int64_t size) const {
        std::deque<AssetBundleVO> missing;
        EXPECT_EQ(bundles.GetNeedDownLoadAssetBundle(keys, missing), size);
        std::vector<std::string> names;
        for (const AssetBundleVO& bundle : missing) names.push_back(bundle.name);
        return names;
    }

    const test::TemporaryFolder folder;
    engine::Runtime runtime;
    test::HttpServer server;
    AssetBundles& bundles = AssetBundles::Instance();
};

TEST_F(AssetCatalogueUntrusted, TellsWhichBundlesAreMissing) {
    EXPECT_EQ(Check(R"({"bundles": []})"), News::None);
    EXPECT_EQ(Check(R"({"bundles": [
        {"name": "hall.bundle", "size": 10, "assets": ["hall/sky", "hall/pet"], "dependencies": ["common.bundle"]},
        {"name": "common.bundle", "size": 20, "assets": ["frame"], "dependencies": ["hall.bundle", "unknown"]},
        {"name": "shop.bundle", "size": 40, "assets": ["shop/sky"]}]})"),
              News::Some);
    EXPECT_THAT(Missing({"hall/sky"}, 0), IsEmpty()) << "before the update";
    bundles.Update();
    EXPECT_THAT(Missing({"hall/sky", "hall/pet", "nowhere"}, 30),
                ElementsAre("hall.bundle", "common.bundle"));
    EXPECT_THAT(bundles.GetAllAssetBundle({"frame"}), ElementsAre(Key("common0"), Key("hall0")));

    engine::WriteTextFile(GetEncryptedAssetLocalPath("hall.bundle"), "0123456789");
    engine::WriteTextFile(GetEncryptedAssetLocalPath("common.bundle"), "a byte is missing: ");
    EXPECT_THAT(Missing({"hall/sky"}, 20), ElementsAre("common.bundle"));
    bundles.Initialise();  // at the next start
    EXPECT_THAT(Missing({"frame", "shop/sky"}, 60), ElementsAre("common.bundle", "shop.bundle"));
}

TEST_F(AssetCatalogueUntrusted, BadOnesChangeNothing) {
    Check(R"({"bundles": [{"name": "a.bundle", "size": 10, "assets": ["a"]}]})");
    bundles.Update();
    const std::string cut = R"({"bundles": [{"name": "b.bundle", "size": 10, "ass)";
    const std::string deep(100'000, '[');
    for (
        const std::string& document :
        {std::string(), cut, deep, std::string(R"({"bundles": 3})"),
         std::string(R"({"bundles": [{"name": "b.bundle", "size": -1, "assets": ["b"]}]})"),
         std::string(
             R"({"bundles": [{"name": "b\u0000/c.bundle", "size": 1}, {"name": "b\u0000.bundle", "size": 1}]})")}) {
        EXPECT_EQ(Check(document), News::Unknown) << document.substr(0, 100);
        EXPECT_THAT(Missing({"a", "b"}, 10), ElementsAre("a.bundle"));
    }
}

}  // namespace
}  // namespace game
