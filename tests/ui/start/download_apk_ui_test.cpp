#include "ui/start/download_apk_ui.h"

#include "engine/templates/view_template.h"
#include "tests/support/http_server.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

class NewClientTest : public ScreenTest {
  protected:
    DownloadApkUI& Open(const std::string& url) {
        SceneObject& place = SceneObject::Make("new client", root);
        place.Add<engine::Area>(engine::AreaLayout::Fill());
        auto& screen = engine::MakeView<DownloadApkUI>(place);
        screen.Open(
            url, engine::Callback<void(const std::string&)>([this](const std::string& path) { got = path; }),
            engine::Callback<void()>([this] { ++closed; }));
        return screen;
    }

    test::HttpServer http;
    std::string got;
    int closed = 0;
};

TEST_F(NewClientTest, IsHandedOverWhole) {
    const std::string client(300'000, 'c');
    http.ServeWith("/v2/client.deb", [&, tries = 0](const auto&) mutable -> test::HttpServer::Reply {
        if (++tries == 2) return {.body = client, .cut_after = 1000};
        return {.body = client};
    });
    DownloadApkUI& screen = Open(http.Url("/v2/client.deb"));
    ASSERT_TRUE(Await([&] { return screen.btn_download.Active(); })) << "the connection has broken";
    EXPECT_EQ(got, "");
    Press(screen.btn_download);
    ASSERT_TRUE(Await([&] { return !got.empty(); }));
    EXPECT_EQ(engine::ReadTextFile(got), client);
    EXPECT_FALSE(screen.Visible());
    EXPECT_EQ(closed, 0);

    const std::string path = std::exchange(got, "");
    ASSERT_TRUE(engine::WriteTextFile(path, std::string(client.size(), 'x')));
    Open(http.Url("/v2/client.deb"));
    EXPECT_TRUE(Await([&] { return !got.empty(); }));
    EXPECT_EQ(engine::ReadTextFile(path), client) << "a damaged one is replaced";
}

TEST_F(NewClientTest, CanBeGivenUp) {
    DownloadApkUI& screen = Open(http.Url("/.."));
    EXPECT_TRUE(screen.btn_download.Active()) << "no name for a file";
    Press(screen.btn_close);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(got, "");
}

}  // namespace
}  // namespace game
