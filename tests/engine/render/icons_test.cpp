#include "engine/render/icons.h"

#include <gtest/gtest.h>
#include <numeric>

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/render/vector_shape.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

double AreaOf(std::string_view path) {
    const std::vector<uint8_t> coverage = FillPath(path, 100, 200);
    return std::accumulate(coverage.begin(), coverage.end(), 0.0) / 255 / 4;
}

TEST(VectorShape, FillsEveryKindOfPath) {
    struct Case {
        std::string_view path;
        double area;
    };
    static constexpr Case cases[] = {
        {"M10 10H60V60H10Z", 2500},
        {"m10,10 50,0 0,50 -50,0z", 2500},
        {"M10 10h50v50h-50zm60 60h10v10h-10z", 2600},
        {"M10 10L60 10 60 60 10 60Z M20 20V50H50V20Z", 1600},  // turns the other way: a hole
        {"M10 50A40 40 0 0 1 90 50A40 40 0 0 1 10 50Z", 5026.5},
        {"M10 50a40 40 0 1080 0a40 40 0 10-80 0z", 5026.5},  // flags need nothing between them
        {"M50 50V10a40 40 0 0 1 40 40z", 1256.6},
        {"M50 50V10a40 40 0 1 1-40 40z", 3769.9},
        {"M0 0Q50 0 50 50T100 100H0z", 5000},
        {"M0 100C0 50 50 50 50 50S100 50 100 0V100z", 5000},
        {"M10 10h50.5.5v50h-51z", 2550},
    };
    for (const auto& [path, area] : cases) EXPECT_NEAR(AreaOf(path), area, area * 0.01) << path;
    for (const std::string_view broken : {"", "10 10", "M10", "M1 1Lx", "M0 0a1 1 0 2 0 5 5", "M0 0H10Z5"}) {
        EXPECT_EQ(AreaOf(broken), 0) << broken;
    }
}

TEST(VectorShape, StandsUpright) {
    // A triangle with its tip at the top; the first row is the lowest.
    const std::vector<uint8_t> coverage = FillPath("M50 0L100 100H0z", 100, 50);
    EXPECT_EQ(coverage[0 * 50 + 4], 255);
    EXPECT_EQ(coverage[48 * 50 + 4], 0);
}

TEST(Icons, ComeFromTheirFileOrArePlainShapes) {
    const test::TemporaryFolder folder;
    ASSERT_TRUE(WriteTextFile(folder.Path() + "/icons.txt",
                              "square M0 0H512V512H0z\ntable M0 0H512V384H0z\nbroken Mx\n"));
    Icons icons;
    {
        const LogCapture log;
        EXPECT_FALSE(icons.Load(folder.Path() + "/none.txt"));
        EXPECT_EQ(log.Count(LogLevel::Warning), 1);
    }
    EXPECT_NE(icons.Find("square", 20).texture, nullptr) << "a plain shape";
    EXPECT_TRUE(icons.Load(folder.Path() + "/icons.txt"));
    EXPECT_TRUE(icons.Has("square"));
    EXPECT_EQ(icons.EmptyBelow("square"), 0);
    EXPECT_EQ(icons.EmptyBelow("table"), 0.25f);
    const GlyphPicture& square = icons.Find("square", 20);
    ASSERT_NE(square.texture, nullptr);
    EXPECT_EQ(square.texture->Pixels().At(square.x, square.y).a, 255);
    EXPECT_EQ(&square, &icons.Find("square", 20));
    EXPECT_NE(icons.Find("of another name", 20).texture, nullptr);
}

}  // namespace
}  // namespace engine
