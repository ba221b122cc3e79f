/*
 * Encodes synthetic pictures as JPEG, passes them to DecodePhoto and judges the result by where a
 * red mark ends up. Marked paints the picture, HeldLike adds the orientation a camera would write,
 * and IsRed finds the mark again. Row 0 of an Image is its bottom, so the upper corners have the
 * largest y.
 */
#include "engine/render/photo.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

constexpr Pixel red_pixel = {230, 20, 20}, grey_pixel = {120, 120, 120};

// Upright, with a mark in the upper left corner.
Image Marked(int width, int height) {
    Image image(width, height, grey_pixel);
    for (int y = 0; y < height / 4; ++y) {
        for (int x = 0; x < width / 4; ++x) image.At(x, height - 1 - y) = red_pixel;
    }
    return image;
}

// As cameras write how they were held.
Bytes HeldLike(const Image& image, uint8_t orientation, bool is_little) {
    // The same 22 bytes in either byte order: a header that points to offset 8, then one entry
    // with tag 0x112, type 3, count 1 and the orientation as its value. The marker's length of 30
    // is 2 for itself, 6 for the Exif name and these 22.
    const Bytes little = {'I', 'I', 42, 0, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, orientation, 0, 0, 0};
    const Bytes big = {'M', 'M', 0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0};
    Bytes marker = {0xFF, 0xE1, 0, 30, 'E', 'x', 'i', 'f', 0, 0};
    marker.insert(marker.end(), is_little ? little.begin() : big.begin(),
                  is_little ? little.end() : big.end());
    Bytes file = EncodeJpeg(image, 95);
    // A JPEG begins with a two-byte start marker, which has to stay first.
    file.insert(file.begin() + 2, marker.begin(), marker.end());
    return file;
}

bool IsRed(const Pixel& pixel) {
    return pixel.r > 180 && pixel.g < 90;
}

TEST(Photo, ComesUprightHoweverTheCameraWasHeld) {
    // Where the mark is then: from the left, and from above.
    constexpr struct {
        bool is_right, is_low;
    } corners[] = {{false, false}, {true, false}, {true, true}, {false, true},
                   {false, false}, {true, false}, {true, true}, {false, true}};
    for (uint8_t orientation = 1; orientation <= 8; ++orientation) {
        const auto photo = DecodePhoto(HeldLike(Marked(96, 64), orientation, orientation % 2 == 0), 100);
        ASSERT_TRUE(photo);
        const bool is_turned = orientation >= 5;
        EXPECT_EQ(std::pair(photo->width, photo->height), is_turned ? std::pair(64, 96) : std::pair(96, 64));
        const auto& corner = corners[orientation - 1];
        const int right = photo->width - 1, high = photo->height - 1;
        for (const bool is_right : {false, true}) {
            for (const bool is_low : {false, true}) {
                EXPECT_EQ(IsRed(photo->At(is_right ? right : 0, is_low ? 0 : high)),
                          is_right == corner.is_right && is_low == corner.is_low)
                    << static_cast<int>(orientation);
            }
        }
    }
}

TEST(Photo, IsNoLargerThanAskedFor) {
    for (const auto& [width, height] : {std::pair(6000, 4000), std::pair(300, 1500), std::pair(1281, 20)}) {
        const Bytes file = EncodeJpeg(Marked(width, height));
        const auto photo = DecodePhoto(file, 1280);
        ASSERT_TRUE(photo);
        EXPECT_LE(std::max(photo->width, photo->height), 1280);
        // Compares the ratios without dividing. 6000 x 4000 shrunk to 1280 x 853 gives 5120000
        // against 5118000, well within the 12000 allowed for rounding.
        EXPECT_NEAR(photo->width * height, photo->height * width, 2 * std::max(width, height))
            << "the same shape";
        EXPECT_TRUE(IsRed(photo->At(1, photo->height - 2)));
        EXPECT_FALSE(IsRed(photo->At(photo->width - 2, 1)));
    }
}

TEST(PhotoUntrusted, BrokenWordsOfTheCameraDoNoHarm) {
    Bytes file = HeldLike(Marked(32, 32), 99, true);
    EXPECT_TRUE(DecodePhoto(file, 100));
    // The inserted marker fills bytes 2 to 33, so this breaks each of its bytes and a few after
    // it. Whether a picture still comes out is left open; the call only has to return.
    for (size_t at = 2; at < 40; ++at) {
        Bytes broken = file;
        broken[at] = 0xFF;
        DecodePhoto(broken, 100);
    }
    EXPECT_FALSE(DecodePhoto({}, 100));
    EXPECT_FALSE(DecodePhoto(AsBytes("no picture"), 100));
}

}  // namespace
}  // namespace engine
