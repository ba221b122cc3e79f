#include "video/local_video_server.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/io/http.h"
#include "engine/scene/runtime.h"

namespace game {
namespace {

struct LocalVideoServerTest : testing::Test {
    engine::HttpReply Ask(const std::string& url, const std::string& range = "") {
        std::optional<engine::HttpReply> reply;
        engine::HttpRequest request{.url = url};
        if (!range.empty()) request.headers = {{"Range", range}};
        request.done = [&](engine::HttpReply answer) { reply = std::move(answer); };
        client.Send(std::move(request));
        runtime.Run([&] { return reply.has_value(); });
        return *reply;
    }

    engine::Runtime runtime;
    engine::HttpClient client;
    LocalVideoServer& server = LocalVideoServer::Instance();
};

TEST_F(LocalVideoServerTest, ServesPartsOfWhatLiesInMemory) {
    engine::Bytes bytes(200'010);
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<uint8_t>(i * 7 + i / 256);
    const auto data = std::make_shared<const engine::Bytes>(bytes);
    server.RegisterVideo("动作 1", data, 10, 200'000);
    const std::string url = server.GetVideoUrl("动作 1");
    const struct {
        std::string_view range;
        int status;
        size_t first, last;
    } rows[] = {{"", 200, 0, 199'999},
                {"bytes=100-199", 206, 100, 199},
                {"bytes=199990-", 206, 199'990, 199'999},
                {"bytes=-500", 206, 0, 500},
                {"bytes=500000-600000", 206, 199'999, 199'999},
                {"bytes=0-10,20-30", 206, 0, 199'999},
                {"items=5-6", 200, 0, 199'999}};
    for (const auto& row : rows) {
        const engine::HttpReply reply = Ask(url, std::string(row.range));
        EXPECT_EQ(reply.status, row.status) << row.range;
        const auto from = bytes.begin() + 10;
        EXPECT_EQ(reply.body, engine::Bytes(from + static_cast<ptrdiff_t>(row.first),
                                            from + static_cast<ptrdiff_t>(row.last) + 1))
            << row.range;
    }
    EXPECT_EQ(Ask(url, "bytes=100-199").headers.at("content-range"), "bytes 100-199/200000");
    EXPECT_FALSE(Ask(url, "bytes=x-y").Ok());
}

TEST_F(LocalVideoServerTest, FindsFilmsByTheirNames) {
    const auto one = std::make_shared<const engine::Bytes>(engine::Bytes{'1'});
    const auto two = std::make_shared<const engine::Bytes>(engine::Bytes{'2'});
    server.RegisterVideo("clip_1_7", one, 0, 1);
    server.RegisterVideo("empty", one, 0, 0);
    const std::string top = server.GetVideoUrl("").substr(0, server.GetVideoUrl("").rfind('/') + 1);
    EXPECT_EQ(Ask(top + "CLIP_1_7").status, 200);
    EXPECT_EQ(Ask(top + "folder/clip_1_7.mp4").status, 200);
    EXPECT_EQ(Ask(top + "clip_1_8.mp4").status, 404);
    EXPECT_EQ(Ask(top + "empty").status, 200);
    EXPECT_EQ(Ask(top + "empty", "bytes=0-").status, 416);
    // Whoever had the name before takes nothing away.
    server.RegisterVideo("clip_1_7", two, 0, 1);
    server.UnregisterVideo("clip_1_7", one);
    EXPECT_EQ(Ask(top + "clip_1_7").body, *two);
    server.UnregisterVideo("clip_1_7");
    EXPECT_EQ(Ask(top + "clip_1_7").status, 404);
    server.StopServer();
    EXPECT_FALSE(server.IsRunning());
    server.StopServer();
}

}  // namespace
}  // namespace game
