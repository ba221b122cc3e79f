#include "app/assets/load_ui.h"

#include <stdexcept>

#include "engine/animation/figure.h"
#include "engine/assets/assets.h"
#include "engine/render/image.h"
#include "engine/video/video_player.h"
#include "tests/app/road/client_test.h"
#include "tests/support/http_server.h"

namespace game {
namespace {

using engine::Assets;
using engine::SceneObject;

struct Page : engine::Component {};

struct LoadUITest : engine::UiTest {
    LoadUITest() {
        Assets::Current().DefineTemplate("test/page",
                                         [](SceneObject& page, const std::string&) { page.Add<Page>(); });
    }
    void Wait() {
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    }
    const engine::Ref<SceneObject> root = SceneObject::Make("root");
    int opened = 0, missing = 0;
};

TEST_F(LoadUITest, UsesAScreenAgainUnlessAFreshOneIsAskedFor) {
    const auto open = [&](Page& page) {
        ++opened;
        EXPECT_EQ(page.Object().Name(), "page");
        EXPECT_EQ(page.Object().Parent(), root.Get());
    };
    LoadUI<Page>(root, "test/page", {}, open);
    LoadUI<Page>(root, "test/page", {}, open);  // the latest one counts
    Wait();
    EXPECT_EQ(opened, 1);
    ASSERT_EQ(root->ChildCount(), 1u);
    LoadUI<Page>(root, "test/page", {}, open);
    EXPECT_EQ(opened, 2) << "at once";

    const engine::Ref<SceneObject> other = SceneObject::Make("other");
    const auto open_fresh = [&](Page&) { ++opened; };
    LoadUIUnsafe<Page>(other, "test/page", open_fresh);
    Wait();
    const engine::Ref<SceneObject> first = other->Child(0);
    LoadUIUnsafe<Page>(other, "test/page", open_fresh);
    runtime.Frame();
    EXPECT_FALSE(first);
    Wait();
    EXPECT_EQ(opened, 4);
    EXPECT_EQ(other->ChildCount(), 1u);
}

TEST_F(LoadUITest, BindsWhatNeverComes) {
    // Nobody in this battle.
    DownloadSyncKeeper::SetIngameHeroGameObejct(7, "test/page", [&](SceneObject&) { ++opened; });
    DownloadSyncKeeper::SetIngameHeroUnsafeGameObject(8, "test/page", [&](SceneObject&) { ++opened; });
    DownloadSyncKeeper::DownloadAvpkVideo("", [&](bool success) { missing += !success; });
    auto& player = root->Add<engine::VideoPlayer>();
    DownloadSyncKeeper::SetUrlVideo(player, "first.mp4", [&] { ++opened; });
    DownloadSyncKeeper::SetUrlVideo(player, "second.mp4", [&] { ++missing; });
    EXPECT_TRUE(Await([&] { return missing == 2; }));
    EXPECT_EQ(opened, 0);
    EXPECT_FALSE(DownloadSyncKeeper::HasAvpkVideoCache(""));
}

TEST_F(LoadUITest, RepeatsTheAnimationOfAFigure) {
    Assets::Current().DefineTemplate(
        "test/figure", [](SceneObject& figure, const std::string&) { figure.Add<engine::Figure>(); });
    DownloadSyncKeeper::SetUrlSpine(*root, "test/figure", "run");
    Wait();
    ASSERT_EQ(root->ChildCount(), 1u);
    ASSERT_TRUE(root->Child(0).Get<engine::Figure>()->Track());
    EXPECT_EQ(root->Child(0).Get<engine::Figure>()->Track()->Name(), "run");
}

TEST_F(LoadUITest, APictureIsSeenWithoutTheColourOfTheIconBeforeIt) {
    auto& picture = root->Add<engine::Picture>(engine::Sprite{.name = "crown"});
    const engine::Color red = {1, 0, 0};
    picture.SetTint(red);
    DownloadSyncKeeper::SetImageByBytes(&picture, {});
    EXPECT_EQ(picture.Tint(), red) << "the icon is still there";
    DownloadSyncKeeper::SetImageByBytes(&picture, engine::EncodePng(engine::Image(2, 2)));
    EXPECT_TRUE(picture.CurrentSprite().texture);
    EXPECT_EQ(picture.Tint(), engine::Color());
}

struct DownloadedPictureTest : LoadUITest {
    DownloadedPictureTest() {
        engine::SetPersistentFolder(folder.Path());
        for (const char* path : {"/face", "/flag"}) {
            const engine::Bytes file = engine::EncodePng(engine::Image(2, 2));
            server.Serve(path, {.body = {file.begin(), file.end()}});
        }
    }
    // Answers whether something else is shown then.
    bool ShowAndWait(const char* path) {
        const engine::Sprite before = picture.CurrentSprite();
        DownloadSyncKeeper::SetUrlRawImage(&picture, server.Url(path));
        return Await([&] {
            tolvi::DownLoadManager::Instance().MainThreadUpdate();
            return picture.CurrentSprite().texture && picture.CurrentSprite() != before;
        });
    }

    const test::TemporaryFolder folder;
    test::HttpServer server;
    engine::Picture& picture = root->Add<engine::Picture>();
};

TEST_F(DownloadedPictureTest, ComesBackAfterAnIconOrTheNoticeOfAnother) {
    ASSERT_TRUE(ShowAndWait("/face"));
    picture.SetSprite({.name = "crown"});
    EXPECT_TRUE(ShowAndWait("/face"));
    DownloadSyncKeeper::SetUrlRawImage(&picture, server.Url("/flag"), {},
                                       DownloadSyncKeeper::Meanwhile::Notice);
    ASSERT_FALSE(picture.CurrentSprite().texture);
    EXPECT_TRUE(ShowAndWait("/face"));
}

// The server may have been unwell.
TEST_F(DownloadedPictureTest, ABrokenOneIsFetchedAgain) {
    server.Serve("/friend", {.body = "please log in"});
    DownloadSyncKeeper::SetUrlRawImage(&picture, server.Url("/friend"), {},
                                       DownloadSyncKeeper::Meanwhile::Notice);
    ASSERT_TRUE(Await([&] {
        tolvi::DownLoadManager::Instance().MainThreadUpdate();
        return bool(picture.CurrentSprite().texture);
    })) << "something stands in for it";
    const engine::Bytes file = engine::EncodePng(engine::Image(2, 2));
    server.Serve("/friend", {.body = {file.begin(), file.end()}});
    EXPECT_TRUE(ShowAndWait("/friend"));
}

TEST_F(DownloadedPictureTest, AMissingOneLeavesNothingOfTheOneBefore) {
    ASSERT_TRUE(ShowAndWait("/face"));
    DownloadSyncKeeper::SetUrlRawImage(&picture, server.Url("/nobody"));
    EXPECT_FALSE(picture.CurrentSprite().texture);
}

// The player reads that it's missing, and whoever has nothing else to show goes on from there.
struct MissingScreenTest : ClientTest {};

TEST_F(MissingScreenTest, IsToldInTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const MainSceneCanvasUI& hall = *MainSceneCanvasUI::Instance();
    Assets::Current().DefineTemplate(
        "test/broken", [](SceneObject&, const std::string&) { throw std::runtime_error("broken"); });
    int missing = 0;
    for (const char* address : {"test/broken", "test/no screen there"}) {
        const engine::Ref<SceneObject> root = hall.MainSceneFind("userInformationUIRoot");
        LoadUI<Page>(
            root, address, {}, [](Page&) {}, {}, [&] { ++missing; });
        ASSERT_TRUE(Await([] { return !Message().empty(); })) << address;
        EXPECT_FALSE(hall.uiLoading->Visible());
        Touch(hall.error_ui->close_button);
        EXPECT_EQ(root->ChildCount(), 0u) << address;
    }
    EXPECT_EQ(missing, 2);
}

}  // namespace
}  // namespace game
