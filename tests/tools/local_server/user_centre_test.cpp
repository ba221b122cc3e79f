#include "tools/local_server/user_centre.h"

#include <future>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "engine/io/http.h"

namespace game {
namespace {

TEST(UserCentreUntrusted, RefusesFormsThatMakeNoSense) {
    Players players("");
    test::HttpServer http;
    const UserCentre centre(http, players);
    engine::HttpClient client;
    constexpr int32_t sign_in_again = 6, bad_request = 7;
    const struct {
        std::string_view form;
        int32_t code;
    } cases[] = {{"", sign_in_again},
                 {"data=%zz", bad_request},
                 {"data=%7", bad_request},
                 {"data={}&sign=1", bad_request},
                 {"data=[]", bad_request}};
    for (const auto& [form, code] : cases) {
        std::promise<engine::HttpReply> reply;
        client.Send({.method = engine::HttpRequest::Method::Post,
                     .url = http.Url("/uc/token/tokeninfo"),
                     .body = {form.begin(), form.end()},
                     .reply_on = engine::HttpRequest::ReplyOn::NetworkThread,
                     .done = [&](engine::HttpReply answer) { reply.set_value(std::move(answer)); }});
        const engine::Bytes body = reply.get_future().get().body;
        EXPECT_EQ(nlohmann::json::parse(body, nullptr, false)["code"], code) << form;
    }
}

}  // namespace
}  // namespace game
