#include "app/assets/asset_bundle_handles.h"

#include <gmock/gmock.h>

#include "app/assets/bundle_cache.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using HttpReply = test::HttpServer::Reply;

struct AssetBundleHandles : testing::Test {
    AssetBundleHandles() { engine::SetPersistentFolder(folder / "own"); }

    void Finish(engine::Operation& handle) {
        runtime.Run([&] { return handle.Done() || runtime.Clock().real_total > 20; });
        ASSERT_TRUE(handle.Done());
    }
    // Of bundles that the device has.
    static std::vector<std::string> Files() {
        return engine::FolderExists(encryptedCachePath()) ? engine::ListFiles(encryptedCachePath())
                                                          : std::vector<std::string>();
    }

    const test::TemporaryFolder folder;
    engine::Runtime runtime;
};

TEST_F(AssetBundleHandles, OneFileForABundleWhateverNamesIt) {
    for (const char* name : {"ab_12.bundle", "http://host/a.b/ab_12.bundle", "C:\\aa\\ab_12.bundle"}) {
        EXPECT_EQ(GetEncryptedAssetLocalPath(name), folder / "own/enab/ab_120");
    }
    engine::WriteTextFile(GetEncryptedAssetLocalPath("a.bundle"), "12345");
    EXPECT_TRUE(HashAssetCache("a.bundle"));
    EXPECT_TRUE(HashAssetCache("a.bundle", 5));
    EXPECT_FALSE(HashAssetCache("a.bundle", 6));
}

TEST_F(AssetBundleHandles, OnlyWholeBundlesOfTheRightLengthArrive) {
    const HttpReply good{.body = "0123456789"};
    const struct Trouble {
        const char* what;
        HttpReply bad;
    } troubles[] = {
        {"refused", {.status = 503, .body = "0123456789"}},
        {"no answer", {.status = 0}},
        {"cut", {.body = good.body, .cut_after = 4}},
        {"too short", {.body = "01234"}},
        {"too long", {.body = "0123456789abc"}},
    };
    for (const Trouble& trouble : troubles) {
        for (const int failures : {3, 4}) {
            test::HttpServer server;
            server.ServeWith("/cdn/a b.bundle", [&, tries = 0](const auto&) mutable {
                return ++tries <= failures ? trouble.bad : good;
            });
            // Still on its way when the other one has failed for good.
            server.Serve("/cdn/slow.bundle", {.body = good.body, .delay = std::chrono::milliseconds(300)});
            engine::DeleteFolder(encryptedCachePath());
            const auto handle = std::make_shared<AssetBundleDownloadHandle>(
                server.Url("/cdn"), std::deque<AssetBundleVO>{{.name = "a b.bundle", .size = 10},
                                                              {.name = "slow.bundle", .size = 10}});
            handle->Start();
            Finish(*handle);
            EXPECT_EQ(handle->Succeeded(), failures == 3) << trouble.what;
            EXPECT_EQ(server.RequestsFor("/cdn/a b.bundle"), 4) << trouble.what;
            if (failures == 3) {
                EXPECT_EQ(handle->DownloadedBytes(), 20);
                EXPECT_THAT(Files(), ElementsAre("a b0", "slow0"));
            } else {
                EXPECT_FALSE(HashAssetCache("a b.bundle")) << trouble.what;
            }
        }
    }
}

TEST_F(AssetBundleHandles, CopiesOfShippedBundlesAreWholeOrNotThere) {
    std::vector<std::string> shipped;
    for (int i = 0; i < 12; ++i) {
        shipped.push_back(folder / ("package/b" + std::to_string(i) + ".bundle"));
        engine::WriteFile(shipped.back(), engine::Bytes(3'000'000, static_cast<uint8_t>(i)));
    }
    const auto handle = std::make_shared<AssetBundleUnzipHandle>(shipped);
    handle->Start();
    Finish(*handle);
    EXPECT_TRUE(handle->Succeeded());
    EXPECT_EQ(engine::ReadFile(GetEncryptedAssetLocalPath("b11.bundle")), engine::Bytes(3'000'000, 11));

    const auto again = std::make_shared<AssetBundleUnzipHandle>(shipped);
    again->Start();
    EXPECT_TRUE(again->Succeeded()) << "at once";
    EXPECT_EQ(again->Progress(), 1);

    engine::DeleteFolder(encryptedCachePath());
    engine::MakeFolder(folder / "package/unreadable.bundle");
    for (const char* bad : {"package/unreadable.bundle", "package/gone.bundle"}) {
        const auto failing = std::make_shared<AssetBundleUnzipHandle>(std::vector{folder / bad});
        failing->Start();
        Finish(*failing);
        EXPECT_FALSE(failing->Succeeded());
        EXPECT_THAT(Files(), IsEmpty()) << bad;
    }
}

}  // namespace
}  // namespace game
