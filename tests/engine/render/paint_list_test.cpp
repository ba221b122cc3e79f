#include "engine/render/paint_list.h"

#include "engine/core/log.h"
#include "tests/engine/render/picture_of.h"

namespace engine {
namespace {

TEST(PaintList, BoxHasRoundedCornersBorderAndGradient) {
    PaintList list;
    list.Box({20, 20, 80, 60},
             {.top = red, .bottom = blue, .radius = 12, .border = white, .border_width = 2});
    const Image image = PictureOf(list);
    EXPECT_THAT(image.At(21, 21), Near(black)) << "corner";
    EXPECT_THAT(image.At(19, 50), Near(black)) << "outside";
    EXPECT_THAT(image.At(20, 50), Near(white)) << "border";
    EXPECT_THAT(image.At(21, 50), Near(white)) << "border";
    EXPECT_THAT(image.At(60, 22), Near(Color{0.04f, 0, 0.96f})) << "lower end";
    EXPECT_THAT(image.At(60, 77), Near(Color{0.96f, 0, 0.04f})) << "upper end";
    EXPECT_THAT(image.At(60, 50), Near(Color{0.5f, 0, 0.5f})) << "middle";
}

TEST(PaintList, RoundEdgesAreSmooth) {
    PaintList list;
    list.Box({14, 14, 100, 100}, white, 50);
    const Image image = PictureOf(list);
    // The area of the circle, counted in coverage.
    double area = 0;
    int between = 0;
    for (const Pixel& pixel : image.pixels) {
        area += pixel.r / 255.0;
        between += pixel.r > 20 && pixel.r < 235;
    }
    EXPECT_NEAR(area, 3.14159 * 50 * 50, 40);
    EXPECT_GT(between, 150);
}

TEST(PaintList, ShadowFadesOutwards) {
    PaintList list;
    list.Shadow({44, 44, 40, 40}, 4, {.offset = {0, -4}, .blur = 16, .color = white});
    const Image image = PictureOf(list);
    EXPECT_GT(image.At(64, 60).r, 230) << "below the box";
    EXPECT_NEAR(image.At(64, 40).r, 128, 12) << "its edge, moved down by the offset";
    EXPECT_GT(image.At(64, 34).r, image.At(64, 28).r);
    EXPECT_THAT(image.At(64, 22), Near(black)) << "out of reach";
}

TEST(PaintList, PicturesAreFilledFromEverySide) {
    Texture texture(Image(8, 8, {255, 255, 255, 255}));
    // Which quarters of the picture show: lower left, lower right, upper left, upper right.
    struct Case {
        Fill fill;
        float amount;
        std::array<bool, 4> shown;
    };
    static constexpr Case cases[] = {
        {Fill::LeftToRight, 0.5f, {true, false, true, false}},
        {Fill::RightToLeft, 0.5f, {false, true, false, true}},
        {Fill::BottomToTop, 0.5f, {true, true, false, false}},
        {Fill::TopToBottom, 0.5f, {false, false, true, true}},
        {Fill::Clockwise, 0.25f, {false, false, false, true}},
        {Fill::Clockwise, 0.75f, {true, true, false, true}},
        {Fill::CounterClockwise, 0.25f, {false, false, true, false}},
        {Fill::CounterClockwise, 0.5f, {true, false, true, false}},
        {Fill::Clockwise, 1, {true, true, true, true}},
        {Fill::LeftToRight, 0, {false, false, false, false}},
        {Fill::LeftToRight, -3, {false, false, false, false}},
        {Fill::LeftToRight, 7, {true, true, true, true}},
    };
    for (const Case& one : cases) {
        PaintList list;
        list.Picture(texture, {32, 32, 64, 64}, {.tint = green, .amount = one.amount, .fill = one.fill});
        const Image image = PictureOf(list);
        static constexpr std::pair<int, int> quarters[] = {{48, 48}, {80, 48}, {48, 80}, {80, 80}};
        for (int i = 0; i < 4; ++i) {
            const auto [x, y] = quarters[i];
            EXPECT_THAT(image.At(x, y), Near(one.shown[i] ? green : black))
                << "fill " << static_cast<int>(one.fill) << ", amount " << one.amount << ", quarter " << i;
        }
        EXPECT_THAT(image.At(31, 64), Near(black));
    }
}

TEST(PaintList, PicturesStandUprightAndShowTheirPart) {
    Image two(2, 2);
    two.At(0, 0) = {255, 0, 0, 255};
    two.At(1, 0) = {0, 255, 0, 255};
    two.At(0, 1) = {0, 0, 255, 255};
    two.At(1, 1) = {255, 255, 255, 128};
    Texture texture(two);
    PaintList list;
    list.Picture(texture, {0, 0, 100, 100});
    list.Picture(texture, {108, 0, 20, 20}, {.part = {0.75f, 0, 0.25f, 0.25f}});
    const Image image = PictureOf(list);
    EXPECT_THAT(image.At(5, 5), Near(red));
    EXPECT_THAT(image.At(95, 5), Near(green));
    EXPECT_THAT(image.At(5, 95), Near(blue));
    EXPECT_THAT(image.At(95, 95), Near(Color{0.5f, 0.5f, 0.5f})) << "half transparent";
    EXPECT_THAT(image.At(125, 5), Near(green));
}

TEST(PaintList, PicturesLookTheOtherWayAndFadeFromOneColourToAnother) {
    Image two(2, 1, {255, 255, 255, 255});
    two.At(0, 0) = {0, 0, 0, 255};
    Texture texture(two);
    for (const float radius : {0.0f, 8.0f}) {
        PaintList list;
        list.Picture(texture, {0, 0, 120, 120},
                     {.tint = red, .upper_tint = blue, .radius = radius, .mirrored = true});
        const Image image = PictureOf(list);
        EXPECT_THAT(image.At(115, 60), Near(black)) << "what was left is right";
        EXPECT_GT(image.At(10, 12).r, 220);
        EXPECT_GT(image.At(10, 108).b, 220);
        EXPECT_THAT(image.At(10, 60), Near(Color{0.5f, 0, 0.5f}));
        EXPECT_EQ(image.At(0, 0).r > 200, radius == 0);
    }
}

TEST(PaintList, ARoundPictureHasARoundSector) {
    Texture texture(Image(8, 8, {255, 255, 255, 255}));
    PaintList list;
    list.Picture(texture, {14, 14, 100, 100}, {.amount = 0.25f, .fill = Fill::Clockwise, .radius = 50});
    const Image image = PictureOf(list);
    EXPECT_THAT(image.At(90, 90), Near(white));
    EXPECT_THAT(image.At(110, 110), Near(black)) << "in the corner, outside of the circle";
    EXPECT_THAT(image.At(90, 40), Near(black)) << "not in the sector";
}

TEST(PaintList, CornersHaveRadiiOfTheirOwn) {
    PaintList list;
    list.Box({10, 10, 100, 100}, {.top = red, .bottom = red, .border = white, .border_width = 2},
             {.upper_left = 40, .lower_right = 20});
    const auto check = [](const Image& image) {
        EXPECT_THAT(image.At(18, 102), Near(black)) << "upper left";
        EXPECT_THAT(image.At(108, 108), Near(white)) << "upper right";
        EXPECT_THAT(image.At(11, 11), Near(white)) << "lower left";
        EXPECT_THAT(image.At(107, 12), Near(black)) << "lower right";
        EXPECT_THAT(image.At(60, 60), Near(red));
    };
    check(PictureOf(list));
    PaintList half;
    half.Box({5, 5, 50, 50}, {.top = red, .bottom = red, .border = white, .border_width = 1},
             {.upper_left = 20, .lower_right = 10});
    check(PictureOf(half, {.scale = 2}));
}

TEST(PaintList, MasksLetSomePlacesBeSeen) {
    PaintList list;
    list.Box({0, 0, 128, 128}, white);
    const MaskHole holes[] = {{.area = {10, 10, 40, 40}, .radius = 16},
                              {.area = {60, 40, 60, 30}, .is_ellipse = true, .light = 0.5f}};
    list.Mask({0, 0, 128, 128}, black, holes);
    const Image image = PictureOf(list);
    const Color half = {0.5f, 0.5f, 0.5f};
    for (const auto& [x, y, color] : {std::tuple(30, 30, white),
                                      {12, 30, white},
                                      {12, 12, black},
                                      {90, 55, half},
                                      {64, 55, half},
                                      {64, 66, black},
                                      {55, 20, black},
                                      {30, 55, black},
                                      {2, 2, black},
                                      {126, 126, black}}) {
        EXPECT_THAT(image.At(x, y), Near(color)) << x << ", " << y;
    }
}

TEST(PaintList, LinesRunAnyWay) {
    PaintList list;
    list.Line({20, 20}, {100, 100}, 10, red);
    const Image image = PictureOf(list);
    EXPECT_THAT(image.At(60, 60), Near(red));
    EXPECT_THAT(image.At(63, 58), Near(red)) << "less than half its width away";
    EXPECT_THAT(image.At(66, 54), Near(black));
    EXPECT_THAT(image.At(102, 102), Near(red)) << "its round end";
    EXPECT_THAT(image.At(106, 106), Near(black));
}

TEST(PaintList, DestroyedTexturesDrawNothing) {
    auto texture = std::make_unique<Texture>(Image(8, 8, {255, 255, 255, 255}));
    PaintList list;
    list.Picture(texture.get(), {0, 0, 64, 64});
    list.Box({64, 64, 64, 64}, red);
    texture.reset();
    list.Picture(texture.get(), {0, 0, 64, 64});
    const Image image = PictureOf(list);
    EXPECT_THAT(image.At(32, 32), Near(black));
    EXPECT_THAT(image.At(96, 96), Near(red));
}

TEST(PaintList, TextStandsInItsArea) {
    // Where the ink is: left, bottom, right, top.
    const auto ink = [](AlignX x, AlignY y) {
        PaintList list;
        list.Text("中H", {10, 20, 100, 80}, {.size = 20, .color = green}, x, y);
        const Image image = PictureOf(list);
        std::array<int, 4> box = {picture_size, picture_size, 0, 0};
        for (int row = 0; row < picture_size; ++row) {
            for (int column = 0; column < picture_size; ++column) {
                const Pixel& pixel = image.At(column, row);
                EXPECT_EQ(pixel.r + pixel.b, 0) << "no colour but the text's";
                if (pixel.g < 100) continue;
                box = {std::min(box[0], column), std::min(box[1], row), std::max(box[2], column),
                       std::max(box[3], row)};
            }
        }
        return box;
    };
    const auto left = ink(AlignX::Left, AlignY::Top);
    EXPECT_NEAR(left[0], 12, 2);
    EXPECT_NEAR(left[3], 94, 2) << "half of the space between lines above it";
    const auto right = ink(AlignX::Right, AlignY::Bottom);
    EXPECT_NEAR(right[2], 107, 2);
    EXPECT_NEAR(right[1], 26, 2);
    const auto middle = ink(AlignX::Center, AlignY::Middle);
    EXPECT_NEAR((middle[0] + middle[2]) / 2.0, 60, 1.5);
    EXPECT_NEAR((middle[1] + middle[3]) / 2.0, 60, 1.5);
}

TEST(PaintList, TextIsSharp) {
    // Stems of letters and of Chinese characters reach the full colour, in all sizes that screens use.
    for (const float size : {14.0f, 16.0f, 18.0f, 21.0f, 28.0f}) {
        PaintList list;
        list.Text("中日H", {0.3f, 10.7f, 128, 64}, {.size = size, .color = white});
        const Image image = PictureOf(list);
        const auto full = std::count_if(image.pixels.begin(), image.pixels.end(),
                                        [](const Pixel& pixel) { return pixel.r > 230; });
        EXPECT_GT(full, static_cast<int>(size) * 2) << size;
    }
}

TEST(PaintList, OutlineLiesBehindTheText) {
    PaintList list;
    list.Box({0, 0, 128, 128}, white);
    list.Text("I", {0, 0, 128, 128}, {.size = 60, .color = white, .outline = 3, .outline_color = red},
              AlignX::Center);
    const Image image = PictureOf(list);
    EXPECT_THAT(image.At(64, 64), Near(white));
    const auto reds = std::count_if(image.pixels.begin(), image.pixels.end(),
                                    [](const Pixel& pixel) { return pixel.r > 250 && pixel.g < 20; });
    EXPECT_GT(reds, 2 * 40 * 2);
}

TEST(PaintList, EveryContentHasItsOwnRevision) {
    PaintList list;
    const uint64_t empty = list.Revision();
    list.Box({0, 0, 8, 8}, red);
    const uint64_t one = list.Revision();
    list.Clear();
    list.Box({0, 0, 8, 8}, red);
    EXPECT_NE(empty, one);
    EXPECT_NE(one, list.Revision());
    const PaintList copy = list;
    EXPECT_EQ(copy.Revision(), list.Revision());
}

}  // namespace
}  // namespace engine
