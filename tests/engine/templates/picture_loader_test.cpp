#include "engine/templates/picture_loader.h"

#include "engine/templates/flat_figure.h"
#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {

namespace {

class PictureLoaderTest : public UiTest {
  protected:
    PictureLoaderTest() {
        Assets::Current().Define<Texture>("red", [](const std::string&) {
            return std::make_unique<Texture>(Image(30, 20, {255, 0, 0, 255}));
        });
    }
    void Frames() {
        for (int i = 0; i < 4; ++i) runtime.Frame();
    }

    Picture& picture = Put<Picture>(root, "picture", {100, 100, 60, 60});
    PictureLoader& loader = PictureLoader::Of(picture);
};

TEST_F(PictureLoaderTest, TheLatestRequestCounts) {
    loader.Show("first");
    Frames();
    ASSERT_TRUE(picture.CurrentSprite().texture);
    loader.Show("second");
    EXPECT_FALSE(picture.CurrentSprite().texture) << "an icon stands in";
    EXPECT_FALSE(picture.CurrentSprite().name.empty());
    loader.Show("first");
    Frames();
    EXPECT_EQ(picture.CurrentSprite().name, "first");
    const Ref<Texture> first = picture.CurrentSprite().texture;
    EXPECT_TRUE(first);
    loader.Show("empty");
    loader.Show(" ");
    Frames();
    EXPECT_EQ(picture.CurrentSprite().texture, first);
}

TEST_F(PictureLoaderTest, WhatIsNotShownIsReleased) {
    loader.Show("first");
    Frames();
    const Ref<Texture> first = picture.CurrentSprite().texture;
    loader.Show("second");
    EXPECT_FALSE(first);
    Frames();
    const Ref<Texture> second = picture.CurrentSprite().texture;
    EXPECT_TRUE(second);
    picture.Object().DestroyNow();
    EXPECT_FALSE(second);
}

TEST_F(PictureLoaderTest, ACopyLoadsForItself) {
    picture.Object().SetActive(false);
    loader.Show("red", PictureLoader::Size::Native);
    SceneObject& copy = SceneObject::Copy(picture.Object(), &root);
    picture.Object().DestroyNow();
    copy.SetActive(true);
    Frames();
    EXPECT_EQ(Area::Of(copy)->Size(), (Vec2{30, 20}));
    EXPECT_EQ(Shot().At(130, 130), (Pixel{255, 0, 0, 255}));
}

TEST_F(PictureLoaderTest, TellsOnlyTheOneWhoseAssetIsSeen) {
    std::string seen;
    const auto note = [&](const char* name) {
        return engine::Callback<void()>([&seen, name] { seen += name; });
    };
    ShowAsset(nullptr, "none", PictureLoader::Size::Kept, note("0"));
    ShowAsset(picture, "first", PictureLoader::Size::Kept, note("1"));
    loader.Show("second", PictureLoader::Size::Kept, note("2"));
    EXPECT_EQ(seen, "");
    Frames();
    EXPECT_EQ(seen, "2");
}

// ---- figures

using FlatFigureTest = UiTest;

TEST_F(FlatFigureTest, MovesWhileItPlays) {
    SceneObject& object = SceneObject::Make("hero", root);
    object.Add<Area>(AreaLayout{.size = {120, 120}});
    Figure& figure = FlatFigure::Build(object, "hero_600100");
    runtime.Frame();
    const Rect at_rest = Area::Of(*object.Find("body"))->ScreenRect();
    EXPECT_NE(Shot().At(640, 300), Pixel()) << "it's seen";

    figure.Play("attack");
    for (int i = 0; i < 30; ++i) runtime.Frame();
    const Rect lunging = Area::Of(*object.Find("body"))->ScreenRect();
    EXPECT_GT(lunging.Center().x, at_rest.Center().x + 10);
    int completed = 0;
    figure.completed.Add(
        engine::Callback<void(const FigureTrack&)>([&](const FigureTrack&) { ++completed; }));
    for (int i = 0; i < 40; ++i) runtime.Frame();
    EXPECT_EQ(completed, 1);
}

}  // namespace

}  // namespace engine
