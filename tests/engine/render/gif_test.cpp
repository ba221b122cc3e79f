#include "engine/render/gif.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

namespace engine {
namespace {

constexpr Pixel black_pixel = {0, 0, 0}, white_pixel = {255, 255, 255}, clear_pixel = {0, 0, 0, 0};

Bytes operator+(Bytes a, const Bytes& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

// Black is colour 40 of 256, white the last one.
Bytes Colors() {
    Bytes colors(256 * 3);
    std::fill(colors.end() - 3, colors.end(), 255);
    return colors;
}
const Bytes header = {'G', 'I', 'F', '8', '9', 'a', 3, 0, 5, 0, 0xf7, 0, 0};
// 3 x 5 with codes that mean themselves.
const Bytes picture = {0x2c, 0,    0,    0,    0,    3,    0,    5,    0,    0,    8,    11,
                       0x00, 0x51, 0xfc, 0x1b, 0x28, 0x70, 0xa0, 0xc1, 0x83, 0x01, 0x01, 0};
const Bytes end = {0x3b};

// Shown so many hundredths of a second; then it is as `afterwards` says.
Bytes Control(uint8_t afterwards, uint8_t hundredths, uint8_t transparent) {
    const auto flags = static_cast<uint8_t>(afterwards << 2 | 1);
    return {0x21, 0xf9, 4, flags, hundredths, 0, transparent, 0};
}

TEST(Gif, UnpacksAPicture) {
    const auto film = DecodeGif(header + Colors() + picture + end);
    ASSERT_TRUE(film && film->frames.size() == 1);
    const Image& image = film->frames[0].image;
    ASSERT_EQ(image.height, 5);
    for (int y = 0; y < 5; ++y) {
        for (int x = 0; x < 3; ++x) {
            const bool is_dark = (x == 0 && y == 4) || (x == 1 && y == 3);  // the first one is at the top
            EXPECT_EQ(image.At(x, y), is_dark ? black_pixel : white_pixel) << x << ' ' << y;
        }
    }
}

TEST(Gif, FramesLieOverEachOther) {
    const auto film = DecodeGif(header + Colors() + Control(2, 50, 255) + picture + Control(0, 100, 40) +
                                picture + Control(0, 0, 255) + picture + end);
    ASSERT_TRUE(film && film->frames.size() == 3);
    EXPECT_EQ(film->frames[0].image.At(2, 0), clear_pixel);
    EXPECT_EQ(film->frames[0].image.At(0, 4), black_pixel);
    EXPECT_EQ(film->frames[1].image.At(0, 4), clear_pixel) << "the first one was taken away";
    EXPECT_EQ(film->frames[2].image.At(0, 4), black_pixel);
    EXPECT_EQ(film->frames[2].image.At(2, 0), white_pixel);
    EXPECT_FLOAT_EQ(film->Length(), 1.6f);
    EXPECT_EQ(&film->At(0.4), &film->frames[0]);
    EXPECT_EQ(&film->At(1.6 * 4 + 0.6), &film->frames[1]);
}

TEST(GifUntrusted, BrokenOnesHarmNobody) {
    const LogCapture log;
    const Bytes whole = header + Colors() + Control(3, 9, 255) + picture + picture + end;
    for (size_t size = 0; size < whole.size(); ++size) {
        const auto film = DecodeGif(ByteView(whole).first(size));
        EXPECT_EQ(film.has_value(), size >= whole.size() - end.size() - picture.size()) << size;
    }
    for (size_t at = 6; at < whole.size(); ++at) {
        for (const uint8_t value : {uint8_t{0}, uint8_t{1}, uint8_t{0x7f}, uint8_t{0xff}}) {
            Bytes broken = whole;
            broken[at] = value;
            DecodeGif(broken);
        }
    }
}

}  // namespace
}  // namespace engine
