#include "engine/render/image.h"

#include <png.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/render/jpeg.h"

namespace engine {

namespace {

std::optional<Image> DecodePng(ByteView file) {
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return RefusePicture(png.message);
    if (!SizeIsSane(png.width, png.height)) {
        png_image_free(&png);
        return RefusePicture("its size makes no sense");
    }
    png.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    const int upwards = -static_cast<int>(PNG_IMAGE_ROW_STRIDE(png));
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), upwards, nullptr)) {
        return RefusePicture(png.message);
    }
    return image;
}

bool StartsWith(ByteView file, std::initializer_list<uint8_t> mark) {
    return file.size() >= mark.size() && std::equal(mark.begin(), mark.end(), file.begin());
}

}  // namespace

std::optional<Image> RefusePicture(std::string_view reason) {
    LogWarning("Broken picture: ", reason);
    return std::nullopt;
}

std::optional<Image> DecodeImage(ByteView file, int most_side) {
    if (StartsWith(file, {0x89, 'P', 'N', 'G'})) return DecodePng(file);
    if (StartsWith(file, {0xFF, 0xD8, 0xFF})) return DecodeJpeg(file, most_side);
    return RefusePicture("neither PNG nor JPEG");
}

std::optional<PictureSize> SizeOfPicture(ByteView file) {
    if (!StartsWith(file, {0x89, 'P', 'N', 'G'})) return SizeOfJpeg(file);
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return {};
    const PictureSize size{static_cast<int>(png.width), static_cast<int>(png.height)};
    png_image_free(&png);
    return size;
}

Image Shrunk(const Image& image, int times) {
    Image small(std::max(1, image.width / times), std::max(1, image.height / times));
    const int high = std::min(times, image.height);
    const int wide = std::min(times, image.width);
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width; ++x) {
            // What can't be seen has no colour.
            uint32_t r = 0, g = 0, b = 0, a = 0;
            for (int row = 0; row < high; ++row) {
                const Pixel* from = &image.At(x * times, y * times + row);
                for (const Pixel* pixel = from; pixel < from + wide; ++pixel) {
                    r += uint32_t{pixel->r} * pixel->a;
                    g += uint32_t{pixel->g} * pixel->a;
                    b += uint32_t{pixel->b} * pixel->a;
                    a += pixel->a;
                }
            }
            if (a == 0) continue;
            const auto mean = [](uint32_t sum, uint32_t of) {
                return static_cast<uint8_t>((sum + of / 2) / of);
            };
            small.At(x, y) = {mean(r, a), mean(g, a), mean(b, a),
                              mean(a, static_cast<uint32_t>(high) * static_cast<uint32_t>(wide))};
        }
    }
    return small;
}

Bytes EncodePng(const Image& image) {
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.width);
    png.height = static_cast<png_uint_32>(image.height);
    png.format = PNG_FORMAT_RGBA;
    const int upwards = -static_cast<int>(PNG_IMAGE_ROW_STRIDE(png));
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    Bytes file(size);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.pixels.data(), upwards, nullptr)) {
        Throw(ErrorKind::Argument, png.message);
    }
    file.resize(size);
    return file;
}

}  // namespace engine
