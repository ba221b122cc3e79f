#include "tools/local_server/local_server.h"

#include <future>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "base/serialization/byte_buf.h"
#include "engine/io/http.h"
#include "net/messages/account.h"
#include "net/messages/gve.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using test::GameServer;

// What a client sends, as the server gets it.
GameServer::Message Request(int32_t type, const Payload& data, std::string token = {}, int connection = 1) {
    const C2S_Message_VO request{.token = std::move(token), .type = type, .data = data};
    tolvi::ByteBuf buffer(request.bit_length());
    request.write(buffer);
    const engine::ByteView bytes = buffer.GetRaw();
    return {.content = {bytes.begin(), bytes.end()}, .connection = connection};
}

S2C_MessageVO Reply(const GameServer::Bytes& bytes) {
    tolvi::ByteBuf buffer(bytes, tolvi::ByteBuf::Content::Borrowed);
    int32_t type = 0;
    int64_t time = 0;
    buffer.Read(type);
    buffer.Read(time);
    return S2C_MessageVO(type, time, buffer);
}

TEST(GameService, LetsInWhoHasAnAccountAndKeepsTheCharacter) {
    const test::TemporaryFolder folder;
    const std::string file = folder / "players.json";
    std::string pass;
    {
        Players players(file);
        GameService service(players);
        pass = players.PassFor(*players.Register("anna", "secret"));
        EXPECT_FALSE(players.Register("anna", "other"));
        EXPECT_FALSE(players.SignIn("anna", "other"));
        EXPECT_EQ(players.SignIn("anna", "secret"), 1);

        using namespace C2S_MESSAGE_TYPE;
        // Nobody gets in without a sign-in, or with a pass that was made up.
        EXPECT_EQ(Reply(service.Answer(Request(GAME_LOGIN, C2S_GameLoginVO{.user_id = 1})).at(0)).type,
                  1000004);
        EXPECT_EQ(Reply(service.Answer(Request(LOGIN, C2S_ChannelLoginVO{.token = "1-12"})).at(0)).type,
                  1000000);

        const S2C_MessageVO finish =
            Reply(service.Answer(Request(LOGIN, C2S_ChannelLoginVO{.token = pass})).at(0));
        EXPECT_EQ(finish.GetData<S2C_LoginFinish>().user_id, 1);
        EXPECT_TRUE(finish.GetData<S2C_LoginFinish>().logged_servers.empty());
        const S2C_MessageVO in =
            Reply(service.Answer(Request(GAME_LOGIN, C2S_GameLoginVO{.user_id = 1})).at(0));
        EXPECT_EQ(in.GetData<S2C_GameLogin>().session_id, 1);
        service.Answer(Request(SET_USER_INFO, C2S_SetUserInfomation{.name = "安娜"}));
        // A request that the table doesn't know.
        const S2C_MessageVO info = Reply(service.Answer(Request(GVE_INFO, C2S_EmptyVO())).at(0));
        EXPECT_TRUE(info.data.Is<S2C_GVEInfo>());
        EXPECT_TRUE(service.Answer({.content = {1, 2, 3}}).empty());
    }
    Players players(file);
    EXPECT_EQ(players.Owner(pass), 1);
    EXPECT_EQ(players.Find(1)->character.name, "安娜");
}

TEST(UserCentreUntrusted, RefusesFormsThatMakeNoSense) {
    Players players("");
    test::HttpServer http;
    const UserCentre centre(http, players);
    engine::HttpClient client;
    for (const std::string_view form : {"", "data=%zz", "data=%7", "data={}&sign=1", "data=[]"}) {
        std::promise<engine::HttpReply> reply;
        client.Send({.method = engine::HttpRequest::Method::Post,
                     .url = http.Url("/uc/token/tokeninfo"),
                     .body = {form.begin(), form.end()},
                     .reply_on = engine::HttpRequest::ReplyOn::NetworkThread,
                     .done = [&](engine::HttpReply answer) { reply.set_value(std::move(answer)); }});
        const engine::Bytes body = reply.get_future().get().body;
        EXPECT_EQ(nlohmann::json::parse(body, nullptr, false)["code"], 7) << form;
    }
}

}  // namespace
}  // namespace game
