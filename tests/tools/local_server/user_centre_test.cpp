#include "tools/local_server/user_centre.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <future>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <sys/resource.h>

#include "engine/io/http.h"
#include "tests/support/temporary_folder.h"

namespace game {
namespace {

// Asks the user centre, as forms do.
struct UserCentreUntrusted : testing::Test {
    nlohmann::json Post(const std::string& path, std::string_view form) {
        std::promise<engine::HttpReply> reply;
        client.Send({.method = engine::HttpRequest::Method::Post,
                     .url = http.Url("/uc" + path),
                     .body = {form.begin(), form.end()},
                     .reply_on = engine::HttpRequest::ReplyOn::NetworkThread,
                     .done = [&](engine::HttpReply answer) { reply.set_value(std::move(answer)); }});
        const engine::Bytes body = reply.get_future().get().body;
        return nlohmann::json::parse(body, nullptr, false);
    }

    const test::TemporaryFolder folder;
    Players players{folder / "players.json"};
    far_end::HttpServer http;
    UserCentre centre{http, players};
    engine::HttpClient client;
};

TEST_F(UserCentreUntrusted, RefusesFormsThatMakeNoSense) {
    constexpr int32_t sign_in_again = 6, bad_request = 7;
    const struct {
        std::string_view form;
        int32_t code;
    } cases[] = {{"", sign_in_again},
                 {"data=%zz", bad_request},
                 {"data=%7", bad_request},
                 {"data={}&sign=1", bad_request},
                 {"data=[]", bad_request}};
    for (const auto& [form, code] : cases) EXPECT_EQ(Post("/token/tokeninfo", form)["code"], code) << form;
}

TEST_F(UserCentreUntrusted, LetsNobodyInByTheCodeOfAnother) {
    constexpr int32_t good = 0, wrong_code = 5, too_soon = 8;
    const int32_t anna = *players.Register("anna", "secret");
    const auto sign_in = [&](const std::string& phone, const std::string& code) {
        return Post("/account/loginbyphone",
                    "data=" + nlohmann::json{{"phone", phone}, {"code", code}}.dump());
    };
    const auto send = [&](const std::string& phone) {
        return Post("/account/sendsmslogin", "data=" + nlohmann::json{{"phone", phone}}.dump())["code"]
            .get<int32_t>();
    };
    std::atomic<int> minutes = 0;
    centre.Codes().clock = [&] { return Pace::Clock::time_point(std::chrono::minutes(minutes)); };
    for (const char* no_phone : {"anna", ""}) {
        send(no_phone);
        EXPECT_NE(players.Owner(sign_in(no_phone, centre.CodeFor(no_phone)).value("token", "")), anna);
    }

    const std::string phone = "13800000001";
    send(phone);
    const std::string code = centre.CodeFor(phone);
    for (int tries = 0; tries < 5; ++tries) EXPECT_EQ(sign_in(phone, "1")["code"], wrong_code);
    EXPECT_EQ(sign_in(phone, code)["code"], wrong_code) << "it ends after five tries";
    EXPECT_EQ(send(phone), too_soon);
    EXPECT_EQ(centre.CodeFor(phone), "");
    ++minutes;
    EXPECT_EQ(send(phone), good);
    const auto first = sign_in(phone, centre.CodeFor(phone));
    EXPECT_EQ(first["code"], good);
    const std::optional<int32_t> owner = players.Owner(first["token"].get<std::string>());
    players.SetPassword(*owner, "secret");
    ++minutes;
    send(phone);
    EXPECT_EQ(players.Owner(sign_in(phone, centre.CodeFor(phone))["token"].get<std::string>()), owner)
        << "also with a password";
    int sent = 0;
    for (int last = minutes + 60; minutes < last; ++minutes) sent += send(phone) == good ? 1 : 0;
    EXPECT_LT(sent, 10) << "a few a day";
}

// Nobody keeps others out by asking for their codes, or by trying them.
TEST(PhoneCodesUntrusted, BelongToWhoeverHasAsked) {
    const std::string phone = "13800000001", anna = "10.0.0.1", mallory = "10.0.0.2";
    Pace::Clock::time_point now;
    PhoneCodes codes;
    codes.clock = [&] { return now; };
    for (int day = 0; day < 2; ++day) {
        for (int minute = 0; minute < 60; ++minute, now += std::chrono::minutes(1)) {
            codes.Send(phone, mallory);
            codes.Take(phone, mallory, "1");
        }
        ASSERT_TRUE(codes.Send(phone, anna));
        const std::string code = codes.For(phone);
        for (int tries = 0; tries < 10; ++tries) EXPECT_FALSE(codes.Take(phone, mallory, "1"));
        EXPECT_FALSE(codes.Take(phone, mallory, code)) << "it isn't his";
        EXPECT_TRUE(codes.Take(phone, anna, code));
        now += std::chrono::hours(23);
    }
}

// A family doesn't notice it.
TEST_F(UserCentreUntrusted, HasAPaceForEachAddress) {
    constexpr int32_t good = 0, wrong = 3, too_many_tries = 10, too_many_accounts = 11;
    const auto sign_in = [&](const std::string& password, const std::string& account = "anna") {
        return Post("/account/loginbyaccount",
                    "data=" + nlohmann::json{{"account", account}, {"pwd", password}}.dump())["code"]
            .get<int32_t>();
    };
    for (const char* account : {"anna", "ben"}) players.Register(account, "secret");
    int guesses = 0;
    for (; guesses < 1000 && sign_in(std::to_string(guesses)) == wrong; ++guesses) {
    }
    EXPECT_GE(guesses, 20);
    EXPECT_LT(guesses, 1000);
    EXPECT_EQ(sign_in("secret"), too_many_tries);
    EXPECT_EQ(sign_in("secret", "ben"), good) << "of the same address";
    const nlohmann::json pass = {{"token", players.PassFor(*players.SignIn("anna", "secret"))}};
    EXPECT_EQ(Post("/token/tokeninfo", "data=" + pass.dump())["code"], good) << "her device knows her";

    int accounts = 0;
    int32_t last = good;
    while (accounts < 1000 && (last = Post("/account/quick", "")["code"].get<int32_t>()) == good) ++accounts;
    EXPECT_GE(accounts, 20);
    EXPECT_EQ(last, too_many_accounts);
}

// A limit for all files of the process stands for the full disk.
TEST_F(UserCentreUntrusted, RegistersNobodyWhomItCannotSave) {
    constexpr int32_t good = 0, not_saved = 12;
    const auto sign_up = [&] {
        return Post("/account/reigstbyaccount",
                    "data=" + nlohmann::json{{"account", "anna"}, {"pwd", "secret"}}.dump())["code"];
    };
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const auto usual = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{.rlim_cur = 10, .rlim_max = before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_EQ(sign_up(), not_saved);
    EXPECT_TRUE(players.Ids().empty());
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, usual);
    EXPECT_EQ(sign_up(), good);
}

TEST_F(UserCentreUntrusted, KeepsNoLongNames) {
    constexpr int32_t good = 0, too_long = 9;
    const auto sign_up = [&](const std::string& account) {
        return Post("/account/reigstbyaccount",
                    "data=" + nlohmann::json{{"account", account}, {"pwd", "secret"}}.dump())["code"];
    };
    EXPECT_EQ(sign_up(std::string(1000, 'a')), too_long);
    EXPECT_EQ(sign_up("anna"), good);
    EXPECT_EQ(players.Ids().size(), 1u);
    const auto order = [&](const std::string& product) {
        const nlohmann::json wanted = {{"token", players.PassFor(players.Ids().front())},
                                       {"attach", "rid=" + product}};
        return Post("/pay/token/wx/order", "data=" + wanted.dump())["code"];
    };
    EXPECT_EQ(order("gems_60"), good);
    EXPECT_NE(order(std::string(1000, 'a')), good);
}

}  // namespace
}  // namespace game
