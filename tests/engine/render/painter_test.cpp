#include "engine/render/painter.h"

#include <random>

#include "engine/core/log.h"
#include "tests/engine/render/picture_of.h"

namespace engine {
namespace {

PaintList BoxList(const Rect& area, const Color& color) {
    PaintList list;
    list.Box(area, color);
    return list;
}

TEST(Painter, PlacesLists) {
    const PaintList list = BoxList({-10, -5, 20, 10}, red);
    struct Case {
        Placement placement;
        Vec2 inside;
        Vec2 outside;
    };
    const Case cases[] = {
        {{.offset = {64, 64}}, {73, 68}, {75, 64}},
        {{.offset = {64.4f, 63.6f}}, {54, 59}, {53, 64}},
        {{.offset = {64, 64}, .scale = 3}, {92, 77}, {96, 64}},
        {{.offset = {64, 64}, .degrees = 90}, {60, 72}, {72, 64}},
        {{.offset = {64, 64}, .degrees = 45}, {69, 69}, {69, 58}},
        {{.offset = {64, 64}, .clip = {64, 0, 128, 128}}, {65, 64}, {62, 64}},
        {{.offset = {64, 64}, .degrees = 90, .clip = {0, 64, 128, 64}}, {64, 70}, {64, 60}},
    };
    for (const Case& one : cases) {
        const Image image = PictureOf(list, one.placement);
        const auto at = [&](Vec2 place) {
            return image.At(static_cast<int>(place.x), static_cast<int>(place.y));
        };
        EXPECT_THAT(at(one.inside), Near(red)) << &one - cases;
        EXPECT_THAT(at(one.outside), Near(black)) << &one - cases;
    }
    EXPECT_THAT(PictureOf(list, {.offset = {64, 64}, .opacity = 0.5f}).At(64, 64), Near(Color{0.5f, 0, 0}));
}

// Boxes, pictures and texts are gathered by kind, but what comes later still lies above.
TEST(Painter, KeepsTheOrderOfWhatOverlaps) {
    Texture first(Image(4, 4, {255, 255, 255, 255}));
    Texture second(Image(4, 4, {255, 255, 255, 255}));
    PaintList pile;
    pile.Box({0, 0, 100, 100}, red);
    pile.Picture(first, {10, 10, 80, 80}, {.tint = green});
    pile.Box({20, 20, 60, 60}, blue);
    pile.Picture(second, {30, 30, 40, 40}, {.tint = red});
    pile.Picture(first, {40, 40, 20, 20}, {.tint = white});
    const Image image = PictureOf(pile);
    EXPECT_THAT(image.At(5, 50), Near(red));
    EXPECT_THAT(image.At(15, 50), Near(green));
    EXPECT_THAT(image.At(25, 50), Near(blue));
    EXPECT_THAT(image.At(35, 50), Near(red));
    EXPECT_THAT(image.At(50, 50), Near(white));
}

TEST(Painter, RoundsTheCornersOfPictures) {
    Texture texture(Image(4, 4, {255, 255, 255, 255}));
    PaintList list;
    list.Picture(texture, {14, 14, 100, 60}, {.tint = red, .radius = 20});
    const Image whole = PictureOf(list);
    const auto check = [](const Image& image, Vec2 corner, Vec2 inwards, float radius) {
        // Along the diagonal the edge is at 0.29 of the radius.
        const auto at = [&](float way) {
            const Vec2 place = corner + inwards * way;
            return image.At(static_cast<int>(place.x), static_cast<int>(place.y));
        };
        EXPECT_THAT(at(radius * 0.29f - 2), Near(black));
        EXPECT_THAT(at(radius * 0.29f + 2), Near(red));
    };
    check(whole, {14, 14}, {1, 1}, 20);
    check(whole, {113, 73}, {-1, -1}, 20);
    for (int y = 15; y < 73; ++y) EXPECT_THAT(whole.At(60, y), Near(red)) << "without a seam, " << y;
    EXPECT_THAT(whole.At(14, 44), Near(red));
    check(PictureOf(list, {.scale = 0.5f}), {7, 7}, {1, 1}, 10);

    PaintList part;
    part.Picture(texture, {14, 14, 100, 60}, {.tint = red, .amount = 0.5f, .radius = 20});
    const Image left = PictureOf(part);
    check(left, {14, 14}, {1, 1}, 20);
    EXPECT_THAT(left.At(63, 15), Near(red)) << "where it's cut there is no corner";
    EXPECT_THAT(left.At(65, 44), Near(black));
}

TEST(Painter, WidgetsSideBySideShareDrawCalls) {
    std::vector<PaintList> widgets(60);
    Host& host = TestHost();
    Painter painter;
    painter.Begin(host.Width(), host.Height());
    for (size_t i = 0; i < widgets.size(); ++i) {
        widgets[i].Box({0, 0, 11, 11}, red);
        widgets[i].Text("8", {0, 0, 11, 11}, {.size = 10});
        painter.Draw(widgets[i],
                     {.offset = {static_cast<float>(i % 10 * 12), static_cast<float>(i / 10 * 12)}});
    }
    painter.End();
    EXPECT_EQ(painter.Quads(), 121) << "with the black behind everything";
    EXPECT_EQ(painter.DrawCalls(), 2);
}

// Mesa's software driver has quicker ways for small and for upright things; all must look the same.
TEST(Painter, ColorsAreExactInCallsOfEverySize) {
    Texture texture(Image(4, 4, {255, 255, 255, 255}));
    for (const int count : {1, 10, 200, 4000, 20000}) {
        PaintList list;
        const auto color = [](int i) {
            return Color{static_cast<float>(i % 200) / 255, static_cast<float>(i / 200 % 200) / 255, 1};
        };
        const auto place = [](int i) { return std::pair(i % 63 * 2, i / 63 % 63 * 2); };
        for (int i = 0; i < count; ++i) {
            const auto [x, y] = place(i);
            list.Picture(texture, {static_cast<float>(x), static_cast<float>(y), 2, 2}, {.tint = color(i)});
        }
        const Image image = PictureOf(list);
        for (int i = std::max(0, count - 63 * 63); i < count; ++i) {
            const auto [x, y] = place(i);
            ASSERT_THAT(image.At(x, y), Near(color(i))) << i << " of " << count;
        }
    }
}

TEST(Painter, AnUnchangedFrameCostsNothing) {
    Host& host = TestHost();
    Painter painter;
    const PaintList list = BoxList({10, 10, 20, 20}, red);
    const auto frame = [&](const Placement& placement = {}) {
        painter.Begin(host.Width(), host.Height());
        painter.Draw(list, placement);
        return painter.End();
    };
    EXPECT_TRUE(frame());
    EXPECT_FALSE(frame());
    EXPECT_EQ(painter.DrawCalls(), 0);
    EXPECT_THAT(host.Capture().At(15, 15), Near(red)) << "the picture stays";
    EXPECT_TRUE(frame({.offset = {50, 50}}));
    EXPECT_THAT(host.Capture().At(15, 15), Near(black));
    EXPECT_THAT(host.Capture().At(65, 65), Near(red));
}

TEST(Painter, DrawsEverythingOverWhatOthersHaveDrawn) {
    Host& host = TestHost();
    PictureOf(BoxList({0, 0, 128, 128}, blue));
    Painter painter;
    const PaintList list = BoxList({10, 10, 20, 20}, red);
    for (int frame = 0; frame < 2; ++frame) {
        painter.Begin(host.Width(), host.Height(), Under::Other);
        painter.Draw(list);
        EXPECT_TRUE(painter.End());
        EXPECT_THAT(host.Capture().At(15, 15), Near(red));
        EXPECT_THAT(host.Capture().At(50, 50), Near(blue));
    }
}

TEST(Painter, SeesChangedAndDestroyedTextures) {
    Host& host = TestHost();
    Painter painter;
    auto texture = std::make_unique<Texture>(Image(4, 4, {255, 255, 255, 255}));
    PaintList list;
    list.Picture(texture.get(), {0, 0, 64, 64});
    const auto color = [&] {
        painter.Begin(host.Width(), host.Height());
        painter.Draw(list);
        painter.End();
        return host.Capture().At(8, 8);
    };
    EXPECT_THAT(color(), Near(white));
    texture->Write(-1, -1, Image(3, 3, {0, 255, 0, 255}));
    EXPECT_THAT(color(), Near(green));
    texture.reset();
    EXPECT_THAT(color(), Near(black));
}

TEST(Painter, SurvivesAListThatWentTooEarly) {
    const LogCapture log;
    const Image image = PictureOf([](Painter& painter) { painter.Draw(BoxList({0, 0, 64, 64}, red)); });
    EXPECT_THAT(image.At(8, 8), Near(black));
    EXPECT_EQ(log.Count(LogLevel::Error, "destroyed"), 1);
}

// Whatever changes from frame to frame, redrawing the changed parts gives the same picture as drawing it all.
TEST(Painter, PartsAddUpToTheWholePicture) {
    std::mt19937 random(7);
    const auto number = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    const auto part = [&] { return static_cast<float>(number(101)) / 100; };
    Texture texture(Image(16, 16, {255, 200, 100, 180}));

    const auto fill = [&](PaintList& list) {
        list.Clear();
        const Rect area = {0, 0, static_cast<float>(8 + number(60)), static_cast<float>(8 + number(40))};
        switch (number(4)) {
            case 0:
                list.Shadow(area, 5, {.blur = 12});
                [[fallthrough]];
            case 1:
                list.Box(area,
                         {{part(), part(), part()}, {part(), part(), part(), part()}, part() * 12, white, 1});
                break;
            case 2:
                list.Picture(texture, area, {.amount = part(), .fill = static_cast<Fill>(number(6))});
                break;
            default:
                list.Text("名字 12", area, {.size = 14, .outline = 1});
                break;
        }
    };
    const auto placement = [&] {
        Placement made = {.offset = {part() * 140 - 20, part() * 140 - 20}};
        if (number(4) == 0) made.degrees = part() * 360;
        if (number(4) == 0) made.scale = 0.5f + part();
        if (number(4) == 0) made.opacity = part();
        if (number(4) == 0) made.clip = {part() * 60, part() * 60, 50, 50};
        return made;
    };

    // This one keeps its picture.
    const auto host = Host::MakeOffscreen(picture_size, picture_size);
    Painter steady;
    std::vector<std::unique_ptr<PaintList>> lists;
    std::vector<Placement> placements;
    for (int frame = 0; frame < 60; ++frame) {
        if (lists.size() < 12 || number(3) == 0) {
            const int at = number(static_cast<int>(lists.size()) + 1);
            fill(**lists.insert(lists.begin() + at, std::make_unique<PaintList>()));
            placements.insert(placements.begin() + at, placement());
        }
        if (lists.size() > 20 || number(4) == 0) {
            const int at = number(static_cast<int>(lists.size()));
            lists.erase(lists.begin() + at);
            placements.erase(placements.begin() + at);
        }
        for (size_t i = 0; i < lists.size(); ++i) {
            if (number(8) == 0) fill(*lists[i]);
            if (number(8) == 0) placements[i] = placement();
        }
        const auto draw = [&](Painter& painter) {
            for (size_t i = 0; i < lists.size(); ++i) painter.Draw(*lists[i], placements[i]);
        };
        const Image whole = PictureOf(draw);
        host->BeginFrame();
        steady.Begin(picture_size, picture_size);
        draw(steady);
        steady.End();
        const Image left = host->Capture();
        for (size_t i = 0; i < whole.pixels.size(); ++i) {
            const Pixel& a = whole.pixels[i];
            const Pixel& b = left.pixels[i];
            const int differ = std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
            ASSERT_LE(differ, 2) << "frame " << frame << ", x " << i % picture_size << ", y "
                                 << i / picture_size;
        }
    }
}

}  // namespace
}  // namespace engine
