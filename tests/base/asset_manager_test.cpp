#include "base/asset_manager.h"

#include <gmock/gmock.h>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/http.h"
#include "tests/base/storage/storage_fixture.h"

namespace tolvi {
namespace {

using testing::ElementsAre;
using FILE_TYPE = AssetManager::FILE_TYPE;

struct AssetManagerThreads : StorageFixture {
    AssetManagerThreads() {
        assets.Init(server.Url("/assets/"), "bundles/");
        engine::DeleteFolder(engine::PersistentFolder() + "/kept");
    }

    void Wait() {
        EXPECT_TRUE(PumpUntil([&] {
            engine::MainThread::Pump();
            return assets.IsIdle();
        }));
    }
    AssetManager::CallBack Write() {
        return [this](const std::any& asset) {
            const auto* file = std::any_cast<engine::Bytes>(&asset);
            story.push_back(file ? std::string(engine::AsText(*file)) : "none");
        };
    }

    AssetManager& assets = AssetManager::Instance();
    std::vector<std::string> story;
};

TEST_F(AssetManagerThreads, SharesLoadsAndKeepsRelativeFiles) {
    server.Serve("/assets/kept/a.txt", {.body = "text"});
    for (int i = 0; i < 2; ++i) assets.Load("kept/a.txt", Write());
    EXPECT_TRUE(story.empty());
    Wait();
    server.SetDown(true);
    assets.Load("kept/a.txt", Write());
    Wait();
    EXPECT_THAT(story, ElementsAre("text", "text", "text"));
    EXPECT_EQ(server.RequestsFor("/assets/kept/a.txt"), 1);
    EXPECT_THROW(assets.Load("../a.txt", Write()), engine::Error);
}

TEST_F(AssetManagerThreads, GivesTheWholeReply) {
    server.Serve("/file", {.body = "text", .headers = {{"Version", "7"}}});
    server.Serve("/assets/kept/a.txt", {.body = "kept"});
    const auto write = [&](const std::any& asset) {
        const auto& reply = std::any_cast<const engine::HttpReply&>(asset);
        const auto version = reply.headers.find("version");
        story.push_back(engine::Concat(reply.status, ' ', engine::AsText(reply.body), ' ',
                                       version == reply.headers.end() ? "" : version->second));
    };
    assets.LoadWWW(server.Url("/file"), write);
    ASSERT_EQ(assets.GetLoadProcessor().size(), 1u);
    EXPECT_EQ(assets.GetLoadProcessor()[0].url, server.Url("/file"));
    Wait();
    EXPECT_TRUE(assets.GetLoadProcessor().empty());
    // From the server, then from the device.
    for (int i = 0; i < 2; ++i) {
        assets.LoadWWW("kept/a.txt", write);
        Wait();
    }
    EXPECT_THAT(story, ElementsAre("200 text 7", "200 kept ", "200 kept "));
}

TEST_F(AssetManagerThreads, KeepsBundlesInAFolderOfTheirOwn) {
    server.Serve("/assets/bundles/kept.assetbundle", {.body = "bundle"});
    std::string path;
    assets.LoadAssetBundle("kept.assetbundle",
                           [&](const std::any& bundle) { path = std::any_cast<const std::string&>(bundle); });
    assets.LoadAssetBundleAutoRelease("kept.assetbundle", Write());
    Wait();
    EXPECT_EQ(path, engine::PersistentFolder() + "/bundles/kept.assetbundle");
    EXPECT_TRUE(engine::FileExists(path));
    EXPECT_THAT(story, ElementsAre("none"));

    for (const char* text : {"old", "new"}) {
        server.Serve("/elsewhere.assetbundle", {.body = text});
        assets.LoadAssetBundle(server.Url("/elsewhere.assetbundle"), [&](const std::any& bundle) {
            path = std::any_cast<const std::string&>(bundle);
        });
        Wait();
        const auto file = engine::ReadFile(path);
        ASSERT_TRUE(file);
        EXPECT_EQ(engine::AsText(*file), text);
    }
}

TEST_F(AssetManagerThreads, TriesSixTimesAndThenRaisesAnEvent) {
    int errors = 0;
    const engine::Callback<void()> count = [&] { ++errors; };
    EVENT_NETWORK_ERROR.Listen(count);
    assets.Load(server.Url("/missing"), Write());
    Wait();
    EVENT_NETWORK_ERROR.Ignore(count);
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(server.RequestsFor("/missing"), 6);
    EXPECT_TRUE(story.empty());
}

TEST_F(AssetManagerThreads, BrokenPicturesAreFetchedAgain) {
    server.Serve("/assets/kept/p.png", {.body = "broken"});
    assets.SetMaker(FILE_TYPE::IMAGE, [](const engine::Bytes& file) -> std::any {
        return engine::AsText(file) == "broken" ? std::any() : file;
    });
    assets.Load("kept/p.png", Write());
    Wait();
    server.Serve("/assets/kept/p.png", {.body = "picture"});
    assets.Load("kept/p.png", Write());
    Wait();
    EXPECT_THAT(story, ElementsAre("none", "picture"));
}

}  // namespace
}  // namespace tolvi
