#include "engine/ui/canvas.h"

#include "engine/ui/picture.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

// One colour, and a count of how often it was put together.
class Plate : public Graphic {
  public:
    explicit Plate(const Color& color) : color_(color) {}

    void SetColor(const Color& color) {
        color_ = color;
        Repaint();
    }

    int painted = 0;

  protected:
    void Paint(const Sheet& sheet) override {
        ++painted;
        sheet.list.Box(sheet.area, color_);
    }

  private:
    Color color_;
};

class CanvasTest : public UiTest {};

TEST_F(CanvasTest, DrawsLaterSiblingsInFront) {
    SceneObject& reds = Put<Plate>(root, "red", {100, 100, 100, 100}, red).Object();
    SceneObject& greens = Put<Plate>(root, "green", {150, 100, 100, 100}, green).Object();
    Put<Plate>(reds, "blue", {0, 0, 20, 20}, blue);
    Image image = Shot();
    EXPECT_THAT(image.At(105, 105), Near(blue));
    EXPECT_THAT(image.At(140, 150), Near(red));
    EXPECT_THAT(image.At(160, 150), Near(green));
    EXPECT_THAT(image.At(260, 150), Near(black));

    reds.MoveToFront();
    EXPECT_THAT(Shot().At(160, 150), Near(red));
    reds.Get<Plate>()->SetEnabled(false);
    EXPECT_THAT(Shot().At(160, 150), Near(green));
    reds.Get<Plate>()->SetEnabled(true);
    reds.SetActive(false);
    image = Shot();
    EXPECT_THAT(image.At(105, 105), Near(black));
    EXPECT_THAT(image.At(160, 150), Near(green));
    greens.DestroyNow();
    EXPECT_THAT(Shot().At(160, 150), Near(black));
}

TEST_F(CanvasTest, ClipsShiftsFadesAndTurnsWhatIsBelow) {
    SceneObject& frame = SceneObject::Make("frame", root);
    Area& area = frame.Add<Area>(AreaLayout{.size = {100, 100}});  // around 640, 360
    Put<Plate>(frame, "plate", {-50, 40, 200, 20}, red);
    area.SetClips(true);
    Image image = Shot();
    EXPECT_THAT(image.At(600, 360), Near(red));
    EXPECT_THAT(image.At(580, 360), Near(black));

    area.SetClips(false);
    area.SetShift({0, 30});
    area.SetOpacity(0.5f);
    image = Shot();
    EXPECT_THAT(image.At(580, 390), Near(Hex(0x800000)));
    EXPECT_THAT(image.At(580, 360), Near(black));

    area.SetShift({});
    area.SetOpacity(1);
    frame.SetLocalRotation(Quaternion::AngleAxis(90, {0, 0, 1}));
    image = Shot();
    EXPECT_THAT(image.At(640, 450), Near(red));
    EXPECT_THAT(image.At(580, 360), Near(black));
}

TEST_F(CanvasTest, PaintsOnlyWhatHasChanged) {
    Plate& still = Put<Plate>(root, "still", {100, 100, 100, 100}, red);
    Plate& busy = Put<Plate>(root, "busy", {300, 100, 100, 100}, red);
    runtime.Frame();
    busy.SetColor(green);
    runtime.Frame();
    runtime.Frame();
    EXPECT_EQ(still.painted, 1);
    EXPECT_EQ(busy.painted, 2);

    // While it grows it's only stretched; at rest it's painted in its new size.
    for (const float scale : {1.1f, 1.2f, 1.3f}) {
        still.Object().SetLocalScale({scale, scale, 1});
        runtime.Frame();
    }
    EXPECT_EQ(still.painted, 1);
    EXPECT_THAT(Screen().Capture().At(87, 150), Near(red));
    runtime.Frame();
    runtime.Frame();
    EXPECT_EQ(still.painted, 2);
}

TEST_F(CanvasTest, FillsScreensOfAnySize) {
    const std::unique_ptr<Host> wide = Host::MakeOffscreen(900, 360);
    Runtime other;
    Display small(*wide, other);
    SceneObject& object = SceneObject::Make("canvas");
    EXPECT_EQ(object.Add<Canvas>().Scale(), 0.5f);
    EXPECT_EQ(Area::Of(object)->Size(), (Vec2{1800, 720}));
    AddWidget<Plate>(object, "corner", AreaLayout::At(0, 0, 20, 20), red);
    other.Frame();
    const Image image = wide->Capture();
    EXPECT_THAT(image.At(9, 350), Near(red));
    EXPECT_THAT(image.At(11, 350), Near(black));
}

TEST_F(CanvasTest, TextsThatFitAsDesignedAreWholeOnOtherScreens) {
    const std::unique_ptr<Host> tablet = Host::MakeOffscreen(1024, 768);
    Runtime other;
    Display small(*tablet, other);
    SceneObject& object = SceneObject::Make("canvas");
    ASSERT_EQ(object.Add<Canvas>().Scale(), 0.8f);
    const std::string name = "盾之魂";
    Text& text = AddWidget<Text>(object, "name", AreaLayout::At(0, 0, 3 * 16, 24), name);
    EXPECT_EQ(text.FittingBytes(), name.size());
    text.SetValue(name + name);
    EXPECT_LT(text.FittingBytes(), 2 * name.size());
}

TEST_F(CanvasTest, PicturesShowTheirPart) {
    Texture texture{engine::Image(40, 20, {255, 0, 0, 255})};
    Picture& picture = Put<Picture>(root, "picture", {100, 100, 10, 10});
    picture.SetTexture(texture);
    picture.UseNativeSize();
    EXPECT_EQ(Area::Of(picture.Object())->Size(), (Vec2{40, 20}));
    Area::Of(picture.Object())->SetSize({100, 100});
    picture.SetTint(Hex(0xffffff, 0.5f));
    picture.SetAmount(0.5f);
    const Rect area = Area::Of(picture.Object())->ScreenRect();
    const auto at = [&](float share, const Image& image) {
        return image.At(static_cast<int>(area.x + area.width * share), static_cast<int>(area.Center().y));
    };
    Image image = Shot();
    EXPECT_THAT(at(0.4f, image), Near(Hex(0x800000)));
    EXPECT_THAT(at(0.6f, image), Near(black));
    picture.SetAmount(2);
    EXPECT_THAT(at(0.6f, Shot()), Near(Hex(0x800000)));
    EXPECT_EQ(picture.Amount(), 2);
    picture.SetTexture(nullptr);
    EXPECT_THAT(at(0.4f, Shot()), Near(black));
}

TEST_F(CanvasTest, PicturesAreCutToTheShapeOfTheirPlace) {
    engine::Image colors(30, 10, {255, 0, 0, 255});
    for (int i = 0; i < 100; ++i) colors.At(10 + i % 10, i / 10) = {0, 255, 0, 255};
    Texture texture{colors};
    auto& picture = Put<Picture>(root, "picture", {100, 100, 60, 60});
    picture.SetTexture(texture);
    const Image image = Shot();
    EXPECT_THAT(image.At(105, 130), Near(green));
    EXPECT_THAT(image.At(155, 130), Near(green));
    picture.SetWhole(true);
    const Image whole = Shot();
    EXPECT_THAT(whole.At(105, 110), Near(red));
    EXPECT_THAT(whole.At(130, 110), Near(green)) << "on the lower edge";
    EXPECT_THAT(whole.At(130, 130), Near(black));

    engine::Image row(30, 1, {255, 0, 0, 255});
    for (int i = 10; i < 20; ++i) row.At(i, 0) = {0, 255, 0, 255};
    Texture shade{row};
    Put<Picture>(root, "shade", {200, 100, 60, 60}).SetTexture(shade);
    EXPECT_THAT(Shot().At(203, 130), Near(red)) << "all of it is seen";
}

TEST_F(CanvasTest, IconsTakeThePlaceOfMissingArt) {
    Picture& icon = Put<Picture>(root, "icon", {100, 100, 200, 100}, Sprite{.name = "sword"});
    const auto lit = [&](int from, int to) {
        const Image image = Shot();
        int count = 0;
        for (int y = 100; y < 200; ++y) {
            for (int x = from; x < to; ++x) count += image.At(x, y).r > 100;
        }
        return count;
    };
    EXPECT_GT(lit(150, 200), 100);
    EXPECT_GT(lit(200, 250), 100);
    EXPECT_EQ(lit(100, 150), 0) << "it keeps its proportions";
    icon.SetAmount(0.5f);
    EXPECT_GT(lit(150, 200), 100);
    EXPECT_EQ(lit(200, 250), 0);
}

}  // namespace
}  // namespace engine
