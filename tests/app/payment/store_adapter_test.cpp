#include "app/payment/store_adapter.h"

#include <chrono>
#include <thread>

#include "app/accounts/login_events.h"
#include "app/accounts/login_http.h"
#include "app/payment/pay_sdk.h"
#include "app/payment/recharge_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/define.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/io/native_calls.h"
#include "net/messages/draws_records.h"
#include "net/messages/recharge_records.h"
#include "tests/app/stores/store_test.h"
#include "tests/support/http_server.h"

namespace game {
namespace {

using engine::NativeCalls;
using test::HttpServer;

// With made-up answers of the stores' own code.
class StoreAdapterTest : public StoreTest {
  protected:
    StoreAdapterTest() {
        engine::MainThread::Claim();
        DEFINE::USER_CENTER_HOST = http.Url("/uc");
        DEFINE::GAME_ID = "g1";
        LoginHttp::timeout = 120;
        http.Serve("/uc/systime", {.body = R"({"code": 0, "time": 5})"});
        http.Serve("/uc/account/channellogin",
                   {.body = R"({"code": 0, "token": "game", "authorization": "let me in"})"});
        NativeCalls::Shared().Define("sdkPay", [this](std::string_view order) {
            paid = order;
            return "";
        });
        EVENT_DEFINE::GAME_LOGIN_AUTH.Listen(engine::Bind<&StoreAdapterTest::Enter>(this));
    }
    ~StoreAdapterTest() override {
        EVENT_DEFINE::GAME_LOGIN_AUTH.Ignore(engine::Bind<&StoreAdapterTest::Enter>(this));
        NativeCalls::Shared().Define("login", [](std::string_view) { return ""; });
        NativeCalls::Shared().Define("sdkPay", [](std::string_view) { return ""; });
        engine::MainThread::Clear();
    }

    template <class Done>
    static bool Await(Done done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!done() && std::chrono::steady_clock::now() < end) {
            engine::MainThread::Pump();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return done();
    }
    void Login(const StoreAdapter& store, const std::string& answer) {
        NativeCalls::Shared().Define("login", [answer](std::string_view address) {
            NativeCalls::Shared().Answer(address, answer);
            return "";
        });
        entered.clear();
        store.Login();
    }
    int Releases() const {
        return static_cast<int>(
            std::count_if(sent.begin(), sent.end(), [](const Sent& message) { return message.type == 221; }));
    }

    HttpServer http;
    std::string entered, paid;
    const PayParam product{
        .ProductName = "jade", .ProductPrice = 600, .Rid = "r7", .Type = "5", .Tid = "3", .Sid = "812"};

  private:
    void Enter(const std::string& authorization) { entered = authorization; }
};

TEST_F(StoreAdapterTest, EachStorePaysInItsOwnWay) {
    const std::string attach = "rid=r7&type=5&tid=3&sid=812";
    const struct {
        const char *store, *login, *order_path, *order, *paid;
    } cases[] = {
        {"huawei", "0~o1~t1", nullptr, nullptr, "r7~rid=r7&type=5&tid=3&sid=812&game_id=g1"},
        {"mi", "0~o1~t1", "/pay/xiaomi/order", R"({"code": 0, "order_id": "9001"})",
         "r7~600~9001~rid=r7&type=5&tid=3&sid=812"},
        {"vivo", "~o1~t1", "/pay/token/vivo/order", R"({"code": 0, "data": {"appId": "a", "extInfo": "b"}})",
         R"({"appId":"a","extInfo":"b"})"},
        {"yyb", "~o1~t1~2", "/pay/token/yyb/orderv2",
         R"({"code": 0, "data": {"app_key": "k", "midas_ext": "m", "item_name": "Jade"}})",
         R"({"price":"600","product_id":"r7","product_name":"Jade","product_des":"jade","app_key":"k","midas_ext":"m"})"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.store);
        StoreAdapter store(c.store);
        Login(store, c.login);
        ASSERT_TRUE(Await([&] { return entered == "let me in"; }));
        if (c.order_path) http.Serve(std::string("/uc") + c.order_path, {.body = c.order});
        paid.clear();
        store.SdkPay(product);
        EXPECT_TRUE(paid.empty()) << "nobody has held the goods back";
        RechargeManager::Instance().RechargeMoneyQuery({.inventory_id = 4});
        ASSERT_TRUE(Await([&] { return !paid.empty(); }));
        EXPECT_EQ(paid, std::string("StoreAdapter~PayCallBack~") + c.paid);
        RechargeManager::Instance().RechargeMoneyQuery({.inventory_id = 5});  // too late

        const int releases = Releases();
        for (const char* answer : {"1", "1~ok", "1~ok~more"})
            NativeCalls::Shared().Answer("StoreAdapter~PayCallBack", answer);
        EXPECT_TRUE(Await([&] { return Releases() > releases; }));
        engine::MainThread::Pump();
        EXPECT_EQ(Releases(), releases + 1);
        EXPECT_EQ(sent.back().data.Get<C2S_RechargeMoneyReleaseInventory>().inventory_id, 4);
    }
}

// The server is slow, and the player has confirmed something else meanwhile.
TEST_F(StoreAdapterTest, OnlyTheLatestOrderIsPaid) {
    constexpr int32_t sold_out = 9;
    StoreAdapter store("huawei");
    PayParam other = product;
    other.Rid = "r8";
    for (const int32_t refused : {0, sold_out}) {
        paid.clear();
        store.SdkPay(product);
        store.SdkPay(other);
        const int releases = Releases();
        RechargeManager::Instance().RechargeMoneyQuery({.inventory_id = 4});
        EXPECT_EQ(paid, "");
        ASSERT_EQ(Releases(), releases + 1) << "nobody wants it any more";
        const auto& released = sent.back().data.Get<C2S_RechargeMoneyReleaseInventory>();
        EXPECT_EQ(released.inventory_id, 4);
        EXPECT_EQ(released.attach, "sid=812&rid=r7&type=5&tid=3");
        RechargeManager::Instance().RechargeMoneyQuery({.error_code = refused, .inventory_id = 5});
        EXPECT_EQ(paid.find("r8") != paid.npos, refused == 0) << paid;
    }
}

// The user centre hears which advert has led the player here, from stores that know.
TEST_F(StoreAdapterTest, ALoginTellsWhereThePlayerComesFrom) {
    bool is_told = false;
    http.ServeWith("/uc/account/channellogin", [&](const HttpServer::Request& request) -> HttpServer::Reply {
        is_told = request.body.find("SpringAdvert") != std::string::npos;
        return {.body = R"({"code": 0, "authorization": "let me in"})"};
    });
    for (const char* track : {"", R"({"channel": "SpringAdvert"})"}) {
        NativeCalls::Shared().Define("getTrackId", [track](std::string_view) { return track; });
        StoreAdapter store("huawei");
        Login(store, "0~o1~t1");
        ASSERT_TRUE(Await([&] { return entered == "let me in"; }));
        EXPECT_EQ(is_told, *track != 0);
    }
    NativeCalls::Shared().Define("getTrackId", [](std::string_view) { return ""; });
}

// Its accounts bring a code, and may have to show an identity card first.
TEST_F(StoreAdapterTest, ACodeIsEnoughForTheSecondLogin) {
    http.Serve(
        "/uc/account/channelloginv2",
        {.body = R"({"code": 0, "open_id": "o9", "access_token": "a9", "authorization": "let me in"})"});
    std::string told;
    NativeCalls::Shared().Define("SetDouYinAuthInfo", [&](std::string_view account) {
        told = account;
        return "";
    });
    StoreAdapter store("douyin_2");
    Login(store, "0~code");
    ASSERT_TRUE(Await([&] { return entered == "let me in" && !told.empty(); }));
    EXPECT_EQ(told, R"({"open_id":"o9","access_token":"a9"})");
    NativeCalls::Shared().Define("SetDouYinAuthInfo", [](std::string_view) { return ""; });
}

// The phone takes the money, and the goods are let go once its receipt has been looked at, good or not.
TEST_F(StoreAdapterTest, AReceiptIsChecked) {
    http.Serve("/uc/pay/token/ios/orderv2", {.body = R"({"code": 0})"});
    std::vector<int32_t> waits;
    const engine::Callback<void(int32_t)> listen = [&](int32_t state) { waits.push_back(state); };
    EVENT_DEFINE::SHOW_PAY_STATE_WAITING.Listen(listen);
    StoreAdapter store("apple");
    store.SdkPay(product);
    RechargeManager::Instance().RechargeMoneyQuery({.inventory_id = 4});
    ASSERT_TRUE(Await([&] { return waits == std::vector<int32_t>{1}; }));
    for (const char* checked :
         {R"({"code": 0, "data": {"product_ids": ["r7"]}})", R"({"code": 7})", "no answer"}) {
        SCOPED_TRACE(checked);
        http.Serve("/uc/pay/ios/callbackv2", {.body = checked});
        waits.clear();
        const int releases = Releases();
        NativeCalls::Shared().Answer("StoreAdapter~iOSPaySuccess", "receipt~r7~9001");
        EXPECT_TRUE(Await([&] { return Releases() == releases + 1; }));
        EXPECT_EQ(waits, (std::vector<int32_t>{2, 0}));
    }
    EVENT_DEFINE::SHOW_PAY_STATE_WAITING.Ignore(listen);
}

// A store is asked only for what its code can do.
TEST_F(StoreAdapterTest, StoresHearWhatTheyWantToKnow) {
    Store<UserCurrentDBVO>().user_id = 30;
    Store<UserCurrentDBVO>().session_id = 812;
    Store<UserCurrentDBVO>().name = "Anna";
    std::string told;
    const auto hear = [&](const char* operation, std::string_view text) {
        told = engine::Concat(operation, ' ', text);
        return "";
    };
    const char* const operations[] = {"sdkExit", "reportGameRole", "reportOnPay", "reportOrderComplete"};
    for (const char* operation : operations)
        NativeCalls::Shared().Define(operation, [=](std::string_view text) { return hear(operation, text); });
    const struct {
        const char* store;
        std::function<void(const StoreAdapter&)> act;
        std::string told;
    } cases[] = {
        {"mi", &StoreAdapter::Exit, "sdkExit StoreAdapter~ExitCallBack"},
        {"oppo", &StoreAdapter::Exit, ""},
        {"douyin", &StoreAdapter::ReportGameRole,
         R"(reportGameRole {"gameUserId":"30","roleID":"812","roleName":"Anna"})"},
        {"douyin_2", [](const StoreAdapter& store) { store.ReportOnPay(R"({"price":6})"); },
         R"(reportOnPay {"price":6,"gameUserId":"","gameRoleId":812})"},
        {"douyin_2", [](const StoreAdapter& store) { store.ReportOnPay("no JSON"); }, ""},
        {"vivo", [](const StoreAdapter& store) { store.ReportOrderComplete("9001", true); },
         "reportOrderComplete 9001~True"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.store);
        told.clear();
        c.act(StoreAdapter(c.store));
        EXPECT_EQ(told, c.told);
    }
    for (const char* operation : operations)
        NativeCalls::Shared().Define(operation, [](std::string_view) { return ""; });
}

// By the native side, which asks later what has become of it.
TEST_F(StoreAdapterTest, OrdersCanBeWrittenElsewhere) {
    LoginHttp::TOKEN = "t1";
    PaySDK::Pay(Enum_PayType::AliPay, product);
    const std::string host = http.Url("/uc");
    EXPECT_EQ(paid, engine::Concat(R"(SDKGameObject~PayCallBack~1~{"content":"jade","money":"600",)",
                                   R"("attach":"rid=r7&type=5&tid=3&sid=812","game_id":"g1","token":"t1",)",
                                   R"("server_time_url":")", host, R"(/systime","url":")", host,
                                   R"(/pay/token/ali/order"})"));
    http.Serve("/uc/pay/query/order", {.body = R"({"code": 7})"});
    bool is_told = false;
    NativeCalls::Shared().Define("onEventObject", [&](std::string_view) {
        is_told = true;
        return "";
    });
    PaySDK::QueryOrder("9001");
    EXPECT_TRUE(Await([&] { return is_told; }));
    NativeCalls::Shared().Define("onEventObject", [](std::string_view) { return ""; });
}

// Which has no cashier: whether that's paid is up to the server.
TEST_F(StoreAdapterTest, APlayerReadsWhyHisDesktopHasNotPaid) {
    PaySDK::Connect();
    std::vector<std::string> failures;
    NativeCalls::Shared().Define("onEventObject", [&](std::string_view failure) {
        failures.emplace_back(failure);
        return "";
    });
    http.Serve("/uc/pay/token/wx/order", {.body = R"({"code": 0, "trade_no": "9001"})"});
    for (const char* answer : {R"({"code": 0})", R"({"code": 7})", "no answer"}) {
        SCOPED_TRACE(answer);
        http.Serve("/uc/pay/desktop/paid", {.body = answer});
        failures.clear();
        const int releases = Releases();
        PaySDK::SdkPay(Enum_PayType::WxPay, product);
        RechargeManager::Instance().RechargeMoneyQuery({.inventory_id = 4});
        EXPECT_TRUE(Await([&] { return Releases() == releases + 1; }));
        EXPECT_EQ(failures.empty(), answer == std::string(R"({"code": 0})"));
    }
    NativeCalls::Shared().Define("onEventObject", [](std::string_view) { return ""; });
    NativeCalls::Shared().StopListening("SDKGameObject");
}

TEST_F(StoreAdapterTest, WhatFailsPaysNothingAndLetsTheGoodsGo) {
    StoreAdapter store("mi");
    Login(store, "1~o1~t1");
    engine::MainThread::Pump();
    EXPECT_EQ(http.RequestsFor("/uc/account/channellogin"), 0) << "the store has refused";
    for (const char* order : {R"({"code": 7})", "no order", R"({"code": 0})"}) {
        SCOPED_TRACE(order);
        http.Serve("/uc/pay/xiaomi/order", {.body = order});
        const int releases = Releases();
        store.SdkPay(product);
        RechargeManager::Instance().RechargeMoneyQuery({});
        EXPECT_TRUE(Await([&] { return Releases() == releases + 1; }));
        EXPECT_EQ(paid, "");
    }
    EXPECT_ANY_THROW(StoreAdapter("nobody"));
}

}  // namespace
}  // namespace game
