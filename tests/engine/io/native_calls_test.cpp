/*
 * Checks the text interface through which scripts call operations of the platform and hear back.
 * An operation may return its result at once or answer later to an object and method, given as
 * "object~method". Late answers wait for MainThread::Pump, so each test pumps before it looks at
 * what was heard. The fixture claims the main thread and collects every answer in one string,
 * which shows the order too.
 */
#include "engine/io/native_calls.h"

#include <gtest/gtest.h>
#include <optional>

#include "engine/core/log.h"
#include "engine/core/main_thread.h"

namespace engine {
namespace {

struct NativeCallsTest : testing::Test {
    NativeCallsTest() {
        MainThread::Claim();
        for (const char* method : {"Brand", "Version", "Memory", "Id"}) {
            calls.Listen("SDKGameObject", method, [this, method](std::string_view text) {
                heard += std::string(method) + "=" + std::string(text) + ";";
            });
        }
    }
    ~NativeCallsTest() override { MainThread::Clear(); }

    NativeCalls calls;
    std::string heard;
};

TEST_F(NativeCallsTest, FactsOfTheDesktopArriveInALaterFrame) {
    // The direct return value is empty because the answer goes to the listener instead.
    EXPECT_EQ(calls.Call("getDeviceAndroidVersion", "SDKGameObject~Version"), "");
    calls.Call("getAvailableInternalMemorySize", "SDKGameObject~Memory");
    calls.Call("getOAID", "SDKGameObject~Id");
    EXPECT_EQ(heard, "");
    MainThread::Pump();
    // Answers come in the order of the calls. The empty id still arrives, so a caller waiting for
    // it can go on.
    EXPECT_EQ(heard, "Version=12;Memory=64 GB;Id=;");

    EXPECT_EQ(calls.Call("getAllAssetsByPath", "bundles"), "");
    EXPECT_EQ(calls.Call("JoinQQGroup", "Test~JoinQQGroupCallBack~key"), "");
    const LogCapture log;
    // Neither text names an object and a method, so the answer has nowhere to go and each call
    // logs a warning.
    calls.Call("getDeviceBrand", "no address");
    calls.Call("getDeviceBrand");
    MainThread::Pump();
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
}

TEST_F(NativeCallsTest, OperationsCanBeReplacedAndMayFail) {
    const LogCapture log;
    calls.Define("getDeviceId_Android", [](std::string_view) -> std::string { return "id-1"; });
    EXPECT_EQ(calls.Call("getDeviceId_Android", ""), "id-1");
    calls.Define("getDeviceId_Android",
                 [](std::string_view) -> std::string { throw std::runtime_error("no id"); });
    // The exception stops inside Call: the caller gets an empty text and its message goes to the
    // log once.
    EXPECT_EQ(calls.Call("getDeviceId_Android", ""), "");
    EXPECT_EQ(log.Count(LogLevel::Error, "no id"), 1);
}

TEST_F(NativeCallsTest, AnswersToNobodyAreLoggedWithoutTheirText) {
    const LogCapture log;
    calls.Answer("SDKGameObject", "Brand", "a");
    calls.Answer("LoginUI", "WXLoginCallBack", "secret code");
    MainThread::Pump();
    EXPECT_EQ(heard, "Brand=a;");
    // The listener is looked up at delivery, not when the answer is given, so it is gone by the
    // time of the pump.
    calls.Answer("SDKGameObject", "Brand", "secret code");
    calls.StopListening("SDKGameObject");
    MainThread::Pump();
    EXPECT_EQ(heard, "Brand=a;");
    EXPECT_EQ(log.Count(LogLevel::Warning), 2);
    EXPECT_EQ(log.Count(LogLevel::Warning, "secret"), 0);
}

TEST_F(NativeCallsTest, AnswersOutliveWhoWasAsked) {
    // An optional lets the test destroy the object while its answer still waits.
    std::optional<NativeCalls> gone(std::in_place);
    bool called = false;
    gone->Listen("LoginUI", "Done", [&](std::string_view) { called = true; });
    gone->Answer("LoginUI", "Done", "");
    gone.reset();
    // The queued answer must notice that its object no longer exists and drop itself without
    // calling the listener.
    MainThread::Pump();
    EXPECT_FALSE(called);
}

}  // namespace
}  // namespace engine
