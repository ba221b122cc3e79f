#include "app/scripts/yvk_bridge_manager.h"

#include <gmock/gmock.h>

#include "tests/base/storage/storage_fixture.h"

namespace game {
namespace {

using testing::ElementsAre;

// Answers yes, and writes down what it is asked.
struct TestScripts final : ScriptLayer {
    std::any Invoke(std::string_view type, std::string_view method,
                    const std::vector<std::any>& arguments) override {
        std::string call(type.substr(type.rfind('.') + 1));
        call += '.';
        call += method;
        for (const std::any& argument : arguments) {
            if (const auto* number = std::any_cast<int32_t>(&argument)) call += ' ' + std::to_string(*number);
            if (const auto* text = std::any_cast<std::string>(&argument)) call += ' ' + *text;
            if (const auto* bytes = std::any_cast<engine::Bytes>(&argument))
                call += " bytes:" + std::to_string(bytes->size());
        }
        calls.push_back(call);
        return true;
    }
    static inline std::vector<std::string> calls;
};

// A script of one byte, signed by the owner of this key.
constexpr std::string_view script = "\x72";
constexpr const char* publisher = "3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c";
constexpr uint8_t signature[] = {0x92, 0xa0, 0x09, 0xa9, 0xf0, 0xd4, 0xca, 0xb8, 0x72, 0x0e, 0x82, 0x0b, 0x5f,
                                 0x64, 0x25, 0x40, 0xa2, 0xb2, 0x7b, 0x54, 0x16, 0x50, 0x3f, 0x8f, 0xb3, 0x76,
                                 0x22, 0x23, 0xeb, 0xdb, 0x69, 0xda, 0x08, 0x5a, 0xc1, 0xe4, 0x3e, 0x15, 0x99,
                                 0x6e, 0x45, 0x8f, 0x36, 0x13, 0xd0, 0xf1, 0x1d, 0x8c, 0x38, 0x7b, 0x2e, 0xae,
                                 0xb4, 0x30, 0x2a, 0xee, 0xb0, 0x0d, 0x29, 0x16, 0x12, 0xbb, 0x0c, 0x00};

struct YVKBridgeManagerTest : tolvi::StorageFixture {
    ~YVKBridgeManagerTest() override {
        bridge.Dispose();
        bridge.interpreter = {};
    }

    // As the start of the client does. Answers how many files have come.
    int Download(std::string code) {
        server.Serve("/yvk_code.bytes", {.body = std::move(code)});
        server.Serve("/1", {.body = std::string(std::begin(signature), std::end(signature))});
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
        bridge.interpreter = {[](engine::ByteView) { return std::make_unique<TestScripts>(); }, publisher};
        bridge.Init();
        return TestScripts::calls;
    }

    YVKBridgeManager& bridge = YVKBridgeManager::Instance();
};

TEST_F(YVKBridgeManagerTest, OnlyWhatItsPublisherHasSignedRuns) {
    EXPECT_EQ(Download("something else"), 3);
    EXPECT_TRUE(Start().empty());
    EXPECT_FALSE(bridge.is_init());
    EXPECT_EQ(Download(std::string(script)), 3);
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
    Download(std::string(script));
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
