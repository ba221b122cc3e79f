#include "engine/render/image.h"

#include <gtest/gtest.h>
#include <random>

#include "engine/core/log.h"

namespace engine {
namespace {

Image Sample() {
    Image image(40, 24);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            image.At(x, y) = {static_cast<uint8_t>(x * 6), static_cast<uint8_t>(y * 10), 40,
                              static_cast<uint8_t>(255 - y)};
        }
    }
    return image;
}

TEST(Image, PngKeepsEveryPixel) {
    const Image image = Sample();
    const auto read = DecodeImage(EncodePng(image));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 40);
    EXPECT_EQ(read->pixels, image.pixels);
}

TEST(Image, JpegKeepsThePicture) {
    const Image image = Sample();
    const auto read = DecodeImage(EncodeJpeg(image, 95));
    ASSERT_TRUE(read);
    ASSERT_EQ(read->height, 24);
    for (const auto& [x, y] : {std::pair(2, 2), std::pair(37, 3), std::pair(3, 21)}) {
        EXPECT_NEAR(read->At(x, y).r, image.At(x, y).r, 12);
        EXPECT_NEAR(read->At(x, y).g, image.At(x, y).g, 12);
        EXPECT_EQ(read->At(x, y).a, 255);
    }
    EXPECT_LT(EncodeJpeg(image, 20).size(), EncodeJpeg(image, 95).size());
}

TEST(ImageUntrusted, BrokenFilesGiveNothing) {
    Bytes huge = EncodePng(Sample());
    for (size_t i = 16; i < 24; ++i) huge[i] = 0x7F;  // width and height
    const Bytes png = EncodePng(Sample());
    const Bytes jpeg = EncodeJpeg(Sample());
    const auto half = [](const Bytes& file) {
        return Bytes(file.begin(), file.begin() + static_cast<int>(file.size() / 2));
    };
    const Bytes files[] = {
        {},        {0x89},    {0x89, 'P', 'N', 'G'}, {0xFF, 0xD8, 0xFF}, {'G', 'I', 'F', '8'}, huge,
        half(png), half(jpeg)};
    for (const Bytes& file : files) {
        const LogCapture log;
        EXPECT_FALSE(DecodeImage(file)) << "file " << &file - files;
        EXPECT_EQ(log.Count(LogLevel::Warning, "Broken picture"), 1) << "file " << &file - files;
    }
}

TEST(ImageUntrusted, DamagedBytesDoNoHarm) {
    const LogCapture log;
    std::mt19937 random(3);
    for (const Bytes& whole : {EncodePng(Sample()), EncodeJpeg(Sample())}) {
        for (int i = 0; i < 500; ++i) {
            Bytes file = whole;
            for (int change = 0; change < 3; ++change)
                file[random() % file.size()] = static_cast<uint8_t>(random());
            if (const auto image = DecodeImage(file)) {
                EXPECT_EQ(image->pixels.size(), static_cast<size_t>(image->width) * image->height);
            }
        }
    }
}

}  // namespace
}  // namespace engine
