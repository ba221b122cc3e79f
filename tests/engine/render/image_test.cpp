#include "engine/render/image.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <jpeglib.h>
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

TEST(Image, ShrunkIsTheMeanOfWhatIsSeen) {
    Image image(5, 4, {200, 100, 0, 255});
    image.At(0, 0) = {0, 50, 0, 255};
    image.At(2, 2) = image.At(3, 2) = {9, 9, 9, 0};
    const Image small = Shrunk(image, 2);
    ASSERT_EQ(std::pair(small.width, small.height), std::pair(2, 2));
    EXPECT_EQ(small.At(0, 0), (Pixel{150, 88, 0, 255}));
    EXPECT_EQ(small.At(1, 1), (Pixel{200, 100, 0, 128})) << "what can't be seen has no colour";
    EXPECT_EQ(Shrunk(image, 9).pixels.size(), 1);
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

// Any number of scans may say again what is known already.
TEST(ImageUntrusted, AJpegCannotBeReadForEver) {
    const auto with_scans = [](int scans) {
        jpeg_compress_struct jpeg = {};
        jpeg_error_mgr errors;
        jpeg.err = jpeg_std_error(&errors);
        jpeg_create_compress(&jpeg);
        unsigned char* file = nullptr;
        unsigned long size = 0;
        jpeg_mem_dest(&jpeg, &file, &size);
        jpeg.image_width = jpeg.image_height = 8;
        jpeg.input_components = 1;
        jpeg.in_color_space = JCS_GRAYSCALE;
        jpeg_set_defaults(&jpeg);
        // The first values, then the others one by one.
        std::vector<jpeg_scan_info> script = {{1, {0}, 0, 0, 0, 0}};
        for (int at = 1; at < scans; ++at) script.push_back({1, {0}, at, at, 0, 0});
        jpeg.scan_info = script.data();
        jpeg.num_scans = scans;
        jpeg_start_compress(&jpeg, TRUE);
        JSAMPLE line[8] = {0, 40, 80, 120, 160, 200, 240, 255};
        JSAMPROW row = line;
        while (jpeg.next_scanline < 8) jpeg_write_scanlines(&jpeg, &row, 1);
        jpeg_finish_compress(&jpeg);
        jpeg_destroy_compress(&jpeg);
        Bytes bytes(file, file + size);
        std::free(file);
        return bytes;
    };
    const Bytes usual = with_scans(64);
    EXPECT_TRUE(DecodeImage(usual));

    // The last scan again and again, before the mark of the end.
    size_t last = usual.size() - 2;
    while (usual[last] != 0xFF || usual[last + 1] != 0xDA) --last;
    Bytes endless(usual.begin(), usual.end() - 2);
    for (int i = 0; i < 1000; ++i) {
        endless.insert(endless.end(), usual.begin() + static_cast<int>(last), usual.end() - 2);
    }
    endless.insert(endless.end(), {0xFF, 0xD9});
    const LogCapture log;
    EXPECT_FALSE(DecodeImage(endless));

    // All of it is kept until the last scan, even when only a small picture is wanted.
    Bytes large = with_scans(2);
    constexpr uint8_t size[] = {0x2A, 0x94, 0x2A, 0x94}, frame[] = {0xFF, 0xC2};
    std::copy(std::begin(size), std::end(size),
              std::search(large.begin(), large.end(), std::begin(frame), std::end(frame)) + 5);
    EXPECT_FALSE(DecodeImage(large, 512));
    // Somebody's photo of that size is a file of megabytes.
    large.resize(2 << 20);
    EXPECT_TRUE(DecodeImage(large, 512));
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
