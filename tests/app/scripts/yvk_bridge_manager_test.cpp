#include "app/scripts/yvk_bridge_manager.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/io/preferences.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/base/storage/storage_fixture.h"

namespace game {
namespace {

using testing::ElementsAre;

struct YVKBridgeManagerTest : tolvi::StorageFixture {
    YVKBridgeManagerTest() {
        Forget();
        bridge.interpreter = TestScripts::Interpreter();
    }
    ~YVKBridgeManagerTest() override {
        Forget();
        bridge.interpreter = usual;
    }
    void Forget() {
        bridge.Dispose();
        bridge.UseFiles({}, {});
        engine::Preferences::Shared().Delete("yvk_code_version");
        TestScripts::fails.clear();
        TestScripts::calls.clear();
    }

    // As the start of the client does. Answers how many files have come.
    int Download(const std::string& list) {
        server.Serve("/yvk_code.bytes", {.body = TestScripts::code});
        server.Serve("/1", {.body = list});
        server.Serve("/2", {.body = "gifts"});
        server.Serve("/3", {.body = "a stranger"});
        int asked = 6, came = 0;
        const auto loaded = [&](bool success, const std::string&) {
            --asked;
            came += success;
        };
        bridge.LoadHotFixCodeFormURL(server.Url("/yvk_code.bytes"), loaded);
        bridge.LoadDataFromURL({{.path = "activity/yvk_code.sig", .url = server.Url("/1")},
                                {.path = "activity/gift.bytes", .url = server.Url("/2")},
                                {.path = "activity/other.bytes", .url = server.Url("/3")},
                                {.path = "activity/yvk_code.bytes", .url = server.Url("/3")},
                                {.path = "activity/lost.bytes", .url = server.Url("/4")}},
                               loaded);
        EXPECT_TRUE(PumpUntil([&] { return asked == 0; }));
        tolvi::DownLoadManager::Instance().ClearAllDownloadCache();
        return came;
    }
    std::vector<std::string> Start() {
        TestScripts::calls.clear();
        bridge.Init();
        return TestScripts::calls;
    }
    static std::string List(int32_t version = 1) {
        return TestScripts::Sign({{"yvk_code.bytes", TestScripts::code}, {"gift.bytes", "gifts"}}, version);
    }

    YVKBridgeManager& bridge = YVKBridgeManager::Instance();
    const YVKBridgeManager::Interpreter usual = bridge.interpreter;
};

TEST_F(YVKBridgeManagerTest, WhatIsListedStartsInOrder) {
    EXPECT_EQ(Download(List()), 5);
    EXPECT_THAT(Start(),
                ElementsAre("YVKGameBridge.ResetYVKInfo", "YVKGameBridge.LoadConfig gift.bytes bytes:5",
                            "YVKLauncherBridge.Start"));
    EXPECT_THAT(Start(), ElementsAre("YVKGameBridge.ResetYVKInfo"));  // for the next player
    EXPECT_TRUE(bridge.FileOfScripts("gift.bytes"));
    EXPECT_FALSE(bridge.FileOfScripts("other.bytes")) << "nobody has signed it";
}

TEST_F(YVKBridgeManagerTest, OnlyWhatItsPublisherHasSignedRuns) {
    std::string other_version = List(1);
    other_version.replace(other_version.find("version 1"), 9, "version 2");
    const std::string cases[] = {
        "",
        "no list",
        other_version,
        List().substr(0, 200),
        TestScripts::Sign({{"yvk_code.bytes", "other code"}}),
        TestScripts::Sign({{"yvk_code.bytes", TestScripts::code}, {"gift.bytes", "other gifts"}}),
        TestScripts::Sign({{"yvk_code.bytes", TestScripts::code}, {"lost.bytes", "lost"}}),
        TestScripts::Sign({{"gift.bytes", "gifts"}}),
    };
    const engine::LogCapture log;
    for (const std::string& list : cases) {
        SCOPED_TRACE(list);
        Download(list);
        EXPECT_TRUE(Start().empty());
        EXPECT_FALSE(bridge.is_init());
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "scripts"), static_cast<int>(std::size(cases)));
}

TEST_F(YVKBridgeManagerTest, OlderScriptsNeverComeBack) {
    for (const auto& [version, runs] : {std::pair(3, true), {2, false}, {3, true}, {4, true}, {3, false}}) {
        SCOPED_TRACE(version);
        bridge.Dispose();
        Download(List(version));
        Start();
        EXPECT_EQ(bridge.is_init(), runs);
    }
}

TEST_F(YVKBridgeManagerTest, ScriptsThatFailToStartEnd) {
    for (const char* method : {"ResetYVKInfo", "LoadConfig", "Start"}) {
        TestScripts::fails = method;
        Download(List());
        Start();
        EXPECT_FALSE(bridge.is_init()) << method;
    }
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
    EXPECT_THAT(use(), ElementsAre(true, false, false));
    Download(List());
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
