#include "app/scripts/yvk_bridge_manager.h"

#include <gmock/gmock.h>

#include "tests/app/scripts/test_scripts.h"
#include "tests/base/storage/storage_fixture.h"

namespace game {
namespace {

using testing::ElementsAre;

struct YVKBridgeManagerTest : tolvi::StorageFixture {
    ~YVKBridgeManagerTest() override {
        bridge.Dispose();
        bridge.interpreter = {};
    }

    // As the start of the client does. Answers how many files have come.
    int Download(std::string code) {
        server.Serve("/yvk_code.bytes", {.body = std::move(code)});
        server.Serve("/1", {.body = TestScripts::Signature()});
        server.Serve("/2", {.body = "gifts"});
        int asked = 4, came = 0;
        const auto loaded = [&](bool success, const std::string&) {
            --asked;
            came += success;
        };
        bridge.LoadHotFixCodeFormURL(server.Url("/yvk_code.bytes"), loaded);
        bridge.LoadDataFromURL({{.path = "activity/yvk_code.sig", .url = server.Url("/1")},
                                {.path = "activity/gift.bytes", .url = server.Url("/2")},
                                {.path = "activity/lost.bytes", .url = server.Url("/3")}},
                               loaded);
        EXPECT_TRUE(PumpUntil([&] { return asked == 0; }));
        return came;
    }
    std::vector<std::string> Start() {
        tolvi::DownLoadManager::Instance().ClearAllDownloadCache();
        TestScripts::calls.clear();
        bridge.interpreter = {[](engine::ByteView) { return std::make_unique<TestScripts>(); },
                              TestScripts::publisher};
        bridge.Init();
        return TestScripts::calls;
    }

    YVKBridgeManager& bridge = YVKBridgeManager::Instance();
};

TEST_F(YVKBridgeManagerTest, OnlyWhatItsPublisherHasSignedRuns) {
    EXPECT_EQ(Download("something else"), 3);
    EXPECT_TRUE(Start().empty());
    EXPECT_FALSE(bridge.is_init());
    EXPECT_EQ(Download(TestScripts::code), 3);
    EXPECT_THAT(Start(),
                ElementsAre("YVKGameBridge.ResetYVKInfo", "YVKGameBridge.LoadConfig gift.bytes bytes:5",
                            "YVKLauncherBridge.Start"));
    EXPECT_THAT(Start(), ElementsAre("YVKGameBridge.ResetYVKInfo"));  // for the next player
}

TEST_F(YVKBridgeManagerTest, CallsReachTheScriptsWhileThereAreAny) {
    const auto use = [&] {
        tolvi::ByteBuf message(16);
        message.WriteByte(1);
        message.WriteByte(2);
        message.ReadByte();
        bridge.OpenModStory(12);
        bridge.GoToAnywhere(52);
        bridge.OpenDispatchUI(812, "晨星");
        bridge.BytesToMessage(message, 40001, 99);
        return std::vector<bool>{bridge.IsCanShowInvitation(), bridge.GetTypeTimes(3), bridge.IsBuyResCard()};
    };
    TestScripts::calls.clear();
    EXPECT_THAT(use(), ElementsAre(true, false, false));
    Download(TestScripts::code);
    Start();
    TestScripts::calls.clear();
    EXPECT_THAT(use(), ElementsAre(true, true, true));
    bridge.Dispose();
    use();
    EXPECT_THAT(TestScripts::calls,
                ElementsAre("YVKGameBridge.OpenModStory 12", "GoToAnywhere.Go 52",
                            "YVKGameBridge.OpenDispatchUI 812 晨星", "YVKGameBridge.OnMessage bytes:1 40001",
                            "YVKGameBridge.IsCanShowInvitation",
                            "YVKGameBridge.GetVipCardDoubleDiamondTimes 3", "YVKGameBridge.IsBuyResCard"));
}

}  // namespace
}  // namespace game
