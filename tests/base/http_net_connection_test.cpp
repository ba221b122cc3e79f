/*
 * Runs the connection against a local test server and notes the replies in the order in which they
 * arrive. Post builds a request whose callback appends the reply text to story, and WaitFor pumps
 * the main thread until story is long enough. The test sends its requests through one shared
 * instance, so later checks count on the replies gathered before them.
 */
#include "base/http_net_connection.h"

#include <gmock/gmock.h>

#include "base/utils.h"
#include "tests/base/storage/storage_fixture.h"

namespace tolvi {
namespace {

using testing::ElementsAre;
using namespace std::chrono_literals;

struct HttpNetConnectionThreads : StorageFixture {
    NetRequestVO Post(const std::string& path, std::string_view body) {
        NetRequestVO request;
        request.url = server.Url(path);
        request.data = {body.begin(), body.end()};
        request.call_back = [this](RequestResultType type, const engine::Bytes& data, const std::string&) {
            story.push_back(type == RequestResultType::COMPLETE ? std::string(engine::AsText(data))
                                                                : "error");
        };
        return request;
    }
    bool WaitFor(size_t replies) {
        // The count covers the whole test, since story is not emptied: after three replies,
        // WaitFor(4) asks for one more.
        return PumpUntil([&] {
            engine::MainThread::Pump();
            return story.size() >= replies;
        });
    }

    HttpNetConnection& connection = HttpNetConnection::Instance();
    std::vector<std::string> story;
};

TEST_F(HttpNetConnectionThreads, SendsInTurnOrAtOnce) {
    server.ServeWith("/echo", [](const auto& request) -> test::HttpServer::Reply {
        return {.body = request.body, .delay = request.body == "slow" ? 200ms : 0ms};
    });
    connection.SendPostRequest(Post("/echo", "slow"));
    connection.SendPostRequest(Post("/missing?a=1", "next"));
    connection.SendPostRequest(Post("/echo", "fast"), HttpNetConnection::Road::Fast);
    EXPECT_TRUE(WaitFor(3));
    // The 200 ms of slow hold up the request queued behind it, while the fast road passes both.
    EXPECT_THAT(story, ElementsAre("fast", "slow", "error"));
    EXPECT_THAT(server.Requests().back().query, testing::StartsWith("a=1&t="));
    EXPECT_EQ(server.Requests().back().headers.at("content-type"), "application/json");

    NetRequestVO packed = Post("/echo", "packed");
    packed.use_gzip = true;
    connection.SendPostRequest(packed);
    EXPECT_TRUE(WaitFor(4));
    // The server echoes the packed bytes, yet the callback sees plain text, so the reply is
    // unpacked on the way.
    EXPECT_EQ(story.back(), "packed");
    EXPECT_EQ(Utils::GZipToByteArray(engine::AsBytes(server.Requests().back().body)), packed.data);

    // A cleared request is heard of no more and holds up nobody.
    connection.SendPostRequest(Post("/echo", "slow"));
    connection.Clear();
    connection.SendPostRequest(Post("/echo", "last"));
    EXPECT_TRUE(WaitFor(5));
    EXPECT_EQ(story.back(), "last");
}

}  // namespace
}  // namespace tolvi
