#include "engine/render/image.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include "engine/core/error.h"
#include "engine/core/log.h"

namespace engine {

namespace {

// 4096 × 4096. Small files can claim any size, so this is asked before memory is.
constexpr uint64_t most_pixels = uint64_t{1} << 24;
// A progressive JPEG can go over all its pixels again with every few bytes. Usual ones do so ten times.
constexpr int most_scans = 64;

bool SizeIsSane(uint64_t width, uint64_t height) {
    return width > 0 && height > 0 && width <= most_pixels && height <= most_pixels / width;
}

std::optional<Image> Refuse(std::string_view reason) {
    LogWarning("Broken picture: ", reason);
    return std::nullopt;
}

std::optional<Image> DecodePng(ByteView file) {
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return Refuse(png.message);
    if (!SizeIsSane(png.width, png.height)) {
        png_image_free(&png);
        return Refuse("its size makes no sense");
    }
    png.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    const int upwards = -static_cast<int>(PNG_IMAGE_ROW_STRIDE(png));
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), upwards, nullptr)) {
        return Refuse(png.message);
    }
    return image;
}

// The library reports an error by a call that must not return. What stands between setjmp and longjmp
// therefore owns nothing.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf back;
    char message[JMSG_LENGTH_MAX] = "";

    JpegErrors() {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpeg) { Of(jpeg).Leave(jpeg); };
        // Other warnings tell of damage that still leaves something to see.
        emit_message = [](j_common_ptr jpeg, int level) {
            if (level < 0 && jpeg->err->msg_code == JWRN_JPEG_EOF) Of(jpeg).Leave(jpeg);
        };
    }

    static JpegErrors& Of(j_common_ptr jpeg) { return *static_cast<JpegErrors*>(jpeg->err); }

    [[noreturn]] void Leave(j_common_ptr jpeg) {
        format_message(jpeg, message);
        std::longjmp(back, 1);
    }
};

bool ReadJpegHeader(jpeg_decompress_struct& jpeg, JpegErrors& errors, ByteView file) {
    if (setjmp(errors.back)) return false;
    jpeg_mem_src(&jpeg, file.data(), file.size());
    jpeg_read_header(&jpeg, TRUE);
    return true;
}

bool ReadJpegPixels(jpeg_decompress_struct& jpeg, JpegErrors& errors, Image& image) {
    if (setjmp(errors.back)) return false;
    jpeg_progress_mgr progress = {};
    progress.progress_monitor = [](j_common_ptr reading) {
        if (reinterpret_cast<j_decompress_ptr>(reading)->input_scan_number > most_scans) {
            ERREXIT(reading, JERR_NOTIMPL);
        }
    };
    jpeg.progress = &progress;
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = &image.At(0, image.height - 1 - static_cast<int>(jpeg.output_scanline)).r;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

std::optional<Image> DecodeJpeg(ByteView file) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg = {};
    jpeg.err = &errors;
    jpeg_create_decompress(&jpeg);
    std::optional<Image> image;
    if (!ReadJpegHeader(jpeg, errors, file)) {
        Refuse(errors.message);
    } else if (!SizeIsSane(jpeg.image_width, jpeg.image_height)) {
        Refuse("its size makes no sense");
    } else {
        image.emplace(static_cast<int>(jpeg.image_width), static_cast<int>(jpeg.image_height));
        if (!ReadJpegPixels(jpeg, errors, *image)) image = Refuse(errors.message);
    }
    jpeg_destroy_decompress(&jpeg);
    return image;
}

bool WriteJpeg(jpeg_compress_struct& jpeg, JpegErrors& errors, const Image& image, int quality,
               unsigned char** file, unsigned long* size) {
    if (setjmp(errors.back)) return false;
    jpeg_mem_dest(&jpeg, file, size);
    jpeg.image_width = static_cast<JDIMENSION>(image.width);
    jpeg.image_height = static_cast<JDIMENSION>(image.height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        const Pixel& first = image.At(0, image.height - 1 - static_cast<int>(jpeg.next_scanline));
        JSAMPROW row = const_cast<uint8_t*>(&first.r);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    return true;
}

bool StartsWith(ByteView file, std::initializer_list<uint8_t> mark) {
    return file.size() >= mark.size() && std::equal(mark.begin(), mark.end(), file.begin());
}

}  // namespace

std::optional<Image> DecodeImage(ByteView file) {
    if (StartsWith(file, {0x89, 'P', 'N', 'G'})) return DecodePng(file);
    if (StartsWith(file, {0xFF, 0xD8, 0xFF})) return DecodeJpeg(file);
    return Refuse("neither PNG nor JPEG");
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

Bytes EncodeJpeg(const Image& image, int quality) {
    JpegErrors errors;
    jpeg_compress_struct jpeg = {};
    jpeg.err = &errors;
    jpeg_create_compress(&jpeg);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    const bool written = WriteJpeg(jpeg, errors, image, quality, &file, &size);
    jpeg_destroy_compress(&jpeg);
    const std::unique_ptr<unsigned char, decltype(&std::free)> owner(file, &std::free);
    if (!written) Throw(ErrorKind::Argument, errors.message);
    return Bytes(file, file + size);
}

}  // namespace engine
