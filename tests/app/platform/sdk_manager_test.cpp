/*
 * Checks what the game learns from the device and tells it: which id stands for the device, when
 * its facts are known, how versions compare, and what goes out through native calls and analytics.
 * Handlers defined in engine::NativeCalls::Shared() play the native side. They are shared, as are
 * Device() and the static fields of DeviceInfo, so the tests put back what they change. Facts and
 * analytics answers are looked for after MainThread::Pump().
 */
#include "app/platform/sdk_manager.h"

#include "app/platform/analytics.h"
#include "app/platform/device_info.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/core/main_thread.h"
#include "engine/io/device.h"
#include "engine/io/native_calls.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

struct SDKManagerTest : StoreTest {
    SDKManagerTest() {
        engine::MainThread::Claim();
        DeviceInfo::OAID.clear();
    }
    ~SDKManagerTest() override {
        // The handler outlives the test in the shared table, so an empty answer takes its place.
        engine::NativeCalls::Shared().Define("getDeviceId_Android", [](auto) { return ""; });
    }

    static void NativeId(const std::string& id) {
        // The id is captured by copy, because the handler is called long after the argument is
        // gone.
        engine::NativeCalls::Shared().Define("getDeviceId_Android", [id](auto) { return id; });
    }
};

TEST_F(SDKManagerTest, ADeviceKeepsItsId) {
    // The answer "-" counts as no id, so one is made up: 36 characters, the length of a UUID with
    // its hyphens, and device type 3.
    NativeId("-");
    const std::string uuid = SDKManager::GetDeviceId_Game();
    EXPECT_EQ(uuid.size(), 36u);
    EXPECT_EQ(SDKManager::GetUUID(), uuid);
    EXPECT_EQ(SDKManager::GetDeviceType(), 3);
    // What is learned later counts for others only.
    DeviceInfo::OAID = "oaid-1";
    EXPECT_EQ(SDKManager::GetDeviceId_Game(), uuid);
    EXPECT_EQ(SDKManager::GetDeviceIdInfo(), "oaid-1");

    // An id that is none is replaced.
    DeviceInfo::OAID.clear();
    NativeId("device-7");
    // Both stored values are thrown away and the native id is taken, which makes the device type 2
    // and no longer 3.
    for (const char* bad : {"windows", "12000034"}) {
        engine::Preferences::Shared().SetText("GetDeviceId_Game_Key", bad);
        EXPECT_EQ(SDKManager::GetDeviceId_Game(), "device-7");
        EXPECT_EQ(SDKManager::GetDeviceType(), 2);
    }
}

TEST_F(SDKManagerTest, TheDeviceTellsItsFactsLater) {
    DeviceInfo::DeviceAndroidVersion.clear();
    // An empty version reads as 9, and so does "8.1" below: 9 is the least that these cases get.
    EXPECT_EQ(DeviceInfo::AndroidVersion(), 9);
    SDKManager::SDKInit();
    // SDKInit alone leaves the facts unset. They arrive with the pump that follows.
    EXPECT_EQ(DeviceInfo::DeviceAndroidVersion, "");
    engine::MainThread::Pump();
    EXPECT_EQ(DeviceInfo::AndroidVersion(), 12);
    EXPECT_FALSE(DeviceInfo::DeviceBrand.empty());
    DeviceInfo::DeviceAndroidVersion = "8.1";
    EXPECT_EQ(DeviceInfo::AndroidVersion(), 9);
}

TEST_F(SDKManagerTest, ComparesVersions) {
    // Parts are compared as numbers: "10.2" is enough for "9.9", though as text it would sort
    // before it. An empty version is not enough for "12".
    constexpr struct {
        const char *current, *needed;
        bool is_enough;
    } rows[] = {{"12", "12", true},    {"12.1", "12.0", true},  {"12.0", "12", false},
                {"10.2", "9.9", true}, {"11.9", "12.0", false}, {"", "12", false}};
    for (const auto& row : rows) {
        EXPECT_EQ(SDKManager::versionCompare(row.current, row.needed), row.is_enough) << row.current;
    }
    const std::string system = std::exchange(engine::Device().operating_system, "Mac OS X 10.15");
    EXPECT_EQ(DeviceInfo::GetOperatingSystem(), "10");
    EXPECT_TRUE(SDKManager::IsSupportOsVersion("10.14"));
    engine::Device().operating_system = "x64 Windows 11";
    EXPECT_EQ(DeviceInfo::GetOperatingSystem(), "11");
    // A system without a number in its name counts as "0", which is less than the 10.14 asked for
    // below.
    engine::Device().operating_system = "unknown";
    EXPECT_EQ(DeviceInfo::GetOperatingSystem(), "0");
    EXPECT_FALSE(SDKManager::IsSupportOsVersion("10.14"));
    engine::Device().operating_system = system;
}

TEST_F(SDKManagerTest, TellsTheNativeSide) {
    std::vector<std::string> told;
    engine::NativeCalls& native = engine::NativeCalls::Shared();
    for (const std::string operation : {"onEventObject", "setAlias", "gravityTrackRegister"}) {
        native.Define(operation, [&told, operation](std::string_view text) {
            told.push_back(operation + " " + std::string(text));
            return "";
        });
    }
    SDKManager::OnEventObject("eventID_6", "{\"login_type\":3}");
    SDKManager::SetAlias();
    // Without a session id the second SetAlias says nothing, so only one setAlias is expected in
    // told. The second OnRegister is silent as well.
    Store<UserCurrentDBVO>().session_id = 0;
    SDKManager::SetAlias();
    SDKManager::OnRegister("phone");
    SDKManager::OnRegister("phone");
    EXPECT_EQ(told, (std::vector<std::string>{"onEventObject eventID_6~{\"login_type\":3}",
                                              "setAlias publish_812~account_id", "gravityTrackRegister "}));
    // The handlers hold a reference to told, so they have to be replaced before it goes out of
    // scope.
    for (const char* operation : {"onEventObject", "setAlias", "gravityTrackRegister"})
        native.Define(operation, [](auto) { return ""; });

    const test::TemporaryFolder packaged;
    engine::SetPackagedFolder(packaged.Path());
    // A folder that doesn't exist yet gives an empty list and no failure.
    EXPECT_TRUE(SDKManager::GetAllAssetsByPath("bundles").empty());
    for (const char* name : {"a.zip", "b.zip"}) engine::WriteTextFile(packaged / "bundles/" + name, "");
    EXPECT_EQ(SDKManager::GetAllAssetsByPath("bundles"), (std::vector<std::string>{"a.zip", "b.zip"}));
}

TEST_F(SDKManagerTest, StartsItsAnalyticsOnceAtATime) {
    engine::NativeCalls& native = engine::NativeCalls::Shared();
    int starts = 0;
    std::string paid;
    native.Define("gravityInitialize", [&](auto) { return ++starts, ""; });
    native.Define("gravityTrackPay", [&](auto event) { return paid = event, ""; });
    const auto answer = [&](const char* method) {
        native.Answer("GravityEngine", method, "");
        engine::MainThread::Pump();
    };
    GravityEngineScriptSDK& analytics = GravityEngineScriptSDK::Instance();
    // The analytics object outlives single tests. A failure reported first leaves it ready to
    // start, whatever happened before.
    answer("onFailed");
    analytics.TrackRegister();
    analytics.TrackPayEvent(R"({"price":0.29,"orderId":"o1"})");
    // TrackRegister has started it, and the payment that follows while the answer is still open
    // starts nothing more.
    EXPECT_EQ(starts, 1);
    // The price goes out in hundredths: 0.29 becomes 29. As a double, 0.29 * 100 lies just below
    // 29, so cutting off the fraction would give 28.
    EXPECT_NE(paid.find("\"amount\":29,"), std::string::npos) << paid;
    // After a failure the next call starts it again, the second start. After a success the last
    // TrackRegister adds none, so the count stays at 2.
    answer("onFailed");
    analytics.TrackRegister();
    answer("onSuccess");
    analytics.TrackRegister();
    EXPECT_EQ(starts, 2);
    for (const char* operation : {"gravityInitialize", "gravityTrackPay"})
        native.Define(operation, [](auto) { return ""; });
}

}  // namespace
}  // namespace game
