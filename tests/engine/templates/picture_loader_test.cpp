#include "engine/templates/picture_loader.h"

#include <array>
#include <gmock/gmock.h>

#include "engine/bundles/bundle.h"
#include "engine/io/files.h"
#include "engine/templates/flat_figure.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/temporary_folder.h"

namespace engine {

namespace {

class PictureLoaderTest : public UiTest {
  protected:
    // Width and height differ, and neither is the picture's 60, so a change to native size can be
    // told from the kept one.
    PictureLoaderTest() {
        Assets::Current().Define<Texture>("red", [](const std::string&) {
            return std::make_unique<Texture>(Image(30, 20, {255, 0, 0, 255}));
        });
    }
    // Gives a load that was started time to finish and reach the picture.
    void Frames() {
        for (int i = 0; i < 4; ++i) runtime.Frame();
    }

    Picture& picture = Put<Picture>(root, "picture", {100, 100, 60, 60});
    // Declared after picture, because members are initialised in this order and the loader is
    // taken from it.
    PictureLoader& loader = PictureLoader::Of(picture);
};

TEST_F(PictureLoaderTest, TheLatestRequestCounts) {
    loader.Show("first");
    Frames();
    ASSERT_TRUE(picture.CurrentSprite().texture);
    loader.Show("second");
    EXPECT_FALSE(picture.CurrentSprite().texture) << "an icon stands in";
    EXPECT_FALSE(picture.CurrentSprite().name.empty());
    // Asked again while "second" is still on its way, so a late "second" must not replace it.
    loader.Show("first");
    Frames();
    EXPECT_EQ(picture.CurrentSprite().name, "first");
    const Ref<Texture> first = picture.CurrentSprite().texture;
    EXPECT_TRUE(first);
    // Neither of these names may clear or change what is shown.
    loader.Show("empty");
    loader.Show(" ");
    Frames();
    EXPECT_EQ(picture.CurrentSprite().texture, first);
}

TEST_F(PictureLoaderTest, WhatSomebodyElseHasLoadedIsSeenAtOnce) {
    // Keeps the texture loaded, so that Show finds it ready and no frame is needed before the
    // checks.
    const auto held = Assets::Current().Load<Texture>("red");
    Frames();
    loader.Show("red", PictureLoader::Size::Native);
    EXPECT_EQ(picture.CurrentSprite().texture, held->Result());
    EXPECT_EQ(Area::Of(picture.Object())->Size().x, 30);
    held->Release();
    Frames();
    EXPECT_TRUE(picture.CurrentSprite().texture) << "it holds what it shows";
}

TEST_F(PictureLoaderTest, WhatIsNotShownIsReleased) {
    loader.Show("first");
    Frames();
    // Doesn't keep the texture alive, or the check after the next Show could not turn false.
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
    // Copied before any frame has run and with the original destroyed next, so the texture can
    // only come from the copy's own request.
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
    // With no picture there is nothing to see, so "0" is not noted; "1" is dropped because "2"
    // replaces its request on the same picture.
    ShowAsset(nullptr, "none", PictureLoader::Size::Kept, note("0"));
    ShowAsset(picture, "first", PictureLoader::Size::Kept, note("1"));
    loader.Show("second", PictureLoader::Size::Kept, note("2"));
    EXPECT_EQ(seen, "");
    Frames();
    EXPECT_EQ(seen, "2");
}

// ---- paintings that come while the game goes on

TEST_F(PictureLoaderTest, WhatStandsInGoesWhenThePaintingComes) {
    const test::TemporaryFolder folder;
    const std::string bundle = folder / "art0";
    const std::string address = "hero/1/portrait.png";
    Assets& assets = Assets::Current();
    assets.Files().UseDownloads({{address, {.path = bundle, .inside = address}}});
    constexpr Pixel red = {255, 0, 0, 255};
    const auto place = [&](const char* name, float x) -> SceneObject& {
        SceneObject& object = SceneObject::Make(name, root);
        object.Add<Area>(AreaLayout::At(x, 0, 40, 40));
        return object;
    };
    loader.Show("hero/1/portrait");
    place("portrait", 200).Add<PaintedPicture>(PaintedPicture::Style::Portrait).SetAddress("hero/1/portrait");
    FlatFigure::Build(place("figure", 300), "spine_heros/hero/1/spine/hero/1/spine.prefab");
    SceneObject& other = place("other", 400);
    other.Add<StandsInFor>("hero/1/portrait");
    const auto colors = [&] {
        // Loading has to end first, whether it fails or not; the frames after it bring the result
        // to the screen.
        runtime.Run([&] { return !assets.IsLoading(); });
        Frames();
        const Image shot = Shot();
        // Points inside the three places: the layout counts y from the bottom, so a 40 by 40 area
        // at x 200 has its centre at (220, 720 - 20).
        return std::array{shot.At(130, 130), shot.At(220, 700), shot.At(320, 700)};
    };
    const auto before = colors();
    EXPECT_THAT(before, testing::Each(testing::Ne(red)));

    WriteTextFile(bundle, "damaged on its way");
    assets.NoteNewFiles();
    EXPECT_EQ(colors()[1], before[1]) << "nothing is seen of it";

    WriteFile(bundle, PackBundle({{address, EncodePng(Image(20, 20, red))}}));
    assets.NoteNewFiles();
    EXPECT_THAT(colors(), testing::Each(red));
    // Its own object has no painting to show, so it goes inactive instead.
    EXPECT_FALSE(other.Active());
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
    // Added 30 frames into the attack, so one completion has to fall within the 40 frames that
    // follow.
    figure.completed.Add(
        engine::Callback<void(const FigureTrack&)>([&](const FigureTrack&) { ++completed; }));
    for (int i = 0; i < 40; ++i) runtime.Frame();
    EXPECT_EQ(completed, 1);
}

}  // namespace

}  // namespace engine
