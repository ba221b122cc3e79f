#include "app/services/gif_manager.h"

#include "base/storage/download_manager.h"
#include "tests/support/http_server.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

// One pixel, which is black.
constexpr std::string_view pixel("GIF89a\1\0\1\0\x80\0\0\0\0\0\xff\xff\xff,\0\0\0\0\1\0\1\0\0\2\2\x44\1\0;",
                                 35);

class GifTest : public ScreenTest {
  protected:
    template <class Done>
    bool Await(Done done) {
        return UiTest::Await([&] {
            tolvi::DownLoadManager::Instance().MainThreadUpdate();
            return done();
        });
    }
    GifManager::CallBack Count() {
        return engine::Callback<void(const std::string&)>([this](const std::string&) { ++told; });
    }

    test::HttpServer http;
    GifManager& gifs = GifManager::Instance();
    int told = 0;
};

TEST_F(GifTest, IsFetchedOnceForAll) {
    http.Serve("/a.gif", {.body = std::string(pixel)});
    const std::string url = http.Url("/a.gif");
    EXPECT_FALSE(gifs.GetTemplate(url));
    gifs.CreatTemplate(url, Count());
    gifs.CreatTemplate(url, Count());
    ASSERT_TRUE(Await([&] { return told == 2; }));
    gifs.CreatTemplate(url, Count());
    EXPECT_EQ(told, 3);
    EXPECT_EQ(http.RequestsFor("/a.gif"), 1);
    ASSERT_TRUE(gifs.GetTemplate(url));
    EXPECT_EQ(gifs.GetTemplate(url)->Pixels().At(0, 0), (engine::Pixel{0, 0, 0}));
}

TEST_F(GifTest, ABrokenOneIsFetchedAgain) {
    const std::string url = http.Url("/b.gif");
    http.Serve("/b.gif", {.body = "no picture"});
    gifs.CreatTemplate(url, Count());
    ASSERT_TRUE(Await([&] { return http.RequestsFor("/b.gif") == 1 && !gifs.Awaits(url); }));
    http.Serve("/b.gif", {.body = std::string(pixel)});
    gifs.CreatTemplate(url, Count());
    EXPECT_TRUE(Await([&] { return told == 1; }));
}

}  // namespace
}  // namespace game
